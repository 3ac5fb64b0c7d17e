/*
 * Turns the warehouse operator's fixed-width answers into delivery notes and hands them over to be
 * booked. The text goes line by line through take_record, which gathers lines of the same note in
 * a DeliveryFile; take_deliveries then gets that file together with the customs for its kind of
 * movement. Whether goods were shipped or received is decided once, at the entry, and from there
 * on selects the columns, the meaning of the numbers and the closing line. A bad record doesn't
 * stop the reading: it is kept as broken, or as a line with a fault.
 */
#include "norvo/partners/deliveries/operator_returns.h"

#include "common/deliveries.h"
#include "common/partners.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "kt4/windows/file_box.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/deliveries/operator_records.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo::logistics {

using rules::Dec;

// ---- The file

static std::string with_comma(const fixed::Fields& record, const Column (&parts)[2])
{
    // A blank first part makes the whole blank, whatever the second holds, and transport_of takes
    // that as nothing said. "12" and "500" give "12,500".
    const std::string whole = record.text(parts[0]);
    return whole.empty() ? "" : whole + "," + record.text(parts[1]);
}

// How he packed it. What he leaves blank stays as the order has it.
static auto transport_of(const fixed::Fields& record)
{
    // Everything is read now and kept by value in the closure, because the record is gone by the
    // time the note's document is completed. A missing or unreadable number of parcels becomes 0,
    // which leaves the order's own.
    const auto parcels = record.number(returned::parcels);
    return [weight = with_comma(record, returned::weight), volume = with_comma(record, returned::volume),
               parcels = parcels ? std::atoi(parcels->text().c_str()) : 0](RecordRef<DBDF::Stored> head) {
        // This is the day on which the closure runs, not the shipment date in the record.
        head.set(DBDF::departure_date, today());
        if (!weight.empty())
            head.set(DBDF::weight, weight);
        if (!volume.empty())
            head.set(DBDF::volume, volume);
        // The column has seven digits, but no more than 32767 is stored: 40000 parcels become
        // 32767.
        if (parcels > 0)
            head.set(DBDF::parcels, std::min(parcels, 32767));
    };
}

// A record ends in one of three ways: as broken, as a line of a real note, or, if nothing moved,
// as a line of a note without number or date that is kept for its order.
static void take_record(std::string_view text, int number, Moved moved, DeliveryFile& file)
{
    const fixed::Fields record(text);
    const bool leaves = moved == Moved::shipped;
    const std::string reference = record.text(returned::note);
    const auto order = number_in(record.text(returned::order));
    // Only shipments need a number here. A receipt's reference stays text and its note gets number
    // 0.
    const auto note_number = leaves ? number_in(reference) : 0;
    const auto date = record.day(leaves ? returned::shipment_date : returned::receipt_date);
    const auto quantity = record.number(returned::quantity);
    // A line of 1028 letters is still whole; one letter less and the quantity can't be trusted to
    // be complete.
    const bool is_cut = text.size() < returned::quantity.place + returned::quantity.width;
    const bool is_numbered
        = !reference.empty() && note_number && (!leaves || *note_number != 0) && date.value_or(0) != 0;
    // He numbers what he ships himself; suppliers' goods may come without a paper.
    const bool has_moved = is_cut || !quantity || quantity->sign() != 0;
    // A cut or unreadable quantity counts as moved, so it can't pass for a zero. A shipment of 5
    // pieces without a note number is therefore broken, while one of 0 pieces goes on. A receipt
    // may lack the reference, but not the date.
    const bool has_note = is_numbered || (!leaves && has_moved && date && !is_cut);
    if (!order || (!has_note && has_moved))
        return file.add_broken(number, order);

    // Goods that he hadn't have no note either: they are told by themselves, apart from what came without.
    DeliveryNote& note = has_note ? file.note(reference, *date, *order) : file.note("", 0, -*order);
    // Only the first line of a note sets what holds for all of it. One order is enough for a
    // shipment, since the note was asked for by its order too.
    if (note.lines.empty()) {
        note.number = has_note ? *note_number : 0;
        if (leaves) {
            note.orders = {*order};
            note.complete_document = transport_of(record);
        } else {
            note.entered = today();
        }
    }
    const std::string order_text = record.text(returned::order);
    constexpr std::size_t letters_of_receipt = 10;
    DeliveredLine line {.record = leaves ? formatted("num. rec %d - ddt %-10.10s", number, reference)
                                         : formatted("num. rec %d -", number),
        .order_number = *order,
        .order_text = leaves ? order_text : order_text.substr(0, letters_of_receipt)};
    (leaves ? line.order : line.purchase) = *order;
    const auto row = record.number(returned::row);
    // The line stays in its note with a fault instead of being dropped, so it still counts among
    // the note's rows.
    if (!row || !quantity || is_cut)
        line.faults.push_back(line.said() + MGetString(text_id::DLUR));
    const int named = row ? std::atoi(row->text().c_str()) : 0;
    constexpr int he_counts_by = 10;
    // Shipped rows come in tens, so 30 is row 3; received rows are taken as they are. Without a
    // readable row this is 0, and the fault above tells of it.
    line.row = leaves ? named / he_counts_by : named;
    line.article = record.text(returned::article);
    // Surplus decimals are cut, not rounded: with two decimals 2.567 becomes 2.56.
    line.pieces = quantity.value_or(Dec()).at(rules::settings().quantity_decimals, Rounding::cut);
    note.lines.push_back(std::move(line));
}

