/*
 * Matches one delivery note with the open rows of purchases and customers' orders, and prepares
 * the stock loads and the customer's document from what it finds. The match first asks whether the
 * note's movements are stored already and stops if so. Otherwise the lines use up the open pieces
 * in memory, and the rows they took are gathered in two lists, bought and sold. Errors are counted
 * along the way: the year is checked, the loads built and the document made, in this order, only
 * while there are none. Findings that aren't counted as errors are told without stopping anything.
 */
#include "norvo/partners/deliveries/delivery_note.h"

#include "common/deliveries.h"
#include "common/documents.h"
#include "common/errors-warehouse.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/sales/prepayments.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_records.h"
#include "norvo/session/session.h"
#include "norvo/session/text_lines.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "rules/article_prices.h"
#include "rules/due_dates.h"

#include <algorithm>
#include <charconv>
#include <map>

namespace norvo {

using rules::Dec;

// Nothing comes back only for a number beyond 32 bits, such as 2147483648. Text in which no number
// can be read gives 0, so callers that need a real number must test for 0 too.
std::optional<std::int32_t> number_in(std::string_view text)
{
    const std::string digits = string_copy_to_integer_cstring(text);
    std::int32_t number = 0;
    const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return read.ec == std::errc::result_out_of_range ? std::nullopt : std::optional(number);
}

DeliveryNote& DeliveryFile::note(std::string_view reference, DayNumber date, std::int32_t order)
{
    // The map holds the place in the list of notes. For a new key that is the size before the note
    // is added: the third note gets 2. The reference, day and order together make the key, so
    // equal numbers of different days stay apart.
    const auto [place, is_new] = places.try_emplace({std::string(reference), date, order}, notes.size());
    if (is_new)
        notes.push_back({.reference = std::string(reference), .date = date});
    return notes[place->second];
}

Result DeliveryFile::check(std::string& what) const
{
    // A file without notes passes when it names orders, but its broken rows are still counted
    // below. The text in what is set only for those.
    if (notes.empty() && !names_orders)
        return refusal::no_deliveries;
    if (broken == 0)
        return 0;
    what = MGetString(text_id::DLBR, {std::to_string(broken)});
    return refusal::delivery_file_broken;
}

std::string DeliveredLine::said() const
{
    return record + formatted(" ordine %d (%s) - ", order_number, order_text);
}

// ---- Is it stored already?

// By its movement, for the document of a note that was invoiced may be gone. Their numbers aren't ours: a
// note of our own can have the same, but not the same goods.
bool has_movement(std::int32_t order, const std::function<bool(RecordView<DBMV::Stored>)>& is_sought)
{
    // The movement is kept between rows, so neighbouring rows of one movement look it up once. The
    // question is still put for each row, which means that a callback may see the same movement
    // repeatedly.
    Found<DBMV::Stored> movement;
    for (const auto& row : scan(DBRM::by_order(order))) {
        if (movement.id != row[DBRM::head])
            movement = find_record(DBMV::by_number(row[DBRM::head]));
        if (is_sought(movement))
            return true;
    }
    return false;
}

// Also where somebody has made "26/000321" of 321; 3210 and 1321 are others.
static bool names_note(std::string_view load, std::string_view number)
{
    // Zeros in front of the match are skipped to find the character that counts. In "10321" that
    // is the 1, a digit, so 321 isn't named. In "1321/321" the first match fails for the same
    // reason and the search goes on to the second, which has the slash before it.
    for (std::size_t at = 0; (at = load.find(number, at)) != load.npos; ++at) {
        const std::size_t before = load.substr(0, at).find_last_not_of('0');
        const std::size_t behind = at + number.size();
        if ((before == load.npos || !is_digit(load[before]))
            && (behind == load.size() || !is_digit(load[behind])))
            return true;
    }
    return false;
}

// Goods that came without a number are known by how many of each there were.
static bool has_unnumbered_load(const DeliveryNote& note, std::int32_t purchase, std::size_t code_length)
{
    using Pieces = std::map<std::string, Dec>;  // by their articles
    const auto add = [](Dec& sum, const Dec& more) { sum = sum + more; };
    // Pieces are summed by article on both sides and the sums compared as a whole. Lines of 2 and
    // 3 pieces of A and 1 of B make A 5, B 1; a load with just A 5 is another one, and so is a
    // load with a further article.
    Pieces arrived;
    for (const DeliveredLine& line : note.lines)
        add(arrived[line.article], line.pieces);
    std::map<std::int32_t, Pieces> loads;
    for (const auto& row : scan(DBRM::by_order(purchase))) {
        const auto load = find_record(DBMV::by_number(row[DBRM::head]));
        // Rows that came back, with pieces below 0, don't count, as the note's lines tell only
        // what arrived.
        const Dec came = rules::pieces_of(row);
        // The code is cut and trimmed as the file has it, otherwise a longer code of ours would
        // never equal the delivered one.
        if (came.sign() > 0 && load.blank(DBMV::note_number) && load[DBMV::note_date] == note.date)
            add(loads[load.id][std::string(trim(first_letters(row[DBRM::article], code_length)))], came);
    }
    return std::ranges::any_of(loads, [&](const auto& load) { return load.second == arrived; });
}

// A supplier's goods may be taken in little by little: what comes later are other articles of his note. One
// that the file doesn't name may be any.
static bool has_numbered_load(const DeliveryNote& note, std::int32_t purchase, std::size_t code_length)
{
    const auto has_arrived = [&](std::string_view article) {
        const std::string code(trim(first_letters(article, code_length)));
        // A line without an article matches whatever was loaded under this note.
        return std::ranges::any_of(note.lines,
            [&](const DeliveredLine& line) { return line.article.empty() || line.article == code; });
    };
    for (const auto& row : scan(DBRM::by_order(purchase))) {
        const auto load = find_record(DBMV::by_number(row[DBRM::head]));
        if (load[DBMV::note_number] == note.reference && load[DBMV::note_date] == note.date
            && has_arrived(row[DBRM::article]))
            return true;
    }
    return false;
}

// The customers' orders are asked first, by the number of the document. The loads of the purchases
// decide where there are no such orders, or where the note's number may belong to several notes.
static bool is_stored(const DeliveryNote& note, std::size_t code_length)
{
    const std::string number = std::to_string(note.number);
    const auto is_documents = [&](RecordView<DBMV::Stored> movement) {
        const std::string known = movement[DBMV::note_number];
        return movement[DBMV::note_date] == note.date
            && (known == number || known.starts_with(number + "/"));  // with the suffix of its type
    };
    const bool has_document = std::ranges::any_of(
        note.orders, [&](std::int32_t order) { return order > 0 && has_movement(order, is_documents); });
    // Without a document the note is new. With one it is stored, unless others share its number;
    // then the loads below have to tell.
    if (!note.orders.empty() && (!has_document || !note.shares_number))
        return has_document;
    std::set<std::int32_t> purchases;
    for (const DeliveredLine& line : note.lines)
        if (line.purchase > 0)
            purchases.insert(rules::OrderReference {line.purchase, true}.to_store());
    // A note without a reference is looked for under one purchase only, the first in the order of
    // the set.
    if (note.reference.empty())
        return !purchases.empty() && has_unnumbered_load(note, *purchases.begin(), code_length);
    if (note.orders.empty())
        return std::ranges::any_of(
            purchases, [&](std::int32_t purchase) { return has_numbered_load(note, purchase, code_length); });
    std::set<std::string> loads;  // of that day, by their notes
    const auto keep_load = [&](RecordView<DBMV::Stored> movement) {
        if (movement[DBMV::note_date] == note.date)
            loads.insert(movement[DBMV::note_number]);
        // Refusing each movement makes has_movement go through them all, so that it serves to
        // collect.
        return false;
    };
    for (const std::int32_t order : purchases)
        has_movement(order, keep_load);
    // Their loads tell which are stored.
    const auto is_its = [&](const std::string& load) { return names_note(load, note.reference); };
    // With no load of that day there is nothing to tell the notes apart, and the document found
    // above decides. Otherwise one load must name this note: for 321, "26/000321" will do and
    // "318" won't. The reference isn't empty here, which names_note relies on.
    return loads.empty() || std::ranges::any_of(loads, is_its);
}

// ---- The orders' rows

namespace {

template <class Side> struct OpenOrder {
    OrderOf<Side> card;
    // Runs parallel to the rows of the card, so a place is good for both. It falls below 0 when
    // more is delivered than was open.
    std::vector<Dec> left;  // pieces of each row that the note hasn't taken
    bool is_there = false;
};

// A row that is used up for one line is no choice for the next.
template <class Side> class OpenOrders {
public:
    OpenOrder<Side>& read(std::int32_t number)
    {
        const auto [place, is_new] = orders.try_emplace(number);
        OpenOrder<Side>& order = place->second;
        // An order that can't be read stays in the map with is_there false, so later lines get the
        // same answer without another reading.
        if (is_new && read_card(number, order.card).ok()) {
            order.is_there = true;
            // Closed rows and descriptions get 0 and aren't left out, for that would shift the
            // places of those behind them.
            for (const auto& row : order.card.rows)
                order.left.push_back(is_open(row) ? rules::open_pieces<Side>(row) : Dec());
        }
        return order;
    }

private:
    static bool is_open(const Record<typename Side::Row>& row)
    {
        return !rules::is_description(row[Side::article]) && !row[Side::row_fully_evaded];
    }

    // A map leaves its entries where they are when others are added. The taken rows point to the
    // cards in it and depend on that.
    std::map<std::int32_t, OpenOrder<Side>> orders;
};

// Serves for one call of match, which moves the result out. The note and the customs are held by
// reference and must outlive it.
class Matching {
public:
    Matching(const DeliveryNote& note, const DeliveryCustoms& customs)
        : note(note)
        , customs(customs)
    {
    }

