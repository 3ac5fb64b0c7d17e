/*
 * Works out how much of an order's down payment, cash on delivery and advances is still free once
 * the documents with its goods have taken their parts. The rest is counted anew on each request:
 * documents_with_prepayments gathers the papers in the order in which they take, take_payments_off
 * and find_advance_left subtract them, and prepayments_of joins the results in the money that was
 * asked for. Advances have a second limit, what their own invoice still has, and that limit is
 * shared by the slots and orders that name it. The open document is passed in and replaces its
 * archived version, so callers choose what counts by what they leave in it. The later functions
 * put this into words, sum up a customer's deposits, or write the orders anew after a deletion.
 */
#include "norvo/sales/prepayments_left.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/accounting/prints/document_currency.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_order.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/trade_head.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/TBTD.h"
#include "rules/bounds.h"

#include <algorithm>
#include <limits>
#include <map>
#include <set>
#include <vector>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;
using Advance = RecordRef<DBDF::Advance::Stored>;
using AdvanceView = RecordView<DBDF::Advance::Stored>;

// The taxable amount alone decides: a slot that names an invoice but has no taxable amount counts
// as empty.
bool has_advances(DocumentHead head)
{
    return std::ranges::any_of(
        DBDF::advance, [&](const auto& slot) { return !head[slot].blank(DBDF::Advance::taxable); });
}

bool has_prepayments(DocumentHead head)
{
    return !head.blank(DBDF::down_payment) || !head.blank(DBDF::cash_on_delivery) || has_advances(head);
}

// `dropped` is a set of bits, and both may be given at once. Down payment and cash on delivery go
// together, while an advance slot is cleared whole, with the name of its invoice.
void drop_payments(RecordRef<DBDF::Stored> head, std::uint32_t dropped)
{
    if (dropped & by_orders::payments)
        head.set(DBDF::down_payment, {}).set(DBDF::cash_on_delivery, {});
    if (dropped & by_orders::advances)
        for (const auto& slot : DBDF::advance)
            head[slot].clear();
}

// Keeps the head's number but no rows. So the result takes nothing itself, as orders_of finds no
// order in it, and its archived version is still passed over by documents_with_prepayments.
Document head_without_payments(const Document& document)
{
    Document alone;
    alone.head = document.head;
    drop_payments(alone.head, by_orders::payments | by_orders::advances);
    return alone;
}

// The order's customer may have been corrected since the first of them.
static std::set<std::string> parties_of(RecordView<DBOR::Stored> order)
{
    std::set<std::string> parties {order[DBOR::party]};
    std::int32_t movement = 0;
    const rules::OrderReference reference {order[DBOR::internal_number], false};
    // The exchange compares each row with the movement of the row before it and remembers the new
    // one, so a run of rows from one movement looks up its head once. By then `movement` is
    // already the new number.
    for (const auto& row : scan(DBRM::by_order(reference.to_store())))
        if (row[DBRM::head] != std::exchange(movement, row[DBRM::head]))
            parties.insert(find_record(DBMV::by_number(movement))[DBMV::party]);
    return parties;
}

// Whether what the document takes off is taken. Goods on trial aren't sold. Of a note and its invoice, the
// invoice does. Beside notes that are still to invoice, other papers leave them their part; only when an
// invoice asks for the money they have taken nothing but what was typed on them. An invoice without the
// order's goods that has taken a note over has that note's part.
static bool has_taken(DocumentHead head, std::uint32_t proposed, const MadeInvoices* made)
{
    // Other kinds of document count in full, whether they are confirmed or not. Callers that want
    // drafts left out have to remove them beforehand, as deposit_taken does.
    if (kind_of(head) != DocumentKind::delivery_note)
        return true;
    // Without `made`, a note that is neither invoiced nor a transfer counts. With it, a note whose
    // `proposed` bit is set in typed_terms counts for nothing unless it was taken over, and
    // neither does one that is in made->notes.
    return !is_invoiced(head) && !is_transfer(head[DBDF::causal])
        && (!made || was_taken_over(head)
            || (!(head[DBDF::typed_terms] & proposed) && !made->notes.contains(head[DBDF::internal_number])));
}

// The set is sorted, so "the first order" in the sharing below is the one with the lowest internal
// number, whatever the order of the rows. Changing the container would change which order pays
// first.
std::set<std::int32_t> orders_of(const Document& document)
{
    std::set<std::int32_t> orders;
    for (const auto& row : document.rows)
        if (has_ordered_goods(row))
            orders.insert(row[DBRI::order]);
    return orders;
}

