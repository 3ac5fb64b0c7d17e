/*
 * Carries what a customer has paid beforehand from orders to the documents that deliver them, and
 * from delivery notes to their invoices, and cuts it to what each can bear. Bits in the head's
 * typed_terms mark the payments and advances that orders have proposed, so that they can be
 * dropped and taken again when an order changes, while typed ones stay. Invoices made together go
 * through one SharedPayments in turn: what one can't take off is offered to the next, so their
 * order matters.
 */
#include "norvo/sales/prepayments.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/paid_at_once.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/advances.h"

#include <algorithm>
#include <set>
#include <vector>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;
using Advance = RecordRef<DBDF::Advance::Stored>;
using AdvanceView = RecordView<DBDF::Advance::Stored>;

// An empty answer means that there is nothing to say. The cases exclude each other in this order,
// the most particular first.
std::string about_deposit(DocumentHead invoice)
{
    const std::string party = invoice[DBDF::party];
    const std::string reference = database::item_reference(invoice[DBDF::date], reference_of(invoice));
    const DocumentKind kind = kind_of(invoice);
    const bool is_in_takings
        = kind == DocumentKind::fiscal_receipt && company_status()[SYST::posts_to_accounts];
    if (is_in_takings && !invoice.blank(DBDF::down_payment))  // his next invoice would take it off again
        return "Gira la caparra con GIRO: cliente in dare, cassa dei corrispettivi in avere.";
    if (kind == DocumentKind::credit_note || !is_posted_to_the_ledger(kind))
        return {};
    const auto item = find_record(database::item_key(party, reference));
    // No total, no item to set the deposit off against.
    if (item.blank(DBPA::total))
        return {};
    // The item is closed already and the invoice is paid in cash, so the advice is about
    // correcting the cash.
    if (in_account_currency(item[DBPA::balance]).sign() == 0 && is_paid_in_cash(invoice))
        return how_to_correct_cash(party, reference);
    if (const std::string words = how_to_set_off(party, reference); !words.empty())
        return words;
    return invoice.blank(DBDF::down_payment)
        ? ""
        : "Nell'incasso della caparra scrivi la partita " + reference + ".";
}

// ---- What a document takes

void drop_prepayments(Document& document, RecordView<DBOR::Stored> order)
{
    auto& head = document.head;
    // The order is asked with a head that has no payments, so that what this document has taken
    // itself doesn't enter the answer.
    const Record<DBOR::Stored> left = left_for(head_without_payments(document), order);
    // What the order still has only decides whether the field is emptied. The field then goes as a
    // whole, not just by the order's part.
    if (!left.blank(DBOR::down_payment))
        head.set(DBDF::down_payment, {});
    if (!left.blank(DBOR::cash_on_delivery))
        head.set(DBDF::cash_on_delivery, {});
    for (const auto& slot : DBDF::advance) {
        const auto is_of_order = [&](const auto& ordered) {
            return !left[ordered].blank(DBOR::Advance::taxable)
                && is_same_advance(head[slot], AdvanceView(left[ordered].bytes()));
        };
        // The whole slot is zeroed, its code and document too, which makes it free for another
        // advance.
        if (std::ranges::any_of(DBOR::advance, is_of_order))
            std::ranges::fill(head[slot].bytes(), std::byte {});
    }
}

// Adds to the slot that already has the same advance, else uses the first free one. 100 with 22 of
// VAT and another 50 with 11 of the same advance become 150 with 33. Without a place it answers
// false and leaves the head alone.
static bool take_advance(RecordRef<DBDF::Stored> head, const Record<DBDF::Advance::Stored>& advance)
{
    using namespace DBDF::Advance;
    const auto is_same = [&](const auto& slot) { return is_same_advance(head[slot], advance); };
    const auto is_free = [&](const auto& slot) { return head[slot].blank(taxable); };
    auto place = std::ranges::find_if(DBDF::advance, is_same);
    if (place == DBDF::advance.end())
        place = std::ranges::find_if(DBDF::advance, is_free);
    if (place == DBDF::advance.end())
        return false;
    Advance taken = head[*place];
    // Summed before assign(), which overwrites the slot that `taken` refers to.
    const LireEuro sums[] = {sum(taken[taxable], advance[taxable]), sum(taken[vat], advance[vat])};
    taken.assign(advance);
    taken.set(taxable, sums[0]).set(vat, sums[1]);
    return true;
}