    MatchedNote match();

private:
    // Counts as an error and so keeps loads and document from being made. A finding that is only
    // to be told goes straight to the list.
    void refuse(std::string finding)
    {
        ++matched.errors;
        matched.findings.push_back(std::move(finding));
    }
    void refuse(const DeliveredLine& line, std::string_view why) { refuse(line.said() + std::string(why)); }
    void refuse_order(const DeliveredLine& line, std::string_view article, std::string_view why)
    {
        // A later refusal of this kind replaces the reason of an earlier one, while the findings
        // keep both.
        matched.reason = why;
        refuse(line, std::string(article) + std::string(why));
    }

    bool fits(std::string_view ordered, const std::string& delivered) const
    {
        // The ordered code is shortened to what the file can hold: with a length of 5, "AB123XYZ"
        // fits a delivered "AB123".
        return trim(first_letters(ordered, customs.code_length())) == delivered;
    }
    template <class Side>
    OpenOrder<Side>* order_of(const DeliveredLine& line, OpenOrders<Side>& orders, std::int32_t number);
    // How the journal calls the row that a line looks for.
    struct Sought {
        std::string said;
        std::string_view row_name;
        int row;
    };
    template <class Side>
    const TakenRow<Side>* take(const DeliveredLine& line, const Sought& sought, OpenOrder<Side>& order,
        std::vector<TakenRow<Side>>& taken);
    void tell_missing(const DeliveredLine& line, const Sought& sought, bool is_evaded);
    void take_line(const DeliveredLine& line);
    void make_document();
    UnloadMovement begin_load(const Record<DBAQ::Stored>& order) const;
    void make_loads();
    void check_year();