// As they were written: the open document stands for the one that the archive has. Those for one order come
// first: what they have taken is that one's.
static std::vector<Document> documents_with_prepayments(
    const std::set<std::string>& parties, const Document& open, const MadeInvoices* made = nullptr)
{
    std::vector<Document> documents;
    // The open document counts as it stands now, with changes that were not saved. Without
    // payments or without ordered goods it is left out, and its archived version stays out as
    // well.
    if (has_prepayments(open.head) && !orders_of(open).empty())
        documents.push_back(open);
    // The tests on the head come first because read_card has to fetch the whole document. Whether
    // it has ordered goods can be told from its rows alone, so that test is last.
    const auto add_if_it_evades = [&](const auto& head) {
        const DocumentKind kind = kind_of(head);
        Document document;
        if (kind != DocumentKind::credit_note && kind != DocumentKind::pro_forma && has_prepayments(head)
            && head[DBDF::internal_number] != open.number() && read_card(head.id, document).ok()
            && !orders_of(document).empty())
            documents.push_back(std::move(document));
    };
    for (const std::string& party : parties)
        for (const auto& head : scan(DBDF::by_party(party)))
            add_if_it_evades(head);
    // Older documents take first. A document without a number yet has 0 and would come before all
    // others, so it is sorted as if it had the highest number.
    std::ranges::stable_sort(documents, {}, [](const Document& document) {
        return document.number() == 0 ? std::numeric_limits<std::int32_t>::max() : document.number();
    });
    // These are added after the sorting, so they take after the archived documents and in the
    // order in which they were made.
    if (made)
        for (const Document* const other : made->invoices)
            if (has_prepayments(other->head))
                documents.push_back(*other);
    // The partition has to be stable to keep the sorted order within both groups. With document 7
    // for orders 3 and 4, document 9 for order 3 and a new one for order 4, the result is 9, the
    // new one, 7.
    std::ranges::stable_partition(
        documents, [](const Document& document) { return orders_of(document).size() == 1; });
    return documents;
}

// Compares what is printed of the invoice and not its internal number, so it also works for
// advances whose invoice is not on file.
static bool name_one_invoice(AdvanceView one, AdvanceView other)
{
    using namespace DBDF::Advance;
    return one[number] == other[number] && one[suffix] == other[suffix] && one[date] == other[date];
}

// One invoice with two VAT codes fills two slots, and they are two advances here. Each is deducted
// only from goods with its own code.
bool is_same_advance(AdvanceView one, AdvanceView other)
{
    return name_one_invoice(one, other) && one[DBDF::Advance::vat_code] == other[DBDF::Advance::vat_code];
}

// ---- In two currencies

Money money_of(RecordView<DBOR::Stored> order)
{
    // The order's own rate replaces only the euro rate, and only where its currency is foreign and
    // a rate was entered. Otherwise the rates found for the currency stand.
    LireEuro rates = exchange_rates(order[DBOR::currency]);
    if (rules::is_foreign(order[DBOR::currency]) && !order.blank(DBOR::exchange_rate))
        rates.euro = order[DBOR::exchange_rate];
    return {order[DBOR::currency], rates};
}

// Changes the slot in place. Nothing in the slot says which money it is in, so the caller has to
// keep track of it and must not convert twice.
void convert(Advance advance, const Money& from, const Money& to)
{
    using namespace DBDF::Advance;
    advance.set(taxable, exchanged(advance[taxable], from, to)).set(vat, exchanged(advance[vat], from, to));
}

// Takes as much of the rest as is left. Compared as the document has it: what it has taken whole leaves no
// cent of an exchange.
static void take_off(LireEuro& left, const Money& money, LireEuro& rest, const Money& taken_in)
{
    // In one currency, with 100 left and 60 to take, 40 are left. With 60 left and 100 to take,
    // nothing is left and `rest` keeps 40 for the next order. When both are equal the second
    // branch gives a plain zero, without converting back.
    const LireEuro whole = exchanged(left, money, taken_in);
    left = exceeds(whole, rest) ? sum(left, -exchanged(rest, taken_in, money)) : LireEuro();
    // Needs `whole` as it was before `left` changed, so it can't be worked out again from `left`
    // here.
    rest = rest_of(rest, whole);
}

// ---- What is left of them

// Its invoice may have less than the order: other documents have deducted it, or it was refunded.
static void limit_to_invoice(Advance left, AdvanceInvoice& invoice, const Money& money)
{
    using namespace DBDF::Advance;
    // Without the invoice there is nothing to compare with, and the advance keeps the amount that
    // the order gives it.
    if (!invoice.is_on_file())
        return;
    const Taxed free = invoice.left(money, left[vat_code]);
    // The taxable amount decides for both, and the VAT comes from the same line of the invoice, so
    // that the two still belong together. The amount can only go down here.
    if (exceeds(left[taxable], free.taxable))
        left.set(taxable, free.taxable).set(vat, free.vat);
}

namespace {

// Both start as copies of one order. `ordered` keeps what was agreed and is merely converted,
// while `left` is reduced by what documents have taken.
struct Prepayments {
    Record<DBOR::Stored> ordered;
    Record<DBOR::Stored> left;
};

using Orders = std::map<std::int32_t, Record<DBOR::Stored>>;

}