// All or nothing: the first pass only looks whether each advance of the note is in the invoice
// already, so a refusal changes nothing. No amount is converted, unlike in take_over_payments.
bool join_advances(RecordRef<DBDF::Stored> invoice, DocumentHead note)
{
    const auto is_given = [&](const auto& slot) { return !note[slot].blank(DBDF::Advance::taxable); };
    const auto is_there = [&](const auto& slot) {
        return std::ranges::any_of(
            DBDF::advance, [&](const auto& other) { return is_same_advance(invoice[other], note[slot]); });
    };
    if (!std::ranges::all_of(
            DBDF::advance, [&](const auto& slot) { return !is_given(slot) || is_there(slot); }))
        return false;
    for (const auto& slot : DBDF::advance)
        if (is_given(slot))
            take_advance(invoice, Record<DBDF::Advance::Stored>(note[slot].bytes()));
    return true;
}

void take_over_payments(RecordRef<DBDF::Stored> invoice, DocumentHead note)
{
    const Money noted_in = money_of(note), money = money_of(invoice);
    const LireEuro paid = sum(note[DBDF::down_payment], note[DBDF::cash_on_delivery]);  // to its carrier
    // Both payments of the note become down payment of the invoice, in the invoice's money.
    invoice.add(DBDF::down_payment, exchanged(paid, noted_in, money));
    for (const auto& slot : DBDF::advance) {
        Record<DBDF::Advance::Stored> advance(note[slot].bytes());
        convert(advance, noted_in, money);
        if (!advance.blank(DBDF::Advance::taxable))
            take_advance(invoice, advance);
    }
}

// What those bits of `by_orders` name. Answers whether there was room for all of it.
static bool take_left(Document& document, RecordView<DBOR::Stored> order, std::uint32_t wanted,
    const MadeInvoices* made = nullptr)
{
    using namespace DBDF::Advance;
    auto& head = document.head;
    if (kind_of(head) == DocumentKind::credit_note)
        return true;  // it is the goods that are paid for, not what comes back
    if (order[DBOR::party] != head[DBDF::party])
        return true;  // what one customer has paid stays his
    const Record<DBOR::Stored> left = left_for(document, order, made);
    // Added rather than set, so that several orders add up.
    if (wanted & by_orders::payments)
        head.add(DBDF::down_payment, left[DBOR::down_payment])
            .add(DBDF::cash_on_delivery, left[DBOR::cash_on_delivery]);
    bool has_room = true;
    if (wanted & by_orders::advances)
        for (const auto& slot : DBOR::advance)
            if (const Record<Stored> advance(left[slot].bytes()); !advance.blank(taxable))
                has_room &= take_advance(head, advance);
    return has_room;
}

// Marks as proposed only what was empty before. Where something stood there already, the order's
// part is still added, but the sum isn't marked. The marks have to be set first, since take_left
// fills the very fields that they depend on.
bool take_prepayments(Document& document, RecordView<DBOR::Stored> order)
{
    auto& head = document.head;
    std::uint32_t proposed = head[DBDF::typed_terms];
    if (head.blank(DBDF::down_payment) && head.blank(DBDF::cash_on_delivery))
        proposed |= by_orders::payments;
    if (!has_advances(head))
        proposed |= by_orders::advances;
    head.set(DBDF::typed_terms, proposed);
    return take_left(document, order, by_orders::payments | by_orders::advances);
}

bool names_advance(std::int32_t order, AdvanceView advance)
{
    // An empty slot would otherwise match an empty one of the order.
    if (advance.blank(DBDF::Advance::taxable) && advance.blank(DBDF::Advance::document))
        return false;
    const auto found = find_record(DBOR::by_internal_number(order));
    return std::ranges::any_of(DBOR::advance,
        [&](const auto& slot) { return is_same_advance(AdvanceView(found[slot].bytes()), advance); });
}

// A single row with a price is enough to answer no. A note without rows awaits prices, too.
bool awaits_prices(const Document& document)
{
    return kind_of(document.head) == DocumentKind::delivery_note
        && std::ranges::none_of(
            document.rows, [](const auto& row) { return row[DBRI::price] != LireEuro(); });
}

