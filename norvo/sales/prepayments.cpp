#include "norvo/sales/prepayments.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_order.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/trade_head.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "records/TBTD.h"
#include "rules/evasion.h"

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

// ---- What is left

static bool has_advances(DocumentHead head)
{
    return std::ranges::any_of(
        DBDF::advance, [&](const auto& slot) { return !head[slot].blank(DBDF::Advance::taxable); });
}

static bool has_prepayments(DocumentHead head)
{
    return !head.blank(DBDF::down_payment) || !head.blank(DBDF::cash_on_delivery) || has_advances(head);
}

// The order's customer may have been corrected since the first of them.
static std::set<std::string> parties_of(RecordView<DBOR::Stored> order)
{
    std::set<std::string> parties {order[DBOR::party]};
    std::int32_t movement = 0;
    const rules::OrderReference reference {order[DBOR::internal_number], false};
    for (const auto& row : scan(DBRM::by_order(reference.to_store())))
        if (row[DBRM::head] != std::exchange(movement, row[DBRM::head]))
            parties.insert(find_record(DBMV::by_number(movement))[DBMV::party]);
    return parties;
}

namespace {

// Invoices of delivery notes that are made together: the archive has none of them yet.
struct MadeInvoices {
    std::vector<const Document*> invoices;
    std::set<std::int32_t> notes;  // which they have taken over
};

}

// Whether what the document takes off is taken. Of a note and its invoice, the invoice does. Beside notes
// that are still to invoice, other papers leave them their part; only when an invoice asks for the money they
// have taken nothing but what was typed on them.
static bool has_taken(DocumentHead head, std::uint32_t proposed, const MadeInvoices* made)
{
    if (kind_of(head) != DocumentKind::delivery_note)
        return true;
    return !is_invoiced(head)
        && (!made
            || (!(head[DBDF::typed_terms] & proposed) && !made->notes.contains(head[DBDF::internal_number])));
}

static std::set<std::int32_t> orders_of(const Document& document)
{
    std::set<std::int32_t> orders;
    for (const auto& row : document.rows)
        if (has_ordered_goods(row))
            orders.insert(row[DBRI::order]);
    return orders;
}

// Of the order's customers, as they were written: the open document stands for the one that the archive has.
static std::vector<Document> documents_with_prepayments(RecordView<DBOR::Stored> order, const Document& open)
{
    std::vector<Document> documents;
    if (has_prepayments(open.head) && !orders_of(open).empty())
        documents.push_back(open);
    const auto add_if_it_evades = [&](const auto& head) {
        const DocumentKind kind = kind_of(head);
        Document document;
        if (kind != DocumentKind::credit_note && kind != DocumentKind::pro_forma && has_prepayments(head)
            && head[DBDF::internal_number] != open.number() && read_card(head.id, document).ok()
            && !orders_of(document).empty())
            documents.push_back(std::move(document));
    };
    for (const std::string& party : parties_of(order))
        for (const auto& head : scan(DBDF::by_party(party)))
            add_if_it_evades(head);
    std::ranges::stable_sort(documents, {}, [](const Document& document) {
        return document.number() == 0 ? std::numeric_limits<std::int32_t>::max() : document.number();
    });
    return documents;
}

static bool is_same_advance(AdvanceView one, AdvanceView other)
{
    using namespace DBDF::Advance;
    return one[number] == other[number] && one[date] == other[date] && one[vat_code] == other[vat_code];
}

// ---- In two currencies

Money money_of(RecordView<DBOR::Stored> order)
{
    LireEuro rates = exchange_rates(order[DBOR::currency]);
    if (rules::is_foreign(order[DBOR::currency]) && !order.blank(DBOR::exchange_rate))
        rates.euro = order[DBOR::exchange_rate];
    return {order[DBOR::currency], rates};
}

static void exchange(Advance advance, const Money& from, const Money& to)
{
    using namespace DBDF::Advance;
    advance.set(taxable, exchanged(advance[taxable], from, to)).set(vat, exchanged(advance[vat], from, to));
}

// Compared as the document has it: what it has taken whole leaves no cent of an exchange.
static LireEuro less(const LireEuro& left, const Money& money, const LireEuro& taken, const Money& taken_in)
{
    return exceeds(exchanged(left, money, taken_in), taken) ? sum(left, -exchanged(taken, taken_in, money))
                                                            : LireEuro();
}