// Leaves each order what no document has taken. One for several orders has taken from the first of them
// first, as far as that had something left.
static void take_payments_off(
    Orders& orders, std::span<const Document> documents, const MadeInvoices* made = nullptr)
{
    // Serves both payments: `ordered` is the field of the order and `taken` the matching field of
    // the document. A document that takes off 150 for orders 3 and 8, which have 100 and 80,
    // leaves 0 in order 3 and 30 in order 8.
    const auto take = [&](const Document& document, const auto& ordered, const auto& taken) {
        const Money money = money_of(document.head);
        LireEuro rest = document.head[taken];
        for (const std::int32_t number : orders_of(document)) {
            if (rest == LireEuro())
                return;
            // The document may have to take from an order that nobody asked about first. Without
            // loading it, its whole amount would fall on the orders already in the map, and too
            // little would be left of them.
            if (!orders.contains(number))
                orders.emplace(number, find_record(DBOR::by_internal_number(number)).bytes());
            auto& order = orders.at(number);
            LireEuro left = order[ordered];
            take_off(left, money_of(order), rest, money);
            // Written back at once, since the next document must find what this one has left.
            order.set(ordered, left);
        }
    };
    for (const Document& document : documents) {
        const DocumentHead head = document.head;
        // Of a note and its invoice, the one collects on delivery and the other deducts.
        if (kind_of(head) == DocumentKind::delivery_note || !head[DBDF::moved_elsewhere])
            take(document, DBOR::cash_on_delivery, DBDF::cash_on_delivery);
        // Down payment and cash on delivery are tested apart: one document may collect the cash
        // and yet not count for the down payment.
        if (has_taken(head, by_orders::payments, made))
            take(document, DBOR::down_payment, DBDF::down_payment);
    }
}

// Expects the amounts in the order's own money, because take_payments_off reads them with
// money_of(order). Any conversion has to come afterwards.
static void find_payments_left(
    Prepayments& all, std::span<const Document> documents, const MadeInvoices* made)
{
    Orders orders {{all.left[DBOR::internal_number], all.left}};
    take_payments_off(orders, documents, made);
    for (const auto& payment : {DBOR::down_payment, DBOR::cash_on_delivery})
        all.left.set(payment, orders.at(all.left[DBOR::internal_number])[payment]);
}

// What an order has named of the advance, and credit notes have taken off again.
static Taxed share_of(std::int32_t number, AdvanceView advance, const Money& money, const Taxed& given_back)
{
    // An order that does not name this advance has a share of nothing, so a document's deduction
    // passes it by and goes on to its next order.
    const auto order = find_record(DBOR::by_internal_number(number));
    for (const auto& slot : DBOR::advance)
        if (Record<DBDF::Advance::Stored> named(order[slot].bytes()); is_same_advance(named, advance)) {
            convert(named, money_of(order), money);
            Taxed share {named[DBDF::Advance::taxable], named[DBDF::Advance::vat]};
            share.add(given_back);
            return share;
        }
    return {};
}

// An advance is worth what was paid then, whatever the rates are by now: it is counted in its invoice's
// currency. A document deducts it only where it has its VAT code, and for the first of its orders first.
static void find_advance_left(std::int32_t order, Advance ordered, Advance left, const Money& money,
    AdvanceInvoice& invoice, std::span<const Document> documents, const MadeInvoices* made)
{
    using namespace DBDF::Advance;
    // What credit notes have given back can be deducted again, so it is added to each order's
    // share before the documents take from it.
    const Taxed given_back = invoice.line_of(ordered[vat_code]).given_back;
    std::map<std::int32_t, Taxed> shares {{order, {ordered[taxable], ordered[vat]}}};
    shares[order].add(given_back);
    // Taxable amount and VAT are taken off side by side, each with its own rest, through the
    // document's orders in ascending number. Other orders' shares are counted only to find how
    // much falls on this one.
    const auto take = [&](const Document& document, AdvanceView taken) {
        const Money taken_in = money_of(document.head);
        Taxed rest {taken[taxable], taken[vat]};
        for (const std::int32_t number : orders_of(document)) {
            if (!shares.contains(number))
                shares.emplace(number, share_of(number, ordered, money, given_back));
            Taxed& share = shares.at(number);
            take_off(share.taxable, money, rest.taxable, taken_in);
            take_off(share.vat, money, rest.vat, taken_in);
        }
    };
    for (const Document& document : documents) {
        // The document's rows have to include the advance's VAT code, for otherwise it names the
        // advance without deducting it.
        const auto has_code = [&](const auto& row) { return row[DBRI::vat_code] == ordered[vat_code]; };
        for (const auto& slot : DBDF::advance)
            if (is_same_advance(document.head[slot], ordered)
                && has_taken(document.head, by_orders::advances, made)
                && std::ranges::any_of(document.rows, has_code))
                take(document, document.head[slot]);
    }
    left.assign(ordered);
    // What was given back may raise the share above the ordered amount, but the order never gets
    // more than it named. With 100 ordered, 20 given back and 10 taken, the share is 110 and 100
    // stay; with 50 taken, 70 are left.
    if (!exceeds(shares[order].taxable, ordered[taxable]))
        left.set(taxable, shares[order].taxable).set(vat, shares[order].vat);
    // First the limit, then the deduction. The invoice object is shared by the slots, so the
    // deduction keeps the next slot from being promised the same money.
    limit_to_invoice(left, invoice, money);
    invoice.deduct(money, left);
}