// Says for each slot what has to bear its advance. An order's claim comes before the kind of the
// document: on a note, an advance of its orders falls to the ordered goods and any other to the
// invoice. Slots that no case names keep the initial value, as they all do on a credit note.
AdvancesBorne advances_borne(const Document& document)
{
    AdvancesBorne borne {};
    const DocumentKind kind = kind_of(document.head);
    if (kind == DocumentKind::credit_note)
        return borne;
    if (awaits_prices(document)) {
        borne.fill(Borne::by_its_invoice);
        return borne;
    }
    const auto orders = orders_of(document);
    for (std::size_t i = 0; i < borne.size(); ++i) {
        const bool is_ordered = std::ranges::any_of(orders,
            [&](std::int32_t order) { return names_advance(order, document.head[DBDF::advance[i]]); });
        if (is_ordered)
            borne[i] = Borne::by_ordered_goods;
        else if (kind == DocumentKind::delivery_note)
            borne[i] = Borne::by_its_invoice;
    }
    return borne;
}

void limit_advances(
    RecordRef<DBDF::Stored> head, const rules::VatSummary& summary, const AdvancesBorne& borne)
{
    using namespace DBDF::Advance;
    const Record<DBDF::Stored> whole(head.bytes());
    const auto each = [&](Borne by, const auto& work) {
        for (std::size_t i = 0; i < borne.size(); ++i)
            if (borne[i] == by)
                work(DBDF::advance[i]);
    };
    // Advances that wait for the invoice are taken out while the others are limited, so that they
    // don't use up room that belongs to these. They return from the copy unchanged.
    each(Borne::by_its_invoice, [&](const auto& slot) { head[slot].clear(); });
    limit_advances(head, summary);
    each(Borne::by_its_invoice, [&](const auto& slot) { head[slot].assign(whole[slot]); });
    each(Borne::by_ordered_goods, [&](const auto& slot) {
        // With no line of its VAT code in the summary, an order's advance loses its amounts but
        // keeps its code and document.
        if (!summary.line_of(head[slot][vat_code]))
            head[slot].set(taxable, {}).set(vat, {});
    });
}

// Limits the advances to what the totals allow and works out the totals again only if that has
// changed the head. Errors from either calculation are handed on.
Result keep_advances_within_rows(Document& document)
{
    if (!has_advances(document.head))
        return 0;
    const Record<DBDF::Stored> before = document.head;
    rules::Totals totals;
    const Result summed = totals_of(document, totals);
    if (summed.ok())
        limit_advances(document.head, totals.summary, advances_borne(document));
    return !summed.ok() || document.head == before ? summed : total_document(document);
}

// ---- What a document can bear

// What the carrier has collected is paid; a deposit counts before what he is still to collect.
Result limit_prepayments(Document& document)
{
    // Nothing is owed yet where there are no prices, and each payment would be cut to zero.
    if (awaits_prices(document))
        return 0;
    rules::Totals totals;
    Result result = total_document(document);
    if (result.ok())
        result = keep_advances_within_rows(document);
    // Read again, as shorter advances change what is owed.
    if (result.ok())
        result = totals_of(document, totals);
    if (!result.ok())
        return result;
    LireEuro unpaid = rest_of(totals.owed, {});
    std::array payments {DBDF::down_payment, DBDF::cash_on_delivery};
    // With 100 owed, a deposit of 80 and 50 on delivery become 80 and 20. Once the document is
    // confirmed the 50 come first and the deposit is cut to 50.
    if (document.head[DBDF::confirmed])
        std::ranges::reverse(payments);
    for (const auto& payment : payments) {
        // Each payment lowers what the next one may take.
        if (exceeds(document.head[payment], unpaid))
            document.head.set(payment, unpaid);
        unpaid = rest_of(unpaid, document.head[payment]);
    }
    return 0;
}

// ---- What its orders have by now

// All that they have left, in a head from which it was dropped.
static void take_of_orders(Document& document, const std::set<std::int32_t>& orders, std::uint32_t wanted,
    const MadeInvoices* made = nullptr)
{
    Document so_far;  // who has an order's rows has had its part
    so_far.head = document.head;
    // The head of so_far grows from order to order, so each is asked what it has left beside what
    // the earlier ones gave. An order that is no longer on file gives nothing.
    for (const std::int32_t number : orders)
        if (const auto order = find_record(DBOR::by_internal_number(number)))
            take_left(so_far, order, wanted, made);
    document.head = so_far.head;
}

