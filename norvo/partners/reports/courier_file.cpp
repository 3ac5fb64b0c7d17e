/*
 * Writes the delivery documents of a shipment into a CSV file for the courier. Three tables of
 * columns describe the three possible layouts, and layout() picks one by the program's options.
 * write_courier_file() checks the settings that layout needs, opens the file, and has
 * VETTORI_write_DF_file() write a line for each document. That function turns the document into a
 * Shipment, from which the functions in the table make their texts, and VETTORI_write_DF_field()
 * brings these to their width and separates them.
 */
#include "norvo/partners/reports/courier_file.h"

#include "common/partners.h"
#include "common/reports.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/files/path.h"
#include "norvo/cards/card_files.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/session/clock.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/trade/letter.h"
#include "records/DBCF.h"
#include "rules/exchange_rates.h"

#include <algorithm>

namespace norvo {

namespace {

// What the columns are made of.
struct Shipment {
    explicit Shipment(DocumentHead document);

    const DocumentHead head;
    // Must stay declared after `head`, as members are initialised in this order and the lookup
    // reads `head`.
    const Found<DBCF::Stored> consignee;
    std::string name, address, town, province, postcode;
    rules::Dec cash;
    rules::Dec taxable;
};

// A `width` of 0 leaves the text as long as it is; any other pads it with blanks or cuts it. Width
// 6 makes "20121" into "20121 ".
struct CourierColumn {
    std::string_view name;
    std::size_t width;
    std::string (*text)(const Shipment& shipment);
};

struct Layout {
    std::string_view file;
    std::span<const CourierColumn> columns;
    Quotes quotes;
    bool has_names;
    std::span<const std::string_view> agreed = {};  // what EXCHANGE.CNF must tell
};

}

static constexpr std::string_view group = "corriere";

// Takes the setting's name by reference as a template argument, so that each setting gives a plain
// function that fits in the table. That works only with names of static storage. An absent setting
// would give a blank column, which is why write_documents() asks for them first.
template <const std::string_view& name> static std::string agreed(const Shipment&)
{
    return FirmSettings(group).value(name);
}

// The letters become the text itself: '0', '0', '0' gives "000".
template <char... letters> static std::string always(const Shipment&)
{
    return {letters...};
}

template <std::string Shipment::*text, std::size_t from = 0, std::size_t width = std::string::npos>
static std::string part(const Shipment& shipment)
{
    const std::string& all = shipment.*text;
    // A text that ends before `from` gives an empty part, where substr() alone would throw. With
    // `from` 35, a text of 40 characters gives its last 5 and one of 20 gives none.
    return all.substr(std::min(from, all.size()), width);
}

template <const auto& field> static std::string of_head(const Shipment& shipment)
{
    return in_ascii(shipment.head[field]);
}

template <const auto& field> static std::string number(const Shipment& shipment)
{
    return std::to_string(shipment.head[field]);
}

static std::string cash(const Shipment& shipment)
{
    return shipment.cash.text();
}

// Without a card there is a single blank; with one, the text fills the full length of its field.
// The columns that use this have width 0, so the difference shows in the file.
static std::string contact_or_blank(
    const Shipment& shipment, const TypedField<DBCF::Stored, std::string>& field)
{
    if (!shipment.consignee)
        return " ";
    std::string text = in_ascii(shipment.consignee[field]);
    text.resize(field.length, ' ');
    return text;
}

// The card looked up is that of the destination, or of the party when the document has none. It
// serves only the contact columns; name and address come from the document itself, by way of
// consignee_of().
Shipment::Shipment(DocumentHead document)
    : head(document)
    , consignee(
          find_record(DBCF::by_code(head[head.blank(DBDF::destination) ? DBDF::party : DBDF::destination])))
{
    Record<DBDF::Stored> copy(head.bytes());
    const TradeHead trade(document_fields.head, copy.bytes());
    const OfHead::Address to = consignee_of(trade);
    name = in_ascii(trade[to.name]);
    // Padded so that the second name begins at the same position behind any first name. The
    // columns that cut the name by position count on it.
    name.resize(DBDF::name.length, ' ');
    name += in_ascii(trade[to.more_name]);
    address = in_ascii(trade[to.address]);
    town = in_ascii(trade[to.town]);
    province = in_ascii(trade[to.province]);
    postcode = in_ascii(trade[to.postcode]);
    // Both amounts go from the document's currency into euro with two decimals, which is what the
    // fixed "EUR" of the extended layout relies on.
    const rules::ExchangeRates exchange = exchange_of(head);
    cash = do_changeval(exchange, head[DBDF::cash_on_delivery]).euro.at(2);
    taxable = do_changeval(exchange, head[DBDF::taxable]).euro.at(2);
}

// ---- The layouts

static constexpr std::string_view customer_code = "cliente", sender_code = "mittente", depot = "deposito";

// The order of the entries is the order in the file. VABTIC gets "BM" only where there is cash to
// collect, and two blanks otherwise.
static constexpr CourierColumn named_columns[] = {
    {"VABCCM", 7, agreed<customer_code>},
    {"VABCTR", 3, always<'0', '0', '0'>},
    {"VABRMN", 0, number<DBDF::number>},
    {"VABRSD", 80, part<&Shipment::name>},
    {"VABIND", 40, part<&Shipment::address>},
    {"VABLOD", 40, part<&Shipment::town>},
    {"VABPRD", 2, part<&Shipment::province>},
    {"VABCAD", 6, part<&Shipment::postcode>},
    {"VABNCL", 0, number<DBDF::parcels>},
    {"VABPKB", 8, of_head<DBDF::weight>},
    {"VABCAS", 0, cash},
    {"VABTIC", 2, [](const Shipment& shipment) { return std::string(shipment.cash.sign() ? "BM" : ""); }},
};

static constexpr CourierColumn extended_columns[] = {
    {"VABRMN", 0, number<DBDF::number>},
    {"VABRMA", 0, number<DBDF::number>},
    {"VABRSD", 35, part<&Shipment::name, 0, 35>},
    {"VABRD2", 35, part<&Shipment::name, 35, 35>},
    {"VABIND", 40, part<&Shipment::address>},
    {"VABCAD", 6, part<&Shipment::postcode>},
    {"VABLOD", 40, part<&Shipment::town>},
    {"VABPRD", 2, part<&Shipment::province>},
    {"VABNCL", 0, number<DBDF::parcels>},
    {"VABPKB", 0,
        [](const Shipment& shipment) {
            // "12,5" becomes "12". A weight without a comma stays whole, as find() then gives
            // npos.
            const std::string weight = of_head<DBDF::weight>(shipment);
            return weight.substr(0, weight.find(','));  // whole kilograms
        }},
    {"VABVLB", 30, of_head<DBDF::volume>},
    {"VABNOT", 35, [](const Shipment& shipment) { return of_head<DBDF::remarks>(shipment).substr(0, 35); }},
    {"VABNT2", 25,
        [](const Shipment& shipment) {
            // Goes on where VABNOT stops. Filled up first, because substr(35) would throw on
            // remarks shorter than that; the column's width then keeps characters 36 to 60.
            std::string remarks = of_head<DBDF::remarks>(shipment);
            remarks.resize(DBDF::remarks.length, ' ');
            return remarks.substr(35);
        }},
    {"VABDCR", 8,
        [](const Shipment& shipment) { return Kt2DateToAAAAMMGG(shipment.head[DBDF::delivered_on]); }},
    {"VABTCR", 1, always<' '>},
    {"VABIAS", 0, [](const Shipment& shipment) { return shipment.taxable.text(); }},
    {"VABVAS", 3, always<'E', 'U', 'R'>},
    {"VABNRC", 0, [](const Shipment& shipment) { return contact_or_blank(shipment, DBCF::CFrn); }},
    {"VABTRC", 0, [](const Shipment& shipment) { return contact_or_blank(shipment, DBCF::CFrt); }},
    {"VABCBO", 1, always<'1'>},
    {"VABCTR", 3, always<'0', '0', '0'>},
    {"VABCCM", 7, agreed<sender_code>},
    {"VABLNP", 3, agreed<depot>},
};

// Without names, as this layout writes no line of headings: a column is known by its place alone.
static constexpr CourierColumn plain_columns[] = {
    {"", 80, part<&Shipment::name>},
    {"", 40, part<&Shipment::address>},
    {"", 40, part<&Shipment::town>},
    {"", 2, part<&Shipment::province>},
    {"", 6, part<&Shipment::postcode>},
    {"", 0, number<DBDF::parcels>},
    {"", 40, of_head<DBDF::their_reference>},
    {"", 0, number<DBDF::number>},
    {"", 8, of_head<DBDF::weight>},
    {"", 0, cash},
};

// These lists must name each setting that an agreed<> column of their layout uses, or it would go
// out blank without a word.
static constexpr std::string_view of_named[] = {customer_code};
static constexpr std::string_view of_extended[] = {sender_code, depot};

// The option for names is asked first and wins if both are on. The choice is made anew at each
// call, for the file's name and for every document, so the options have to stay the same while a
// file is written.
static const Layout& layout()
{
    constexpr ProgramOption names_columns {configuration::more_variants, 0x4};
    static constexpr Layout named {"FNVAB_", named_columns, Quotes::around, true, of_named};
    static constexpr Layout extended {"VETTORE_", extended_columns, Quotes::none, true, of_extended};
    static constexpr Layout plain {"VETTORE_", plain_columns, Quotes::around, false};
    return is_on(names_columns) ? named : is_on(program_option::reseller) ? extended : plain;
}

// Settings are checked before a file is opened, so a refusal leaves none behind. The plain layout
// asks for none and always passes this check.
static Result write_documents(std::span<const Record<DBDF::Stored>> documents, SentFile& sent)
{
    FirmSettings settings(group);
    for (const std::string_view name : layout().agreed)
        settings.needed(name);
    sent.at = settings.missing();
    if (!sent.at.empty())
        return refusal::firm_setting_missing;
    OutFile file(VETTORI_open_DF_file());
    if (const Result opened = file.go_on(); !opened.ok())
        return opened;
    // Counts from 1, which brings the headings before the first document, and ends as the number
    // told to the user. With no documents not even the headings are written.
    int sequence = 0;
    for (const auto& document : documents)
        VETTORI_write_DF_file(file, document, ++sequence);
    sent.path = file.path();
    sent.said = MGetString(text_id::RPCO, {FAGetFileName(file.path()), std::to_string(sequence)});
    return file.commit();
}

// The outcome is told here, good or bad, so a caller needn't tell it again.
Result write_courier_file(std::span<const Record<DBDF::Stored>> documents)
{
    SentFile sent;
    const Result written = write_documents(documents, sent);
    tell_sent(text_id::RPCF, written, sent);
    return written;
}

}