// Without what the open document has.
static AdvanceInvoice advance_invoice(
    std::int32_t number, std::string_view customer, const Document& open, const MadeInvoices* made)
{
    // Decides which other documents reduce the invoice. The open one is left out by its number,
    // and callers that want its present amounts counted deduct them themselves.
    AdvanceInvoice invoice(number, customer, [&](DocumentHead other) {
        return other[DBDF::internal_number] != open.number() && has_taken(other, by_orders::advances, made);
    });
    // Invoices that are being made together are deducted with their present amounts, as far as
    // they are for this customer and have advances.
    if (made)
        for (const Document* const other : made->invoices)
            if (other->head[DBDF::party] == customer && has_advances(other->head))
                invoice.deduct(other->head, summary_of(*other));
    return invoice;
}

static bool has_payments(RecordView<DBOR::Stored> order)
{
    return !order.blank(DBOR::down_payment) || !order.blank(DBOR::cash_on_delivery)
        || std::ranges::any_of(
            DBOR::advance, [&](const auto& slot) { return !order[slot].blank(DBOR::Advance::taxable); });
}

// Of the order, for the open document and in its money.
static Prepayments prepayments_of(RecordView<DBOR::Stored> order, const Document& open,
    const Money& wanted_in, const MadeInvoices* made = nullptr)
{
    Prepayments all {Record<DBOR::Stored>(order.bytes()), Record<DBOR::Stored>(order.bytes())};
    // An order without payments is answered before any documents are scanned and read, which is
    // the costly part.
    if (!has_payments(order))
        return all;
    const Money ordered_in = money_of(order);
    const std::vector<Document> documents = documents_with_prepayments(parties_of(order), open, made);
    // Has to come before the conversion below, while both records are still in the order's own
    // money.
    find_payments_left(all, documents, made);
    for (Record<DBOR::Stored>* const record : {&all.ordered, &all.left})
        for (const auto& payment : {DBOR::down_payment, DBOR::cash_on_delivery})
            record->set(payment, exchanged((*record)[payment], ordered_in, wanted_in));
    // One entry for each advance invoice, kept across the slots: two slots that name the same
    // invoice have to draw on the same rest.
    std::map<std::int32_t, AdvanceInvoice> invoices;
    for (const auto& slot : DBOR::advance) {
        if (order[slot].blank(DBOR::Advance::taxable))
            continue;
        // These refer to the bytes within `all`, so changing them changes the answer. The order's
        // slots are read as a document's slots, which requires both to be laid out alike.
        const Advance ordered(all.ordered[slot].bytes()), left(all.left[slot].bytes());
        const std::int32_t number = ordered[DBDF::Advance::document];
        auto place = invoices.find(number);
        if (place == invoices.end()) {
            // Done once for each invoice, when it is first met. Repeating it for a second slot
            // would deduct the open document's advances twice.
            place = invoices.emplace(number, advance_invoice(number, order[DBOR::party], open, made)).first;
            for (const auto& taken : DBDF::advance)  // other orders' part of it, whatever goods it is for
                if (open.head[taken][DBDF::Advance::document] == number)
                    place->second.deduct(money_of(open.head), open.head[taken]);
        }
        AdvanceInvoice& invoice = place->second;
        // Invoice, order and document may each have their own currency. The count is made in the
        // invoice's, or in the order's where the invoice is not on file.
        const Money money = invoice.is_on_file() ? invoice.money() : ordered_in;
        convert(ordered, ordered_in, money);
        // `left` is not converted beforehand because it is assigned from `ordered` in there, and
        // so comes out in `money`. That is why only `ordered` is converted on the way in and both
        // on the way out.
        find_advance_left(order[DBOR::internal_number], ordered, left, money, invoice, documents, made);
        convert(ordered, money, wanted_in);
        convert(left, money, wanted_in);
    }
    return all;
}

// The amounts are in the document's money and not in the order's, ready to be put in its head.
Record<DBOR::Stored> left_for(
    const Document& document, RecordView<DBOR::Stored> order, const MadeInvoices* made)
{
    return prepayments_of(order, document, money_of(document.head), made).left;
}

// Looks at the advance invoices alone and not at what the orders have left. Amounts are lowered
// where the invoice has less and are not raised; slots without an invoice number stay as they are.
void keep_within_paid(RecordRef<DBDF::Stored> invoice, const MadeInvoices& made)
{
    for (const auto& slot : DBDF::advance) {
        const Advance advance = invoice[slot];
        if (advance.blank(DBDF::Advance::document) || advance.blank(DBDF::Advance::taxable))
            continue;
        AdvanceInvoice paid
            = advance_invoice(advance[DBDF::Advance::document], invoice[DBDF::party], {}, &made);
        limit_to_invoice(advance, paid, money_of(invoice));
    }
}

// The empty document with only a number keeps that document's archived version out of the count.
// With 0, no numbered document is kept out. The amounts are in the order's own money.
static Record<DBOR::Stored> order_with_left(std::int32_t number, std::int32_t document)
{
    Document itself;
    itself.head.set(DBDF::internal_number, document);
    const auto order = find_record(DBOR::by_internal_number(number));
    return prepayments_of(order, itself, money_of(order)).left;
}

bool has_advance_left(std::int32_t order, std::string_view vat_code, std::int32_t document)
{
    const auto left = order_with_left(order, document);
    return std::ranges::any_of(DBOR::advance, [&](const auto& slot) {
        return !left[slot].blank(DBOR::Advance::taxable) && left[slot][DBOR::Advance::vat_code] == vat_code;
    });
}

