/*
 * Turns a supplier's list of delivered pieces into delivery notes, and rewrites such a list with
 * tabs. Both layouts are read into the same DeliveredPiece, so the search that follows doesn't
 * depend on them. For each piece find_purchases looks for the purchase order through Purchases,
 * then find_goods adds the customer's order, the article and the serial to the line. Purchases
 * remembers its answers and needs its read() to succeed before the first find. The gathered notes
 * go to take_deliveries; the conversion is a path of its own that books nothing.
 */
#include "norvo/partners/deliveries/purchase_notes.h"

#include "common/deliveries.h"
#include "common/partners.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "kt4/files/path.h"
#include "kt4/windows/file_box.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/distributor/records.h"
#include "norvo/partners/references.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/session/text_lines.h"

#include <algorithm>

namespace norvo::distributor {

using rules::Dec;

// ---- The file

namespace piece {
// The columns read here end at 350, but the converter pads its records to this full length.
static constexpr std::size_t length = 675;
static constexpr Column order = letters(48, 6);
static constexpr Column row = letters(54, 5);
static constexpr Column article = letters(194, 15);
static constexpr Column note = letters(215, 6);
static constexpr Column date = digits(221, 8);
static constexpr Column serial = letters(239, 20);
static constexpr Column document = letters(340, 6);
static constexpr Column prefix = letters(346, 4);
static_assert(well_formed({order, row, article, note, date, serial, document, prefix}, length));
}

// A date that can't be read becomes day 0, which find_purchases later refuses as broken.
static DeliveredPiece fixed_piece(std::string_view line)
{
    const std::string own = in_places(line, piece::length);
    const fixed::Fields record(own);
    const std::string note = record.text(piece::note);
    return {.order = record.text(piece::order),
        .row = record.text(piece::row),
        .article = record.text(piece::article),
        .note = note,
        .date = record.day(piece::date).value_or(DayNumber {0}),
        .document = record.text(piece::document),
        .shipment = record.text(piece::prefix) + note,
        .serial = record.text(piece::serial)};
}

// Each call takes the next field off the line, so the order of the calls is the layout. A field
// that isn't needed must still be taken, as the one of 40 letters is, or all later ones shift.
static DeliveredPiece piece_with_tabs(std::string_view line)
{
    constexpr std::size_t letters_of_note = 6;
    DeliveredPiece piece;
    const std::string note = next_field_within(line, 20);
    // Keeps the last six letters, as wide as the fixed layout's note: "0000123456" becomes
    // "123456", and a shorter one stays whole.
    piece.note = note.substr(note.size() - std::min(note.size(), letters_of_note));
    const std::string date = next_field_within(line, 8);
    piece.date = fixed::Fields(date).day(digits(0, 8)).value_or(DayNumber {0});
    piece.document = next_field_within(line, 6);
    piece.order = next_field_within(line, 6);
    next_field_within(line, 40);
    piece.row = next_field_within(line, 5);
    piece.article = next_field_within(line, 16).substr(0, piece::article.width);
    piece.serial = next_field_within(line, 30).substr(0, piece::serial.width);
    // This layout has no prefix column, so the prefix is made from the third and fourth letters of
    // the date: "20240305" and note "123456" give "24TD123456". A date that is too short adds
    // less, or nothing, instead of failing.
    piece.shipment = date.substr(std::min<std::size_t>(2, date.size()), 2) + "TD" + piece.note;
    return piece;
}

std::vector<DeliveredPiece> read_pieces(std::string_view file, Layout layout)
{
    return read_lines(file, layout == Layout::fixed ? fixed_piece : piece_with_tabs);
}

// ---- The orders behind it

namespace {

// His numbers come again every year, and contracts may count theirs alike: of the purchases with one, that
// which is open at that day and has the note's goods.
struct Purchase {
    Filed<DBAQ::Stored> order;                // blank without one
    // Gathered from the confirmed purchases with the number, also from those that weren't chosen.
    std::set<std::int32_t> customers_orders;  // of all that have the number
    // That of the chosen purchase alone; 0 if it is linked to none.
    std::int32_t customers_order = 0;
};

// Chooses the purchase that a number means and remembers it. It holds references to the pieces and
// the goods, so both must outlive it.
class Purchases {
public:
    Purchases(const std::vector<DeliveredPiece>& pieces, const AgreedGoods& goods)
        : pieces(pieces)
        , goods(goods)
    {
    }