// Works on a copy, and touches the document only when the limits have succeeded. Payments and
// advances alone are copied back: the totals worked out on the way stay behind, so a caller that
// gets true has to total the document.
static bool follow_payments(Document& document, std::uint32_t proposed)
{
    const auto& head = document.head;
    Document now = document;
    drop_payments(now.head, proposed);
    take_of_orders(now, orders_of(document), proposed);
    // A confirmed document keeps its cash on delivery, whatever the order says now.
    if (head[DBDF::confirmed])
        now.head.set(DBDF::cash_on_delivery, head[DBDF::cash_on_delivery]);
    // Nothing before and nothing now: the totals needn't be worked out.
    if (!has_prepayments(now.head) && !has_prepayments(head))
        return false;
    if (!limit_prepayments(now).ok())
        return false;
    const Record<DBDF::Stored> before(head.bytes());
    for (const auto& payment : {DBDF::down_payment, DBDF::cash_on_delivery})
        document.head.set(payment, now.head[payment]);
    for (const auto& slot : DBDF::advance)
        document.head[slot].assign(now.head[slot]);
    return document.head != before;
}

bool follow_ordered_payments(Document& document)
{
    const std::uint32_t proposed = proposed_to(document) & (by_orders::payments | by_orders::advances);
    // With nothing proposed, the payments were typed or are absent, and orders don't touch them. A
    // credit note only loses what was proposed and takes nothing new.
    if (kind_of(document.head) != DocumentKind::credit_note)
        return proposed != 0 && follow_payments(document, proposed);
    const Record<DBDF::Stored> before = document.head;
    drop_payments(document.head, proposed);
    return !(document.head == before);
}

bool follow_corrected_orders(Document& document)
{
    bool has_other_reason = false;
    if (proposed_to(document) != 0 && kind_of(document.head) != DocumentKind::credit_note) {
        const std::string reason = reason_by_orders(document);
        has_other_reason = reason != document.head[DBDF::reason];
        document.head.set(DBDF::reason, reason);
    }
    // The payments have to stand on the left of the ||, or a changed reason would skip them.
    return follow_ordered_payments(document) || has_other_reason;
}

// ---- Invoices of delivery notes

namespace {

// What was typed on a note and its invoice couldn't take off.
struct Rest {
    std::string customer;
    // The currency and rates that the amounts below are in.
    Money money;
    Record<DBDF::Advance::Stored> advance {};
    LireEuro down_payment {};
    // Set for down payments only. It points at an invoice of the caller's, which must not move
    // until leave_where_typed() is done.
    Document* typed_in = nullptr;  // without a next invoice the down payment stays there

    // A down payment may go to any invoice of the same customer and currency. An advance also
    // needs a row with its VAT code, or there would be nothing to take it off.
    bool may_go_to(const Document& invoice) const
    {
        const auto has_code
            = [&](const auto& row) { return row[DBRI::vat_code] == advance[DBDF::Advance::vat_code]; };
        return customer == invoice.head[DBDF::party] && money.currency == invoice.head[DBDF::currency]
            && (advance.blank(DBDF::Advance::taxable) || std::ranges::any_of(invoice.rows, has_code));
    }
};

// share() is called for each invoice in turn, then leave_where_typed() once. Both fields grow from
// call to call: `rests` holds what is still looking for an invoice, and `made` what has been
// invoiced so far, which left_for gets along with each order.
class SharedPayments {
public:
    Result share(DeferredInvoice& deferred);
    Result leave_where_typed();

private:
    void take_typed(const DeferredInvoice& deferred, Document& invoice);
    void take_rests(Document& invoice);
    void take_ordered(const DeferredInvoice& deferred, Document& invoice);
    Result leave_advances(Document& invoice, const std::set<std::int32_t>& orders);
    Result leave_down_payment(Document& invoice, const LireEuro& typed);