// The position tells what a figure is: down payment, cash on delivery, then the taxable amount of
// each advance slot. Empty slots give a zero so that the positions hold.
std::vector<LireEuro> prepayments_left(std::int32_t number, std::int32_t document)
{
    const auto left = order_with_left(number, document);
    std::vector<LireEuro> figures {left[DBOR::down_payment], left[DBOR::cash_on_delivery]};
    for (const auto& slot : DBOR::advance)
        figures.push_back(left[slot][DBOR::Advance::taxable]);
    return figures;
}

// Changes only the record that it was given, and answers whether anything in it differs; storing
// it is up to the caller.
bool leave_out_refunded(RecordRef<DBOR::Stored> order)
{
    using namespace DBDF::Advance;
    const Record<DBOR::Stored> before(order.bytes());
    for (const auto& slot : DBOR::advance) {
        const Advance advance(order[slot].bytes());
        if (advance.blank(document) || advance.blank(taxable))
            continue;
        // Only credit notes are counted, so that what invoices have deducted does not shrink what
        // the order says was paid.
        AdvanceInvoice invoice(advance[document], order[DBOR::party],
            [](DocumentHead other) { return kind_of(other) == DocumentKind::credit_note; });
        // A slot is touched only where its VAT code's line has a refund. An advance that is merely
        // used up keeps its full amount in the order.
        if (invoice.is_on_file() && invoice.line_of(advance[vat_code]).refunded != Taxed())
            limit_to_invoice(advance, invoice, money_of(order));
    }
    return !(before == Record<DBOR::Stored>(order.bytes()));
}

static bool is_for_open_order(AdvanceView advance, std::string_view customer)
{
    for (const auto& order : scan(DBOR::by_party(customer)))
        if (!order[DBOR::fully_evaded] && std::ranges::any_of(DBOR::advance, [&](const auto& slot) {
                return name_one_invoice(AdvanceView(order[slot].bytes()), advance);
            }))
            return true;
    return false;
}

// An open order that names the invoice is enough. Failing that, it is enough that something is
// already gone from one of its lines, whichever document took it.
bool is_counted_on(DocumentHead invoice)
{
    const std::int32_t number = invoice[DBDF::internal_number];
    const std::string customer = invoice[DBDF::party];
    for (const auto& order : scan(DBOR::by_party(customer)))
        if (!order[DBOR::fully_evaded] && std::ranges::any_of(DBOR::advance, [&](const auto& slot) {
                return order[slot][DBOR::Advance::document] == number;
            }))
            return true;
    return std::ranges::any_of(AdvanceInvoice(number, customer, 0).all_lines(),
        [](const AdvanceLine& line) { return line.gone() != Taxed(); });
}

// Amounts too small to mention are dropped here, so callers pass what they have without testing it
// first.
static void add_left(
    std::string& list, const std::string& of, const LireEuro& amount, std::string_view currency)
{
    if (exceeds(amount, rules::in_both(1)))  // cents are left by rounding
        add_to_list(list,
            joined_words(
                {of + ",", grouped(in_account_currency(amount).at(2).text()), foreign_currency(currency)},
                " "),
            " · ");
}

// Of an advance that an order or a document of this customer names. `told` are the invoices whose rest has
// been named before.
static void add_rest(std::string& list, AdvanceView advance, const std::string& customer,
    const std::string& reason, const std::string& currency, std::set<std::int32_t>& told)
{
    using namespace DBDF::Advance;
    // The order of the two tests matters: an advance for an open order is left out before it is
    // marked as told. Invoices without an internal number can't be told apart by it, so they are
    // not marked.
    if (is_for_open_order(advance, customer)
        || (advance[document] != 0 && !told.insert(advance[document]).second))
        return;
    const AdvanceInvoice invoice(advance[document], customer, 0);
    Taxed rest = invoice.rest();
    // Without the invoice, the amounts, the reason and the currency come from the order or
    // document that names the advance.
    if (!invoice.is_on_file())
        rest = {advance[taxable], advance[vat]};
    // Where the payment is split, the VAT was not part of what the customer paid. Of 100 with 22
    // of VAT, 122 are named, or just 100 with split payment.
    add_left(list, "acconto " + fill_numdoc_from_fields(advance[DBDF::Advance::number], advance[suffix]),
        sum(rest.taxable,
            splits_payment(invoice.is_on_file() ? invoice.reason() : reason) ? LireEuro() : rest.vat),
        invoice.is_on_file() ? invoice.money().currency : currency);
}

static void add_left_of_evaded(std::string& list, std::int32_t number, std::set<std::int32_t>& told)
{
    const auto order = find_record(DBOR::by_internal_number(number));
    // An open order is passed over because its next document can still take the rest.
    if (!order[DBOR::fully_evaded] || !has_payments(order))
        return;
    const auto left = order_with_left(number, 0);
    add_left(
        list, "caparra dell'ordine " + reference_of(order), left[DBOR::down_payment], order[DBOR::currency]);
    // The slot is tested in the order and not in what is left: add_rest names the rest of the
    // whole invoice, which may have money even when this order's share is used up.
    for (const auto& slot : DBOR::advance)
        if (!order[slot].blank(DBOR::Advance::taxable))
            add_rest(list, AdvanceView(left[slot].bytes()), order[DBOR::party], order[DBOR::reason],
                order[DBOR::currency], told);
}