// ---- What is left of them

// A document deducts an advance only where it has the advance's VAT code.
static void take_off(Advance left, const Money& money, const Document& document)
{
    using namespace DBDF::Advance;
    const auto has_code = [&](const auto& row) { return row[DBRI::vat_code] == left[vat_code]; };
    if (std::ranges::none_of(document.rows, has_code))
        return;
    const Money taken_in = money_of(document.head);
    for (const auto& slot : DBDF::advance)
        if (const auto taken = document.head[slot]; is_same_advance(taken, left))
            left.set(taxable, less(left[taxable], money, taken[taxable], taken_in))
                .set(vat, less(left[vat], money, taken[vat], taken_in));
}

// Its invoice may have less than the order: other documents have deducted it, or it was refunded.
static void limit_to_invoice(Advance left, AdvanceInvoice& invoice, const Money& money)
{
    using namespace DBDF::Advance;
    if (!invoice.is_on_file())
        return;
    const Taxed free = invoice.left(money, left[vat_code]);
    if (exceeds(left[taxable], free.taxable))
        left.set(taxable, free.taxable).set(vat, free.vat);
}

namespace {

struct Prepayments {
    Record<DBOR::Stored> ordered;
    Record<DBOR::Stored> left;
};

}

// A document for several orders has taken from the first of them first, as far as that had something left.
static void find_payments_left(
    Prepayments& all, std::span<const Document> documents, const MadeInvoices* made)
{
    std::map<std::int32_t, Record<DBOR::Stored>> orders;
    orders.emplace(all.left[DBOR::internal_number], all.left);
    const auto take = [&](const Document& document, const auto& ordered, const auto& taken) {
        const Money money = money_of(document.head);
        LireEuro rest = document.head[taken];
        for (const std::int32_t number : orders_of(document)) {
            if (rest == LireEuro())
                return;
            if (!orders.contains(number))
                orders.emplace(number, find_record(DBOR::by_internal_number(number)).bytes());
            auto& order = orders.at(number);
            const Money ordered_in = money_of(order);
            const LireEuro left = exchanged(order[ordered], ordered_in, money);
            order.set(ordered, less(order[ordered], ordered_in, rest, money));
            rest = rest_of(rest, left);
        }
    };
    for (const Document& document : documents) {
        const DocumentHead head = document.head;
        // Of a note and its invoice, the one collects on delivery and the other deducts.
        if (kind_of(head) == DocumentKind::delivery_note || !head[DBDF::moved_elsewhere])
            take(document, DBOR::cash_on_delivery, DBDF::cash_on_delivery);
        if (has_taken(head, by_orders::payments, made))
            take(document, DBOR::down_payment, DBDF::down_payment);
    }
    for (const auto& payment : {DBOR::down_payment, DBOR::cash_on_delivery})
        all.left.set(payment, orders.at(all.left[DBOR::internal_number])[payment]);
}

// An advance is worth what was paid then, whatever the rates are by now: it is counted in its invoice's
// currency. What credit notes have taken off again is free for the order's next documents.
static void find_advance_left(Advance ordered, Advance left, const Money& money, AdvanceInvoice& invoice,
    std::span<const Document> documents, const MadeInvoices* made)
{
    using namespace DBDF::Advance;
    const Taxed given_back = invoice.line_of(ordered[vat_code]).given_back;
    left.assign(ordered);
    left.set(taxable, sum(left[taxable], given_back.taxable)).set(vat, sum(left[vat], given_back.vat));
    for (const Document& document : documents)
        if (has_taken(document.head, by_orders::advances, made))
            take_off(left, money, document);
    if (exceeds(left[taxable], ordered[taxable]))
        left.assign(ordered);
    limit_to_invoice(left, invoice, money);
    invoice.deduct(money, left);
}

// Without what the open document has.
static AdvanceInvoice advance_invoice(
    std::int32_t number, std::string_view customer, const Document& open, const MadeInvoices* made)
{
    AdvanceInvoice invoice(number, customer, [&](DocumentHead other) {
        return other[DBDF::internal_number] != open.number() && has_taken(other, by_orders::advances, made);
    });
    if (made)
        for (const Document* const other : made->invoices)
            if (other->head[DBDF::party] == customer && has_advances(other->head))
                invoice.deduct(other->head, summary_of(*other));
    return invoice;
}

