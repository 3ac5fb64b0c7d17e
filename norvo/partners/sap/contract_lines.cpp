/*
 * Turns an order row, a delivered serial or a customer into one tab-separated line and adds it to
 * a text that the caller holds. A value is known by its place in the line, so one that is missing
 * leaves an empty field instead of being dropped. The bank's and the office's order lines share
 * order_fields(), and each brings its own few values to it. Several values are cut from fixed
 * positions of remarks and references, so the positions here must match how those texts are filled
 * in.
 */
#include "norvo/partners/sap/contract_lines.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/tabbed_line.h"
#include "records/DBMG.h"
#include "rules/evasion.h"
#include "rules/settings.h"

namespace norvo::sap {

using tabbed::whole;
using Texts = std::vector<std::string>;

// Passed for orders, serials and consignees; add_new_serial() leaves the line end to the default
// of tabbed::line().
static constexpr std::string_view unix_end = "\n";

// Some letters of a text, counted from 1.
static std::string letters(const std::string& text, std::size_t from, std::size_t to)
{
    // Both ends count: 3 to 5 of "ABCDEFG" gives "CDE". The text needs at least from - 1 letters,
    // or substr throws; an end beyond the text merely gives fewer letters.
    return text.substr(from - 1, to - from + 1);
}

static void append(Texts& fields, Texts more)
{
    std::ranges::move(more, std::back_inserter(fields));
}

// ---- Orders

// A code stands before the remarks; '#' can end it early.
static std::string code_in_remarks(const std::string& remarks, std::size_t first)
{
    // The '#' is looked for after the first three letters, so a code is never shorter for its
    // sake. From 0, "ABCD#XY" gives "ABCD", but "AB#CDEF" gives "AB#CDE".
    constexpr std::size_t least = 3, most = 6;
    const std::size_t end = remarks.find('#', first + least);
    return remarks.substr(first, end == std::string::npos ? most : std::min(most, end - first));
}

static std::string state_of(OrderHead order, OrderRow row)
{
    // The delivered quantity decides first: with none, a date in the first advance doesn't matter.
    // Once something is delivered, that date separates the two other states.
    return row[DBRO::evaded].sign() == 0                    ? "Acquisito"
        : order[DBOR::advance[0]][DBOR::Advance::date] != 0 ? "Consegnato"
                                                            : "In Consegna";
}

// The year stands beside the number, but for those of the first two years.
static std::string delivery_reference(RecordView<DBOR::Advance::Stored> delivery)
{
    constexpr int first_of_second_year = 20000;
    const std::int32_t number = delivery[DBOR::Advance::number];
    // A suffix "08" with number 512 gives "2008_512". Without a suffix the number decides: 19999
    // gives "2006_19999" and 20000 gives "2007_20000".
    const std::string year = !delivery.blank(DBOR::Advance::suffix) ? "20" + delivery[DBOR::Advance::suffix]
        : number < first_of_second_year                             ? "2006"
                                                                    : "2007";
    return year + "_" + std::to_string(number);
}

namespace {

// What the two kinds of contract say differently.
struct OwnFields {
    // Letters 5 to 14 of the row's reference for the bank, the text from the third row for the
    // office.
    std::string after_row;
    std::string code;
    // Put before the alternative code when the article is found; without the article the whole
    // field stays empty, prefix included.
    std::string article_prefix;
};

}

static Texts order_fields(int counter, OrderHead order, OrderRow row, const OwnFields& own)
{
    using namespace DBOR;
    const auto delivery = order[advance[0]];
    const auto article = find_record(DBMG::by_code(row[DBRO::article]));
    const std::string reference = whole(row, DBRO::reference);
    const rules::RowUnit unit = rules::unit_of<rules::CustomerOrders>(row);
    // Turns a quantity in the row's unit into pieces, with the number of decimals from the
    // settings, so that ordered and delivered amounts can be compared.
    const auto pieces = [&](const rules::RowQuantity& quantity) {
        return unit.pieces_in(quantity).widened(rules::settings().quantity_decimals).text();
    };
    // The four empty fields hold their places; taking them out would shift all that follows.
    Texts fields {std::to_string(counter), "", "", "", "", std::to_string(order[internal_number]),
        std::to_string(row[DBRO::row]), own.after_row, letters(reference, 21, 25),
        Kt2DateToISO8601String(order[date])};
    // Remarks begin at the 8th letter here, as an 'S' and a code of six letters can fill the seven
    // before.
    append(fields,
        {whole(order, destination), whole(order, destination_name), whole(order, destination_more_name),
            whole(order, destination_address), whole(order, destination_town),
            whole(order, destination_postcode), whole(order, destination_province),
            whole(order, carrier_text), letters(whole(order, remarks), 8, 60), own.code,
            article ? own.article_prefix + whole(article, DBMG::alternative_code) : ""});
    append(fields,
        {whole(row, DBRO::article), whole(row, DBRO::description), pieces(row[DBRO::quantity]),
            pieces(row[DBRO::evaded]), Kt2DateToISO8601String(row[DBRO::delivery_date]),
            Kt2DateToISO8601String(delivery[Advance::date]),
            Kt2DateToISO8601String(order[advance[1]][Advance::date]), whole(order, delivery_text),
            state_of(order, row), delivery_reference(delivery)});
    return fields;
}

void OfficeTexts::take(OrderRow description)
{
    const std::string text = whole(description, DBRO::description);
    // The row's number alone tells which text it is. Descriptions in other rows are ignored, and
    // if row 2 or 3 is an article its text stays empty.
    if (description[DBRO::row] == 2)
        b = letters(text, 17, 40);
    else if (description[DBRO::row] == 3)
        a = letters(text, 11, 40);
}

// ---- Serial numbers

DeliveredSerial delivered_serial(const Record<DBOR::Stored>& order, OrderRow row,
    RecordView<DBRM::Stored> movement, RecordView<DBLO::Stored> lot, std::string_view alternative_code)
{
    const std::string reference = whole(order, DBOR::their_reference);
    DeliveredSerial serial;
    serial.serial = whole(lot, DBLO::lot);
    serial.description = whole(row, DBRO::description);
    serial.document = tabbed::wide(std::to_string(order[DBOR::advance[0]][DBOR::Advance::number]), 10);
    serial.date = movement[DBRM::date];
    serial.order = order;
    // Positions count from 0 here, unlike in letters(): the ten letters start at the 25th when the
    // reference begins with 'V', otherwise at the 19th. A reference too short for that makes
    // substr throw.
    serial.ordered_on = reference.substr(reference.starts_with('V') ? 24 : 18, 10);
    // The number that the export sorts by and compares with its counter of sent serials.
    serial.movement = movement[DBRM::head];
    serial.row = movement[DBRM::row];
    serial.alternative_code = alternative_code;
    return serial;
}

void add_serial(std::string& file, int counter, OrderRow row, const DeliveredSerial& serial)
{
    // Order number and row stand in the same places as in the order lines, so a serial can be
    // matched with its row.
    file += tabbed::line(
        {std::to_string(counter), "", "", "", "", std::to_string(row[DBRO::head]),
            std::to_string(row[DBRO::row]), serial.serial, Kt2DateToISO8601String(serial.date)},
        unix_end);
}

// The bank calls some printers by names of its own.
static std::string model_of(const DeliveredSerial& serial)
{
    // The trimmed first twelve letters of the alternative code name the setting: "AB12" looks for
    // "modello.AB12". With no code or no such setting, the row's description serves.
    constexpr std::size_t compared = 12;
    const std::string part(trim(std::string_view(serial.alternative_code).substr(0, compared)));
    const std::string own = part.empty() ? "" : FirmSettings("kpz").value("modello." + to_utf8(part));
    return own.empty() ? serial.description : from_utf8(own);
}

void add_new_serial(std::string& file, const DeliveredSerial& serial, Contract::Of contract)
{
    using namespace DBOR;
    const bool is_banks = contract == Contract::Of::bank;
    const auto& order = serial.order;
    // May find nobody; phone, name and the like then stay empty and the line keeps its length.
    const auto place = find_record(DBCF::by_code(order[destination]));
    const std::string company = FirmSettings(is_banks ? "kpz" : "muren").value("cliente");
    Texts fields {Kt2DateToISO8601String(serial.date), from_utf8(company), whole(order, destination_name),
        whole(order, destination_address), whole(order, destination_postcode), whole(order, destination_town),
        whole(order, destination_province), place ? whole(place, DBCF::CFte) : "",
        place ? whole(place, DBCF::CFrn) : ""};
    // The office's layout has this one field more, which moves the later ones by one.
    if (!is_banks)
        fields.push_back(place ? whole(place, DBCF::CFDE) : "");
    append(fields,
        {is_banks ? model_of(serial) : serial.description, serial.serial, serial.alternative_code,
            letters(whole(order, remarks), 2, 5), whole(order, their_reference)});
    file += tabbed::line(std::move(fields));
}

// ---- Consignees

static std::string reference_of(RecordView<DBCF::Stored> customer, char mark)
{
    // Skips the 'C' and the mark with which the code begins: "C%1234" gives "1234".
    if (mark == '%')
        return letters(whole(customer, DBCF::CFCD), 3, 6);
    const std::string_view reference = trim(customer.characters(DBCF::CFRI));
    // For '*' the first letter of the reference is dropped, and an empty one is left alone; other
    // marks keep it whole.
    return std::string(mark == '*' && !reference.empty() ? reference.substr(1) : reference);
}

void add_consignee(std::string& file, int counter, RecordView<DBCF::Stored> customer, char mark)
{
    using namespace DBCF;
    Texts fields {std::to_string(counter), "", "", "", "", whole(customer, CFCD),
        reference_of(customer, mark), whole(customer, CFDE), whole(customer, CFDX), whole(customer, CFin),
        whole(customer, CFcp), whole(customer, CFlo), whole(customer, CFpr), whole(customer, CF1a),
        whole(customer, CFte), whole(customer, CF1b)};
    // These two layouts have an empty field before the last one.
    if (mark == '%' || mark == '!')
        fields.emplace_back();
    fields.push_back(whole(customer, CF1c));
    file += tabbed::line(std::move(fields), unix_end);
}

}