// Only composes the path; the caller opens it. The name holds the present time, so a second call
// may give another file. Day and month have two digits each: the 5th of March begins with 0503.
std::string VETTORI_open_DF_file()
{
    using namespace norvo;
    const Kt2DateTime now = moment_now();
    const CalendarDate date = calendar_date(now.day);
    return FAResolveFileSpec(zrt_udp.company_file)
        + formatted("%s%02d%02d%d_%#+T.CSV", layout().file, date.day, date.month, date.year, now.time);
}

void VETTORI_write_DF_field(norvo::OutFile& file, std::string_view text, std::size_t length,
    norvo::FieldEnd end, norvo::Quotes quotes)
{
    const bool is_quoted = quotes == norvo::Quotes::around;
    std::string field(text);
    // The width applies to the bare text: quotes around it come on top. The replacements below
    // swap one character for another and so keep it.
    if (length)
        field.resize(length, ' ');
    std::ranges::replace(field, '"', '\'');
    // Without quotes a semicolon in the text would start a new column. Within them it can stay,
    // while a double quote would end the field early and is replaced in either case.
    if (!is_quoted)
        std::ranges::replace(field, ';', ',');
    file.write(is_quoted ? '"' + field + '"' : field);
    file.write(end == norvo::FieldEnd::of_line ? "\r\n" : ";");
}

void VETTORI_write_DF_file(norvo::OutFile& file, norvo::DocumentHead document, int sequence)
{
    using namespace norvo;
    const Layout& wanted = layout();
    const auto write_line = [&](const auto& text) {
        // Has to go by reference: the last column is recognised by its address, which a copy
        // wouldn't share.
        for (const CourierColumn& column : wanted.columns)
            text(column, &column == &wanted.columns.back() ? FieldEnd::of_line : FieldEnd::of_field);
    };
    if (sequence == 1 && wanted.has_names)
        write_line([&](const CourierColumn& column, FieldEnd end) {
            // Width 0, not the column's own, which would cut the heading VABPRD to "VA".
            VETTORI_write_DF_field(file, column.name, 0, end, wanted.quotes);
        });
    // Made once for the whole line, so the card is looked up and the amounts converted a single
    // time for all columns.
    const Shipment shipment(document);
    write_line([&](const CourierColumn& column, FieldEnd end) {
        VETTORI_write_DF_field(file, column.text(shipment), column.width, end, wanted.quotes);
    });
}
