/*
 * Keeps what is evaded of an order, and the pieces its articles still have open, in step with
 * orders and stock movements. Customer and purchase orders share the same templates, told apart by
 * `Orders`. Posting an order renumbers the rows elsewhere that name it, then counts its movements
 * on the card in hand, which the caller stores. Posting a movement goes the other way: it reads
 * the orders named, counts again and writes them back. In both, `evade` comes before
 * `post_open_quantities`, which compares the rows before and after that count.
 */
#include "database/postings/orders.h"

#include "database/postings/stock.h"
#include "records/DBDF.h"
#include "records/SYST.h"
#include "rules/evaded_value.h"
#include "rules/goods_to_fetch.h"
#include "rules/returned_goods.h"
#include "rules/row_traits.h"
#include "rules/stock.h"

#include <algorithm>
#include <limits>
#include <set>

namespace database {

using namespace rules;
using MovementRows = std::vector<Filed<DBRM::Stored>>;

template <class Orders> using Order = WholeCard<typename Orders::Head, typename Orders::Row>;
template <class Orders> using Rows = std::vector<Record<typename Orders::Row>>;

// The number is packed with whether it is a purchase, so customer order 7 and purchase order 7
// have different references. `post_evasion` takes it apart again.
template <class Orders> static std::int32_t reference_to(std::int32_t order)
{
    return OrderReference {order, Orders::purchases}.to_store();
}

// By pieces, for goods may leave in another unit than they were ordered in. A movement's row that names a row
// with another article evades nothing.
template <class Orders>
static void evade(
    Books& books, Order<Orders>& order, MovementRows moved, const StockMovement* posted = nullptr)
{
    // The movement being posted answers for itself, as the books would have its old state or none.
    // One that can't be found counts as kind 0.
    const auto kind_of = [&](std::int32_t movement) -> std::int32_t {
        if (posted && movement == posted->number())
            return posted->head[DBMV::kind];
        const auto head = books.read<DBMV::Stored>(movement);
        return head ? (*head)[DBMV::kind] : 0;
    };
    std::vector<EvadedRow<Orders>> evaded(order.rows.begin(), order.rows.end());
    sort_as_typed(moved);
    for (const auto& by : moved) {
        // Rows are numbered from 1. A number of 0 gives -1, which turns into the largest unsigned
        // value, so the one bound check below turns it away along with numbers past the last row.
        const auto place = static_cast<std::size_t>(by[DBRM::order_row] - 1);
        if (place < order.rows.size()
            && order.rows[place].characters(Orders::article) == by.characters(DBRM::article))
            evaded[place].add(moved_by<Orders>(order.rows[place], by, kind_of));
    }
    // Rows that no movement names are set too, so that one whose movement has gone doesn't keep
    // the old figure.
    for (std::size_t i = 0; i < evaded.size(); ++i)
        set_evaded<Orders>(order.rows[i], evaded[i].quantity(), evaded[i].value());
    // The head is marked from the finished rows, so this has to follow the loop above.
    const std::vector<RecordRef<typename Orders::Row>> rows(order.rows.begin(), order.rows.end());
    mark_evasion<Orders>(order.head, rows);
}

// A change of 0 costs neither a lookup nor a write. Codes without a card, and articles that aren't
// normal ones, are passed over silently.
void add_to_articles(
    Books& books, const TypedField<DBMG::Stored, Dec>& figure, const std::map<std::string, Dec>& changes)
{
    for (const auto& [code, change] : changes) {
        auto article = change.sign() != 0 ? books.find(DBMG::by_code(code)) : std::nullopt;
        if (!article || !is_normal_article(*article))
            continue;
        article->add(figure, change);
        books.write(*article);
    }
}

// Takes back all that the old rows had open, adds what the new ones have, and nets both by article
// before writing. A row awaiting 10 pieces before and 6 after gives -10 + 6 = -4. If the row's
// article changes, the old code gets the minus and the new one the plus.
template <class Orders>
static void post_open_quantities(Books& books, const Rows<Orders>& before, const Rows<Orders>& after)
{
    std::map<std::string, Dec> changes;
    const auto count = [&changes](const Rows<Orders>& rows, int sign) {
        for (const auto& row : rows)
            if (row[Orders::row_counts] && !is_description(row.characters(Orders::article))) {
                Dec& change = changes[row[Orders::article]];
                const Dec open = awaited_pieces<Orders>(row);
                change = sign < 0 ? change - open : change + open;
            }
    };
    count(before, -1);
    count(after, 1);
    add_to_articles(books, Orders::open_in_article, changes);
}

// ---- Orders

// Rows repeat some of the head, so that their own keys find them by party and date.
static void repeat_head(CustomerOrder& order)
{
    for (auto& row : order.rows) {
        row.set(DBRO::party, order.head[DBOR::party]).set(DBRO::date, order.head[DBOR::date]);
        row.set(DBRO::order_number, order.head[DBOR::number]);
    }
}

static void repeat_head(PurchaseOrder& order)
{
    for (auto& row : order.rows)
        row.set(DBRA::party, order.head[DBAQ::party]).set(DBRA::date, order.head[DBAQ::date]);
}

// The rows that have another number now, by the one they had.
using MovedRows = std::map<std::int32_t, std::int32_t>;

// Rows keep their history, wherever they stand now.
template <class Orders> static MovedRows inherit(const Rows<Orders>& before, Rows<Orders>& after)
{
    const auto traits = [](const Rows<Orders>& rows) {
        std::vector<RowTraits> all;
        for (const auto& row : rows)
            all.push_back(traits_of<Orders>(row));
        return all;
    };
    MovedRows moved;
    // For each old row, its place among the new ones counted from 0, or a negative number if it is
    // gone. A gone row's history goes with it.
    const std::vector<int> places = follow_rows(traits(before), traits(after));
    for (int old = 0; old < std::ssize(places); ++old) {
        if (places[old] < 0)
            continue;
        auto& row = after[places[old]];
        // The edit may have changed the row's unit, so the figure passes through pieces: 2 boxes
        // of 12 are 24 pieces, and a row now kept in single pieces holds 24, not 2.
        const Dec carried = unit_of<Orders>(before[old]).pieces_in(before[old][Orders::carried_over]);
        row.set(Orders::carried_over, unit_of<Orders>(row).holding(carried));
        const Dec evaded = unit_of<Orders>(before[old]).pieces_in(before[old][Orders::evaded]);
        row.set(Orders::evaded, unit_of<Orders>(row).holding(evaded));
        keep_evaded_value<Orders>(row, before[old]);
        row.set(Orders::row_closed, before[old][Orders::row_closed]);
        // Places count from 0 but row numbers from 1: a row going from place 0 to place 2 is
        // entered as 1 to 3. Rows that stay are left out, so an empty map means nobody has to
        // follow.
        if (places[old] != old)
            moved[old + 1] = places[old] + 1;
    }
    return moved;
}

// The number is looked up once and replaced, so rows that swap, 1 to 2 and 2 to 1, come out right.
// For the same reason a row may pass here only once per change: a second pass would undo the swap.
// Answers whether the row was written.
template <class Of>
static bool follow(
    Books& books, Filed<Of>& row, const TypedField<Of, std::int32_t>& order_row, const MovedRows& moved)
{
    const auto now = moved.find(row[order_row]);
    if (now == moved.end())
        return false;
    row.set(order_row, now->second);
    books.write(row);
    return true;
}

// Invoices that owe an order's goods have no movement that leads to them, and may be of another customer.
static void find_invoices_to_fetch(Books& books, std::set<std::int32_t>& documents)
{
    std::map<std::string, Causal> causals;  // few, for many documents
    // This reads the whole range of documents, so `follow_moved_rows` asks for it only if a moved
    // row has something carried over.
    books.each(DBDF::by_internal_number(1),
        DBDF::by_internal_number(std::numeric_limits<std::int32_t>::max()),
        [&](const Filed<DBDF::Stored>& head) {
            const auto [causal, is_new] = causals.try_emplace(head[DBDF::causal]);
            if (is_new)
                causal->second = read_causal(books, causal->first);
            if (leaves_goods_here(head, causal->second))
                documents.insert(head.id);
            return true;
        });
}

static void follow_moved_rows(
    Books& books, std::int32_t reference, MovementRows& rows, const MovedRows& moved, bool are_invoiced)
{
    if (moved.empty())
        return;
    // Sets, because several movements may lead to one document, and a document taken twice would
    // have its rows renumbered twice.
    std::set<std::int32_t> movements, documents;
    // The caller's rows change in place besides being written, as `evade` counts those same rows
    // next.
    for (auto& row : rows)
        if (follow(books, row, DBRM::order_row, moved))
            movements.insert(row[DBRM::head]);
    for (const std::int32_t number : movements)
        if (const auto head = books.read<DBMV::Stored>(number))
            documents.insert((*head)[DBMV::sales_document]);
    documents.erase(0);  // of movements without one
    if (are_invoiced)
        find_invoices_to_fetch(books, documents);
    // A document can hold rows of other orders, whose numbers mean something else; the reference
    // keeps them out.
    for (const std::int32_t number : documents)
        for (auto& row : books.all(DBRI::by_head(number)))
            if (row[DBRI::order] == reference)
                follow(books, row, DBRI::order_row, moved);
}

// The steps depend on each other: rows inherit their history, movement rows take the new numbers,
// and only then are they counted, or goods would land on whatever row now stands at the old
// number. Without `after`, only the open pieces are taken back.
template <class Orders>
static void post_order(Books& books, const Order<Orders>* before, Order<Orders>* after)
{
    const Rows<Orders> none;
    if (after) {
        const std::int32_t reference = reference_to<Orders>(after->number());
        MovementRows moved = books.all(DBRM::by_order(reference));
        repeat_head(*after);
        if (before) {
            const MovedRows places = inherit<Orders>(before->rows, after->rows);
            // Pieces that `post_invoiced_rows` added have no movement to lead to their invoice, so
            // a moved row with anything carried over calls for the wider search. The key is a row
            // number, hence the 1 taken off.
            const bool are_invoiced = std::ranges::any_of(places, [&](const auto& place) {
                return before->rows[place.first - 1][Orders::carried_over].sign() != 0;
            });
            follow_moved_rows(books, reference, moved, places, are_invoiced);
        }
        evade<Orders>(books, *after, moved);
    }
    post_open_quantities<Orders>(books, before ? before->rows : none, after ? after->rows : none);
}

void post_customer_order(Books& books, const CustomerOrder* before, CustomerOrder* after)
{
    post_order<CustomerOrders>(books, before, after);
    // Deleting an order doesn't bring an earlier date back.
    if (after)
        books.note_last_date(SYST::last_customer_order_date, after->head[DBOR::date]);
}

void post_purchase_order(Books& books, const PurchaseOrder* before, PurchaseOrder* after)
{
    post_order<PurchaseOrders>(books, before, after);
    if (after)
        books.note_last_date(SYST::last_supplier_order_date, after->head[DBAQ::date]);
}

// ---- Movements

// The movement being posted isn't stored yet: its rows count as they will be.
static MovementRows rows_that_name(
    Books& books, std::int32_t reference, std::int32_t movement, const StockMovement* after)
{
    MovementRows rows = books.all(DBRM::by_order(reference));
    // The stored rows are the movement's old state. Left in, a changed movement would count twice
    // and a deleted one would still count.
    std::erase_if(rows, [movement](const auto& row) { return row[DBRM::head] == movement; });
    if (after)
        for (const auto& row : after->rows)
            if (row[DBRM::order] == reference)
                rows.push_back({row});
    return rows;
}

// `evade` finds a row by its number less 1, so the rows must come from the books in the order of
// their numbers and without gaps. An order that no longer exists is passed over.
template <class Orders>
static void evade_stored(
    Books& books, std::int32_t number, const MovementRows& moved, const StockMovement* posted)
{
    auto head = books.read<typename Orders::Head>(number);
    if (!head)
        return;
    auto stored = books.all(Orders::rows_by_head(number));
    const Rows<Orders> before(stored.begin(), stored.end());
    Order<Orders> order;
    order.head = *head;
    order.rows = before;
    evade<Orders>(books, order, moved, posted);

    head->assign(order.head);
    books.write(*head);
    // `stored` knows where each row is filed and `before` what it held, so only rows that the
    // count has changed are written.
    for (std::size_t i = 0; i < stored.size(); ++i)
        if (order.rows[i] != before[i]) {
            stored[i].assign(order.rows[i]);
            books.write(stored[i]);
        }
    post_open_quantities<Orders>(books, before, order.rows);
}

// They count on as those whose movements are gone.
void post_invoiced_rows(Books& books, std::int32_t order, const InvoicedRows& rows)
{
    for (const auto& [invoiced, pieces] : rows) {
        const auto& [number, article] = invoiced;
        auto row = books.find(DBRO::by_head(order, number));
        if (!row || (*row)[DBRO::article] != article)
            continue;
        const RowUnit unit = unit_of<CustomerOrders>(*row);
        // The sum is made in pieces, then put back in the row's unit: 2 boxes of 12 carried over
        // and 12 pieces more make 36, which is 3 boxes. Negative pieces lower it the same way.
        row->set(DBRO::carried_over, unit.holding(unit.pieces_in((*row)[DBRO::carried_over]) + pieces));
        books.write(*row);
    }
    // This reads the rows from the books again, so the new figures must have been written by now.
    evade_stored<CustomerOrders>(
        books, order, books.all(DBRM::by_order(reference_to<CustomerOrders>(order))), nullptr);
}

void post_evasion(Books& books, const StockMovement* before, const StockMovement* after)
{
    // An order named only before must lose the goods and one named only now must gain them, so
    // both sides are gathered, each order once. Reference 0 stands for rows without an order.
    std::set<std::int32_t> references;
    for (const StockMovement* movement : {before, after})
        if (movement)
            for (const auto& row : movement->rows)
                references.insert(row[DBRM::order]);
    references.erase(0);
    for (const std::int32_t reference : references) {
        const MovementRows moved
            = rows_that_name(books, reference, (after ? after : before)->number(), after);
        const auto [order, is_purchase] = OrderReference::stored(reference);
        if (is_purchase)
            evade_stored<PurchaseOrders>(books, order, moved, after);
        else
            evade_stored<CustomerOrders>(books, order, moved, after);
    }
}

}
