/*
 * Builds the command text for one article's labels, without sending it. fixed_label puts the
 * values behind the commands of a built-in table, as many as the format asks for.
 * label_from_template runs a TemplateFiller over a firm's own text: it eats the source from the
 * front, copies plain letters, and replaces each reference by a field of the job's records. Both
 * ways pass the values through harmless, after cutting them to width, so that data can't be read
 * as commands.
 */
#include "norvo/warehouse/labels/label_text.h"

#include "kt4/base/text.h"
#include "norvo/session/columns.h"
#include "rules/article_code.h"
#include "rules/money.h"

#include <array>
#include <charconv>
#include <map>

namespace norvo {

using enum LabelLanguage;

static constexpr char line_end = '\r';

// No value may end a command or begin another.
static std::string harmless(LabelLanguage language, std::string_view value)
{
    std::string text;
    for (const char letter : value) {
        // EPL2 values stand between quotes in the fixed layout, so a quote or backslash inside one
        // needs a backslash before it: 5" becomes 5\".
        if (language == epl2 && (letter == '"' || letter == '\\'))
            text += '\\';
        // Control characters, the CR that ends a command among them, become spaces. The cast keeps
        // accented letters: as a signed char they would be negative, and so less than a space.
        text += static_cast<unsigned char>(letter) < ' ' || letter == '\x7F' ? ' ' : letter;
    }
    return text;
}

// Cuts as well as fills: a text longer than the width loses its end.
static std::string padded(std::string_view text, std::size_t width)
{
    std::string field(text);
    field.resize(width, ' ');
    return field;
}

// ---- The fixed layouts

namespace {

// The start of each command in one language, up to its value. The quote goes on both sides of the
// value and is empty where the language has none.
struct FixedCommands {
    std::string_view code39;
    std::string_view ean13;
    std::string_view description;
    std::string_view more_description;
    std::string_view price;
    std::string_view vat_code;
    std::string_view quote;
};

constexpr FixedCommands ezpl_commands {"BA,5,5,2,5,60,0,1,", "BE,5,5,2,5,65,0,1,", "AB,15,95,1,1,1,0,",
    "AB,15,120,1,1,1,0,", "AC,15,150,1,1,1,0,", "AC,15,180,1,1,1,0,", ""};
constexpr FixedCommands epl2_commands {"B250,50,0,3,3,3,80,B,", "B250,50,0,E30,3,3,80,B,",
    "A250,80,0,3,1,1,N,", "A250,110,0,3,1,1,N,", "A250,140,0,3,1,1,N,", "A250,180,0,3,1,1,N,", "\""};

}

// The number of decimals is taken from the converted price and packed into the display options, so
// that the stored digits are read with the right scale. The result is exactly 15 characters wide.
static std::string price_text(RecordView<DBMG::Stored> article)
{
    constexpr Kt2DisplayItem width = 15;
    const rules::Dec price = rules::readable_price(article[DBMG::price_with_vat]).euro;
    const auto decimals = static_cast<Kt2DisplayItem>(price.decimals());
    const Kt2DisplayItem shown = width | display::separators | decimals << display::decimals_shift;
    std::array<std::byte, DBMG::price_with_vat.length / 2> stored;
    price.store(stored);
    return padded(to_display(stored, item_type::fixed, shown), width);
}

// The formats build on each other through >=, so the order of LabelFormat's enumerators matters.
// Adding one in the wrong place would change what the others print.
static std::string fixed_fields(
    LabelLanguage language, const LabelSettings& settings, RecordView<DBMG::Stored> article)
{
    constexpr std::size_t line_length = 20;
    const FixedCommands& commands = language == ezpl ? ezpl_commands : epl2_commands;
    std::string text;
    const auto add = [&](std::string_view command, std::string_view value) {
        text.append(command).append(commands.quote).append(harmless(language, value)).append(commands.quote);
        text += line_end;
    };
    const std::string code = from_utf8(settings.scegli_codice(article));
    // A code that isn't a valid EAN-13 is printed as Code 39 even when the settings ask for
    // EAN-13. It is filled to the full width of an article code only when Code 39 was the chosen
    // setting. Without a code there is no bar code command.
    if (settings.format >= LabelFormat::small && !code.empty())
        add(settings.code39 || !is_ean13(code) ? commands.code39 : commands.ean13,
            settings.code39 ? padded(code, DBMG::MGCD.length) : code);
    if (settings.format >= LabelFormat::medium) {
        // Filling to 40 first makes both cuts valid for a short description: 25 letters give a
        // line of 20, and one of 5 letters and 15 spaces.
        const std::string description = padded(article.characters(DBMG::description), 2 * line_length);
        add(commands.description, description.substr(0, line_length));
        add(commands.more_description, description.substr(line_length));
        add(commands.price, price_text(article));
    }
    if (settings.format >= LabelFormat::large)
        add(commands.vat_code, padded(article.characters(DBMG::vat_code), DBMG::vat_code.length));
    return text;
}

// The number of copies stands in the commands, before the fields in EZPL and after them in EPL2,
// so the caller sends this text once.
std::string fixed_label(LabelLanguage language, const LabelSettings& settings, const LabelJob& job)
{
    const std::string fields = fixed_fields(language, settings, job.article);
    const std::string copies = std::to_string(job.copies);
    if (language == epl2)
        return "N\r" + fields + "P" + copies + line_end;
    const std::string length = settings.format == LabelFormat::large ? "^Q50,2" : "^Q25,2";
    return length + "\r^W50\r^H10\r^S2\r^P1\r^C" + copies + "\r^O0\r^L\r" + fields + "E\r";
}

// ---- Templates

namespace {

// What a template says between '!' and '>'. Without options the field keeps its own way of being
// shown; a width or start of 0 means that none was given.
struct Reference {
    std::string_view name;
    std::optional<Kt2DisplayItem> options;
    Kt2DisplayItem width = 0;
    std::size_t start = 0;