    Result read() { return links.read(); }

    // Pieces with the same number, date and note share one search. Number 0 isn't looked up and
    // gives a blank purchase. The reference stays good while further ones are added, since a map
    // doesn't move its elements.
    const Purchase& find(std::int32_t number, const DeliveredPiece& piece)
    {
        const auto [place, is_new] = known.try_emplace({number, piece.date, piece.note});
        if (is_new && number != 0)
            look_up(number, piece, place->second);
        return place->second;
    }

private:
    // True as soon as one row of the order has this article with pieces still to come. The
    // supplier's code is first turned into the firm's article, as the rows hold the latter.
    bool has_open(const std::string& code, RecordView<DBAQ::Stored> order) const
    {
        const auto article = goods.find(code, order);
        for (const auto& row : scan(Buying::rows_by_head(order[DBAQ::internal_number])))
            if (row[DBRA::article] == article[DBMG::MGCD] && rules::open_pieces<Buying>(row).sign() > 0)
                return true;
        return false;
    }

    void look_up(std::int32_t number, const DeliveredPiece& piece, Purchase& found) const
    {
        // A set, so that three pieces of one article count once when candidates are compared.
        std::set<std::string> articles;
        for (const DeliveredPiece& one : pieces)
            if (one.note == piece.note && one.date == piece.date && one.order == piece.order)
                articles.insert(one.article);
        // Compared from left to right: not fully evaded, covered by the agreement, not later than
        // the note, articles still open, and last the date. An older order with three open
        // articles thus beats a newer one with two. Nothing ranks below this start, so any
        // confirmed order can be chosen, even a poor fit, if there is no better.
        std::tuple best {false, false, false, std::ptrdiff_t {0}, DayNumber {0}};
        for (const auto& order : scan(DBAQ::by_number(number))) {
            if (!order[DBAQ::confirmed])
                continue;
            Filed<DBOR::Stored> sold;
            const bool has_customer = links.get_ordata_from_orf2(order.id, sold) > 0;
            // Done before the comparison, so that customers' orders behind losing candidates are
            // gathered too.
            if (has_customer)
                found.customers_orders.insert(sold.id);
            const DayNumber date = order[DBAQ::date];
            const std::tuple fit {!order[DBAQ::fully_evaded], goods.serves(order), date <= piece.date,
                std::ranges::count_if(articles, [&](const auto& code) { return has_open(code, order); }),
                date};
            // Only a worse fit is passed over; between equals the one scanned last wins.
            if (fit < best)
                continue;
            best = fit;
            found.order = order;
            // Set to 0 without a link, or the customer's order of an earlier candidate would
            // remain.
            found.customers_order = has_customer ? sold.id : 0;
        }
    }