    std::vector<Rest> rests;
    MadeInvoices made;
};

// What no order can tell: it was typed, or paid for one that is deleted.
static LireEuro own_down_payment(const Document& note)
{
    // Nothing if the payment is still as orders proposed it, all of it if they never proposed any.
    // Between the two, what the orders have left comes off: of 500 on a note whose order has 300
    // left, 200 are its own.
    LireEuro own = note.head[DBDF::down_payment];
    if (proposed_to(note) & by_orders::payments)
        return {};
    if (note.head[DBDF::typed_terms] & by_orders::payments)
        for (const std::int32_t number : orders_of(note))
            if (const auto order = find_record(DBOR::by_internal_number(number)))
                own = rest_of(own, left_for(head_without_payments(note), order)[DBOR::down_payment]);
    return own;
}

// Empties the invoice's down payment and advances and builds them up again from the notes.
// Advances that an order proposed are passed over here, because take_ordered gets them from the
// order itself; both together would count them twice.
void SharedPayments::take_typed(const DeferredInvoice& deferred, Document& invoice)
{
    invoice.head.set(DBDF::down_payment, {});
    drop_payments(invoice.head, by_orders::advances);
    for (const Document& note : deferred.notes) {
        const std::uint32_t proposed = proposed_to(note);
        invoice.head.add(DBDF::down_payment, own_down_payment(note));
        for (const auto& slot : DBDF::advance)
            if (const Record<DBDF::Advance::Stored> advance(note.head[slot].bytes());
                !(proposed & by_orders::advances) && !advance.blank(DBDF::Advance::taxable))
                take_advance(invoice.head, advance);
    }
}

// The next invoice may have another rate: an advance is worth what was paid in its own currency.
void SharedPayments::take_rests(Document& invoice)
{
    const Money now = money_of(invoice.head);
    // Answering true removes the rest from the list, so it goes to the first invoice that may have
    // it. An advance that finds no free slot stays for a later one.
    std::erase_if(rests, [&](Rest& rest) {
        if (!rest.may_go_to(invoice))
            return false;
        invoice.head.add(DBDF::down_payment, rest.down_payment);
        if (rest.advance.blank(DBDF::Advance::taxable))
            return true;
        // Only a change of rates calls for this. The amounts go back to the money of the advance's
        // own invoice, then on to that of the new one. If that invoice isn't on file they stay as
        // they are.
        if (const AdvanceInvoice paid(rest.advance[DBDF::Advance::document], rest.customer, 0);
            paid.is_on_file() && rest.money.rates != now.rates) {
            convert(rest.advance, rest.money, paid.money());
            convert(rest.advance, paid.money(), now);
            // The rest may remain in the list, and its amounts are in the new money now. With the
            // old one noted here, they would be converted twice.
            rest.money = now;
        }
        return take_advance(invoice.head, rest.advance);
    });
}

void SharedPayments::take_ordered(const DeferredInvoice& deferred, Document& invoice)
{
    std::set<std::int32_t> of_payments, of_advances;
    for (const Document& note : deferred.notes) {
        const std::set<std::int32_t> orders = orders_of(note);
        // These two tests must match those of own_down_payment and take_typed: what is left to the
        // orders there has to be taken from them here, and nothing else.
        if (note.head[DBDF::typed_terms] & by_orders::payments)
            of_payments.insert(orders.begin(), orders.end());
        if (proposed_to(note) & by_orders::advances)
            of_advances.insert(orders.begin(), orders.end());
    }
    const LireEuro on_delivery = invoice.head[DBDF::cash_on_delivery];  // its notes have collected that
    // The same orders for both are asked in one go, otherwise payments and advances each go
    // through their own set.
    if (of_payments == of_advances) {
        take_of_orders(invoice, of_payments, by_orders::payments | by_orders::advances, &made);
    } else {
        take_of_orders(invoice, of_payments, by_orders::payments, &made);
        take_of_orders(invoice, of_advances, by_orders::advances, &made);
    }
    invoice.head.set(DBDF::cash_on_delivery, on_delivery);
}

// What the rows can't bear of a typed advance becomes a rest. If 600 with 132 of VAT is kept of
// 1000 with 220, then 400 with 88 goes on to the next invoice.
Result SharedPayments::leave_advances(Document& invoice, const std::set<std::int32_t>& orders)
{
    using namespace DBDF::Advance;
    const Record<DBDF::Stored> whole(invoice.head.bytes());
    if (const Result kept = keep_advances_within_rows(invoice); !kept.ok())
        return kept;
    for (const auto& slot : DBDF::advance) {
        const auto taken = invoice.head[slot];
        const bool is_ordered = std::ranges::any_of(
            orders, [&](std::int32_t order) { return names_advance(order, whole[slot]); });
        // The rest of an ordered advance isn't carried over, as names_advance finds it in its
        // order.
        if (is_ordered || !exceeds(whole[slot][taxable], taken[taxable]))
            continue;
        Rest& rest = rests.emplace_back(
            Rest {.customer = invoice.head[DBDF::party], .money = money_of(invoice.head)});
        // Copied whole for the code and the document; the amounts are then replaced.
        rest.advance.assign(whole[slot]);
        rest.advance.set(taxable, rest_of(whole[slot][taxable], taken[taxable]))
            .set(vat, rest_of(whole[slot][vat], taken[vat]));
    }
    return 0;
}

// What was typed comes off first: an order keeps the rest of what it has for its next document.
Result SharedPayments::leave_down_payment(Document& invoice, const LireEuro& typed)
{
    rules::Totals totals;
    if (const Result summed = totals_of(invoice, totals); !summed.ok())
        return summed;
    // The cash on delivery is taken off first, so the deposit has to fit into what remains.
    const LireEuro owed = rest_of(totals.owed, invoice.head[DBDF::cash_on_delivery]);
    const LireEuro excess = rest_of(invoice.head[DBDF::down_payment], owed);
    if (excess == LireEuro())
        return 0;
    invoice.head.set(DBDF::down_payment, owed);
    // If 100 is owed, 70 typed and 50 from an order are cut to 100 with no rest, since the 20 too
    // many are the order's. Of 130 typed, 30 become a rest.
    if (const LireEuro too_much = rest_of(typed, owed); too_much != LireEuro())
        rests.push_back({.customer = invoice.head[DBDF::party],
            .money = money_of(invoice.head),
            .down_payment = too_much,
            .typed_in = &invoice});
    return total_document(invoice);
}

Result SharedPayments::share(DeferredInvoice& deferred)
{
    Document& invoice = deferred.invoice;
    const Record<DBDF::Stored> before(invoice.head.bytes());
    // The order of these steps decides who comes first: the notes' own payments, then rests of
    // earlier invoices, then the orders. `typed` is read before the last step so that it holds the
    // first two alone.
    take_typed(deferred, invoice);
    take_rests(invoice);
    const LireEuro typed = invoice.head[DBDF::down_payment];
    take_ordered(deferred, invoice);
    for (const Document& note : deferred.notes)
        made.notes.insert(note.number());
    Result result;
    // The comparison with the old head catches payments that have just been removed; their totals
    // have to be worked out again, too.
    if (has_prepayments(invoice.head) || invoice.head != before) {
        keep_within_paid(invoice.head, made);
        result = total_document(invoice);
        // Advances come first, as they change what is owed and so how much down payment fits.
        if (result.ok())
            result = leave_advances(invoice, orders_of(invoice));
        if (result.ok())
            result = leave_down_payment(invoice, typed);
    }
    // Entered last, so that an invoice isn't among those made while its own share is worked out.
    made.invoices.push_back(&invoice);
    return result;
}

Result SharedPayments::leave_where_typed()
{
    Result result;
    // What no later invoice has taken goes back on top of the down payment it was cut from, even
    // beyond what is owed. Rests of advances name no invoice and are passed over.
    for (const Rest& rest : rests)
        if (result.ok() && rest.typed_in) {
            rest.typed_in->head.add(DBDF::down_payment, rest.down_payment);
            result = total_document(*rest.typed_in);
        }
    return result;
}

}

// Handles the invoices in the order given and stops at the first error; those before it are
// changed by then, and no rest has been put back. The span's elements must stay in place
// meanwhile, since rests and made invoices are kept as pointers to them.
Result share_prepayments(std::span<DeferredInvoice> invoices)
{
    SharedPayments payments;
    for (DeferredInvoice& deferred : invoices)
        if (const Result shared = payments.share(deferred); !shared.ok())
            return shared;
    return payments.leave_where_typed();
}

}