    Kt2DisplayItem applied_to(Kt2DisplayItem shown) const
    {
        constexpr Kt2DisplayItem all_options = display::separators | display::long_form | display::sign
            | display::zero_fill | display::no_last_zeros | display::show_zero;
        // Given options replace the whole set and aren't added to it, while the width and decimals
        // of the field stay. So '*' leaves the separators alone, and '-' leaves none of these
        // options.
        if (options)
            shown = (shown & ~all_options) | *options;
        return width == 0 ? shown : (shown & ~display::width_mask) | (width & display::width_mask);
    }
};

// Serves for one filling, as rest is used up by it. It keeps a view of the source and a reference
// to the job, so both must outlive it.
class TemplateFiller {
public:
    TemplateFiller(LabelLanguage language, std::string_view source, const LabelJob& job)
        : language(language)
        , rest(source)
        , job(job)
    {
    }
    std::string fill();

private:
    std::string_view take(std::size_t count);
    // Gives a zero character at the end of the template, which take_reference refuses like any
    // other unknown letter; its loop therefore ends.
    char take_letter() { return rest.empty() ? '\0' : take(1).front(); }
    unsigned take_number();
    std::optional<std::string_view> take_up_to(char end);
    std::optional<Reference> take_reference();
    std::pair<Code, stored::ConstPlace> record_of(std::string_view name) const;
    std::optional<IndexColumn> column_of(Code archive, std::string_view name);
    std::string value_of(const Reference& reference);