void write_one_kpz_ordrow(
    std::string& file, int counter, norvo::sap::OrderHead order, norvo::sap::OrderRow row)
{
    using namespace norvo::sap;
    const std::string remarks = whole(order, DBOR::remarks);
    const std::size_t first = remarks.starts_with('S') ? 1 : 0;
    // After an 'S' the code may end early at '#': "S123#45" gives "123". Without the 'S' six
    // letters are taken as they stand, so "123#45" stays whole.
    const std::string code = first == 1 ? code_in_remarks(remarks, first) : letters(remarks, 1, 6);
    file += norvo::tabbed::line(
        order_fields(counter, order, row, {letters(whole(row, DBRO::reference), 5, 14), code, "00001000"}),
        unix_end);
}

void write_one_muren_ordrow(std::string& file, int counter, norvo::sap::OrderHead order,
    norvo::sap::OrderRow row, const std::string& text_a, const std::string& text_b)
{
    using namespace norvo::sap;
    Texts fields
        = order_fields(counter, order, row, {text_a, code_in_remarks(whole(order, DBOR::remarks), 0), ""});
    // The office's extra fields follow the shared ones, which keep the same places in both kinds
    // of line.
    append(
        fields, {Kt2DateToISO8601String(order[DBOR::review_date]), whole(order, DBOR::appearance), text_b});
    file += norvo::tabbed::line(std::move(fields), unix_end);
}
