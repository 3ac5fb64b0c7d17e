// Every blank and line end of the file is fixed, so it is put together as text, not by an XML library.
#include "norvo/exchange/xbrl.h"

#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/xbrl_taxonomy.h"
#include "rules/money.h"

#include <libxml/xmlstring.h>

#include <algorithm>

namespace norvo {

using rules::Dec;
using rules::FiscalYear;
using rules::SheetLine;
using rules::SheetSection;
using rules::TwoYears;

// From UTF-8. What Latin-1 lacks becomes a reference, a control character a blank.
static std::string escaped(std::string_view text)
{
    // Malformed UTF-8 must neither stop the loop nor get through. There xmlGetUTF8Char returns -1
    // and sets the length to 0, so std::max steps on by one byte and the letter ends up as a
    // blank. As for good letters, è (232) stays the single byte 0xE8, while € (8364) becomes
    // &#8364;.
    std::string latin;
    while (!text.empty()) {
        int length = static_cast<int>(text.size());
        const int letter = xmlGetUTF8Char(reinterpret_cast<const unsigned char*>(text.data()), &length);
        text.remove_prefix(std::max(length, 1));
        if (letter == '&')
            latin += "&amp;";
        else if (letter == '<')
            latin += "&lt;";
        else if (letter == '>')
            latin += "&gt;";
        else if (letter > 0xFF)
            latin += "&#" + std::to_string(letter) + ';';
        else
            latin += static_cast<char>(std::max<int>(letter, ' '));
    }
    return latin;
}

static std::string attribute(std::string_view name, std::string_view value)
{
    // The value goes in as it stands, so a text taken from a record has to pass through escaped()
    // first. The same holds for the content given to tagged().
    return formatted("%s=\"%s\"", name, value);
}

static std::string tagged(std::string_view name, std::string_view content, const std::string& attributes = {})
{
    std::string element = '<' + std::string(name) + (attributes.empty() ? "" : " ") + attributes + '>';
    return element.append(content).append("</").append(name).append(">");
}

static std::string date_to_xbrl_id(DayNumber day)
{
    const CalendarDate date = calendar_date(day);
    return formatted("%02d-%02d-%04d", date.day, date.month, date.year);
}

namespace {

// An instant is the state at the year's end, a duration the whole year from start to end.
enum class Span { instant, duration };

// Contexts and facts both build their id here, which is what makes each contextRef match. The year
// that ends on 31 December 2015 gives i_31-12-2015 and d_31-12-2015. The letter in front is
// needed, as an XML id can't begin with a digit.
std::string fill_context_id_str(Span span, const FiscalYear& year)
{
    return (span == Span::instant ? "i_" : "d_") + date_to_xbrl_id(year.end);
}

// Puts the file together in `text`, line after line, in the order of the calls. The sheet's lines
// also add to closing_totals, so xbrl_close_file() has to come after the last of them. The
// statement is held by reference and must outlive the instance.
class Instance {
public:
    Instance(const FinancialStatement& statement, RecordView<TBUT::Stored> company)
        : statement(statement)
        , company(company)
    {
    }

    void write_head();
    void xbrl_add_context(Span span, const FiscalYear& year);
    void xbrl_add_dati_anagrafici();
    void xbrl_add_euro_unit();
    void xbrl_add_element_from_bcer(const SheetLine& line);
    void xbrl_close_file();

    std::string text;

private:
    // A line ends with a carriage return alone, without a line feed.
    void write(int indent, std::string_view line) { text.append(indent, '\t').append(line) += '\r'; }
    void write_fact(std::string_view element, std::string_view content, const std::string& attributes);
    void xbrl_add_element(std::string_view element, Span span, const TwoYears& euro, std::string_view source);