// Of the order, for the open document and in its money.
static Prepayments prepayments_of(RecordView<DBOR::Stored> order, const Document& open,
    const Money& wanted_in, const MadeInvoices* made = nullptr)
{
    Prepayments all {Record<DBOR::Stored>(order.bytes()), Record<DBOR::Stored>(order.bytes())};
    const auto is_given = [&](const auto& slot) { return !order[slot].blank(DBOR::Advance::taxable); };
    if (order.blank(DBOR::down_payment) && order.blank(DBOR::cash_on_delivery)
        && std::ranges::none_of(DBOR::advance, is_given))
        return all;
    const Money ordered_in = money_of(order);
    std::vector<Document> documents = documents_with_prepayments(order, open);
    if (made)
        for (const Document* const other : made->invoices)
            if (has_prepayments(other->head))
                documents.push_back(*other);
    find_payments_left(all, documents, made);
    std::erase_if(documents,
        [&](const Document& other) { return !orders_of(other).contains(order[DBOR::internal_number]); });
    for (Record<DBOR::Stored>* const record : {&all.ordered, &all.left})
        for (const auto& payment : {DBOR::down_payment, DBOR::cash_on_delivery})
            record->set(payment, exchanged((*record)[payment], ordered_in, wanted_in));
    std::map<std::int32_t, AdvanceInvoice> invoices;
    for (const auto& slot : DBOR::advance) {
        if (!is_given(slot))
            continue;
        const Advance ordered(all.ordered[slot].bytes()), left(all.left[slot].bytes());
        const std::int32_t number = ordered[DBDF::Advance::document];
        auto place = invoices.find(number);
        if (place == invoices.end()) {
            place = invoices.emplace(number, advance_invoice(number, order[DBOR::party], open, made)).first;
            place->second.deduct(open.head, summary_of(open));
        }
        AdvanceInvoice& invoice = place->second;
        const Money money = invoice.is_on_file() ? invoice.money() : ordered_in;
        exchange(ordered, ordered_in, money);
        find_advance_left(ordered, left, money, invoice, documents, made);
        exchange(ordered, money, wanted_in);
        exchange(left, money, wanted_in);
    }
    return all;
}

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

std::vector<LireEuro> prepayments_left(std::int32_t number, std::int32_t document)
{
    const auto left = order_with_left(number, document);
    std::vector<LireEuro> figures {left[DBOR::down_payment], left[DBOR::cash_on_delivery]};
    for (const auto& slot : DBOR::advance)
        figures.push_back(left[slot][DBOR::Advance::taxable]);
    return figures;
}

std::string item_of_deposit(DocumentHead invoice)
{
    const std::string item = database::item_reference(invoice[DBDF::date], reference_of(invoice));
    const bool has_item = !invoice.blank(DBDF::down_payment) && kind_of(invoice) != DocumentKind::credit_note
        && find_record(database::item_key(invoice[DBDF::party], item));
    return has_item ? item : std::string();
}

// ---- What a document takes