std::string money_left(std::span<const std::int32_t> orders, DocumentHead document)
{
    // Shared by the orders and the document's own slots, so that an advance invoice that both name
    // is listed once.
    std::set<std::int32_t> told;
    std::string list;
    if (kind_of(document) == DocumentKind::credit_note) {
        const Document invoice = credited_invoice(document);
        add_left(list, "caparra della fattura " + reference_of(invoice.head),
            deposit_given_back(invoice.head, money_of(invoice.head)), invoice.head[DBDF::currency]);
    }
    for (const std::int32_t order : orders)
        add_left_of_evaded(list, order, told);
    for (const auto& slot : DBDF::advance) {
        const AdvanceView advance(document[slot].bytes());
        if (advance[DBDF::Advance::document] != 0)
            add_rest(
                list, advance, document[DBDF::party], document[DBDF::reason], document[DBDF::currency], told);
    }
    return list.empty() ? list : "Da scalare o rimborsare: " + list;
}

// ---- Once documents are deleted for good

std::set<std::string> customers_it_counts_for(const Document& document)
{
    const std::string customer = document.head[DBDF::party];
    const auto names_it = [&](const auto& order) {
        return std::ranges::any_of(DBOR::advance,
            [&](const auto& slot) { return order[slot][DBOR::Advance::document] == document.number(); });
    };
    // A credit note counts without any payments in its head, since it may have given back part of
    // an advance. Otherwise the document still matters if one of the customer's orders names it as
    // an advance invoice.
    bool counts = has_prepayments(document.head) || kind_of(document.head) == DocumentKind::credit_note;
    if (!counts)
        for (const auto& order : scan(DBOR::by_party(customer)))
            counts = counts || names_it(order);
    if (!counts)
        return {};
    std::set<std::string> customers {customer};
    // The orders may stand under another customer than the document, and what is left of them
    // changes too.
    for (const std::int32_t number : orders_of(document))
        customers.insert(find_record(DBOR::by_internal_number(number))[DBOR::party]);
    return customers;
}

// The orders come in the sequence of the customers and of their scans, and keep_left relies on
// that sequence. The amounts are in each order's own money.
std::vector<Record<DBOR::Stored>> open_orders_with_left(const std::set<std::string>& customers)
{
    using namespace DBDF::Advance;
    std::vector<Record<DBOR::Stored>> orders;
    // Of advances that several name.
    std::map<std::pair<std::int32_t, std::string>, Record<Stored>> left_before;
    std::vector<Record<DBOR::Stored>> paid;
    for (const std::string& customer : customers)
        for (const auto& order : scan(DBOR::by_party(customer)))
            if (!order[DBOR::fully_evaded] && has_payments(order))
                paid.emplace_back(order.bytes());
    for (const auto& order : paid) {
        const auto named = [&](const RecordView<DBOR::Stored>& from, std::size_t i) {
            return AdvanceView(from[DBOR::advance[i]].bytes());
        };
        // Has neither number nor rows, so it takes nothing from the orders and replaces no
        // archived document. Its slots hold what earlier orders in the list were given, and
        // prepayments_of deducts that from the invoice. If 100 are free and the first order has 70
        // of them, the second gets at most 30.
        Document others;
        for (std::size_t i = 0; i < std::size(DBOR::advance); ++i)
            if (const auto before
                = left_before.find({named(order, i)[document], std::string(named(order, i)[vat_code])});
                before != left_before.end())
                others.head[DBDF::advance[i]].assign(before->second);
        orders.push_back(prepayments_of(order, others, money_of(order)).left);
        for (std::size_t i = 0; i < std::size(DBOR::advance); ++i) {
            Record<Stored> left(named(orders.back(), i).bytes());
            if (left[document] == 0)
                continue;
            // prepayments_of reads the slots of `others` in the money of its head, so the amounts
            // of orders in different currencies have to be brought to that one before they are
            // added.
            convert(left, money_of(order), money_of(others.head));
            const auto [place, is_first]
                = left_before.try_emplace({left[document], std::string(left[vat_code])}, left.bytes());
            if (!is_first)
                place->second.add(taxable, left[taxable]).add(vat, left[vat]);
        }
    }
    return orders;
}