    const LabelLanguage language;
    std::string_view rest;
    const LabelJob& job;
    std::map<Code, std::vector<IndexColumn>> columns;
};

}

// Takes less when less is left. take_up_to relies on this: a failed find gives the largest count,
// which takes all the rest.
std::string_view TemplateFiller::take(std::size_t count)
{
    const std::string_view taken = rest.substr(0, count);
    rest.remove_prefix(taken.size());
    return taken;
}

// Eats three characters whatever they are, so a template must write 010 and not 10. Text that
// doesn't begin with a digit gives 0, which counts as no number given.
unsigned TemplateFiller::take_number()
{
    const std::string_view digits = trim(take(3));
    unsigned number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
}

// Nothing when the template ends first.
std::optional<std::string_view> TemplateFiller::take_up_to(char end)
{
    const std::string_view taken = take(rest.find(end));
    return take(1).empty() ? std::nullopt : std::optional(taken);
}

// The marks before '<' may come in any order, and the later of '*' and '-' holds. An unknown
// letter gives up the reference, but what was read stays eaten: !x<MGDE> leaves <MGDE> to be
// copied as plain text. If '>' is missing, the rest of the template is used up and the empty name
// gives no value.
std::optional<Reference> TemplateFiller::take_reference()
{
    Reference reference;
    for (char letter = take_letter(); letter != '<'; letter = take_letter()) {
        if (letter == '*' || letter == '-')
            reference.options = letter == '*' ? display::separators : 0;
        else if (letter == '/')
            reference.width = take_number();
        else if (letter == '%')
            reference.start = take_number();
        else
            return {};
    }
    reference.name = take_up_to('>').value_or("");
    return reference;
}

// Without bytes when the job has no such record.
std::pair<Code, stored::ConstPlace> TemplateFiller::record_of(std::string_view name) const
{
    if (name.starts_with("MV"))
        return {DBMV::code, job.movement ? job.movement->bytes() : stored::ConstPlace()};
    if (name.starts_with("OR") && language == ezpl)
        return {DBOR::code, job.order ? job.order->bytes() : stored::ConstPlace()};
    // Any other name is looked for among the article's fields, and so is OR.. in EPL2.
    return {DBMG::code, job.article.bytes()};
}

// "MGDE", or "MGDE[2]" for the second of a field that repeats.
std::optional<IndexColumn> TemplateFiller::column_of(Code archive, std::string_view name)
{
    const archinfo* known = getnamedarchinfo(archive);
    if (!known || (name.size() != 4 && name.size() != 7))
        return {};
    if (!columns.contains(archive))
        columns[archive] = fill_desclist_from_card(*known);
    // The repetition is a single digit, from 1 to 9. For MGDE[2] the offset moves on by one length
    // of the field. The loop works on a copy of the column, so the cached one keeps its own
    // offset.
    const int repetition = name.size() == 7 ? name[5] - '0' : 1;
    for (IndexColumn column : columns[archive])
        if (code_text(column.item.id) == name.substr(0, 4) && repetition >= 1
            && repetition <= column.item.repeat) {
            column.item.offset += (repetition - 1) * column.item.length;
            return column;
        }
    return {};
}

// With no such record the field is blank over its full width in EPL2, which keeps fixed positions
// in place, and empty in EZPL, where trailing spaces are cut. A start of 3 turns ABCDEF into CDEF;
// a start beyond the width is ignored. The quantity is given as it is, without width or start.
std::string TemplateFiller::value_of(const Reference& reference)
{
    if (language == ezpl && reference.name.starts_with("_CON"))
        return job.quantity ? job.quantity->text() : "";
    const auto [archive, record] = record_of(reference.name);
    const std::optional<IndexColumn> column = column_of(archive, reference.name);
    if (!column)
        return "";
    const Kt2DisplayItem shown = reference.applied_to(column->shown);
    const Kt2DataItem& item = column->item;
    const std::string text
        = padded(record.empty() ? "" : to_display(record.subspan(item.offset, item.length), item.type, shown),
            shown & display::width_mask);
    if (language == epl2)
        return text;
    const bool starts_within = reference.start >= 1 && reference.start <= text.size();
    return std::string(trim_end(std::string_view(text).substr(starts_within ? reference.start - 1 : 0)));
}

// Values go straight into the result and aren't read again, so a '!' or ';' in a description stays
// a plain letter. The CR that ends a comment is dropped with it, so a comment line leaves no empty
// command.
std::string TemplateFiller::fill()
{
    std::string text;
    while (!rest.empty()) {
        const char letter = take_letter();
        if (letter == ';')
            take_up_to(line_end);
        else if (letter != '!')
            text += letter;
        else if (rest.starts_with('!'))
            text += take_letter();
        else if (const std::optional<Reference> reference = take_reference())
            text += harmless(language, value_of(*reference));
    }
    return text;
}

std::optional<std::string> label_from_template(
    LabelLanguage language, std::string_view source, const LabelJob& job)
{
    std::string text = TemplateFiller(language, source, job).fill();
    // The limit holds for the filled text, added backslashes included: 512 characters pass, 513
    // give nothing.
    return text.size() <= longest_label_text ? std::optional(std::move(text)) : std::nullopt;
}

}