void drop_prepayments(Document& document, RecordView<DBOR::Stored> order)
{
    auto& head = document.head;
    const Record<DBOR::Stored> left = prepayments_of(order, document, money_of(head)).left;
    if (!left.blank(DBOR::down_payment))
        head.set(DBDF::down_payment, {});
    if (!left.blank(DBOR::cash_on_delivery))
        head.set(DBDF::cash_on_delivery, {});
    for (const auto& slot : DBDF::advance) {
        const auto is_of_order = [&](const auto& ordered) {
            return !left[ordered].blank(DBOR::Advance::taxable)
                && is_same_advance(head[slot], AdvanceView(left[ordered].bytes()));
        };
        if (std::ranges::any_of(DBOR::advance, is_of_order))
            std::ranges::fill(head[slot].bytes(), std::byte {});
    }
}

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
    const LireEuro sums[] = {sum(taken[taxable], advance[taxable]), sum(taken[vat], advance[vat])};
    taken.assign(advance);
    taken.set(taxable, sums[0]).set(vat, sums[1]);
    return true;
}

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
    const Record<DBOR::Stored> left = prepayments_of(order, document, money_of(head), made).left;
    if (wanted & by_orders::payments)
        head.add(DBDF::down_payment, left[DBOR::down_payment])
            .add(DBDF::cash_on_delivery, left[DBOR::cash_on_delivery]);
    bool has_room = true;
    if (wanted & by_orders::advances && !is_on(program_option::reseller))
        for (const auto& slot : DBOR::advance)
            if (const Record<Stored> advance(left[slot].bytes()); !advance.blank(taxable))
                has_room &= take_advance(head, advance);
    return has_room;
}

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
    if (advance.blank(DBDF::Advance::taxable) && advance.blank(DBDF::Advance::document))
        return false;
    const auto found = find_record(DBOR::by_internal_number(order));
    return std::ranges::any_of(DBOR::advance,
        [&](const auto& slot) { return is_same_advance(AdvanceView(found[slot].bytes()), advance); });
}

// Its invoice has the prices that it gets.
static bool awaits_prices(const Document& document)
{
    return kind_of(document.head) == DocumentKind::delivery_note
        && std::ranges::none_of(
            document.rows, [](const auto& row) { return row[DBRI::price] != LireEuro(); });
}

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
    each(Borne::by_its_invoice, [&](const auto& slot) { head[slot].clear(); });
    limit_advances(head, summary);
    each(Borne::by_its_invoice, [&](const auto& slot) { head[slot].assign(whole[slot]); });
    each(Borne::by_ordered_goods, [&](const auto& slot) {
        if (!summary.line_of(head[slot][vat_code]))
            head[slot].set(taxable, {}).set(vat, {});
    });
}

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

std::optional<Record<DBDF::Advance::Stored>> advance_left_for(const Document& document, AdvanceView advance)
{
    using namespace DBDF::Advance;
    Document itself;
    itself.head.set(DBDF::internal_number, document.number());
    std::optional<Record<Stored>> whole;
    for (const std::int32_t number : orders_of(document)) {
        const auto order = find_record(DBOR::by_internal_number(number));
        if (!order || order[DBOR::party] != document.head[DBDF::party])
            continue;
        std::optional<Record<DBOR::Stored>> left;
        for (const auto& slot : DBOR::advance) {
            const AdvanceView ordered(order[slot].bytes());
            if (ordered.blank(taxable) || !is_same_advance(ordered, advance))
                continue;
            if (!left)
                left = prepayments_of(order, itself, money_of(document.head)).left;
            if (!whole)
                whole.emplace(advance.bytes()).set(taxable, {}).set(vat, {});
            const AdvanceView rest((*left)[slot].bytes());
            whole->add(taxable, rest[taxable]).add(vat, rest[vat]);
        }
    }
    if (whole) {  // several orders may name it
        AdvanceInvoice invoice(
            (*whole)[DBDF::Advance::document], document.head[DBDF::party], document.number());
        limit_to_invoice(*whole, invoice, money_of(document.head));
    }
    return whole;
}

// ---- What a document can bear

// What the carrier has collected is paid; a deposit counts before what he is still to collect.
Result limit_prepayments(Document& document)
{
    if (awaits_prices(document))
        return 0;
    rules::Totals totals;
    Result result = total_document(document);
    if (result.ok())
        result = keep_advances_within_rows(document);
    if (result.ok())
        result = totals_of(document, totals);
    if (!result.ok())
        return result;
    LireEuro unpaid = rest_of(totals.owed, {});
    std::array payments {DBDF::down_payment, DBDF::cash_on_delivery};
    if (document.head[DBDF::confirmed])
        std::ranges::reverse(payments);
    for (const auto& payment : payments) {
        if (exceeds(document.head[payment], unpaid))
            document.head.set(payment, unpaid);
        unpaid = rest_of(unpaid, document.head[payment]);
    }
    return 0;
}

// ---- What its orders have by now

// Of `by_orders`; nothing where no order can tell it any more.
static std::uint32_t proposed_to(const Document& document)
{
    return orders_of(document).empty() ? 0 : document.head[DBDF::typed_terms] & by_orders::all;
}