// Compares the lists position by position, so `before` has to come from open_orders_with_left for
// the same customers, taken before the deletion.
Result keep_left(std::span<const Record<DBOR::Stored>> before, const std::set<std::string>& customers,
    std::set<std::int32_t>& changed)
{
    const auto now = open_orders_with_left(customers);
    for (std::size_t i = 0; i < std::min(now.size(), before.size()); ++i) {
        if (now[i] == before[i])
            continue;
        const std::int32_t number = now[i][DBOR::internal_number];
        // Lowers what the order says was paid by as much as its rest has grown. With 100 in the
        // order, 40 left before and 70 now, the order gets 70, and after the 30 that are still
        // taken, 40 are left as before.
        const Result kept = change_card<DBOR::Stored>(number, [&](auto& order) {
            const auto keep = [](auto of, const auto& of_now, const auto& of_before, const auto& amount) {
                of.set(amount, rest_of(of[amount], rest_of(of_now[amount], of_before[amount])));
            };
            const RecordRef<DBOR::Stored> head(order.bytes());
            for (const auto& payment : {DBOR::down_payment, DBOR::cash_on_delivery})
                keep(head, now[i], before[i], payment);
            for (const auto& slot : DBOR::advance)
                for (const auto& amount : {DBOR::Advance::taxable, DBOR::Advance::vat})
                    keep(head[slot], now[i][slot], before[i][slot], amount);
            return 0;
        });
        // Stops at the first order that can't be written. Those changed until then are already in
        // `changed`.
        if (!kept.ok())
            return kept;
        changed.insert(number);
    }
    return 0;
}

std::string payments_in_words(RecordView<DBOR::Stored> order)
{
    // Adds up the taxable amounts of the slots, so the sum for advances is without VAT. Payments
    // of zero are not listed, and an order without any is described as "niente".
    LireEuro advances;
    for (const auto& slot : DBOR::advance)
        advances = sum(advances, order[slot][DBOR::Advance::taxable]);
    std::string amounts;
    const auto add = [&](std::string_view name, const LireEuro& amount) {
        if (amount != LireEuro())
            add_to_list(amounts, std::string(name) + grouped(in_account_currency(amount).at(2).text()));
    };
    add("caparra ", order[DBOR::down_payment]);
    add("contrassegno ", order[DBOR::cash_on_delivery]);
    add("acconti ", advances);
    return "Ordine " + reference_of(order) + " del " + day_in_words(order[DBOR::date]) + ": "
        + (amounts.empty() ? "niente" : amounts);
}

// Empty when none of the document's orders names the advance. If one does but nothing is left, the
// answer is a record with zero amounts, so callers can tell the two cases apart.
std::optional<Record<DBDF::Advance::Stored>> advance_left_for(const Document& document, AdvanceView advance)
{
    using namespace DBDF::Advance;
    // What the document itself has taken is removed first, so the answer includes the part that it
    // may keep.
    Document so_far = head_without_payments(document);
    std::optional<Record<Stored>> whole;
    for (const std::int32_t number : orders_of(document)) {
        const auto order = find_record(DBOR::by_internal_number(number));
        // Orders that are no longer on file, or that belong to another customer, add nothing.
        if (!order || order[DBOR::party] != document.head[DBDF::party])
            continue;
        std::optional<Record<DBOR::Stored>> left;
        for (const auto& slot : DBOR::advance) {
            const AdvanceView ordered(order[slot].bytes());
            if (ordered.blank(taxable) || !is_same_advance(ordered, advance))
                continue;
            // Worked out at the first matching slot and kept for the order's other slots, since it
            // reads all the documents concerned.
            if (!left)
                left = left_for(so_far, order);
            if (!whole)
                whole.emplace(advance.bytes()).set(taxable, {}).set(vat, {});
            const AdvanceView rest((*left)[slot].bytes());
            whole->add(taxable, rest[taxable]).add(vat, rest[vat]);
        }
        // Lets the next order find the invoice without what the earlier ones were given. If it has
        // 80 free and two orders name 60 each, the first gives 60 and the second 20, not 120
        // together.
        if (whole)
            so_far.head[DBDF::advance[0]].assign(*whole);
    }
    return whole;
}

// ---- What documents have taken

std::uint32_t proposed_to(const Document& document)
{
    const std::uint32_t proposed = document.head[DBDF::typed_terms] & by_orders::all;
    const auto is_on_file = [](std::int32_t order) { return has_record(DBOR::by_internal_number(order)); };
    const std::set<std::int32_t> orders = proposed != 0 ? orders_of(document) : std::set<std::int32_t>();
    // If even one order is gone from the file, the proposal can't be worked out anew and none of
    // it counts as proposed. The test for emptiness is needed because all_of is true for no
    // orders.
    return !orders.empty() && std::ranges::all_of(orders, is_on_file) ? proposed : 0;
}

std::string in_words(DocumentHead document)
{
    const std::string type = find_record(TBTD::by_code(document[DBDF::type]))[TBTD::TDDE];
    return type + " " + reference_in_words(document) + " del " + day_in_words(document[DBDF::date]);
}

static bool has_asked(DocumentHead head)
{
    return head[DBDF::confirmed] && kind_of(head) != DocumentKind::delivery_note;
}