    const std::vector<DeliveredPiece>& pieces;
    const AgreedGoods& goods;
    LinkedOrders links;
    std::map<std::tuple<std::int32_t, DayNumber, std::string>, Purchase> known;
};

}

// Fills the line step by step and stops at the first fault. What was set before stays: a line
// whose article isn't found still has its purchase and its customer's order.
static void find_goods(
    const DeliveredPiece& piece, const Purchase& purchase, const AgreedGoods& goods, DeliveredLine& line)
{
    const auto refuse = [&](std::string why) { line.faults.push_back(line.said() + std::move(why)); };
    line.purchase = purchase.order.id;
    if (!goods.serves(purchase.order))
        return refuse(MGetString(text_id::DLNF));
    line.order = purchase.customers_order;
    if (line.order == 0)
        return refuse("err = 0 - ORDINE CLIENTE NON TROVATO IN VELTO");
    const auto article = goods.find(piece.article, purchase.order);
    if (!article)
        return refuse(
            formatted("num_riga_aq %s - cod_art %.15s NON TROVATO IN VELTO", piece.row, piece.article));
    line.article = article[DBMG::MGCD];
    // Articles with lots need a serial; for the others a serial in the file is left out of the
    // line.
    if (article[DBMG::has_lots] && piece.serial.empty())
        return refuse(formatted("num_riga_aq %s - cod_art %.15s ", piece.row, piece.article)
            + MGetString(text_id::DLNM));
    if (article[DBMG::has_lots])
        line.serials = {piece.serial};
}

// Fails only if the linked orders can't be read, and then leaves the file untouched. Trouble with
// a single piece is noted in the file and the rest goes on.
Result find_purchases(const std::vector<DeliveredPiece>& pieces, const AgreedGoods& goods, DeliveryFile& file)
{
    Purchases purchases(pieces, goods);
    if (const Result read = purchases.read(); !read.ok())
        return read;
    std::string before;
    for (const DeliveredPiece& piece : pieces) {
        // The code must be alone or followed by two blanks; "RAEE 1" is treated as goods.
        const bool is_levy = piece.article == "RAEE" || piece.article.starts_with("RAEE  ");
        // The code before is replaced for every piece, also for one that is skipped below. Of
        // three equal accessories in a row the second and third are surplus; with a levy between
        // two of them, neither is.
        const bool is_repeated = piece.article == std::exchange(before, piece.article);
        const bool is_surplus = is_repeated && goods.is_accessory(piece.article);
        if (is_levy)
            continue;
        const auto note_number = number_in(piece.note);
        const std::int32_t document = number_in(piece.document).value_or(0);
        const auto order = number_in(piece.order);
        const auto row = number_in(piece.row);
        // Order 0 isn't refused here: it gets a blank purchase and is marked below as having none.
        if (note_number.value_or(0) == 0 || piece.date == 0 || !order || !row) {
            file.add_broken(piece.record, order);
            continue;
        }
        // The number is written anew, so "000123" and "123" of the same day fall into one note.
        DeliveryNote& note = file.note(std::to_string(*note_number), piece.date);
        // A piece without a document number doesn't wipe out what another has set.
        if (document != 0)
            note.number = document;
        const Purchase& purchase = purchases.find(*order, piece);
        note.orders.insert(purchase.customers_orders.begin(), purchase.customers_orders.end());
        DeliveredLine line {.record = formatted("num. rec %d - ddt %s", piece.record, piece.note),
            .order_number = *order,
            .order_text = piece.order,
            .row_text = piece.row};
        line.row = *row / row_step;
        line.pieces = Dec(1);
        line.is_surplus = is_surplus;
        // The order of the cases matters: without a document number nothing else is tried, and
        // goods are sought only in a purchase that isn't fully evaded. An evaded one is just
        // named, without a fault here.
        if (document == 0)
            line.faults.push_back(line.said() + MGetString(text_id::DLUR));
        else if (purchase.order.id == 0)
            line.purchase = -1;  // none has this number
        else if (!purchase.order[DBAQ::fully_evaded])
            find_goods(piece, purchase, goods, line);
        else
            line.purchase = purchase.order.id;
        const auto is_named = [&](const NamedShipment& shipment) { return shipment.order == line.order; };
        // Each customer's order gets one shipment per note, named after its first piece. A line
        // refused for its article counts too, since its order was already set.
        if (line.order != 0 && std::ranges::none_of(note.shipments, is_named))
            note.shipments.push_back({line.order, document, year_of(piece.date), piece.shipment,
                line.record + formatted(" ordine %d (%s)", *order, piece.order)});
        note.lines.push_back(std::move(line));
    }
    // Needs a second pass, as the document numbers are complete only after the last piece. Two
    // notes with number 120 on the same day are both marked.
    std::map<std::pair<std::int32_t, DayNumber>, int> notes;
    for (const DeliveryNote& note : file.notes)
        ++notes[{note.number, note.date}];
    for (DeliveryNote& note : file.notes)
        note.shares_number = notes[{note.number, note.date}] > 1;
    return 0;
}

static Code code_of(Layout layout)
{
    return layout == Layout::fixed ? id("ISDT") : id("IDTD");
}

}