    const FinancialStatement& statement;
    const RecordView<TBUT::Stored> company;
    // By the same index as taxonomy::closing_totals, already with the sign that is filed.
    std::array<TwoYears, taxonomy::closing_totals.size()> closing_totals;
};

}

void Instance::write_head()
{
    // The prefixes come from the same constants that write_fact() and the entry point use, so a
    // new taxonomy is changed in one place. Each attribute brings a blank after it, also the last,
    // so the root element ends in " >".
    const std::pair<std::string, std::string_view> namespaces[] = {
        {"xmlns", "http://www.xbrl.org/2003/instance"},
        {"xmlns:link", "http://www.xbrl.org/2003/linkbase"},
        {"xmlns:xlink", "http://www.w3.org/1999/xlink"},
        {"xmlns:" + std::string(taxonomy::items), taxonomy::items_namespace},
        {"xmlns:" + std::string(taxonomy::entry), taxonomy::entry_namespace},
        {"xmlns:iso4217", "http://www.xbrl.org/2003/iso4217"},
    };
    std::string root = "<xbrl ";
    for (const auto& [name, value] : namespaces)
        root += attribute(name, value) + ' ';
    write(0, R"(<?xml version="1.0" encoding="ISO-8859-1"?>)");
    write(0, root + '>');
    write(1,
        "<link:schemaRef " + attribute("xlink:type", "simple") + ' '
            + attribute("xlink:arcrole", "http://www.w3.org/1999/xlink/properties/linkbase") + ' '
            + attribute("xlink:href", taxonomy::entry_point) + " />");
}

void Instance::xbrl_add_context(Span span, const FiscalYear& year)
{
    write(1, "<context " + attribute("id", fill_context_id_str(span, year)) + '>');
    write(2, "<entity>");
    write(3,
        tagged("identifier", escaped(company[TBUT::UTcf]), attribute("scheme", taxonomy::identifier_scheme)));
    write(2, "</entity>");
    write(2, "<period>");
    // A duration has two dates, the start first as the schema wants it, an instant just the year's
    // end.
    if (span == Span::duration)
        write(3, tagged("startDate", Kt2DateToISO8601String(year.start)));
    write(3, tagged(span == Span::duration ? "endDate" : "instant", Kt2DateToISO8601String(year.end)));
    write(2, "</period>");
    write(2, "<scenario>");
    // This is markup already and must not be escaped.
    write(3, taxonomy::scenario);
    write(2, "</scenario>");
    write(1, "</context>");
}

void Instance::write_fact(std::string_view element, std::string_view content, const std::string& attributes)
{
    write(1, tagged(std::string(taxonomy::items) + ':' + std::string(element), content, attributes));
}

void Instance::xbrl_add_dati_anagrafici()
{
    using namespace TBUT;
    // The company's data are texts, so they carry no unit, and they are stated once, at the end of
    // the current year.
    const std::string context
        = attribute("contextRef", fill_context_id_str(Span::instant, statement.current));
    write_fact(taxonomy::company_name, escaped(company[UTDE]), context);
    write_fact(
        taxonomy::company_seat, escaped(company[UTin] + ' ' + company[UTlo] + ' ' + company[UTpr]), context);
    write_fact(taxonomy::company_tax_code, escaped(company[UTcf]), context);
}

void Instance::xbrl_add_euro_unit()
{
    write(1, R"(<unit id="eur">)");
    write(2, "<measure>iso4217:EUR</measure>");
    write(1, "</unit>");
}

// Writes up to two facts of the same name, one for each year, told apart by their context.
void Instance::xbrl_add_element(
    std::string_view element, Span span, const TwoYears& euro, std::string_view source)
{
    const int decimals = statement.rounded ? 0 : rules::settings().euro_decimals;
    for (const auto& [exact, year] :
        {std::pair(euro.current, statement.current), std::pair(euro.previous, statement.previous)}) {
        // Zero is tested after the amount is brought to the decimals of the file, so that what
        // comes to nothing there isn't filed as 0.
        const Dec amount = exact.at(decimals);
        if (amount.sign() == 0)
            continue;
        std::string figure = amount.text();
        // XBRL wants a decimal point: 1234,56 is written as 1234.56.
        std::ranges::replace(figure, ',', '.');
        write_fact(element, figure,
            (statement.forced ? attribute("veltofrom", escaped(source)) + ' ' : "")
                + attribute("contextRef", fill_context_id_str(span, year)) + ' ' + attribute("unitRef", "eur")
                + ' ' + attribute("decimals", std::to_string(decimals)));
    }
}

// Names the place in the print that a line came from. Codes are padded with blanks to twelve
// places: the total of an item B1 gives "printvoce-tot B1" and ten blanks more.
static std::string source_of(const SheetLine& line, bool is_last)
{
    if (line.level == rules::SheetLevel::section)
        return is_last ? "BCE1_tail" : "BCE1";
    if (line.level == rules::SheetLevel::detail)
        return "BCE4";
    return formatted("%s%s %-12s", line.level == rules::SheetLevel::item ? "printvoce" : "printsubvoce",
        line.kind == SheetLine::total ? "-tot" : "", line.code);
}

static bool is_part_of(const taxonomy::ClosingTotal& total, std::string_view element)
{
    // The rest of the name must be exactly one of the parts: stem + "Altri" counts, a longer
    // ending doesn't. The stem is tested first because substr() throws when the name is shorter
    // than it.
    return element.starts_with(total.stem)
        && std::ranges::count(taxonomy::closing_parts, element.substr(total.stem.size())) > 0;
}

void Instance::xbrl_add_element_from_bcer(const SheetLine& line)
{
    if (line.element.empty())
        return;
    // Each year is converted from its own currency, as the two may differ.
    TwoYears euro {rules::in_both(line.amounts.current, statement.current.currency).euro,
        rules::in_both(line.amounts.previous, statement.previous.currency).euro};
    // The sign turns when just one of the two holds: the line is a cost, or its element is among
    // the negated. A charge of -120 among the revenues is filed as 120, while a negated element in
    // the costs section keeps its sign.
    if ((line.section == SheetSection::costs) != (std::ranges::count(taxonomy::negated, line.element) > 0))
        euro = -euro;
    const bool is_stock = line.section == SheetSection::assets || line.section == SheetSection::liabilities;
    // The last line is known by its address, so `line` must be the one in statement.lines and not
    // a copy.
    xbrl_add_element(line.element, is_stock ? Span::instant : Span::duration, euro,
        source_of(line, &line == &statement.lines.back()));
    // Subtotals are left out, or their parts would count twice. The amounts are added after the
    // sign has turned, so parts of 100 and 50 as filed give a total of 150.
    for (std::size_t i = 0; i < closing_totals.size(); ++i)
        if (line.kind == SheetLine::amount && is_part_of(taxonomy::closing_totals[i], line.element))
            closing_totals[i] = closing_totals[i] + euro;
}

void Instance::xbrl_close_file()
{
    // These totals are known once all lines have been through xbrl_add_element_from_bcer(). One
    // that is zero in a year gives no fact for it, like any other amount.
    for (std::size_t i = 0; i < closing_totals.size(); ++i) {
        const auto& [stem, total] = taxonomy::closing_totals[i];
        xbrl_add_element(std::string(stem).append(total), Span::duration, closing_totals[i], "extra");
    }
    write(0, "</xbrl>");
}

std::string xbrl_instance(const FinancialStatement& statement, RecordView<TBUT::Stored> company)
{
    Instance instance(statement, company);
    instance.write_head();
    // Four contexts, written whether or not a fact uses them, so that no contextRef can point to
    // nothing.
    for (const FiscalYear& year : {statement.current, statement.previous})
        for (const Span span : {Span::instant, Span::duration})
            instance.xbrl_add_context(span, year);
    instance.xbrl_add_dati_anagrafici();
    instance.xbrl_add_euro_unit();
    for (const SheetLine& line : statement.lines)
        instance.xbrl_add_element_from_bcer(line);
    instance.xbrl_close_file();
    // A member isn't moved by a plain return, and the whole text would be copied.
    return std::move(instance.text);
}

const SheetLine* line_with_bad_element(const FinancialStatement& statement)
{
    // Stricter than XML, which also takes letters beyond ASCII. A colon is refused because
    // write_fact() puts the prefix before the name.
    const auto is_letter
        = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_'; };
    const auto may_follow = [&](char c) { return is_letter(c) || is_digit(c) || c == '-' || c == '.'; };
    // The first character has a rule of its own: "Altri.2" is good, "2Altri" is not. The pointer
    // returned leads into statement.lines and lasts no longer than they do.
    for (const SheetLine& line : statement.lines)
        if (!line.element.empty()
            && !(is_letter(line.element[0]) && std::ranges::all_of(line.element, may_follow)))
            return &line;
    return nullptr;
}

}
