// What was paid beforehand for the orders that a document delivers, and the expenses that they charge.
#include "norvo/sales/document_logic.h"

#include "common/advances.h"
#include "common/documents.h"
#include "common/journal.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/cards/first_question.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_of_order.h"
#include "norvo/sales/notes_of_work.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/sales/paid_at_once.h"
#include "norvo/sales/prepayments.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/sales/repeated_expenses.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"

namespace norvo {

// Once the order's rows are there; `before` is the document without them.
void DocumentCard::take_payments_of(OrderHead order, Document before)
{
    if (ordered_payments && borne_payments == payments_of(before.head))  // more goods may bear all of them
        before.head.set(DBDF::down_payment, ordered_payments->down_payment)
            .set(DBDF::cash_on_delivery, ordered_payments->cash_on_delivery);
    const auto is_text = [](const auto& row) { return rules::is_description(row[DBRI::article]); };
    if (order[DBOR::party] == head[DBDF::party] && std::ranges::all_of(before.rows, is_text))
        drop_prepayments(before, order);
    if (!take_prepayments(before, order))
        GenericAlert(MGetString(text_id::ORAC, {std::to_string(order[DBOR::number])}), 1, id("cont"));
    take_head_of(before);
    limit_payments();
}

DocumentCard::Payments DocumentCard::payments_of(DocumentHead head)
{
    return {head[DBDF::down_payment], head[DBDF::cash_on_delivery]};
}

void DocumentCard::limit_payments()
{
    ordered_payments = payments_of(head);
    payment_rates = exchange_of(trade.head).rates;
    Document limited = typed_document();
    if (!limit_prepayments(limited).ok())
        return;
    take_head_of(limited);
    borne_payments = payments_of(head);
}

DocumentCard::Payments DocumentCard::payments_for(std::span<const Record<DBOR::Stored>> orders) const
{
    Document document = typed_document();
    document.rows.clear();
    document.head.set(DBDF::down_payment, {}).set(DBDF::cash_on_delivery, {});
    for (const auto& order : orders)
        ignore(take_prepayments(document, order), "its advances are followed by themselves");
    if (is_final())  // the carrier has collected that
        document.head.set(DBDF::cash_on_delivery, head[DBDF::cash_on_delivery]);
    return payments_of(document.head);
}

void DocumentCard::pay(const Payments& payments)
{
    head.set(DBDF::down_payment, payments.down_payment)
        .set(DBDF::cash_on_delivery, payments.cash_on_delivery);
}

// Those of a draft that is opened again, or that has another currency, are the orders' if its goods bear so
// much of what the orders have left.
void DocumentCard::find_ordered_payments(bool are_ordered)
{
    const Record<DBDF::Stored> as_typed(head.bytes());
    const Payments typed = payments_of(head);
    ordered_payments.reset();
    if (const Payments ordered = payments_for(delivered_orders()); ordered != Payments()) {
        pay(ordered);
        limit_payments();
        if (borne_payments != typed && !are_ordered)
            ordered_payments.reset();
    }
    head.assign(as_typed);
    if (ordered_payments)
        head.set(DBDF::typed_terms, head[DBDF::typed_terms] | by_orders::payments);
    borne_payments = typed;
}

// As a document of that head has them: a batch adds up those of all orders, a card takes the first's.
std::vector<OrderedExpense> DocumentCard::expenses_by(
    std::span<const std::int32_t> orders, DocumentHead document) const
{
    const bool takes_first = !document[DBDF::adds_up_expenses] && !orders.empty();
    Record<DBDF::Stored> charged(document.bytes());
    for (const auto& expense : order_expenses)
        charged.set(expense, {});
    for (const std::int32_t number : takes_first ? orders.first(1) : orders)
        if (const auto order = find_record(DBOR::by_internal_number(number)))
            for (const auto& [expense, amount] : ordered_expenses(order, document))
                charged.add(expense, amount);
    const TradeHead made {document_fields.head, charged.bytes()};
    if (orders.empty())
        take_transport_charge(made, find_record(DBCF::by_code(document[DBDF::party])));
    if (!takes_first && charges_collection(made))
        df_updincasso(made);  // the customer pays once
    std::vector<OrderedExpense> expenses;
    for (const auto& expense : order_expenses)
        expenses.push_back({expense, charged[expense]});
    return expenses;
}

// `before`: the orders whose goods were here. Where others were typed beside them, one expense has to tell
// that the head's are theirs.
void DocumentCard::follow_expenses(std::span<const std::int32_t> before)
{
    followed_expenses.clear();
    const auto ordered = expenses_by(before, head), left = expenses_by(orders_here, head);
    const auto is_here = [this](const OrderedExpense& expense) {
        return expense.amount != rules::LireEuro() && head[expense.field] == expense.amount;
    };
    bool has_typed_goods = false;
    for (const Row& row : rows())
        has_typed_goods |= is_article(trade_row(row)) && row[DBRI::order] == 0;
    if (has_typed_goods && std::ranges::none_of(ordered, is_here))
        return;
    for (std::size_t i = 0; i < ordered.size(); ++i)
        if (head[ordered[i].field] == ordered[i].amount) {
            head.set(ordered[i].field, left[i].amount);
            followed_expenses.push_back(left[i]);
        }
}

// At the save: a colleague may have delivered another part meanwhile. A draft that was saved so was asked
// about, but a pro forma has charged nothing yet.
std::int32_t DocumentCard::ask_about_repeated_expenses()
{
    const auto orders = delivered_orders();
    if (!window || is_final() || takes_back() || head[DBDF::moved_elsewhere] || orders.empty())
        return 0;
    const OrderHead order = orders.front();
    const bool was_announced = kind_of(stored.head) == rules::DocumentKind::pro_forma
        && kind_of(head) != rules::DocumentKind::pro_forma;
    auto expenses = agreed_expenses(order);
    std::erase_if(expenses, [&](const AgreedExpense& expense) {
        const rules::LireEuro amount = amount_in_document(order[expense.ordered], order, trade.head);
        return head[expense.charged] != amount || (stored.head[expense.charged] == amount && !was_announced);
    });
    const ChargedBefore before
        = charged_before(order, std::move(expenses), head[DBDF::party], stored.number());
    return before.documents.empty() ? 0
                                    : ask_before_save(*this,
                                        "Le spese dell'ordine " + reference_of(order) + " sono già in: "
                                            + before.documents + ". Vuoi addebitarle di nuovo?",
                                        before.field);
}

std::string DocumentCard::leave_payments_to(OrderHead order)
{
    const Record<DBOR::Stored> alone(order.bytes());
    Payments paid = ordered_payments ? payments_for({&alone, 1}) : Payments();
    if (is_final())
        paid.cash_on_delivery = {};  // its carrier has collected that
    bool had_any = advances.leave_to(order[DBOR::internal_number], typed_document());
    if (ordered_payments && paid != Payments()) {
        ordered_payments = Payments {rest_of(ordered_payments->down_payment, paid.down_payment),
            rest_of(ordered_payments->cash_on_delivery, paid.cash_on_delivery)};
        had_any = true;
    }
    return had_any ? "L'ordine " + reference_of(order)
            + " non ha più merce qui: quanto era già pagato resta all'ordine. "
                   : "";
}

// The person is told where they don't suit the document, or no longer do.
void DocumentCard::take_dates_of_order()
{
    const bool had_some = std::exchange(has_ordered_dates, false);
    OrderedDates dates = OrderedDates::none;
    if (allows_typed_due_dates(trade.head)) {
        Document document = typed_document();
        dates = take_ordered_dates(document);
        if (dates == OrderedDates::taken) {
            has_ordered_dates = true;
            totals.due = due_dates_of({document_fields.head, document.head.bytes()});
            return write_due_dates(trade.head, totals.due);
        }
    }
    may_have_typed_due_dates |= had_some || dates == OrderedDates::differ;
}

// Other goods than when the order was taken bear another part of what was paid for it. True when the head has
// to be totalled again.
bool DocumentCard::follow_payments()
{
    const Payments before = payments_of(head);
    if (kind_of(head) == rules::DocumentKind::credit_note)
        return false;
    const rules::LireEuro rates = exchange_of(trade.head).rates;
    // Exchanged, they may differ by a cent from what its goods bear.
    const bool has_other_money = std::exchange(payment_rates, rates) != rates;
    if (has_other_money || borne_payments != before) {
        find_ordered_payments(has_other_money && ordered_payments);
        return false;  // what it has found is what stands there
    }
    if (!ordered_payments || (ordered_payments == Payments() && before == Payments()))
        return false;
    const Record<DBDF::Stored> as_typed(head.bytes());  // with its due dates
    pay(*ordered_payments);
    limit_payments();
    head.assign(as_typed);
    pay(*borne_payments);
    return borne_payments != before;
}

// What was paid for an order is its customer's: another one's document doesn't deduct it.
void DocumentCard::follow_prepayments()
{
    const auto orders = delivered_orders();
    if (orders.empty())
        return;
    Document document = typed_document();
    document.rows.clear();
    for (const auto& order : orders)
        drop_prepayments(document, order);
    for (const auto& order : orders)
        ignore(take_prepayments(document, order), "it was told when the order was taken");
    take_head_of(document);
    limit_payments();
}

// What the orders have proposed goes when the document becomes a credit note, and comes when it no longer is.
void DocumentCard::take_payments_of_kind()
{
    Document document = typed_document();
    if (follow_ordered_payments(document))
        take_head_of(document);
    ordered_payments.reset();  // they are found again with the totals
    borne_payments.reset();
}

// An invoice in cash is collected by itself; what a credit note gives back may be money, or go with the next
// invoice.
static std::string about_refund(DocumentHead note)
{
    if (company_status()[SYST::closes_invoices] == 0 || !is_paid_in_cash(note)
        || kind_of(note) != rules::DocumentKind::credit_note)
        return {};
    const std::string reference = note.blank(DBDF::open_item)
        ? database::item_reference(note[DBDF::date], reference_of(note))
        : note[DBDF::open_item];
    const auto item = find_record(database::item_key(note[DBDF::party], reference));
    return in_account_currency(item[DBPA::balance]).sign() < 0 ? MGetString(text_id::PNRC) : "";
}

// The day's takings have the receipt, or will have it: no entry of theirs names what it has sold.
static std::string about_takings(DocumentHead invoice)
{
    return invoice[DBDF::from_receipt] && company_status()[SYST::posts_to_accounts]
        ? "Questa vendita non va anche nei corrispettivi: l'IVA si verserebbe due volte."
        : "";
}

// In one line, for the next would take its place.
void DocumentCard::tell_of_prepayments() const
{
    if (!window || kind_of(head) == rules::DocumentKind::pro_forma || is_transfer(head[DBDF::causal]))
        return;
    // Goods that come back leave the advances free that their invoice had taken off.
    const std::string deposit = takes_back() ? about_refund(head) : about_deposit(head);
    const std::string left = money_left(takes_back() ? std::vector<std::int32_t>() : orders_of_goods(), head);
    if (const std::string words = joined_words({about_takings(head), deposit, left}, " "); !words.empty())
        tell(words);
}

// Of what was paid for its orders before: another document has taken some, or an order was corrected.
bool DocumentCard::payments_have_changed() const
{
    const bool takes_payments = !head.blank(DBDF::down_payment) || !head.blank(DBDF::cash_on_delivery)
        || !head[DBDF::advance[0]].blank(DBDF::Advance::taxable);
    return takes_payments && std::ranges::any_of(prepayments, [this](const auto& order) {
        return prepayments_left(order.first, stored.number()) != order.second;
    });
}

void DocumentCard::tell_vat_of_advance(int first) const
{
    for (int number = first; number <= rows().count(); ++number) {
        const Row& row = rows()[number];
        const auto ordered = ordered_row(row);
        const std::string today = vat_code_without_effect(ordered, head[DBDF::internal_number]);
        if (today.empty())
            continue;
        GenericAlert(MGetString(text_id::ORVA, {today, row[DBRI::vat_code]}), 1, id("cont"));
        return;
    }
}

// The order's customer is back in the head: his rows have followed him, and the advance wouldn't come off.
void DocumentCard::take_vat_of_advances()
{
    for (Row& row : rows()) {
        const auto ordered = ordered_row(row);
        if (!ordered || ordered[DBRO::party] != head[DBDF::party]
            || was_typed(trade_row(row), row_term::vat_code)
            || row[DBRI::vat_code] != vat_code_without_effect(ordered, head[DBDF::internal_number]))
            continue;
        row.set(DBRI::vat_code, ordered[DBRO::vat_code]);
        row.set(DBRI::vat_rate, {});
    }
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
}

// No order names them: only the person knows whether they were for these goods.
std::int32_t DocumentCard::ask_about_free_advances()
{
    const bool was_asked = !card->is_new() && stored.head[DBDF::party] == head[DBDF::party];
    const rules::DocumentKind kind = kind_of(head);
    const bool sells = is_sales_invoice(kind) || kind == rules::DocumentKind::fiscal_receipt
        || (kind == rules::DocumentKind::delivery_note && head[DBDF::to_invoice]);
    if (!window || unattended() || is_final() || was_asked || !sells || is_return(head[DBDF::causal])
        || head.blank(DBDF::party))
        return 0;
    head.set(DBDF::left_advances, false);
    const Document document = typed_document();
    const bool is_paid = head[DBDF::repeats_receipt];  // an advance came off there, or is for other goods
    if (is_paid || is_advance(document) || (!has_goods() && !charges_work_alone(document)))
        return 0;
    const Role<std::int32_t> numbers[] = {DBDF::COST::DFN1, DBDF::COST::DFN2};
    std::string without_place;
    for (const auto& invoice : free_advances_for(document, totals.summary)) {
        const auto place = std::ranges::find_if(DBDF::advance, [this](const auto& slot) {
            return head[slot].blank(DBDF::Advance::document) && head[slot].blank(DBDF::Advance::taxable);
        });
        if (place == DBDF::advance.end()) {
            add_to_list(without_place, rest_in_words(document, totals.summary, invoice), " · ");
            continue;
        }
        const std::string question
            = MGetString(text_id::ADfr, {reference_of(invoice), day_in_words(invoice[DBDF::date])});
        if (!agreed(question, "&Sì", "&No")) {
            head.set(DBDF::left_advances);
            continue;
        }
        const auto number = numbers[place - DBDF::advance.begin()];
        set(number, invoice[DBDF::internal_number]);
        if (const std::int32_t refusal = typed(number))
            return refuse_at(number, refusal);
    }
    return without_place.empty() ? 0
                                 : ask_before_save(*this, MGetString(text_id::ADro, {without_place}),
                                     DBRI::article, rows().count() + 1);
}

std::int32_t DocumentCard::ask_about_notes_of_work()
{
    const bool has_left_goods = !ways_back.empty();  // to their notes: they have just been asked about
    if (!window || unattended() || is_final() || has_left_goods)
        return 0;
    const Document invoice = typed_document();
    const bool was_asked = stored.head[DBDF::party] == head[DBDF::party] && charges_work_alone(stored);
    if (was_asked || !charges_work_alone(invoice) || is_advance(invoice))
        return 0;
    auto notes = notes_that_may_belong_to(invoice);
    if (notes.empty() || !agreed(question_about(notes), "&Sì", "&No"))
        return 0;
    start_ways_back();
    ways_back.push_back([this] { notes_of_work.clear(); });
    std::set<std::int32_t> numbers;
    for (const auto& note : notes)
        numbers.insert(note[DBDF::internal_number]);
    notes_of_work = std::move(notes);
    return take_payments_of_notes(numbers);
}

AdvanceInvoice::Chosen DocumentCard::other_documents() const
{
    std::set<std::int32_t> own = paid_notes;
    own.insert(stored.number());
    for (const auto& note : notes_of_work)
        own.insert(note[DBDF::internal_number]);
    return [own = std::move(own)](DocumentHead other) { return !own.contains(other[DBDF::internal_number]); };
}

static bool has_own_transport(DocumentHead note)
{
    if (note[DBDF::typed_terms] & transport_term)
        return true;
    for (const auto& row : scan(DBRI::by_head(note[DBDF::internal_number])))
        if (has_ordered_goods(row)
            && has_agreed_transport(find_record(DBOR::by_internal_number(row[DBRI::order]))))
            return true;
    return false;
}

static rules::LireEuro transport_by_rows(DocumentHead note)
{
    if (!charges_transport_by_rows())
        return {};
    Document proposed;
    proposed.head.assign(note);
    proposed.head.set(DBDF::transport, {});
    for (const auto& row : scan(DBRI::by_head(note[DBDF::internal_number])))
        proposed.rows.emplace_back(row);
    DocumentTrade trade(proposed);
    df_upd_spese_trasporto(trade);
    return proposed.head[DBDF::transport];
}

// What was typed or agreed for bringing goods that this invoice pays. The proposed charge is on it anyway:
// where rows give one, the note's counts as far as it differs.
void DocumentCard::take_expenses_of(DocumentHead note)
{
    const auto add = [&](const auto& expense, const rules::LireEuro& amount) {
        head.add(expense, exchanged(amount, money_of(note), money_of(head)));
    };
    add(DBDF::packing, note[DBDF::packing]);
    add(DBDF::other_expenses, note[DBDF::other_expenses]);
    const rules::LireEuro transport = sum(note[DBDF::transport], -transport_by_rows(note));
    if (transport == rules::LireEuro() || !has_own_transport(note))
        return;
    add(DBDF::transport, transport);
    if (in_account_currency(head[DBDF::transport]).sign() < 0)
        head.set(DBDF::transport, {});
    note_typed(trade.head, transport_term);
}

// They no longer take off what was paid beforehand: this invoice does, or the customer would pay it twice.
std::int32_t DocumentCard::take_payments_of_notes(const std::set<std::int32_t>& notes)
{
    take_from_forms();
    const Record<DBDF::Stored> before(head.bytes());
    for (const std::int32_t number : notes) {
        const auto note = find_record(DBDF::by_internal_number(number));
        take_over_payments(head, note);
        if (paid_notes.contains(number) && !is_final())
            take_expenses_of(note);
    }
    if (before == Record<DBDF::Stored>(head.bytes()))
        return 0;
    keep_typed(by_orders::payments | by_orders::advances);
    ways_back.push_back([this, before] {
        take_from_forms();
        const auto put_back = [&](const auto&... fields) { (head.set(fields, before[fields]), ...); };
        put_back(DBDF::down_payment, DBDF::packing, DBDF::transport, DBDF::other_expenses, DBDF::typed_terms);
        for (const auto& slot : DBDF::advance)
            head[slot].assign(before[slot]);
        show_head();
        ignore(change_head({}), "it was there before");
    });
    show_head();
    return change_head({});
}

}