static std::string in_words(DocumentHead document)
{
    const std::string type = find_record(TBTD::by_code(document[DBDF::type]))[TBTD::TDDE];
    return type + " " + reference_in_words(document) + " del " + day_in_words(document[DBDF::date]);
}

DepositTaken deposit_taken(RecordView<DBOR::Stored> order)
{
    if (order.blank(DBOR::down_payment))
        return {};
    std::vector<Document> documents = documents_with_prepayments(order, {});
    std::erase_if(documents, [](const Document& document) {
        const bool has_asked
            = document.head[DBDF::confirmed] && kind_of(document.head) != DocumentKind::delivery_note;
        return !has_asked && proposed_to(document) & by_orders::payments;
    });
    Prepayments all {Record<DBOR::Stored>(order.bytes()), Record<DBOR::Stored>(order.bytes())};
    find_payments_left(all, documents, nullptr);
    DepositTaken taken {rest_of(order[DBOR::down_payment], all.left[DBOR::down_payment]), {}};
    for (const Document& document : documents)
        if (const DocumentHead head = document.head; !head.blank(DBDF::down_payment)
            && has_taken(head, by_orders::payments, nullptr)
            && orders_of(document).contains(order[DBOR::internal_number]))
            taken.documents.push_back(in_words(head));
    return taken;
}

// All that they have left, in a head from which it was dropped. Its rows come order by order: two that name
// one advance have no more of it together than its invoice has.
static void take_of_orders(Document& document, const std::set<std::int32_t>& orders, std::uint32_t wanted,
    const MadeInvoices* made = nullptr)
{
    Document so_far;
    so_far.head = document.head;
    for (const std::int32_t number : orders) {
        if (const auto order = find_record(DBOR::by_internal_number(number)))
            take_left(so_far, order, wanted, made);
        for (const auto& row : document.rows)
            if (row[DBRI::order] == number)
                so_far.rows.push_back(row);
    }
    document.head = so_far.head;
}

static void drop_payments(RecordRef<DBDF::Stored> head, std::uint32_t dropped)
{
    if (dropped & by_orders::payments)
        head.set(DBDF::down_payment, {}).set(DBDF::cash_on_delivery, {});
    if (dropped & by_orders::advances)
        for (const auto& slot : DBDF::advance)
            head[slot].clear();
}

static bool follow_payments(Document& document, std::uint32_t proposed)
{
    const auto& head = document.head;
    Document now = document;
    drop_payments(now.head, proposed);
    take_of_orders(now, orders_of(document), proposed);
    if (head[DBDF::confirmed])
        now.head.set(DBDF::cash_on_delivery, head[DBDF::cash_on_delivery]);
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
    return follow_ordered_payments(document) || has_other_reason;
}

// ---- Invoices of delivery notes

namespace {

// What was typed on a note and its invoice couldn't take off.
struct Rest {
    std::string customer;
    Money money;
    Record<DBDF::Advance::Stored> advance {};
    LireEuro down_payment {};
    Document* typed_in = nullptr;  // without a next invoice the down payment stays there

    bool may_go_to(const Document& invoice) const
    {
        const auto has_code
            = [&](const auto& row) { return row[DBRI::vat_code] == advance[DBDF::Advance::vat_code]; };
        return customer == invoice.head[DBDF::party] && money.currency == invoice.head[DBDF::currency]
            && (advance.blank(DBDF::Advance::taxable) || std::ranges::any_of(invoice.rows, has_code));
    }
};

class SharedPayments {
public:
    Result share(DeferredInvoice& deferred);
    Result leave_where_typed();

private:
    void take_typed(const DeferredInvoice& deferred, Document& invoice);
    void take_rests(Document& invoice);
    void take_ordered(const DeferredInvoice& deferred, Document& invoice);
    void keep_within_paid(Document& invoice);
    Result leave_advances(Document& invoice, const std::set<std::int32_t>& orders);
    Result leave_down_payment(Document& invoice, const LireEuro& typed);

