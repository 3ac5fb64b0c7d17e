/*
 * Turns a distributor's file of delivered rows, and the file of serial numbers beside it, into
 * delivery notes to be matched with customers' orders. The layout, fixed places or fields with
 * tabs, is chosen at the entry and handed down, for it decides how lines are read, how the second
 * file is named and which key finds a serial number. Both files are read before find_orders runs,
 * since it takes numbers out of SerialNumbers while it builds the lines. An unknown article or too
 * few serial numbers stay on the line as faults, and the result goes on to take_deliveries.
 */
#include "norvo/partners/deliveries/customer_notes.h"

#include "common/deliveries.h"
#include "common/partners.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "kt4/windows/file_box.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/distributor/records.h"
#include "norvo/partners/distributor/settings.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/session/text_lines.h"
#include "records/TBTD.h"

#include <algorithm>

namespace norvo::distributor {

using rules::Dec;

static constexpr std::size_t code_width = DBMG::MGCD.length;

// ---- The notes

namespace delivered {
// Places count from 0: the quantity fills 170 to 177 of a line of 196.
static constexpr std::size_t length = 196;
static constexpr Column order = letters(15, 10);
static constexpr Column shipment = letters(55, 10);
static constexpr Column date = digits(65, 8);
static constexpr Column note = letters(76, 10);
static constexpr Column row = letters(122, 4);
static constexpr Column article = letters(135, 15);
static constexpr Column quantity = digits(170, 8);
static_assert(well_formed({order, shipment, date, note, row, article, quantity}, length));
}

static DeliveredRow fixed_row(std::string_view line)
{
    const std::string own = in_places(line, delivered::length);
    const fixed::Fields record(own);
    // A line that ends before place 170 has no digit of the quantity. It gets none at all, which
    // find_orders reports as a fault, so that a cut line isn't taken for one of 0 pieces.
    const bool is_cut = own.size() < delivered::quantity.place + 1;
    return {.order = record.text(delivered::order),
        .row = record.text(delivered::row),
        .article = record.text(delivered::article),
        .note = record.text(delivered::note),
        .date = record.day(delivered::date).value_or(DayNumber {0}),
        .shipment = record.text(delivered::shipment),
        .quantity = is_cut ? std::nullopt : record.number(delivered::quantity)};
}

// The fields are taken off the front of the line one after the other, so these calls must stay in
// the order of the file, and the three that nobody needs must be read too.
static DeliveredRow row_with_tabs(std::string_view line)
{
    DeliveredRow row;
    for (const std::size_t unused : {3, 4, 4})
        next_field_within(line, unused);
    row.order = next_field_within(line, 10);
    row.row = next_field_within(line, 5);
    const std::string date = next_field_within(line, 8);
    // An unreadable date becomes 0, by which find_orders knows a broken row.
    row.date = fixed::Fields(date).day(digits(0, 8)).value_or(DayNumber {0});
    row.note = next_field_within(line, 10);
    row.shipment = next_field_within(line, 20);
    row.article = next_field_within(line, code_width);
    const std::string quantity = next_field_within(line, 10);
    row.quantity = fixed::Fields(quantity).number(digits(0, 10));
    return row;
}

std::vector<DeliveredRow> read_rows(std::string_view file, Layout layout)
{
    auto rows = read_lines(file, layout == Layout::fixed ? fixed_row : row_with_tabs);
    for (DeliveredRow& row : rows)
        if (row.shipment.empty())
            row.shipment = "N/D";
    return rows;
}

// ---- Serial numbers

namespace {

struct Serial {
    std::string order_or_note, article, number;
};

}

// Here the first key is the order; the field of 5 between it and the article is passed over.
static Serial adm_read_next_matricola(std::string_view line)
{
    for (const std::size_t unused : {3, 4, 4})
        next_field_within(line, unused);
    Serial serial {.order_or_note = next_field_within(line, 10), .article = {}, .number = {}};
    next_field_within(line, 5);
    serial.article = next_field_within(line, code_width);
    serial.number = next_field_within(line, 30);
    return serial;
}

// Here the first key, at place 36, is the note. take_serials must ask with the same one.
static Serial cdep_read_next_matricola(std::string_view line)
{
    constexpr std::size_t length = 97;
    const std::string own = in_places(line, length);
    const fixed::Fields record(own);
    return {record.text(letters(36, 10)), record.text(letters(52, 15)), record.text(letters(67, 30))};
}

void SerialNumbers::read(std::string_view file, Layout layout)
{
    for (const std::string_view line : lines_in(file)) {
        Serial serial
            = layout == Layout::tabs ? adm_read_next_matricola(line) : cdep_read_next_matricola(line);
        // The article is put in capitals here and in get_matricola, so that both files may write
        // it differently; the order or note must agree to the letter. Equal numbers aren't merged:
        // one that is listed twice goes out twice.
        if (!serial.number.empty())
            serials[{std::move(serial.order_or_note), utf8_to_capitals(serial.article)}].push_back(
                std::move(serial.number));
    }
}

std::string SerialNumbers::get_matricola(std::string_view order_or_note, std::string_view article)
{
    const auto found = serials.find({std::string(order_or_note), utf8_to_capitals(article)});
    // A queue that has been used up stays in the map, so a key that is found may still have
    // nothing to give.
    if (found == serials.end() || found->second.empty())
        return {};
    std::string number = std::move(found->second.front());
    found->second.pop_front();
    return number;
}

// With tabs the first 4 characters give way to "MATRICOLE_": "DDT_0321.txt" becomes
// "MATRICOLE_0321.txt". In the fixed layout the last 17 are dropped: of a name of 30 characters
// the first 13 stay, and with the suffix "A1" they are followed by "MATCTOA1.A1.txt". Only the
// fixed layout can give an empty name.
std::string serials_file(std::string_view notes_file, Layout layout, std::string_view suffix)
{
    constexpr std::size_t prefix = 4;
    constexpr std::size_t ending = 17;
    // substr throws when it starts behind the end, hence the smaller of the two for names under 4
    // characters.
    if (layout == Layout::tabs)
        return "MATRICOLE_" + std::string(notes_file.substr(std::min(prefix, notes_file.size())));
    if (notes_file.size() < ending)
        return {};
    return formatted("%sMATCTO%s.%s.txt", notes_file.substr(0, notes_file.size() - ending), suffix, suffix);
}

// ---- The orders

// His code, or ours as the file with tabs has it.
static Found<DBMG::Stored> find_article(const std::string& code, Layout layout, std::int32_t order)
{
    if (code.empty())
        return {{}, database::code::key_not_found};
    // In the fixed layout the service code goes first and the alternative code is the second try;
    // with tabs only the alternative code counts.
    if (layout == Layout::fixed)
        if (const auto article = ordered_article<Selling>(as_on_file(DBMG::by_service_code, code), order))
            return article;
    return ordered_article<Selling>(as_on_file(DBMG::by_alternative_code, code), order);
}

static void take_serials(const DeliveredRow& row, Layout layout, SerialNumbers& serials, DeliveredLine& line)
{
    const std::string& first_key = layout == Layout::tabs ? row.order : row.note;
    // Reading stops at the first character that is no digit, so a fraction of a piece asks for no
    // serial number. With 0 pieces or fewer the loop doesn't run.
    const int pieces = std::atoi(line.pieces.text().c_str());
    for (int i = 0; i < pieces; ++i) {
        const std::string serial = serials.get_matricola(first_key, row.article);
        // With 3 pieces and 2 numbers left, the line keeps both and gets one fault for the third.
        // They aren't put back, so a later line can't have them.
        if (serial.empty()) {
            line.faults.push_back(" " + line.record
                + formatted(" codart %15.15s ordine %d (%s) - get_matricola err = %d", row.article,
                    line.order_number, line.order_text, -1));
            return;
        }
        line.serials.push_back(serial);
    }
}

// Known notes take their serial numbers too: they aren't for those that follow.
DeliveryFile find_orders(const std::vector<DeliveredRow>& rows, Layout layout, SerialNumbers& serials)
{
    DeliveryFile file;
    for (const DeliveredRow& row : rows) {
        const auto note_number = number_in(row.note);
        const auto order = number_in(row.order);
        const auto place = number_in(row.row);
        // A text without digits reads as 0, and only one too large for the type reads as nothing.
        // Such a row makes no line and takes no serial numbers; it is just counted as broken.
        if (note_number.value_or(0) == 0 || !order || row.date == 0) {
            file.add_broken(row.record, order);
            continue;
        }
        // The reference is written anew from the number, so "000321" and "321" of the same day are
        // one note.
        DeliveryNote& note = file.note(std::to_string(*note_number), row.date);
        note.number = *note_number;
        note.orders.insert(*order);
        DeliveredLine line {.record = formatted("num. rec %d - ddt %-10.10s", row.record, row.note),
            .order_number = *order,
            .order_text = row.order,
            .row_text = row.row};
        line.order = *order;
        // His row numbers go up by row_step; the quotient counts rows from 1, as Matching::take
        // does.
        line.row = place.value_or(0) / row_step;
        // The first branch has to catch a missing place, because the message of the second one
        // reads it.
        if (!place || !row.quantity) {
            line.faults.push_back(line.said() + MGetString(text_id::DLUR));
        } else if (const auto article = find_article(row.article, layout, *order); !article) {
            line.faults.push_back(line.said()
                + formatted("num_riga_or %d - cod_art %.15s NON TROVATO IN VELTO", *place, row.article));
        } else {
            line.article = article[DBMG::MGCD];
            line.pieces = row.quantity->at(rules::settings().quantity_decimals);
            if (article[DBMG::has_lots])
                take_serials(row, layout, serials, line);
        }
        // Only the last shipment is compared: rows of the orders 12, 12, 13 add two entries.
        const bool is_named = !note.shipments.empty() && note.shipments.back().order == *order;
        if (!is_named)
            note.shipments.push_back({*order, *note_number, year_of(row.date), row.shipment,
                line.record + formatted(" ordine %d (%s)", *order, row.order)});
        // A line with faults is kept as well, for it is what makes the match refuse its note.
        note.lines.push_back(std::move(line));
    }
    return file;
}

CustomerCustoms::CustomerCustoms(const AgreedGoods& goods, Layout layout)
    : DistributorCustoms(goods)
    , from_his_stock(layout == Layout::fixed && !sender().other_firm)
{
}

void CustomerCustoms::prepare_order(RecordRef<DBOR::Stored> order) const
{
    if (!from_his_stock)
        return;
    order.set(DBOR::from_deposit, "03");
    // Where the table lacks this type, the order keeps the one that it has.
    if (has_record(TBTD::by_code("55")))
        order.set(DBOR::evasion_type, "55");
}

static void import_notes(const std::string& path, const std::string& serials_path, Layout layout)
{
    std::string notes;
    std::string numbers;
    const std::string what = MGetString(text_id::DLNO);
    // Both files must be readable, or nothing is imported: without the numbers, articles with lots
    // would all end in faults.
    if (!tell_failure(read_text(path, notes), what).ok()
        || !tell_failure(
            read_text(serials_path, numbers), what + "\n" + MGetString(text_id::DLMS, {serials_path}))
                .ok())
        return;
    SerialNumbers serials;
    serials.read(numbers, layout);
    const AgreedGoods goods;
    const DeliveryFile file = find_orders(read_rows(notes, layout), layout, serials);
    ignore(take_deliveries(file, CustomerCustoms(goods, layout),
               layout == Layout::fixed ? id("IMLI") : id("IMAD"), MGetString(text_id::DLTI),
               std::array {path, serials_path}),
        "it has been told");
}

}

void import_ddt_only_ordcli(norvo::distributor::Layout layout)
{
    using namespace norvo;
    const FileSpec path = WPU_GetFileBox({{id("TEXT"), "Text File", "txt"}}, MGetString(text_id::EDOF));
    if (path.empty())
        return;
    FirmSettings agreed(distributor::group);
    const auto known = distributor::identity(agreed, distributor::sender(), distributor::Known::by_account);
    const std::string name = distributor::serials_file(FAGetFileName(path), layout, known.suffix);
    // A missing setting is told before an unknown name, since the name is made with the suffix
    // that comes from the settings. 0 lets the import go on.
    const Result refused = !agreed.missing().empty() ? refusal::firm_setting_missing
        : name.empty()                               ? refusal::serials_file_unknown
                                                     : 0;
    // The message names the setting that is missing, or else the file that was chosen.
    const std::string at = agreed.missing().empty() ? path : agreed.missing();
    if (tell_failure(refused, MGetString(text_id::DLNO) + "\n" + at).ok())
        distributor::import_notes(path, as_on_disk(FAResolveFileSpec(path) + name), layout);
}