DeliveryFile read_notes(std::string_view text, Moved moved)
{
    DeliveryFile file;
    int number = 0;
    for (const std::string_view line : lines_in(text)) {
        // Blank lines are counted though they are skipped, so the number in a message is the
        // line's place in the file.
        ++number;
        if (!trim(line).empty())
            take_record(in_places(line, order_length), number, moved, file);
    }
    return file;
}

// ---- What he does in his own way

namespace {

constexpr std::size_t letters_of_code = returned::article.width;

// What is particular to shipments. The closing line counts all the note's lines, faulty ones
// included, and changes its frame and wording as soon as there is one error.
class Shipments final : public DeliveryCustoms {
public:
    bool tells_evaded_rows() const override { return false; }
    std::size_t code_length() const override { return letters_of_code; }
    bool ends_at_missing_row() const override { return true; }
    std::string closing(const DeliveryNote& note, const MatchedNote& matched) const override
    {
        return chiudi_ddt_zqx(note, matched);
    }

private:
    static std::string chiudi_ddt_zqx(const DeliveryNote& note, const MatchedNote& matched)
    {
        const int rows = static_cast<int>(note.lines.size());
        return matched.errors == 0
            ? formatted("############# fine lista %d (%d) - totale %d righe - tutto OK #############",
                note.number, 0, rows)
            : formatted("************* fine lista %d (%d) - ERRORI = %d - totale %d righe *************",
                note.number, 0, matched.errors, rows);
    }
};

// What is particular to receipts. The closing line names no note, because a receipt's number is 0.
class Receipts final : public DeliveryCustoms {
public:
    std::string_view row_name() const override { return "num_riga_aq"; }
    std::string_view nothing_moved() const override { return "QTA CARICO = ZERO"; }
    bool tells_evaded_rows() const override { return false; }
    std::size_t code_length() const override { return letters_of_code; }
    bool ends_at_missing_row() const override { return true; }
    std::string closing(const DeliveryNote& note, const MatchedNote& matched) const override
    {
        return chiudi_carichi_zqx(note, matched);
    }

private:
    static std::string chiudi_carichi_zqx(const DeliveryNote& note, const MatchedNote& matched)
    {
        const int lines = static_cast<int>(note.lines.size());
        return matched.errors == 0
            ? formatted("############# fine carico - totale %d recs - tutto OK #############", lines)
            : formatted("************* fine carico - ERRORI = %d - totale %d recs *************",
                matched.errors, lines);
    }
};

}

std::unique_ptr<DeliveryCustoms> customs_of(Moved moved)
{
    if (moved == Moved::shipped)
        return std::make_unique<Shipments>();
    return std::make_unique<Receipts>();
}

// A failed reading is told here and also returned, so callers needn't show it again.
static Result import(const std::string& path, Moved moved)
{
    std::string content;
    const Result read = read_text(path, content);
    if (!tell_failure(read, MGetString(text_id::DLNO)).ok())
        return read;
    const DeliveryFile file = read_notes(content, moved);
    // The customs are a temporary that lives until this call returns.
    return take_deliveries(file, *customs_of(moved), id("ZQIN"),
        MGetString(moved == Moved::shipped ? text_id::DLTI : text_id::DLTR), std::array {path});
}

}

using namespace norvo;

Result zqx_import_consegne(const std::string& file)
{
    return logistics::import(file, logistics::Moved::shipped);
}

Result zqx_import_carichi(const std::string& file)
{
    return logistics::import(file, logistics::Moved::received);
}

// Names beginning with "setr" are receipts, those with "sutr" shipments. The letters must be all
// small or all capital: "Setr" gets the message at the end.
void zqx_open_quarvel()
{
    const FileSpec file = WPU_GetFileBox({{id("TEXT"), "Text File", "txt"}}, MGetString(text_id::EDOF));
    const std::string name = FAGetFileName(file);
    if (file.empty())
        return;
    if (name.starts_with("setr") || name.starts_with("SETR"))
        ignore(zqx_import_carichi(file), "it has been told");
    else if (name.starts_with("sutr") || name.starts_with("SUTR"))
        ignore(zqx_import_consegne(file), "it has been told");
    else
        say_outcome(MGetString(text_id::OPFN));
}