rules::Dec deposits_for_invoices_to_come(const std::string& customer)
{
    // Fully evaded orders are included too: their goods may be on notes or drafts that have not
    // asked for the money yet.
    Orders orders;
    std::set<std::string> parties;
    for (const auto& order : scan(DBOR::by_party(customer)))
        if (!order.blank(DBOR::down_payment)) {
            orders.emplace(order[DBOR::internal_number], order.bytes());
            parties.merge(parties_of(order));
        }
    std::set<std::int32_t> waiting;
    for (const auto& [number, order] : orders)
        if (!order[DBOR::fully_evaded])
            waiting.insert(number);
    std::vector<Document> documents = documents_with_prepayments(parties, {});
    // Does two things in one pass: documents that have yet to ask are removed, so that what they
    // show stays in the sum, and their orders are marked as waiting unless the document is already
    // invoiced.
    std::erase_if(documents, [&](const Document& document) {
        const bool has_to_ask = !has_asked(document.head);
        if (has_to_ask && !is_invoiced(document.head))
            waiting.merge(orders_of(document));
        return has_to_ask;
    });
    take_payments_off(orders, documents);
    rules::Dec paid;
    // take_payments_off may have added orders to the map, perhaps of other customers, hence the
    // second test. With a deposit of 200, of which a confirmed invoice took 50 and a draft shows
    // 150, the answer is 150.
    for (const auto& [number, order] : orders)
        if (waiting.contains(number) && order[DBOR::party] == customer)
            paid = paid + in_account_currency(exchanged(order[DBOR::down_payment], money_of(order), {}));
    return paid;
}

rules::Dec deposits_still_open(const std::string& customer, const std::string& but_of)
{
    rules::Dec taken;
    for (const auto& invoice : scan(DBDF::by_party(customer))) {
        if (invoice.blank(DBDF::down_payment) || !invoice[DBDF::confirmed]
            || !is_posted_to_the_ledger(kind_of(invoice)))
            continue;
        const std::string reference = database::item_reference(invoice[DBDF::date], reference_of(invoice));
        const auto item = find_record(database::item_key(customer, reference));
        const rules::Dec open = in_account_currency(item[DBPA::balance]);
        const rules::Dec deposit
            = in_account_currency(exchanged(invoice[DBDF::down_payment], money_of(invoice), {}));
        // Before the next invoice, one that nobody has paid may have been credited: its deposit is free then.
        const bool is_unpaid = !but_of.empty() && open.compare(in_account_currency(item[DBPA::total])) == 0;
        // A balance no higher than the deposit means that the deposit is what is still open. With
        // a deposit of 300, a balance of 200 counts as 200 and one of 700 as nothing. An invoice
        // with its whole total open counts with its deposit, but only when `but_of` is given.
        if (reference != but_of && open.sign() > 0 && (is_unpaid || open.compare(deposit) <= 0))
            taken = taken + rules::lesser(open, deposit);
    }
    return taken;
}

DepositTaken deposit_taken(RecordView<DBOR::Stored> order)
{
    if (order.blank(DBOR::down_payment))
        return {};
    std::vector<Document> documents = documents_with_prepayments(parties_of(order), {});
    // Drops drafts and notes whose payments are mere proposals. What was typed on them stays in
    // the count, as it does for documents that have asked.
    std::erase_if(documents, [](const Document& document) {
        return !has_asked(document.head) && proposed_to(document) & by_orders::payments;
    });
    Prepayments all {Record<DBOR::Stored>(order.bytes()), Record<DBOR::Stored>(order.bytes())};
    find_payments_left(all, documents, nullptr);
    DepositTaken taken {rest_of(order[DBOR::down_payment], all.left[DBOR::down_payment]), {}};
    // A document for several orders is listed for each of them, even if its money was taken from
    // the first alone.
    for (const Document& document : documents)
        if (const DocumentHead head = document.head; !head.blank(DBDF::down_payment)
            && has_taken(head, by_orders::payments, nullptr)
            && orders_of(document).contains(order[DBOR::internal_number]))
            taken.documents.push_back(in_words(head));
    return taken;
}

void leave_taken_payments(Document& document)
{
    auto& head = document.head;
    const std::set<std::int32_t> orders = orders_of(document);
    if (orders.empty() || (head.blank(DBDF::down_payment) && head.blank(DBDF::cash_on_delivery)))
        return;
    // One made-up order replaces all the document's orders, with the document's own payments as
    // what was paid. If it shows 200 and other documents for these orders have taken 50, its head
    // keeps 150.
    const std::int32_t all = *orders.begin();  // it stands for them
    Record<DBOR::Stored> paid;
    paid.set(DBOR::internal_number, all).set(DBOR::party, head[DBDF::party]);
    paid.set(DBOR::currency, head[DBDF::currency]).set(DBOR::exchange_rate, head[DBDF::exchange_rate]);
    paid.set(DBOR::down_payment, head[DBDF::down_payment])
        .set(DBOR::cash_on_delivery, head[DBDF::cash_on_delivery]);
    std::vector<Document> others = documents_with_prepayments(parties_of(paid), {});
    // Only the copies in memory are changed. Once their rows point to the one order, orders_of
    // gives it a single time and the others' payments are taken from it.
    for (Document& other : others)
        for (auto& row : other.rows)
            if (orders.contains(row[DBRI::order]))
                row.set(DBRI::order, all);
    Prepayments payments {paid, paid};
    // The made-up record is in the map under that number from the start, so take_payments_off uses
    // it and does not load the real order.
    find_payments_left(payments, others, nullptr);
    head.set(DBDF::down_payment, payments.left[DBOR::down_payment])
        .set(DBDF::cash_on_delivery, payments.left[DBOR::cash_on_delivery]);
}

}