    const DeliveryNote& note;
    const DeliveryCustoms& customs;
    OpenOrders<Buying> purchases;
    OpenOrders<Selling> orders;
    std::vector<TakenRow<Buying>> bought;
    std::vector<TakenRow<Selling>> sold;
    // Set when a line has used up its purchase row; surplus lines that follow are then passed
    // over.
    bool row_is_full = false;  // that of the last line
    MatchedNote matched;
};

}

// Gives null after it has put down why, so the caller needs no message of its own. An order that
// isn't confirmed leaves the short reason as it was.
template <class Side>
OpenOrder<Side>* Matching::order_of(const DeliveredLine& line, OpenOrders<Side>& known, std::int32_t number)
{
    OpenOrder<Side>& order = known.read(number);
    if (!order.is_there) {
        refuse_order(line, "", "ORDINE NON TROVATO");
    } else if (order.card.head[Side::fully_evaded]) {
        refuse_order(line, "L'ORDINE ", "RISULTA EVASO TOTALMENTE");
    } else if (!order.card.head[Side::confirmed]) {
        refuse(line, MGetString(text_id::DLDR));
    } else {
        return &order;
    }
    return nullptr;
}

// is_evaded means that the order has the article but no open pieces of it. An article that we
// don't know at all is told as such and doesn't set lacks_row.
void Matching::tell_missing(const DeliveredLine& line, const Sought& sought, bool is_evaded)
{
    const std::string row = sought.said + formatted("%s %d", sought.row_name, sought.row);
    if (!is_evaded && !has_record(DBMG::by_code(line.article)))
        return refuse(row + " - cod_art " + first_letters(line.article, 15) + " NON TROVATO IN VELTO");
    matched.lacks_row = true;
    refuse(row
        + (is_evaded && customs.tells_evaded_rows() ? " RIGA GIA' EVASA TOTALMENTE" : " RIGA NON TROVATA"));
}

// The row that is named, if it has the article and room; else one that is covered just so; else the first
// that is open.
template <class Side>
const TakenRow<Side>* Matching::take(const DeliveredLine& line, const Sought& sought, OpenOrder<Side>& order,
    std::vector<TakenRow<Side>>& taken)
{
    constexpr int none = 4;
    int best = none;
    std::size_t place = 0;
    bool has_article = false;
    for (std::size_t i = 0; i < order.left.size(); ++i) {
        if (!fits(order.card.rows[i][Side::article], line.article))
            continue;
        has_article = true;
        if (order.left[i].sign() <= 0)
            continue;
        const bool is_named = sought.row == static_cast<int>(i + 1);
        const int room = order.left[i].compare(line.pieces);
        // Rows have 5, 3 and 8 pieces open. A line of 3 that names row 1 takes it with rank 0;
        // naming none, it takes row 2, which fits exactly. A line of 6 naming row 1 still gets it,
        // with rank 2, ahead of row 3 with its 8. Equal ranks go to the earlier row.
        const int rank = is_named && room >= 0 ? 0 : room == 0 ? 1 : is_named ? 2 : 3;
        if (rank < best) {
            best = rank;
            place = i;
        }
    }
    if (best == none) {
        tell_missing(line, sought, has_article);
        return nullptr;
    }
    // The row is charged with the whole line. With 2 open and 5 delivered it stands at -3, which
    // is told but is no error, and no later line can choose it.
    const Dec open = std::exchange(order.left[place], order.left[place] - line.pieces);
    if (order.left[place].sign() < 0)
        matched.findings.push_back(
            sought.said + MGetString(text_id::DLMO, {figure_in_words(line.pieces), figure_in_words(open)}));
    // Lines that end on the same row become one taken row with their pieces and serial numbers
    // together; it keeps pointing to the first of the lines.
    auto known = std::ranges::find_if(
        taken, [&](const TakenRow<Side>& row) { return row.order == &order.card && row.place == place; });
    if (known == taken.end())
        known = taken.insert(taken.end(), {&order.card, place, &line});
    known->pieces = known->pieces + line.pieces;
    known->serials.insert(known->serials.end(), line.serials.begin(), line.serials.end());
    // The address holds until the next row is added to the same list. take_line uses that of a
    // bought row only while it adds to the sold ones.
    return &*known;
}

void Matching::take_line(const DeliveredLine& line)
{
    for (const std::string& fault : line.faults)
        refuse(fault);
    // A surplus line behind a full row is dropped without a word, and the flag stays set for the
    // next surplus line.
    if (!line.faults.empty() || (line.is_surplus && row_is_full))
        return;
    row_is_full = false;
    if (!line.purchase && !line.order)
        return refuse_order(line, "", "ORDINE NON TROVATO");
    // Both orders are looked up before either can end the line, so that faults in both are told at
    // once.
    OpenOrder<Buying>* const purchase = line.purchase ? order_of(line, purchases, line.purchase) : nullptr;
    OpenOrder<Selling>* const order = line.order ? order_of(line, orders, line.order) : nullptr;
    if ((line.purchase && !purchase) || (line.order && !order))
        return;
    // The ranking in take compares with what is open and needs a quantity above 0.
    if (line.pieces.sign() <= 0)
        return refuse(line,
            formatted("%s %d - cod_art %s %s", customs.row_name(), line.row, first_letters(line.article, 15),
                customs.nothing_moved()));
    const Sought sought {line.said(), customs.row_name(), line.row};
    // One of the two orders was named and found, so without a purchase there is a customer's order
    // here.
    if (!purchase) {
        take(line, sought, *order, sold);
        return;
    }
    const TakenRow<Buying>* const received = take(line, sought, *purchase, bought);
    if (!received)
        return;
    row_is_full = purchase->left[received->place].sign() <= 0;
    // Goods for a customer are taken twice, out of the purchase and out of his order. The customs
    // say which row of his belongs to the received one, given what has been sold so far.
    if (order)
        take(line,
            {line.record
                    + formatted(
                        " orni %d (aq %s) - ", order->card.head[DBOR::internal_number], line.order_text),
                "num_riga_or", customs.customers_row(*received, sold)},
            *order, sold);
}

// ---- What is made of them

// Each lot of a serial number is one piece.
static Lots lots_of(const std::vector<std::string>& serials)
{
    Lots lots;
    for (const std::string& serial : serials)
        lots.push_back({.code = utf8_to_capitals(serial), .quantity = Dec(1)});
    return lots;
}

template <class Side>
static void add_lots(const TakenRow<Side>& taken, int number, std::vector<RowWithLots>& lots)
{
    // The number is the row's position among those that it is counted with, by which the lots find
    // it again.
    if (!taken.serials.empty())
        lots.push_back({number, taken.row()[Side::article], lots_of(taken.serials)});
}

// Those of an order stand on its first document.
static Record<DBOR::Stored> without_charged_expenses(const Record<DBOR::Stored>& order)
{
    Record<DBOR::Stored> head = order;
    if (order[DBOR::partly_evaded])
        head.set(DBOR::packing, {})
            .set(DBOR::transport, {})
            .set(DBOR::collection, {})
            .set(DBOR::other_expenses, {});
    return head;
}

// Goods that come back and rebates were ordered below 0: they go with the first goods of their order.
template <class Side>
static std::vector<TakenRow<Side>> returns_with(const std::vector<TakenRow<Side>>& taken)
{
    std::vector<TakenRow<Side>> returns;
    std::set<const OrderOf<Side>*> orders;
    for (const TakenRow<Side>& goods : taken) {
        // Only the first taken row of an order brings its returns; a second one would bring them
        // again. An order with 5 of one article and -1 of another gives the latter as soon as the
        // former is taken.
        if (!orders.insert(goods.order).second)
            continue;
        for (std::size_t place = 0; place < goods.order->rows.size(); ++place) {
            const auto& row = goods.order->rows[place];
            const Dec open = rules::open_pieces<Side>(row);
            if (open.sign() < 0 && !rules::is_description(row[Side::article]))
                returns.push_back({goods.order, place, goods.line, open});
        }
    }
    return returns;
}

static Record<DBRI::Stored> delivered_row(const TakenRow<Selling>& taken, Trade& document)
{
    return move_dbro_to_dbri(
        taken.row(), rules::unit_of<Selling>(taken.row()).holding(taken.pieces), document);
}

void Matching::make_document()
{
    // The heads are copies, one for each order in the order of taking, so what is changed for the
    // document doesn't touch the cards. sold must not be empty, as its first row leads.
    std::vector<Record<DBOR::Stored>> heads;
    for (const auto& taken : sold) {
        const auto& head = taken.order->head;
        if (std::ranges::none_of(heads, [&](const auto& known) {
                return known[DBOR::internal_number] == head[DBOR::internal_number];
            }))
            heads.push_back(without_charged_expenses(head));
        // One document has one customer and one currency; those of the first order are the
        // measure.
        if (head[DBOR::party] != heads.front()[DBOR::party]
            || head[DBOR::currency] != heads.front()[DBOR::currency])
            return refuse(MGetString(text_id::DLOT, {std::to_string(head[DBOR::internal_number])}));
    }
    // Has to come before the heads are put together, for the document is made from them. Only the
    // first one is changed.
    customs.prepare_order(RecordRef<DBOR::Stored>(heads.front().bytes()));
    const std::vector<OrderHead> together(heads.begin(), heads.end());
    Document document = document_for(together, {note.date, note.date, static_cast<std::int32_t>(time_now())});
    if (kind_of(document.head) != rules::DocumentKind::delivery_note)
        return refuse(MGetString(text_id::DLKI, {std::to_string(heads.front()[DBOR::internal_number])}));

    DocumentTrade trade(document);
    customs.begin_rows(*sold.front().order, document);
    int articles = 0;
    for (const auto& taken : sold) {
        document.rows.push_back(delivered_row(taken, trade));
        add_lots(taken, ++articles, matched.leaving);
        // Customs may add rows of their own behind this one. Those with an article are counted,
        // descriptions aren't: if a description and an article follow row 1, the next sold row has
        // number 3 for its lots.
        const std::size_t before = document.rows.size();
        if (!customs.follow_row(taken, document, matched.findings))
            ++matched.errors;
        for (std::size_t i = before; i < document.rows.size(); ++i)
            articles += rules::is_description(document.rows[i][DBRI::article]) ? 0 : 1;
    }
    // Returns go to the end, where they can't shift the numbers that the lots have been given.
    for (const auto& back : returns_with(sold))
        document.rows.push_back(delivered_row(back, trade));
    if (const Result limited = limit_prepayments(document); !limited.ok())
        return refuse(failure_in_words(limited));
    document.head.set(DBDF::number, note.number);
    if (note.complete_document)
        note.complete_document(RecordRef<DBDF::Stored>(document.head.bytes()));
    // Handed over last, so that a refusal above leaves the result without a document.
    matched.document = std::move(document);
}

static Record<DBRM::Stored> received_row(const TakenRow<Buying>& taken)
{
    const auto& line = taken.row();
    const auto article = find_record(DBMG::by_code(line[DBRA::article]));
    const rules::RowUnit unit = rules::unit_of<Buying>(line);
    const rules::RowQuantity quantity = unit.holding(taken.pieces);
    // Must come before the fiscal values and the price with VAT, which are worked out from the
    // unit value and rate that it brings.
    Record<DBRM::Stored> row = movement_row_of(taken.order->head, line);
    const auto fiscal = rules::fiscal_values(
        line[DBRA::unit], quantity, row[DBRM::unit_value], units_of(article, line[DBRA::unit], unit));
    return row.set(DBRM::article_id, article.id)
        .set(DBRM::quantity, quantity)
        .set(DBRM::fiscal_quantity, fiscal.quantity)
        .set(DBRM::fiscal_value, fiscal.unit_value)
        .set(DBRM::value_with_vat, calc_p_con_iva_noarr(row[DBRM::unit_value], row[DBRM::vat_rate]))
        .set(DBRM::category, article[DBMG::category])
        .set(DBRM::typology, article[DBMG::typology]);
}

// Where the order's goods come in, and why.
static auto way_of(RecordView<DBAQ::Stored> order)
{
    using namespace DBAQ;
    return std::tuple(std::string(order[causal]), std::string(order[from_warehouse]),
        std::string(order[from_deposit]), std::string(order[to_warehouse]), std::string(order[to_deposit]));
}

UnloadMovement Matching::begin_load(const Record<DBAQ::Stored>& order) const
{
    UnloadMovement load;
    load.head = movement_head_of(order);
    // The movement counts on the day of entry where there is one, while the note's own date is
    // kept beside it.
    const DayNumber day = note.entered ? note.entered : note.date;
    load.head.set(DBMV::date, day)
        .set(DBMV::accounting_date, day)
        .set(DBMV::note_number, note.reference)
        .set(DBMV::note_date, note.date)
        .set(DBMV::from_warehouse, order[DBAQ::from_warehouse])
        .set(DBMV::from_deposit, order[DBAQ::from_deposit])
        .set(DBMV::agreement, order[DBAQ::agreement])
        .set(DBMV::previous_year, rules::settings().works_on_previous_year);
    return load;
}

void Matching::make_loads()
{
    const std::string supplier = bought.front().order->head[DBAQ::party];
    // Added before the loop so that returns pass the same checks and land in a load. The list may
    // move its rows here, so no address from take may be used after this.
    std::ranges::move(returns_with(bought), std::back_inserter(bought));
    std::vector<decltype(way_of(bought.front().order->head))> ways;
    for (const auto& taken : bought) {
        const auto& order = taken.order->head;
        if (order[DBAQ::party] != supplier)
            return refuse(MGetString(text_id::DLOF, {std::to_string(order[DBAQ::internal_number])}));
        const auto known = std::ranges::find(ways, way_of(order));
        // ways and loads grow together, and the place of an unknown way is that of the load about
        // to be added. Two orders for one deposit and a third for another make two loads. A
        // refusal can leave loads half filled, so the errors must be looked at before they are
        // used.
        const auto place = static_cast<std::size_t>(known - ways.begin());
        if (known == ways.end()) {
            ways.push_back(way_of(order));
            matched.loads.push_back({begin_load(order), {}});
            if (tipo_mov_mag(MVReadCau(order[DBAQ::causal])) != DBMV::load)
                return refuse(failure_in_words(refusal::unsuitable_stock_reason));
        }
        if (lacks_rate(order[DBAQ::currency], order[DBAQ::exchange_rate]))
            return refuse(failure_in_words(refusal::currency_without_rate));
        auto& [load, lots] = matched.loads[place];
        load.rows.push_back(received_row(taken));
        add_lots(taken, static_cast<int>(load.rows.size()), lots);
    }
}

// While two years are open, goods count in the one that they have moved in. Any other day may be meant.
void Matching::check_year()
{
    const rules::Settings& settings = rules::settings();
    const DayNumber day = note.entered ? note.entered : note.date;
    // When working on the previous year, a day after its end is refused; otherwise a day before
    // the start of this year is, but only while the previous one is open. Failing the other check
    // of the date is just told.
    const bool belongs_to_other = settings.works_on_previous_year
        ? day > settings.previous_year.end
        : company_status()[SYST::previous_year_open] && day < settings.this_year.start;
    if (belongs_to_other)
        refuse(MGetString(text_id::DLYE, {date_text(day, date_form::separators)}));
    else if (!check_data_in_esercizio_attivo(day).ok())
        matched.findings.push_back(MGetString(text_id::DLYO, {date_text(day, date_form::separators)}));
}

MatchedNote Matching::match()
{
    // A note that is stored already comes back with this flag alone, without findings or errors.
    if (matched.is_known = is_stored(note, customs.code_length()); matched.is_known)
        return std::move(matched);
    // A refused line doesn't stop the others, so one run tells what is wrong with the whole note.
    for (const DeliveredLine& line : note.lines)
        take_line(line);
    if (matched.errors == 0)
        check_year();
    if (matched.errors == 0 && !bought.empty())
        make_loads();
    if (matched.errors == 0 && !sold.empty())
        make_document();
    return std::move(matched);
}

MatchedNote match(const DeliveryNote& note, const DeliveryCustoms& customs)
{
    // What is left of the orders is remembered for this note only; the next one starts from the
    // orders as they are read then.
    return Matching(note, customs).match();
}

}
