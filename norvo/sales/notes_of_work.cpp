/*
 * Matches delivery notes with work that is charged at a lump sum, from either side. An invoice
 * without goods looks for earlier notes of its customer that it may cover; a note looks for open
 * orders at a lump sum that it may fall under. Both only suggest, by dates, references and
 * amounts, and a question in words can be made of the notes found. The link itself is the
 * invoice's number, written into each note, and that is also how an invoice is later known to
 * cover some.
 */
#include "norvo/sales/notes_of_work.h"

#include "common/documents.h"
#include "common/meanwhile.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/goods_by_name.h"
#include "norvo/sales/parts_of_work.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/session.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/returned_goods.h"
#include "rules/evasion.h"

#include <algorithm>
#include <set>

namespace norvo {

using rules::DocumentKind;

// Both tests are needed: a row of words names no article, and an article may be one that isn't
// kept in stock.
static bool is_of_stock(RecordView<DBRI::Stored> row)
{
    return rules::names_article(row[DBRI::article]) && is_kept_in_stock(row[DBRI::article]);
}

// A machine that was repaired goes back for nothing, and its work is charged there.
static bool charges_goods(DocumentHead note)
{
    // One row of stock goods with a price is enough; goods at no price don't count.
    bool any = false;
    for (const auto& row : scan(DBRI::by_head(note[DBDF::internal_number])))
        any = any || (!row.blank(DBRI::net_price) && is_of_stock(row));
    return any;
}

// Goods are part of what has one price, never of hours. An invoice of half the work is for all of them, too.
static rules::LireEuro lump_sum_of(const Document& invoice)
{
    // The net price is taken whole and not multiplied by the quantity. A row of 0.5 at 1000 counts
    // for 1000, while 8 hours at 30 are above 1 and count for nothing.
    rules::LireEuro all;
    for (const auto& row : invoice.rows)
        if (const rules::Dec part = row[DBRI::quantity].typed(); part.sign() > 0 && part.compare(1) <= 0)
            all = sum(all, row[DBRI::net_price]);
    return all;
}

bool charges_work_alone(const Document& invoice)
{
    return is_sales_invoice(kind_of(invoice.head)) && !invoice.head[DBDF::moved_elsewhere]
        && std::ranges::none_of(invoice.rows, is_of_stock);
}

// An order says when. Without one it was some weeks ago.
static DayNumber begin_of_work(const Document& invoice)
{
    // An order can only move the beginning back. For an invoice of day 1000 it is day 938; an
    // order of day 900 makes it 900, one of day 980 leaves it at 938.
    constexpr int longest_job = 62;  // days
    DayNumber begun = invoice.head[DBDF::date] - longest_job;
    for (const std::int32_t number : orders_of(invoice))
        if (const auto order = find_record(DBOR::by_internal_number(number)))
            begun = std::min<DayNumber>(begun, order[DBOR::date]);
    return begun;
}

static bool is_of_another_job(DocumentHead note, const std::string& reference)
{
    // Only two references that are both filled in and differ set the jobs apart. An empty one on
    // either side says nothing.
    const std::string its = note[DBDF::their_reference];
    return !its.empty() && !reference.empty() && its != reference;
}

std::vector<Filed<DBDF::Stored>> notes_that_may_belong_to(const Document& invoice)
{
    const DocumentHead head = invoice.head;
    const DayNumber begun = begin_of_work(invoice);
    const rules::LireEuro lump_sum = lump_sum_of(invoice);
    // The note's amount is brought into the invoice's currency first, as the lump sum is in that
    // one.
    const auto is_worth_more = [&](DocumentHead note) {
        return exceeds(exchanged(note[DBDF::taxable], money_of(note), money_of(head)), lump_sum);
    };
    std::vector<Filed<DBDF::Stored>> notes;
    // These tests need only the heads of the notes, so the rows are read just for the few that
    // pass.
    for (const auto& note : scan(DBDF::by_party(head[DBDF::party])))
        if (get_stato_docfisc(note) == DocumentState::to_invoice && !is_return(note[DBDF::causal])
            && note[DBDF::date] <= head[DBDF::date] && note[DBDF::date] >= begun
            && !is_of_another_job(note, head[DBDF::their_reference]) && !is_worth_more(note))
            notes.push_back(note);
    // All the scans are announced before erase_if begins the first of them.
    for (const auto& note : notes)
        database::will_scan(DBRI::by_head(note[DBDF::internal_number]));
    std::erase_if(notes, [](const auto& note) { return !charges_goods(note); });
    return notes;
}

std::vector<OrderedWork> ordered_work_of(const std::string& customer)
{
    std::vector<Filed<DBOR::Stored>> orders;
    for (const auto& order : scan(DBOR::by_party(customer)))
        if (order[DBOR::confirmed] && !order[DBOR::fully_evaded])
            orders.push_back(order);
    for (const auto& order : orders)
        database::will_scan(DBRO::by_head(order[DBOR::internal_number]));
    std::vector<OrderedWork> work;
    for (const auto& order : orders) {
        // What is still to be charged on this order: rows at a lump sum with pieces left, each at
        // the price of its rest. An order where this comes to nothing isn't listed.
        rules::LireEuro open;
        for (const auto& row : scan(DBRO::by_head(order[DBOR::internal_number])))
            if (const rules::Dec left = rules::open_pieces<rules::CustomerOrders>(row);
                left.sign() > 0 && is_lump_sum(row))
                open = sum(open, price_of_rest(row, left, row[DBRO::net_price]));
        if (in_account_currency(open).sign() > 0)
            work.push_back({order, open});
    }
    return work;
}

static bool is_charged_without_order(RecordView<DBRI::Stored> row)
{
    // An order number of 0 means that the row comes from no order.
    return row[DBRI::order] == 0 && row[DBRI::quantity].sign() > 0 && !row.blank(DBRI::net_price);
}

bool charges_rows_without_order(const Document& note)
{
    return !is_return(note.head[DBDF::causal]) && std::ranges::any_of(note.rows, is_charged_without_order);
}

bool may_belong_to(const Document& note, std::span<const OrderedWork> work)
{
    const DocumentHead head = note.head;
    // The order must not be later than the note, the references must not contradict each other,
    // and the whole note has to fit into what is open, in the order's currency. With 1000 open, a
    // note of 800 fits and one of 1500 doesn't.
    const auto has_room_for_it = [&](const OrderedWork& ordered) {
        return ordered.order[DBOR::date] <= head[DBDF::date]
            && !is_of_another_job(head, ordered.order[DBOR::their_reference])
            && !exceeds(
                exchanged(head[DBDF::taxable], money_of(head), money_of(ordered.order)), ordered.open);
    };
    // The last test wants a single row that is both charged without an order and of stock. Two
    // rows with one quality each don't do.
    return std::ranges::any_of(work, has_room_for_it) && !is_return(head[DBDF::causal])
        && std::ranges::any_of(
            note.rows, [](const auto& row) { return is_charged_without_order(row) && is_of_stock(row); });
}

bool charges_notes(const Document& invoice)
{
    // The link is kept in the notes alone, so the customer's notes are searched for the invoice's
    // number.
    for (const auto& note : scan(DBDF::by_party(invoice.head[DBDF::party])))
        if (note[DBDF::work_invoice] == invoice.number())
            return true;
    return false;
}

std::string question_about(std::span<const Filed<DBDF::Stored>> notes)
{
    std::string names, goods;
    // Article codes already named. insert tells whether a code is new, so goods that are on
    // several notes are described once.
    std::set<std::string> told;
    for (const auto& note : notes) {
        add_to_list(names, reference_of(note) + " del " + day_in_words(note[DBDF::date]));
        for (const auto& row : scan(DBRI::by_head(note[DBDF::internal_number])))
            if (rules::names_article(row[DBRI::article]) && told.insert(row[DBRI::article]).second)
                add_to_list(goods, row[DBRI::description]);
    }
    if (notes.size() > 1)
        return MGetString(text_id::DLsv, {names, goods});
    // For one note, the number of different articles decides whether the extra sentence is added.
    return MGetString(text_id::DLav, {names, goods}) + (told.size() > 1 ? MGetString(text_id::DLpa) : "");
}

Result charge_with_work(std::span<const Filed<DBDF::Stored>> notes, std::int32_t invoice)
{
    for (const auto& note : notes) {
        // The state is tested again on the card being changed, since the note may have been
        // invoiced after it was proposed.
        const Result marked = change_card<DBDF::Stored>(note.id, [&](auto& head) -> Result {
            if (get_stato_docfisc(head) != DocumentState::to_invoice)
                return refusal::taken_meanwhile;
            // Both fields go together: the first takes the note out of those to invoice, the
            // second says which invoice covers it.
            head.set(DBDF::to_invoice, false).set(DBDF::work_invoice, invoice);
            return 0;
        });
        // The first refusal ends the loop with earlier notes already marked. The caller's
        // transaction has to be given up then, or they would stay so.
        if (!marked.ok())
            return marked;
    }
    return 0;
}

}
