/*
 * Fills a movement's card from orders and, before a save, asks where goods typed without an order
 * belong. read_order brings customers' and suppliers' orders into one shape, an Order that already
 * holds a movement's head and rows, so that later steps hardly tell them apart. A recalled order
 * then passes through check_causal_of, dbor2fmmv for the head, open_rows to measure what is left,
 * or2movrows to add rows, and join_typed_rows to merge goods typed before. open_rows subtracts
 * what the card has taken but not saved, so an order can be taken in several steps without
 * counting twice.
 */
#include "norvo/warehouse/movement_from_orders.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/movements.h"
#include "common/stock.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/figures_as_ordered.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/order_by_number.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/typed_before_order.h"
#include "norvo/warehouse/movement_card.h"
#include "rules/article_prices.h"
#include "rules/evasion.h"
#include "rules/journal_parts.h"
#include "rules/row_values.h"

namespace norvo {

using namespace rules;

static bool lacks_rate(RecordView<DBOR::Stored> order)
{
    return lacks_rate(order[DBOR::currency], order[DBOR::exchange_rate]);
}

static bool lacks_rate(RecordView<DBAQ::Stored> order)
{
    return lacks_rate(order[DBAQ::currency], order[DBAQ::exchange_rate]);
}

// The rates passed in convert the costs first; only then is the amount in the currency of the
// accounts picked out.
static Dec in_the_books(const LireEuro& expenses, const LireEuro& rates)
{
    return in_account_currency(do_changeval({.rates = rates}, expenses));
}

// The causal's places serve where the order names no deposit.
static Record<DBMV::Stored> with_places(Record<DBMV::Stored> head)
{
    // Both deposits must be blank: an order that names just one keeps it, and the causal doesn't
    // complete the pair.
    if (head.blank(DBMV::from_deposit) && head.blank(DBMV::to_deposit))
        propose_places(head, find_record(TBCM::by_code(head[DBMV::causal])));
    return head;
}

// The head alone, not yet tied to a card. The order's places go in before with_places looks at
// them, so the causal's proposal can't replace them.
Record<DBMV::Stored> movement_head_of(RecordView<DBOR::Stored> order)
{
    using namespace DBOR;
    Record<DBMV::Stored> head;
    head.set(DBMV::party, order[party]).set(DBMV::destination, order[destination]);
    head.set(DBMV::causal, order[causal]);
    head.set(DBMV::from_warehouse, order[from_warehouse]).set(DBMV::from_deposit, order[from_deposit]);
    head.set(DBMV::to_warehouse, order[to_warehouse]).set(DBMV::to_deposit, order[to_deposit]);
    head.set(DBMV::transport_mode, order[transport_mode]).set(DBMV::delivery_terms, order[delivery_terms]);
    head.set(DBMV::payment, order[payment])
        .set(DBMV::transport_costs,
            in_the_books(order[transport], exchange_rates(order[currency], order[exchange_rate])));
    return with_places(head.set(DBMV::intra_eu, order[intra_eu]));
}

// A supplier's order gives only the place of arrival, so a blank to_deposit is enough for the
// causal's places to be proposed.
Record<DBMV::Stored> movement_head_of(RecordView<DBAQ::Stored> order)
{
    using namespace DBAQ;
    Record<DBMV::Stored> head;
    head.set(DBMV::party, order[party]).set(DBMV::causal, order[causal]);
    head.set(DBMV::to_warehouse, order[to_warehouse]).set(DBMV::to_deposit, order[to_deposit]);
    head.set(DBMV::transport_mode, order[transport_mode]).set(DBMV::delivery_terms, order[delivery_terms]);
    head.set(DBMV::payment, order[payment])
        .set(DBMV::transport_costs,
            in_the_books(order[transport], exchange_rates(order[currency], order[exchange_rate])));
    // Worked out from the supplier's record as it stands now, whereas a customer's order hands
    // over its own intra_eu field.
    return with_places(head.set(DBMV::intra_eu, is_intra_eu(find_record(DBCF::by_code(order[party])))));
}

Record<DBRM::Stored> movement_row_of(RecordView<DBAQ::Stored> order, RecordView<DBRA::Stored> line)
{
    Record<DBRM::Stored> row;
    row.set(DBRM::article, line[DBRA::article]).set(DBRM::quantity, open_in_row<PurchaseOrders>(line));
    // The true marks a supplier's order within the stored reference. A customer's order is stored
    // as its plain internal number, and whoever reads the field back has to take the two apart
    // with OrderReference.
    row.set(DBRM::order, OrderReference {order[DBAQ::internal_number], true}.to_store());
    row.set(DBRM::order_row, line[DBRA::row]).set(DBRM::order_number, order[DBAQ::number]);
    // The quantity has to be in the row before this: price_at_rates reads it back from there.
    row.set(DBRM::unit, line[DBRA::unit])
        .set(DBRM::unit_value,
            price_at_rates(line[DBRA::net_price],
                exchange_rates(order[DBAQ::currency], order[DBAQ::exchange_rate]),
                row[DBRM::quantity].typed()));
    row.set(DBRM::vat_code, line[DBRA::vat_code]).set(DBRM::vat_rate, line[DBRA::vat_rate]);
    return row.set(DBRM::reference, line[DBRA::reference]).set(DBRM::agreement, line[DBRA::agreement]);
}

Record<DBRM::Stored> movement_row_of(RecordView<DBOR::Stored> order, RecordView<DBRO::Stored> line)
{
    Record<DBRM::Stored> row;
    row.set(DBRM::article, line[DBRO::article]).set(DBRM::unit, line[DBRO::unit]);
    row.set(DBRM::quantity, open_in_row<CustomerOrders>(line));
    row.set(DBRM::order, order[DBOR::internal_number]).set(DBRM::order_row, line[DBRO::row]);
    row.set(DBRM::order_number, order[DBOR::number]).set(DBRM::agent, order[DBOR::agent]);
    // As with a supplier's order, the net price is converted at the order's rates for the open
    // quantity, which was set above.
    row.set(DBRM::unit_value,
        price_at_rates(line[DBRO::net_price],
            exchange_rates(order[DBOR::currency], order[DBOR::exchange_rate]), row[DBRM::quantity].typed()));
    row.set(DBRM::vat_code, line[DBRO::vat_code]).set(DBRM::vat_rate, line[DBRO::vat_rate]);
    return row.set(DBRM::reference, line[DBRO::reference]).set(DBRM::agreement, line[DBRO::agreement]);
}

namespace {

// What a movement takes from either kind of order.
struct OrderRow {
    Record<DBRM::Stored> row;  // with the open quantity
    // Relates the row's quantity to pieces. Quantities are compared and subtracted in pieces and
    // then turned back into the row's unit.
    RowUnit unit;
    bool is_article = false;
};

// Row n of the order is expected at rows[n - 1], as or2movrows looks it up by number. Descriptions
// are therefore kept too, marked by is_article, since dropping them would shift the rows behind
// them.
struct Order {
    Record<DBMV::Stored> head;
    std::string name;  // "1 del 30/12/2026": numbers begin anew each year
    std::vector<OrderRow> rows;
    bool limited_by_stock = false;
    bool may_go_in_part = false;
};

// The order passed in stays as it was when the read fails or a rate is missing, because it is
// assigned only after both checks. Without a rate the prices and costs couldn't be converted.
template <class Orders> Result read_order(std::int32_t internal_number, Order& order)
{
    WholeCard<typename Orders::Head, typename Orders::Row> card;
    const Result read = read_card(internal_number, card);
    if (!read.ok())
        return read;
    if (lacks_rate(card.head))
        return refusal::currency_without_rate;
    const auto& head = card.head;
    order = Order {movement_head_of(head),
        std::to_string(head[Orders::number]) + " del " + day_in_words(head[Orders::date]), {}};
    // Suppliers' orders leave both flags false: goods that come in aren't limited by what is in
    // stock.
    if constexpr (!Orders::purchases) {
        order.limited_by_stock = company_status()[SYST::delivers_within_stock];
        order.may_go_in_part = head[DBOR::partial_evasion];
    }
    for (const auto& line : card.rows)
        order.rows.push_back(
            {movement_row_of(head, line), unit_of<Orders>(line), !is_description(line[Orders::article])});
    return read;
}

template <class Orders>
Result read_open_order(std::int32_t number, std::string_view party, bool by_own_number, Order& order)
{
    // Two reads: the first finds the head by either number, and the second reads the whole order
    // by the internal number found there.
    Record<typename Orders::Head> head;
    const Result found = find_open_order<Orders>(
        by_own_number ? Orders::by_number(number) : Orders::by_internal_number(number), party, head);
    return found.ok() ? read_order<Orders>(head[any_card::number], order) : found;
}

// ---- Into the card

template <class... Fields> void take(MovementCard& card, const Order& order, const Fields&... fields)
{
    (card.set(fields, order.head[fields]), ...);
}

// False: the card is another party's, and the person wants nothing of this order.
bool dbor2fmmv(MovementCard& card, const Order& order)
{
    using namespace DBMV;
    const bool is_transfer = card.type() != load && card.type() != unload;
    // Asked before anything is set, so that a refusal leaves the card untouched.
    if (card.lines().is_of_another(order.head[DBMV::party]))
        return alert_at_field(warning::movement_of_another) <= 0;
    // A load or unload that already has both party and causal keeps its causal and places, and a
    // further order adds only rows. A transfer takes them from each order.
    if (is_transfer || card.blank(DBMV::party) || card.blank(DBMV::causal)) {
        take(card, order, DBMV::causal);
        card.typed(DBMV::causal);  // the causal's places serve where the order names none
        // Set after the causal was typed, so that the order's places prevail over the causal's. A
        // load takes no place of departure and an unload none of arrival; a transfer takes both.
        if (card.type() != load && !order.head.blank(DBMV::from_warehouse))
            take(card, order, DBMV::from_warehouse, DBMV::from_deposit);
        if (card.type() != unload && !order.head.blank(DBMV::to_warehouse))
            take(card, order, DBMV::to_warehouse, DBMV::to_deposit);
    }
    if (!is_transfer || card.blank(DBMV::party))  // he has the goods that he tries
        take(card, order, DBMV::party);
    card.note_party();
    return true;
}

// In place of what the party's card has proposed, but not of what somebody has typed.
void take_proposed_terms(MovementCard& card, const Order& order)
{
    using namespace DBMV;
    // A term that equals the one on the partner's record counts as proposed, and the order's
    // replaces it; one that differs stays. With several awaiting orders, the first whose payment
    // differs from the partner's therefore fixes it, since the next finds a card that no longer
    // matches.
    const auto partner = find_record(DBCF::by_code(card.text(party)));
    if (card[transport_mode] == partner[DBCF::transport_mode])
        take(card, order, transport_mode);
    if (card[delivery_terms] == partner[DBCF::delivery_terms])
        take(card, order, delivery_terms);
    if (card[payment] == partner[DBCF::payment])
        take(card, order, payment);
    // The partner's record isn't consulted for costs: the first order that has any gives them, and
    // those of later orders aren't added.
    if (card.blank(transport_costs))
        take(card, order, transport_costs);
    // A destination equal to the party's own code is the one taken as proposed; another was chosen
    // and stays.
    if (card.type() != load && card.text(DBMV::destination) == card.text(party)
        && !order.head.blank(DBMV::destination))
        take(card, order, DBMV::destination);
}

// How the goods travel, where to, and how they are paid.
void take_terms(MovementCard& card, const Order& order)
{
    // Unlike take_proposed_terms this overwrites whatever the card holds. Transport costs are
    // replaced, not summed.
    take(card, order, DBMV::transport_mode, DBMV::delivery_terms, DBMV::payment, DBMV::transport_costs,
        DBMV::intra_eu);
    if (card.type() != DBMV::load)
        take(card, order, DBMV::destination);
}

// Where the movement takes its goods from, which may be another place than the order's.
Dec left_in_stock(MovementCard& card, const Order& order, const std::string& article)
{
    // The card's place prevails, and the order's serves only where the card's field is blank.
    const auto place_of = [&](const auto& field) -> std::string {
        return card.blank(field) ? order.head[field] : card[field];
    };
    const Stock stock
        = card.lines().stock_before(article, get_magaref_from_code(place_of(DBMV::from_warehouse)));
    // Keeps the index from going negative where the code of the deposit gives no offset.
    const int place = std::max(0, get_offset_from_code_deposito(place_of(DBMV::from_deposit)));
    // The card's own rows are subtracted, so order rows of the same article share one stock: with
    // 10 pieces there and 6 taken by the first row, the second finds 4.
    return stock[DBMG::Stock::in_deposit[place]] - card.lines().get_qt_bmvrows(article);
}

// Answers the quantity that it took.
RowQuantity add_row(MovementCard& card, const Order& order, const OrderRow& line, RowQuantity quantity)
{
    using namespace DBRM;
    const auto& from = line.row;
    const auto found = find_record(DBMG::by_code(from[article]));
    if (!line.is_article || !found)
        return {};
    // Only positive quantities of articles kept in stock are cut; returns and articles without
    // stock keeping pass whole. may_go_in_part tells within_stock whether the order accepts less
    // than it asked for.
    if (order.limited_by_stock && quantity.sign() > 0 && found[DBMG::kept_in_stock])
        quantity = within_stock(
            line.unit, left_in_stock(card, order, from[article]), quantity, order.may_go_in_part);
    if (quantity.sign() == 0)
        return {};
    // A copy, because the Order keeps its open quantity while the card's row gets the quantity
    // actually taken.
    auto taken = from;
    card.lines().take_ordered(card.rows().add(), found, taken.set(DBRM::quantity, quantity),
        units_of(found, from[unit], line.unit));
    return quantity;
}

// What this card has taken of a row already isn't open any more.
std::vector<WantedRow> open_rows(MovementCard& card, const Order& order)
{
    // One entry for each row of the order, at the same index as in order.rows. The subtraction is
    // done in pieces: 5 boxes of 12 are 60 pieces, and if the card already holds 24 of them
    // unsaved, 36 are left, which is 3 boxes.
    std::vector<WantedRow> wanted;
    for (const auto& [row, unit, is_article] : order.rows) {
        const Dec taken = card.lines().unsaved_of_order(row[DBRM::order], row[DBRM::order_row]);
        wanted.push_back({row[DBRM::order_row], unit.holding(unit.pieces_in(row[DBRM::quantity]) - taken)});
    }
    return wanted;
}

// 0, or the refusal when no row was taken. An order of which something can't be read gives none.
std::int32_t or2movrows(MovementCard& card, const Order& order, std::span<WantedRow> wanted)
{
    // Set up before the first lookup, so that a failed read anywhere below shows in result().
    // Otherwise an unreadable article would look like one without a record and its row would
    // silently be left out.
    const database::AnswerWatch answers;
    const int before = card.rows().count();
    bool any = false;
    bool any_returned = false;
    bool lacks_stock = false;
    // Measured afresh here, even if the caller has just done so, because the wanted quantities may
    // come from a list shown earlier.
    const std::vector<WantedRow> open = open_rows(card, order);
    for (WantedRow& row : wanted) {
        // A number outside the order is passed over, and its taken quantity stays as the caller
        // set it.
        if (row.row < 1 || row.row > std::ssize(order.rows))
            continue;
        // Others may have evaded some of it since it was chosen.
        const OrderRow& line = order.rows[row.row - 1];
        const RowQuantity quantity(part_of(open[row.row - 1].quantity.typed(), row.quantity.typed()));
        row.taken = add_row(card, order, line, quantity);
        any = any || row.taken.sign() > 0;
        any_returned = any_returned || row.taken.sign() < 0;
        // True only if stock was the reason: something was wanted of an article that has a record,
        // and nothing could be taken. A missing record doesn't count.
        lacks_stock |= row.taken.sign() == 0 && order.limited_by_stock && line.is_article
            && quantity.sign() > 0 && has_record(DBMG::by_code(line.row[DBRM::article]));
    }
    // A lone return row of -2 counts as taken. Beside a row of 5 that finds no stock it doesn't:
    // both stay out, and the answer is that the order isn't in stock.
    any = any || (any_returned && !lacks_stock);  // what comes back waits for the goods it was ordered with
    const std::int32_t unread = answers.result();
    // Rows are numbered from 1, so the one at count() is the last. Removing from the end down to
    // the former count leaves what the card had before.
    while ((unread || !any) && card.rows().count() > before)
        card.rows().remove(card.rows()[card.rows().count()]);
    card.lines().follow_orders();
    if (unread || any)
        return unread;
    return lacks_stock ? refusal::order_not_in_stock : refusal::nothing_to_deliver;
}

// So many of its pieces get a row of their own.
Row& divide(MovementCard& card, Row& typed, const Dec& pieces)
{
    using namespace DBRM;
    // Read before either row changes, as it gives the ratio of unit to pieces for both parts. Of
    // 10 boxes holding 60 pieces, 24 pieces make a part of 4 boxes, and 6 boxes stay in the typed
    // row.
    const RowUnit unit {typed[DBRM::quantity], typed[fiscal_quantity]};
    Row& part = card.rows().insert(typed.number());
    card.lines().scrivo_rigamv(part, find_record(DBMG::by_code(typed[article])));
    part.assign(card.rows().stored(typed));
    // The units are held beside the record, so assigning the record doesn't bring them along.
    part.extra<Units>() = typed.extra<Units>();
    part.set(DBRM::quantity, unit.holding(pieces));
    card.lines().update_after_qta(part);
    // The lots are divided when the part has its quantity and the typed row still has its old one;
    // keep this step between the two.
    card.lines().lots().divide(typed, part);
    typed.set(DBRM::quantity, unit.holding(unit.all_pieces() - pieces));
    card.lines().update_after_qta(typed);
    return part;
}

// Tells the shared code for typed and ordered goods which columns of a movement's row to read.
// Both the search for awaiting orders and the joining of rows use it.
const OrderedColumns ordered_columns {
    DBRM::article, DBRM::quantity, DBRM::fiscal_quantity, DBRM::order, DBRM::unit};

// A typed row becomes the order's, and keeps what the person has typed.
void join_typed_rows(MovementCard& card, int last_typed, TypedGoods goods)
{
    using namespace DBRM;
    const auto join = [&](Row& typed, const Row& ordered, const Dec& pieces) {
        // Ten pieces typed and four ordered: a row of four is split off and becomes the order's,
        // and six stay without an order. If the numbers agree, the typed row itself is used.
        Row& row = pieces == typed[fiscal_quantity] ? typed : divide(card, typed, pieces);
        const auto copy = [&](const auto&... fields) { (row.set(fields, ordered[fields]), ...); };
        copy(DBRM::order, order_row, order_number, reference, agreement, agent);
        row.set(typed_before_order, goods != TypedGoods::may_be_others);  // else a person has named the order
        // An order without a price leaves the value alone. Otherwise the price is restated from
        // the order's unit into the row's, and the row is marked as priced by the order.
        const auto take_value = [&](Row& of) {
            if (ordered.blank(unit_value))
                return;
            card.lines().set_value(of,
                terms_in_unit({ordered[unit_value]}, ordered[unit], of[unit], ordered.extra<Units>()).price);
            of.set(costs_as_ordered, true);
        };
        const auto was_value_typed
            = [](const Row& of) { return of.was_typed(unit_value.id) || of.was_typed(DBMV::ROWS::RMVT.id); };
        // The order's price may replace only a value that nobody typed: that of a new row, or of a
        // stored row whose value is still the proposed one.
        const bool is_proposed = !was_value_typed(typed)
            && (typed.stored_number() == 0 || card.lines().has_proposed_value(typed));
        if (is_proposed)
            take_value(row);
        const auto has_no_value_yet = [&](const Row& beyond) {  // others came free of charge
            return (&beyond == &typed && is_proposed) || beyond[costs_as_ordered]
                || (beyond.stored_number() == 0 && !was_value_typed(beyond));
        };
        // Rows of the same article that belong to no order and have no value get the order's price
        // as well, such as the remainder that divide has left behind.
        for (Row& beyond : card.rows())
            if (beyond[article] == typed[article] && beyond[DBRM::order] == 0 && beyond.blank(unit_value)
                && has_no_value_yet(beyond))
                take_value(beyond);
    };
    join_typed_rows(card.rows(), last_typed, goods, ordered_columns, join);
    card.lines().follow_orders();
}

}

// A customer's goods go out by an unload or a transfer, which is chosen here. Any other reason is corrected
// in the order.
static std::int32_t check_causal_of(const Order& order, MovementCard& card)
{
    // An unload that meets a causal for transfers is told that the other kind of card suits. A
    // load that meets a causal for unloads, or a causal of kind 0, is told that the order's reason
    // doesn't fit.
    const int kind = tipo_mov_mag(MVReadCau(order.head[DBMV::causal]));
    if (kind == card.type())
        return 0;
    const bool suits_other_type = card.type() != DBMV::load && kind != DBMV::load && kind != 0;
    return suits_other_type ? refusal::reason_of_other_kind : refusal::reason_of_order_unfit;
}

std::int32_t get_mov_from_ord(MovementCard& card, std::int32_t number)
{
    using namespace DBMV;
    const bool loads = card.type() == load;
    // Loads and other movements have separate settings, so a company may recall suppliers' orders
    // by one number and customers' by the other.
    const bool by_own_number
        = company_status()[loads ? SYST::supplier_order_recall : SYST::customer_order_recall]
        == SYST::by_order_number;
    const std::string party = card.text(DBMV::party);
    Order order;
    const Result read = loads ? read_open_order<PurchaseOrders>(number, party, by_own_number, order)
                              : read_open_order<CustomerOrders>(number, party, by_own_number, order);
    if (!read.ok())
        return read;
    std::int32_t answer = check_causal_of(order, card);
    if (answer == 0) {
        // The person declined: in a window the field gets its former value back, and without a
        // window there is nothing to restore.
        if (!dbor2fmmv(card, order))
            return card.window ? form_answer::old_value : 0;
        std::vector<WantedRow> wanted = open_rows(card, order);
        // Counted before the order's rows are added: up to here the rows were typed, and beyond it
        // they are the order's. join_typed_rows depends on that border.
        const int last_typed = card.rows().count();
        answer = or2movrows(card, order, wanted);
        if (answer == 0 && card.window)
            join_typed_rows(card, last_typed, TypedGoods::may_be_others);
        if (CardWindow* const own_window
            = answer == 0 && card.window ? open_card_window(*card.archive) : nullptr)
            own_window->tell("Dall'ordine " + order.name);
    }
    take_terms(card, order);
    return answer;
}

// The typed goods become theirs.
template <class Orders>
static std::int32_t take_awaited(MovementCard& card, const AwaitingOrders<Orders>& awaiting)
{
    std::int32_t refused = 0;
    // Run by take_orders_of_typed, which also answers where the typed rows end. The first refusal
    // stops it, and later orders aren't read.
    const auto take = [&] {
        for (const auto& awaited : awaiting) {
            Order order;
            refused = read_order<Orders>(awaited.head[any_card::number], order);
            if (refused != 0)
                return;
            std::vector<WantedRow> wanted = open_rows(card, order);
            // Each wanted row carries its own number, so rows that don't await the typed goods can
            // be erased without disturbing the lookup in or2movrows.
            std::erase_if(wanted, [&](const WantedRow& row) { return !awaited.rows.contains(row.row); });
            refused = or2movrows(card, order, wanted);
            if (refused != 0)
                return;
            take_proposed_terms(card, order);
        }
    };
    const int last_typed = take_orders_of_typed(card.rows(), articles_of(awaiting), ordered_columns, take);
    join_typed_rows(card, last_typed, TypedGoods::are_in_part_other);
    return answer_of_orders(card, DBMV::LOAD::MVNO, refused);
}

static void set_unit_of_figure(MovementCard& card, Row& row, const std::string& unit)
{
    // Kept before the unit changes, because the steps that follow a typed unit may work out
    // another value. It is put back only if a person had typed it.
    const LireEuro value = row[DBRM::unit_value];
    row.set(DBRM::unit, unit);
    ignore(row.typed(DBRM::unit), "the article has it");
    if (row.was_typed(DBRM::unit_value.id) || row.was_typed(DBMV::ROWS::RMVT.id))
        card.lines().set_value(row, value);
}

// "MAC, TAZ": all that one answer brings back.
static std::string articles_of(const std::map<std::string, Lent>& lent)
{
    std::string list;
    for (const auto& [article, held] : lent)
        add_to_list(list, article);
    return list;
}

// Declared ahead because the two call each other: once orders are taken, the rest of the goods is
// asked about again.
static std::int32_t ask_which_goods(MovementCard& card);

template <class Orders> static std::int32_t ask_which_goods_of(MovementCard& card)
{
    const std::string party = card.text(DBMV::party), causal = card.text(DBMV::causal);
    const PiecesByArticle typed = card.lines().unasked_goods();
    // What the database holds as open doesn't yet know of this card's unsaved rows, so they are
    // subtracted here.
    const auto still_open = [&](const auto& row) -> Dec {
        const OrderReference order {row[Orders::row_head], Orders::purchases};
        return open_pieces<Orders>(row)
            - card.lines().unsaved_of_order(order.to_store(), row[Orders::row_number]);
    };
    const auto find_orders = [&](const PiecesByArticle& goods) {
        if (!buys_or_sells(causal))
            return std::vector<AwaitingOrders<Orders>>();
        return find_awaiting_orders<Orders>(
            party, card[DBMV::date], goods, card.lines().articles_of_orders(), still_open);
    };
    // The goods are recorded before the orders change the rows, then noted as dealt with. The
    // renewed question covers what is left and ends when no source is found or the person answers.
    const auto take_these = [&card](const AwaitingOrders<Orders>& awaiting) {
        const AskedGoods before = card.lines().goods();
        const std::int32_t refused = take_awaited(card, awaiting);
        if (refused != 0)
            return refused;
        card.lines().note_ordered_goods(before, open_in(awaiting));
        return ask_which_goods(card);  // the others may be ours
    };
    const PiecesByArticle for_orders = card.lines().goods_for_orders();
    std::vector<GoodsSource> sources = sources_of_orders<Orders>("Ordinata", for_orders,
        find_orders(for_orders),
        {card.rows(), ordered_columns, find_orders,
            [&card](Row& row, const std::string& unit) { set_unit_of_figure(card, row, unit); }, take_these});
    std::map<std::string, Lent> own;
    if (card.type() == DBMV::load)
        if (const Result read
            = find_lent_goods_among({.party = party, .causal = causal, .pieces = typed}, own);
            !read.ok())
            return read.code;
    if (!own.empty()) {
        const auto& [article, held] = *own.begin();
        const auto is_ordered = [](const Row& row) { return row[DBRM::order] != 0; };
        // The whole card can become a transfer back only if it is new, has no row of an order, and
        // all its articles were lent from and to the same places in no greater number. With 5
        // pieces lent, 3 typed will do; 6 typed, or one article that wasn't lent, won't.
        const bool are_all = card.card->is_new() && !held.from.empty()
            && pieces_by_article(card.rows(), DBRM::article, DBRM::fiscal_quantity, is_ordered).empty()
            && std::ranges::all_of(
                pieces_by_article(card.rows(), DBRM::article, DBRM::fiscal_quantity), [&](const auto& goods) {
                    const auto his = own.find(goods.first);
                    return his != own.end() && his->second.to == held.to && his->second.from == held.from
                        && his->second.warehouse == held.warehouse
                        && goods.second.compare(his->second.pieces) <= 0;
                });
        const std::string returning = are_all ? articles_of(own) : article;
        sources.push_back({"Nostra, che torna", returning + ", nel deposito " + held.to, [&, are_all] {
                               if (are_all) {
                                   card.bring_back(own);
                                   return database::code::cancelled;
                               }
                               // Goods of mixed origin can't be turned round in one go, so the
                               // person is told how to separate them. Only the first article is
                               // named.
                               return back_to_card(article + " è già in giacenza, nel deposito " + held.to
                                   + ". Togli da qui quella che torna, e " + way_back_of(held) + ".");
                           }});
    }
    if (sources.empty())
        return 0;
    // Added last, after the check for an empty list: alone it would be no choice, and no question
    // is asked.
    sources.push_back({"Altra merce", "", [] { return 0; }});
    const std::int32_t answer = choose_goods(sources);
    if (answer == 0)
        card.lines().note_asked_goods();
    return answer;
}

// Whoever types what comes back as it went out would send it out once more.
static std::int32_t ask_whether_goods_come_back(MovementCard& card)
{
    const PiecesByArticle typed = card.lines().unasked_goods();
    std::map<std::string, Lent> lent;
    if (const Result read = find_lent_goods_among(
            {.party = card.text(DBMV::party), .causal = card.text(DBMV::causal), .pieces = typed}, lent);
        !read.ok())
        return read.code;
    // An empty card has to be excluded expressly, since all_of is true of nothing. Each article
    // must already lie in the deposit this transfer goes to, in at least the typed number; this
    // also ensures that lent has a first entry below.
    const bool has_all = !typed.empty() && std::ranges::all_of(typed, [&](const auto& goods) {
        const auto held = lent.find(goods.first);
        return held != lent.end() && goods.second.compare(held->second.pieces) <= 0
            && held->second.to == card.text(DBMV::to_deposit);
    });
    if (!has_all)
        return 0;
    const Lent& held = lent.begin()->second;
    // A copy made before turn overwrites the fields. Where the origin isn't known, the two
    // deposits simply change places: a card from 01 to 02 becomes one from 02 to 01.
    const std::string back_to = held.from.empty() ? card.text(DBMV::from_deposit) : held.from;
    const auto turn = [&] {
        card.set(DBMV::from_deposit, held.to);
        card.set(DBMV::to_deposit, back_to);
        return 0;
    };
    const GoodsSource sources[]
        = {{"Nostra, che torna", articles_of(lent) + ", dal deposito " + held.to + " al " + back_to, turn},
            {"Altra merce", "dal deposito " + card.text(DBMV::from_deposit) + " al " + held.to,
                [] { return 0; }}};
    const std::int32_t answer = choose_goods(sources);
    if (answer == 0)
        card.lines().note_asked_goods();
    return answer;
}

static std::int32_t ask_which_goods(MovementCard& card)
{
    if (!card.window || unattended() || card.blank(DBMV::party))
        return 0;
    if (card.type() == DBMV::between_deposits)  // what a stored one has brought there isn't on its way back
        return card.card->is_new() ? ask_whether_goods_come_back(card) : 0;
    return card.type() == DBMV::load ? ask_which_goods_of<PurchaseOrders>(card)
                                     : ask_which_goods_of<CustomerOrders>(card);
}

std::int32_t ask_about_orders(MovementCard& card)
{
    const std::int32_t answer = ask_which_goods(card);
    // The condition is repeated because ask_which_goods also answers 0 when it couldn't ask
    // anybody.
    if (answer == 0 && card.window && !unattended())
        card.lines().ask_about_last_rolls();
    return answer;
}

std::int32_t list_2_mov(MovementCard& card, std::int32_t number, std::span<WantedRow> wanted)
{
    Order order;
    if (const Result read = read_order<CustomerOrders>(number, order); !read.ok())
        return read;
    if (const std::int32_t unfit = check_causal_of(order, card))
        return unfit;
    // Remembered now, as dbor2fmmv fills in the party. Only the first order sets the terms; later
    // ones add their rows under them.
    const bool is_first = card.blank(DBMV::party);
    if (!dbor2fmmv(card, order))
        return 0;
    if (is_first)
        take_terms(card, order);
    return or2movrows(card, order, wanted);
}

}