    std::vector<Rest> rests;
    MadeInvoices made;
};

void SharedPayments::take_typed(const DeferredInvoice& deferred, Document& invoice)
{
    invoice.head.set(DBDF::down_payment, {});
    drop_payments(invoice.head, by_orders::advances);
    for (const Document& note : deferred.notes) {
        const std::uint32_t proposed = proposed_to(note);
        if (!(proposed & by_orders::payments))
            invoice.head.add(DBDF::down_payment, note.head[DBDF::down_payment]);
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
    std::erase_if(rests, [&](Rest& rest) {
        if (!rest.may_go_to(invoice))
            return false;
        invoice.head.add(DBDF::down_payment, rest.down_payment);
        if (rest.advance.blank(DBDF::Advance::taxable))
            return true;
        if (const AdvanceInvoice paid(rest.advance[DBDF::Advance::document], rest.customer, 0);
            paid.is_on_file() && rest.money.rates != now.rates) {
            exchange(rest.advance, rest.money, paid.money());
            exchange(rest.advance, paid.money(), now);
            rest.money = now;
        }
        return take_advance(invoice.head, rest.advance);
    });
}

void SharedPayments::take_ordered(const DeferredInvoice& deferred, Document& invoice)
{
    std::set<std::int32_t> of_payments, of_advances;
    for (const Document& note : deferred.notes) {
        const std::uint32_t proposed = proposed_to(note);
        const std::set<std::int32_t> orders = orders_of(note);
        if (proposed & by_orders::payments)
            of_payments.insert(orders.begin(), orders.end());
        if (proposed & by_orders::advances)
            of_advances.insert(orders.begin(), orders.end());
    }
    const LireEuro on_delivery = invoice.head[DBDF::cash_on_delivery];  // its notes have collected that
    if (of_payments == of_advances) {
        take_of_orders(invoice, of_payments, by_orders::payments | by_orders::advances, &made);
    } else {
        take_of_orders(invoice, of_payments, by_orders::payments, &made);
        take_of_orders(invoice, of_advances, by_orders::advances, &made);
    }
    invoice.head.set(DBDF::cash_on_delivery, on_delivery);
}

// What was typed on a note may have been taken off elsewhere since.
void SharedPayments::keep_within_paid(Document& invoice)
{
    for (const auto& slot : DBDF::advance) {
        const Advance advance = invoice.head[slot];
        if (advance.blank(DBDF::Advance::document) || advance.blank(DBDF::Advance::taxable))
            continue;
        AdvanceInvoice paid
            = advance_invoice(advance[DBDF::Advance::document], invoice.head[DBDF::party], {}, &made);
        limit_to_invoice(advance, paid, money_of(invoice.head));
    }
}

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
        if (is_ordered || !exceeds(whole[slot][taxable], taken[taxable]))
            continue;
        Rest& rest = rests.emplace_back(
            Rest {.customer = invoice.head[DBDF::party], .money = money_of(invoice.head)});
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
    const LireEuro owed = rest_of(totals.owed, invoice.head[DBDF::cash_on_delivery]);
    const LireEuro excess = rest_of(invoice.head[DBDF::down_payment], owed);
    if (excess == LireEuro())
        return 0;
    invoice.head.set(DBDF::down_payment, owed);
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
    take_typed(deferred, invoice);
    take_rests(invoice);
    const LireEuro typed = invoice.head[DBDF::down_payment];
    take_ordered(deferred, invoice);
    for (const Document& note : deferred.notes)
        made.notes.insert(note.number());
    Result result;
    if (has_prepayments(invoice.head) || invoice.head != before) {
        keep_within_paid(invoice);
        result = total_document(invoice);
        if (result.ok())
            result = leave_advances(invoice, orders_of(invoice));
        if (result.ok())
            result = leave_down_payment(invoice, typed);
    }
    made.invoices.push_back(&invoice);
    return result;
}

Result SharedPayments::leave_where_typed()
{
    Result result;
    for (const Rest& rest : rests)
        if (result.ok() && rest.typed_in) {
            rest.typed_in->head.add(DBDF::down_payment, rest.down_payment);
            result = total_document(*rest.typed_in);
        }
    return result;
}

}

Result share_prepayments(std::span<DeferredInvoice> invoices)
{
    SharedPayments payments;
    for (DeferredInvoice& deferred : invoices)
        if (const Result shared = payments.share(deferred); !shared.ok())
            return shared;
    return payments.leave_where_typed();
}

}