using namespace norvo;

// Ends silently if no file is chosen. If the linked orders can't be read, that is told and nothing
// is taken.
void import_kolbrand_ddt(distributor::Layout layout)
{
    const FileSpec path = WPU_GetFileBox({{id("TEXT"), "Text File", "txt"}}, MGetString(text_id::EDOF));
    std::string content;
    if (path.empty() || !tell_failure(read_text(path, content), MGetString(text_id::DLNO)).ok())
        return;
    const distributor::AgreedGoods goods;
    const auto pieces = distributor::read_pieces(content, layout);
    DeliveryFile file;
    const Result found = distributor::find_purchases(pieces, goods, file);
    if (tell_failure(found, MGetString(text_id::DLNO)).ok())
        ignore(take_deliveries(file, distributor::PurchaseCustoms(goods), distributor::code_of(layout),
                   MGetString(text_id::DLTI), std::array {std::string(path)}),
            "it has been told");
}

// ---- From one layout to the other

namespace {

struct Slice {
    std::size_t place, width;
};

// Places count from 0 and rise without overlap. Letter 214, letters 619 to 621 and all from 647 on
// belong to no slice and are lost in the conversion. The four letters of piece::prefix become two
// fields.
constexpr Slice slices[] = {{0, 6}, {6, 6}, {12, 30}, {42, 6}, {48, 6}, {54, 5}, {59, 5}, {64, 130},
    {194, 15}, {209, 5}, {215, 6}, {221, 8}, {229, 5}, {234, 5}, {239, 20}, {259, 1}, {260, 14}, {274, 6},
    {280, 30}, {310, 30}, {340, 6}, {346, 2}, {348, 2}, {350, 5}, {355, 1}, {356, 35}, {391, 13}, {404, 13},
    {417, 13}, {430, 2}, {432, 2}, {434, 35}, {469, 35}, {504, 25}, {529, 2}, {531, 9}, {540, 2}, {542, 2},
    {544, 6}, {550, 8}, {558, 35}, {593, 9}, {602, 7}, {609, 10}, {622, 25}};

}

void convert_ddt_kolbrand()
{
    const FileSpec path = WPU_GetFileBox({{id("TEXT"), "Text File", "txt"}}, MGetString(text_id::DLCO));
    std::string content;
    const std::string what = MGetString(text_id::DLCN);
    if (path.empty() || !tell_failure(read_text_as_written(path, content), what).ok())
        return;
    OutFile file(FAResolveFileSpec(zrt_udp.company_file) + "kolbrand_ddt_out.txt");
    if (!tell_failure(file.go_on(), what).ok())
        return;
    const auto lines = lines_in(content);
    PleaseWait wait("convert_ddt_kolbrand...", static_cast<std::int32_t>(lines.size()));
    for (const std::string_view line : lines) {
        std::string record = in_places(line, distributor::piece::length);
        // Must come before the padding, or every short line would seem to have been converted.
        const bool was_utf8 = record != line;
        // Without the padding, substr would throw for a slice that begins beyond the end of a
        // short line.
        record.resize(distributor::piece::length, ' ');
        std::string converted;
        for (const Slice& slice : slices)
            add_to_list(converted, record.substr(slice.place, slice.width), "\t");
        // A line that came as UTF-8 goes out as UTF-8, any other as it was; this is decided line
        // by line.
        file.write((was_utf8 ? to_utf8(converted) : converted) + "\r");
        wait.step();
    }
    // The path is told only once the file has really been completed.
    if (tell_failure(file.commit(), what).ok())
        say_outcome(MGetString(text_id::CSOK, {file.path()}));
}
