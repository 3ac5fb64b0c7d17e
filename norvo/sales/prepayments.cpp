#include "norvo/sales/prepayments.h"

#include "database/records.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/trade_head.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "rules/evasion.h"

#include <algorithm>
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

static bool is_of_order(const Document& document, std::int32_t order)
{
    return std::ranges::any_of(document.rows, [&](const auto& row) { return row[DBRI::order] == order; });
}

// By their rows: the movement of a delivery note that is invoiced no longer leads to it. The open document
// stands for the one that the archive has.
static std::vector<Document> documents_with_prepayments(RecordView<DBOR::Stored> order, const Document& open)
{
    const std::int32_t number = order[DBOR::internal_number];
    std::vector<Document> documents;
    if (has_prepayments(open.head) && is_of_order(open, number))
        documents.push_back(open);
    const auto add_if_it_evades = [&](const auto& head) {
        const DocumentKind kind = kind_of(head);
        Document document;
        if (kind != DocumentKind::credit_note && kind != DocumentKind::pro_forma && has_prepayments(head)
            && head[DBDF::internal_number] != open.number() && read_card(head.id, document).ok()
            && is_of_order(document, number))
            documents.push_back(std::move(document));
    };
    for (const std::string& party : parties_of(order))
        for (const auto& head : scan(DBDF::by_party(party)))
            add_if_it_evades(head);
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

static void find_payments_left(Prepayments& all, const Money& ordered_in, std::span<const Document> documents)
{
    for (const Document& document : documents) {
        const DocumentHead head = document.head;
        const bool is_note = kind_of(head) == DocumentKind::delivery_note;
        const auto take = [&](const auto& ordered, const auto& taken) {
            all.left.set(ordered, less(all.left[ordered], ordered_in, head[taken], money_of(head)));
        };
        // Of a note and its invoice, the one collects on delivery and the other deducts.
        if (is_note || !head[DBDF::moved_elsewhere])
            take(DBOR::cash_on_delivery, DBDF::cash_on_delivery);
        if (!is_note || !is_invoiced(head))
            take(DBOR::down_payment, DBDF::down_payment);
    }
}

// An advance is worth what was paid then, whatever the rates are by now: it is counted in its invoice's
// currency. What credit notes have taken off again is free for the order's next documents.
static void find_advance_left(Advance ordered, Advance left, const Money& money, AdvanceInvoice& invoice,
    std::span<const Document> documents)
{
    using namespace DBDF::Advance;
    const Taxed given_back = invoice.line_of(ordered[vat_code]).given_back;
    left.assign(ordered);
    left.set(taxable, sum(left[taxable], given_back.taxable)).set(vat, sum(left[vat], given_back.vat));
    for (const Document& document : documents)
        if (kind_of(document.head) != DocumentKind::delivery_note || !is_invoiced(document.head))
            take_off(left, money, document);
    if (exceeds(left[taxable], ordered[taxable]))
        left.assign(ordered);
    limit_to_invoice(left, invoice, money);
    invoice.deduct(money, left);
}

// Of the order, for the open document and in its money.
static Prepayments prepayments_of(
    RecordView<DBOR::Stored> order, const Document& open, const Money& wanted_in)
{
    Prepayments all {Record<DBOR::Stored>(order.bytes()), Record<DBOR::Stored>(order.bytes())};
    const auto is_given = [&](const auto& slot) { return !order[slot].blank(DBOR::Advance::taxable); };
    if (order.blank(DBOR::down_payment) && order.blank(DBOR::cash_on_delivery)
        && std::ranges::none_of(DBOR::advance, is_given))
        return all;
    const Money ordered_in = money_of(order);
    const std::vector<Document> documents = documents_with_prepayments(order, open);
    find_payments_left(all, ordered_in, documents);
    for (Record<DBOR::Stored>* const record : {&all.ordered, &all.left})
        for (const auto& payment : {DBOR::down_payment, DBOR::cash_on_delivery})
            record->set(payment, exchanged((*record)[payment], ordered_in, wanted_in));
    std::map<std::int32_t, AdvanceInvoice> invoices;
    for (const auto& slot : DBOR::advance) {
        if (!is_given(slot))
            continue;
        const Advance ordered(all.ordered[slot].bytes()), left(all.left[slot].bytes());
        const std::int32_t number = ordered[DBDF::Advance::document];
        const auto [place, is_first]
            = invoices.try_emplace(number, number, order[DBOR::party], open.number());
        AdvanceInvoice& invoice = place->second;
        if (is_first)
            invoice.deduct(open.head, summary_of(open));
        const Money money = invoice.is_on_file() ? invoice.money() : ordered_in;
        exchange(ordered, ordered_in, money);
        find_advance_left(ordered, left, money, invoice, documents);
        exchange(ordered, money, wanted_in);
        exchange(left, money, wanted_in);
    }
    return all;
}

std::vector<LireEuro> prepayments_left(std::int32_t number, std::int32_t document)
{
    Document itself;
    itself.head.set(DBDF::internal_number, document);
    const auto order = find_record(DBOR::by_internal_number(number));
    const auto left = prepayments_of(order, itself, money_of(order)).left;
    std::vector<LireEuro> figures {left[DBOR::down_payment], left[DBOR::cash_on_delivery]};
    for (const auto& slot : DBOR::advance)
        figures.push_back(left[slot][DBOR::Advance::taxable]);
    return figures;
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

bool take_prepayments(Document& document, RecordView<DBOR::Stored> order)
{
    using namespace DBDF::Advance;
    auto& head = document.head;
    if (order[DBOR::party] != head[DBDF::party])
        return true;  // what one customer has paid stays his
    const Record<DBOR::Stored> left = prepayments_of(order, document, money_of(head)).left;
    head.add(DBDF::down_payment, left[DBOR::down_payment])
        .add(DBDF::cash_on_delivery, left[DBOR::cash_on_delivery]);
    bool has_room = true;
    for (const auto& slot : DBOR::advance) {
        const Record<Stored> advance(left[slot].bytes());
        if (!is_on(program_option::reseller) && !advance.blank(taxable))
            has_room &= take_advance(head, advance);
    }
    return has_room;
}

static std::set<std::int32_t> orders_of(const Document& document)
{
    std::set<std::int32_t> orders;
    for (const auto& row : document.rows)
        if (has_ordered_goods(row))
            orders.insert(row[DBRI::order]);
    return orders;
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

// ---- Invoices of delivery notes

namespace {

// What an invoice couldn't take off: for the next one with goods of these orders or of others that name the
// same advance, or without any for the customer's next one.
struct Rest {
    std::set<std::int32_t> orders;
    std::string customer;
    Money money;
    Record<DBDF::Advance::Stored> advance;
    LireEuro down_payment;
    Document* typed_in = nullptr;  // no order knows of the payment: without a next one it stays there

    bool may_go_to(const Document& invoice) const
    {
        using namespace DBDF::Advance;
        const auto is_for
            = [&](std::int32_t order) { return orders.contains(order) || names_advance(order, advance); };
        const auto has_code = [&](const auto& row) { return row[DBRI::vat_code] == advance[vat_code]; };
        return customer == invoice.head[DBDF::party] && money.currency == invoice.head[DBDF::currency]
            && (orders.empty() || std::ranges::any_of(orders_of(invoice), is_for))
            && (advance.blank(taxable) || std::ranges::any_of(invoice.rows, has_code));
    }
};

class Rests {
public:
    Result share(Document& invoice);
    Result leave_where_typed();

private:
    void find(const Document& invoice);
    void leave_out_found(Advance rest, DocumentHead invoice);
    void take(Document& invoice);
    void follow_rate(Rest& rest, const Money& now);
    Result leave_advances(Document& invoice);
    Result leave_down_payment(Document& invoice);
    Rest& add(const Document& invoice, std::set<std::int32_t> orders)
    {
        return rests.emplace_back(
            Rest {std::move(orders), invoice.head[DBDF::party], money_of(invoice.head)});
    }

    std::vector<Rest> rests;
    std::set<std::int32_t> seen;                      // orders whose rests of earlier days are among them
    std::map<std::int32_t, AdvanceInvoice> advances;  // less what was found of them
};

// Nothing was left to pay of an invoice of its notes, which so couldn't take all.
bool has_covered_invoice(RecordView<DBOR::Stored> order)
{
    for (const auto& head : scan(DBDF::by_party(order[DBOR::party]))) {
        const bool is_covered
            = is_invoice_of_notes(head) && !exceeds(head[DBDF::total], head[DBDF::down_payment]);
        if (Document invoice; is_covered && read_card(head.id, invoice).ok()
            && is_of_order(invoice, order[DBOR::internal_number]))
            return true;
    }
    return false;
}

// By an invoice that was worth too little. What nobody has taken yet was taken off its notes by hand.
bool was_left(const LireEuro& left, const LireEuro& ordered, RecordView<DBOR::Stored> order)
{
    return left != LireEuro() && (exceeds(ordered, left) || has_covered_invoice(order));
}

// Orders that name one advance have no more of it together than its invoice has.
void Rests::leave_out_found(Advance rest, DocumentHead invoice)
{
    const std::int32_t number = rest[DBDF::Advance::document];
    AdvanceInvoice& advance = advances.try_emplace(number, number, invoice[DBDF::party], 0).first->second;
    limit_to_invoice(rest, advance, money_of(invoice));
    advance.deduct(money_of(invoice), rest);
}

void Rests::find(const Document& invoice)
{
    using namespace DBDF::Advance;
    for (const std::int32_t number : orders_of(invoice)) {
        if (!seen.insert(number).second)
            continue;
        const auto order = find_record(DBOR::by_internal_number(number));
        if (!order || order[DBOR::party] != invoice.head[DBDF::party])
            continue;
        auto [ordered, left] = prepayments_of(order, {}, money_of(invoice.head));
        if (was_left(left[DBOR::down_payment], ordered[DBOR::down_payment], order))
            add(invoice, {number}).down_payment = left[DBOR::down_payment];
        for (const auto& slot : DBOR::advance) {
            const Advance rest(left[slot].bytes());
            if (is_on(program_option::reseller)
                || !was_left(rest[taxable], ordered[slot][DBOR::Advance::taxable], order))
                continue;
            leave_out_found(rest, invoice.head);
            if (!rest.blank(taxable))
                add(invoice, {number}).advance.assign(rest);
        }
    }
}

// The next invoice may have another rate: the advance is worth what was paid in its own currency.
void Rests::follow_rate(Rest& rest, const Money& now)
{
    const std::int32_t number = rest.advance[DBDF::Advance::document];
    if (number == 0 || rest.money.rates == now.rates)
        return;
    const AdvanceInvoice& paid = advances.try_emplace(number, number, rest.customer, 0).first->second;
    if (!paid.is_on_file())
        return;
    exchange(rest.advance, rest.money, paid.money());
    exchange(rest.advance, paid.money(), now);
    rest.money = now;
}

void Rests::take(Document& invoice)
{
    std::erase_if(rests, [&](Rest& rest) {
        if (!rest.may_go_to(invoice))
            return false;
        follow_rate(rest, money_of(invoice.head));
        invoice.head.add(DBDF::down_payment, rest.down_payment);
        return rest.advance.blank(DBDF::Advance::taxable) || take_advance(invoice.head, rest.advance);
    });
}

Result Rests::leave_advances(Document& invoice)
{
    using namespace DBDF::Advance;
    const Record<DBDF::Stored> whole(invoice.head.bytes());
    if (const Result kept = keep_advances_within_rows(invoice); !kept.ok())
        return kept;
    for (const auto& slot : DBDF::advance) {
        const auto taken = invoice.head[slot];
        if (!exceeds(whole[slot][taxable], taken[taxable]))
            continue;
        auto& rest = add(invoice, orders_of(invoice)).advance;
        rest.assign(whole[slot]);
        rest.set(taxable, rest_of(rest[taxable], taken[taxable])).set(vat, rest_of(rest[vat], taken[vat]));
    }
    return 0;
}

Result Rests::leave_down_payment(Document& invoice)
{
    rules::Totals totals;
    if (const Result summed = totals_of(invoice, totals); !summed.ok())
        return summed;
    const LireEuro owed = rest_of(totals.owed, {});
    const LireEuro excess = rest_of(invoice.head[DBDF::down_payment], owed);
    if (excess == LireEuro())
        return 0;
    invoice.head.set(DBDF::down_payment, owed);
    LireEuro ordered;
    for (const std::int32_t number : orders_of(invoice))
        if (const auto order = find_record(DBOR::by_internal_number(number)))
            ordered
                = sum(ordered, exchanged(order[DBOR::down_payment], money_of(order), money_of(invoice.head)));
    const LireEuro typed = rest_of(excess, ordered);
    if (excess != typed)
        add(invoice, orders_of(invoice)).down_payment = sum(excess, -typed);
    if (typed != LireEuro()) {
        Rest& rest = add(invoice, {});
        rest.down_payment = typed;
        rest.typed_in = &invoice;
    }
    return total_document(invoice);
}

Result Rests::share(Document& invoice)
{
    find(invoice);
    take(invoice);
    if (!has_prepayments(invoice.head))
        return 0;
    Result result = total_document(invoice);
    if (result.ok())
        result = leave_advances(invoice);
    return result.ok() ? leave_down_payment(invoice) : result;
}

Result Rests::leave_where_typed()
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

Result share_prepayments(std::span<Document* const> invoices)
{
    Rests rests;
    for (Document* const invoice : invoices)
        if (const Result shared = rests.share(*invoice); !shared.ok())
            return shared;
    return rests.leave_where_typed();
}

// ---- What a document can bear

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
    for (const auto& payment : {DBDF::down_payment, DBDF::cash_on_delivery}) {
        if (exceeds(document.head[payment], unpaid))
            document.head.set(payment, unpaid);
        unpaid = rest_of(unpaid, document.head[payment]);
    }
    return 0;
}

}
