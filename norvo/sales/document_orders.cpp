// Goods that a document delivers of orders, and what was paid for those.
#include "norvo/sales/document_logic.h"
#include "norvo/sales/prepayments_left.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/open_orders.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/sales/prepayments.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/ordered_instead.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/trade/typed_before_order.h"
#include "rules/evasion.h"

namespace norvo {

static std::string in_words(const Differences& differences, const archinfo& archive)
{
    std::string names;
    for (const IndexColumn& column : fill_desclist_from_card(archive)) {
        if (std::ranges::count(differences.fields, column.item.id, &Field::id) > 0)
            add_to_list(names, column.title);
    }
    return (names.empty() ? "" : MGetString(text_id::ORDF, {names}) + " ")
        + (differences.stands_alone ? MGetString(text_id::ORGO) + " " : "") + MGetString(text_id::ODF2);
}

// A head without customer becomes the order's.
bool DocumentCard::agrees_with(OrderHead order)
{
    if (head.blank(DBDF::party)) {
        take_head_of(order);
        head_taken();
        const Result warning = check_tax_numbers(trade);
        return warning.ok() || formalert(warning) != 1;
    }
    if (!has_goods()) {
        const auto former = find_record(DBOR::by_internal_number(order_that_left));
        if (former) {
            follow_references(former, order, head);
            if (!head.blank(DBDF::exchange_rate) && head[DBDF::exchange_rate] == rate_that_left)
                take_agreed_rate(order, head);
            take_head_as_it_is();  // what is typed there is in that currency already
        }
        if (!is_final()) {
            take_agreed_terms(order, head);
            take_places(order, former, head);
        }
        take_references(order, head);
        show_head();
        change_head({});
    }
    if (head[DBDF::party] != order[DBOR::party])
        return alert_at_field(warning::order_of_another) <= 0;
    Differences differences = check_congruenza(order, head);
    differences.stands_alone &= has_goods();
    // It keeps those of its first order.
    const auto orders = orders_of_goods();
    const bool is_here = std::ranges::count(orders, order[DBOR::internal_number]) > 0;
    if (has_goods() && !is_here)
        for (const auto& [expense, amount] : ordered_expenses(order, head))
            if (head[expense] != amount && !(orders.empty() && head.blank(expense)))
                differences.fields.push_back(expense);
    if (!is_here && has_other_rate(order, head))
        differences.fields.push_back(DBDF::exchange_rate);
    return (differences.fields.empty() && !differences.stands_alone)
        || GenericAlert(in_words(differences, *archive), 1, id("fmwa")) == 0;
}

// ---- What was paid for them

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

// But for the number that a new one only proposes.
void DocumentCard::take_head_of(const Document& document)
{
    const std::int32_t proposed = head[DBDF::internal_number];
    head.assign(document.head);
    head.set(DBDF::internal_number, proposed);
}

// The order names the type of its document, unless a person has chosen one.
void DocumentCard::take_head_of(OrderHead order)
{
    Record<DBOR::Stored> ordered(order.bytes());
    if (has_typed_type)
        ordered.set(DBOR::evasion_type, "");
    dbor2fmdf(ordered, head);
}

void DocumentCard::head_taken()
{
    show_kind();
    party_taken();
}

bool DocumentCard::has_goods() const
{
    bool any = false;
    for (const Row& row : rows())
        any |= is_article(trade_row(row));
    return any;
}

std::vector<std::int32_t> DocumentCard::orders_of_goods() const
{
    std::vector<std::int32_t> numbers;
    for (const Row& row : rows())
        if (has_ordered_goods(row) && std::ranges::count(numbers, row[DBRI::order]) == 0)
            numbers.push_back(row[DBRI::order]);
    return numbers;
}

std::vector<Record<DBOR::Stored>> DocumentCard::delivered_orders() const
{
    std::vector<Record<DBOR::Stored>> orders;
    for (const std::int32_t number : orders_of_goods())
        if (const auto order = find_record(DBOR::by_internal_number(number)))
            orders.emplace_back(order.bytes());
    return orders;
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
void DocumentCard::find_ordered_payments()
{
    const Record<DBDF::Stored> as_typed(head.bytes());
    const Payments typed = payments_of(head);
    ordered_payments.reset();
    if (const Payments ordered = payments_for(delivered_orders()); ordered != Payments()) {
        pay(ordered);
        limit_payments();
        if (borne_payments != typed)
            ordered_payments.reset();
    }
    head.assign(as_typed);
    if (ordered_payments)
        head.set(DBDF::typed_terms, head[DBDF::typed_terms] | by_orders::payments);
    borne_payments = typed;
}

static std::string about_other_rate(OrderHead order, DocumentHead head)
{
    return !has_other_rate(order, head) ? ""
                                        : "Il cambio resta " + figure_in_words(head[DBDF::exchange_rate])
            + " (ordine " + reference_of(order) + ": " + figure_in_words(order[DBOR::exchange_rate]) + "). ";
}

// What was paid for an order comes with its goods, and goes with the last of them: the order has it for its
// next document. So do its expenses. What was typed stays.
void DocumentCard::leave_payments_to_orders()
{
    const auto before = std::exchange(orders_here, orders_of_goods());
    const bool has_payments = kind_of(head) != rules::DocumentKind::credit_note;
    bool has_lost_some = false;
    std::string told;
    for (const std::int32_t number : before) {
        if (std::ranges::count(orders_here, number) > 0)
            continue;
        has_lost_some = true;
        const auto order = find_record(DBOR::by_internal_number(number));
        if (order[DBOR::exchange_rate] == head[DBDF::exchange_rate])
            rate_that_left = head[DBDF::exchange_rate];
        if (order && has_payments)
            told += leave_payments_to(order);
    }
    if (!has_lost_some)
        return;
    if (has_payments)
        follow_expenses(before);
    order_that_left = before.front();
    if (!orders_here.empty() && std::ranges::count(orders_here, order_that_left) == 0) {
        refer_to(orders_here.front(), order_that_left);
        told.insert(0, about_other_rate(find_record(DBOR::by_internal_number(orders_here.front())), head));
    }
    if (!told.empty())
        tell(told);
}

// A document has the references of its first order.
void DocumentCard::refer_to(std::int32_t number, std::int32_t former_number)
{
    const auto order = find_record(DBOR::by_internal_number(number));
    const auto former = find_record(DBOR::by_internal_number(former_number));
    if (order && former)
        follow_references(former, order, head);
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

bool DocumentCard::limit_to_order(stored::Place agreed)
{
    RecordRef<DBRI::Stored> row(agreed);
    if (row[DBRI::order] == 0)
        return true;
    const rules::Dec open = still_open(ordered_row(row));
    const rules::Dec left = takes_back() ? -open : open, pieces = rules::pieces_of(row);
    if (left.sign() == pieces.sign() && left.absolute().compare(pieces.absolute()) < 0) {
        const rules::RowUnit unit {row[DBRI::quantity], row[DBRI::fiscal_quantity]};
        row.set(DBRI::quantity, unit.holding(left)).set(DBRI::fiscal_quantity, left);
    }
    return open.sign() != 0;
}

std::vector<std::byte> DocumentCard::ordered_instead(stored::Place before, const Article& article)
{
    const RecordRef<DBRI::Stored> former(before);
    const auto order = find_record(DBOR::by_internal_number(former[DBRI::order]));
    if (!window || !order || order[DBOR::party] != head[DBDF::party] || takes_back() || may_take_orders()
        || lacks_rate(head))
        return {};
    const auto instead = find_ordered_instead<rules::CustomerOrders>(order[DBOR::internal_number], article,
        {former[DBRI::unit], rules::pieces_of(former)}, [this](const auto& row) { return still_open(row); });
    if (!instead)
        return {};
    auto made = row_in_document(instead->row, instead->ordered, order, trade.head);
    const rules::UnitTerms terms = instead->in_unit({made[DBRI::price], made[DBRI::discount]});
    made.set(DBRI::unit, instead->unit)
        .set(DBRI::quantity, instead->quantity)
        .set(DBRI::price, terms.price)
        .set(DBRI::discount, terms.discount);
    tell(article[DBMG::MGCD] + " viene dall'ordine " + reference_of(order));
    return {made.bytes().begin(), made.bytes().end()};
}

void DocumentCard::agreed_row_is_back(const Row& row)
{
    const std::int32_t number = row[DBRI::order];
    const auto order = find_record(DBOR::by_internal_number(number));
    if (!order)
        return;
    aggiorna_sip_dopo_dfsc(trade);
    follow_orders();
    if (std::ranges::count(orders_here, number) > 0)
        return;
    if (!orders_here.empty() && orders_of_goods().front() == number)
        refer_to(number, orders_here.front());
    Document without = typed_document();
    std::erase_if(without.rows, [number](const auto& held) { return held[DBRI::order] == number; });
    const auto ordered = expenses_by(orders_of_goods(), head);
    for (auto& [expense, amount] : followed_expenses) {
        if (head[expense] != amount)
            continue;  // typed since
        amount = std::ranges::find(ordered, expense.id, [](const auto& one) { return one.field.id; })->amount;
        without.head.set(expense, amount);
    }
    take_payments_of(order, without);
    show_head();
    tell("L'ordine " + reference_of(order) + " ha di nuovo la sua merce qui.");
}

// Before anything follows from what the card had when it was saved.
std::optional<Document> DocumentCard::take_corrected_orders()
{
    if (card->is_new() || std::exchange(has_corrected_orders, true))
        return {};
    const Document as_saved = typed_document();
    Document document = as_saved;
    if (!follow_corrected_orders(document))
        return {};
    take_head_of(document);
    return as_saved;
}

// The person is told where they don't suit the document, or no longer do.
void DocumentCard::take_dates_of_order(const Document* as_saved)
{
    const bool had_some = std::exchange(has_ordered_dates, false);
    OrderedDates dates = OrderedDates::none;
    if (allows_typed_due_dates(trade.head)) {
        Document document = typed_document();
        dates = take_ordered_dates(document, as_saved);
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
    if (std::exchange(payment_rates, rates) != rates || borne_payments != before) {
        find_ordered_payments();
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

// In one line, for the next would take its place.
void DocumentCard::tell_of_prepayments() const
{
    if (!window || kind_of(head) == rules::DocumentKind::pro_forma)
        return;
    // Goods that come back leave the advances free that their invoice had taken off.
    const std::string deposit = takes_back() ? "" : about_deposit(head);
    const std::string left = money_left(takes_back() ? std::vector<std::int32_t>() : orders_of_goods(), head);
    if (const std::string words = joined_words({deposit, left}, " "); !words.empty())
        tell(words);
}

// ---- What colleagues take meanwhile

std::span<const Record<DBRI::Stored>> DocumentCard::taken_before() const
{
    if (kind_of(stored.head) == rules::DocumentKind::pro_forma)
        return {};
    return stored.rows;
}

TakenOrders::Parts DocumentCard::unsaved_of_orders() const
{
    TakenOrders::Parts parts;
    const rules::DocumentKind kind = kind_of(head);
    if (kind == rules::DocumentKind::pro_forma || head[DBDF::moved_elsewhere])
        return parts;
    const auto count = [&](DocumentHead of, RecordView<DBRI::Stored> row, int sign) {
        const bool takes_back = kind_of(of) == rules::DocumentKind::credit_note;
        if (!has_ordered_goods(row))
            return;
        rules::Dec& part = parts[{row[DBRI::order], row[DBRI::order_row]}];
        const rules::Dec pieces = TakenOrders::part_at(
            row[DBRI::order_row], takes_back ? -rules::pieces_of(row) : rules::pieces_of(row));
        part = sign > 0 ? part + pieces : part - pieces;
    };
    for (const Row& row : rows())
        count(head, row.record<DBRI::Stored>(), 1);
    for (const auto& row : taken_before())
        count(stored.head, row, -1);
    return parts;
}

void DocumentCard::follow_orders()
{
    const TakenOrders::Parts parts = unsaved_of_orders();
    taken_orders.follow(parts);
    for (const auto& [place, quantity] : parts)
        if (!prepayments.contains(place.first))
            prepayments[place.first] = prepayments_left(place.first, stored.number());
}

bool DocumentCard::orders_are_short()
{
    taken_orders.follow_moved_rows(rows(), DBRI::order, DBRI::order_row);
    const auto is_of_order = [](const auto& row) { return row[DBRI::order] != 0; };
    if (Document now; std::ranges::any_of(stored.rows, is_of_order) && read_card(card->id(), now).ok())
        TakenOrders::follow_stored_rows(
            rows(), stored.rows, std::move(now.rows), DBRI::order, DBRI::order_row);
    return taken_orders.are_short(unsaved_of_orders());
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

// ---- An order comes in

std::int32_t DocumentCard::take_order(OrderHead order, std::span<RowToDeliver> wanted)
{
    if (const std::int32_t refusal = may_take_orders())
        return refusal;
    if (is_final() && window
        && !agreed(MGetString(text_id::DFAG, {reference_of(head)}), "&Aggiungi", "Annu&lla"))
        return database::code::cancelled;
    take_from_forms();
    const Record<DBDF::Stored> before(head.bytes());
    const int first = static_cast<int>(end_of_rows(trade)) + 1;
    Result taken = database::code::cancelled;
    const bool has_proposed_reason
        = !is_final() && !head.blank(DBDF::party) && head[DBDF::reason] == proposed_reason(trade.head);
    if (agrees_with(order)) {
        // What is added by hand has the order's agreement too, as in a head that the order has filled.
        const std::string agreement = order[DBOR::agreement];
        if (!has_goods() && head.blank(DBDF::agreement) && head[DBDF::party] == order[DBOR::party]
            && check_agreement(trade, agreement).ok())
            head.set(DBDF::agreement, agreement);
        Document without_rows = typed_document();
        // A head that began with its customer has the charges of his card.
        if (orders_of_goods().empty())
            for (const auto& [expense, amount] : ordered_expenses(order, head))
                if (!has_goods() || head.blank(expense))
                    without_rows.head.set(expense, amount);
        taken = dbro2fmdf(trade, order, taken_before(), wanted);
        if (taken.ok())
            take_payments_of(order, without_rows);
        if (taken.ok() && has_proposed_reason)
            head.set(DBDF::reason, proposed_reason(trade.head))
                .set(DBDF::typed_terms, head[DBDF::typed_terms] | by_orders::reason);
    }
    if (!taken.ok()) {
        head.assign(before);
        head_taken();
        return taken;
    }
    order_taken(order, first);
    note_stock(first);
    tell_vat_of_advance(first);
    if (window && wanted.empty())
        join_typed_rows(first - 1);
    return 0;
}

// A typed row takes its place in the order, with all that was agreed there but for what the person has typed.
void DocumentCard::join_typed_rows(int last_typed)
{
    const auto join = [this](Row& typed, const Row& ordered, const rules::Dec& pieces) {
        const TradeRow typed_terms = trade_row(typed);
        const Article* const article = trade.article_of(typed_terms);
        Row& row = rows().insert(ordered.number());
        row.assign(rows().stored(ordered));
        const auto copy = [&](const auto&... fields) { (row.set(fields, typed[fields]), ...); };
        copy(DBRI::unit, DBRI::quantity, DBRI::fiscal_quantity);
        if (was_typed(typed_terms, row_term::price)) {
            copy(DBRI::price, DBRI::discount);
            note_typed(trade_row(row), row_term::price | row_term::discount);
        } else {
            const rules::RowUnit agreed {ordered[DBRI::quantity], ordered[DBRI::fiscal_quantity]};
            const rules::UnitTerms terms
                = rules::terms_in_unit({ordered[DBRI::price], ordered[DBRI::discount]}, ordered[DBRI::unit],
                    typed[DBRI::unit], units_of(*article, ordered[DBRI::unit], agreed));
            row.set(DBRI::price, terms.price);
            row.set(DBRI::discount, terms.discount);
        }
        if (was_typed(typed_terms, row_term::discount)) {
            copy(DBRI::discount);
            note_typed(trade_row(row), row_term::discount);
        }
        if (was_typed(typed_terms, row_term::vat_code)) {
            copy(DBRI::vat_code, DBRI::vat_rate);
            note_typed(trade_row(row), row_term::vat_code);
        }
        if (const rules::Dec rest = typed[DBRI::fiscal_quantity] - pieces; rest.sign() != 0) {
            const rules::RowUnit unit {typed[DBRI::quantity], typed[DBRI::fiscal_quantity]};
            row.set(DBRI::quantity, unit.holding(pieces));
            typed.set(DBRI::quantity, unit.holding(rest));
            row.set(DBRI::fiscal_quantity, pieces);
            typed.set(DBRI::fiscal_quantity, rest);
            return;
        }
        row.extra<KeptLots>() = typed.extra<KeptLots>();
        const int next = typed.number() + 1;
        for (auto texts = count_article_texts(trade, static_cast<std::size_t>(typed.number()), *article);
             texts > 0; --texts)
            rows().remove(rows()[next]);
        rows().remove(typed);
    };
    if (!norvo::join_typed_rows(
            rows(), last_typed, {DBRI::article, DBRI::quantity, DBRI::fiscal_quantity, DBRI::order}, join))
        return;
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    follow_orders();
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

// An order that was another customer's may have been corrected since, with its prices: his note follows it.
void DocumentCard::take_terms_of_orders()
{
    if (is_settled() || head[DBDF::party] == stored.head[DBDF::party])
        return;
    for (const Row& row : rows()) {
        const TradeRow typed = trade_row(row);
        const auto order = find_record(DBOR::by_internal_number(row[DBRI::order]));
        if (!order || order[DBOR::party] != head[DBDF::party])
            continue;
        const auto ordered = ordered_row(row);
        if (ordered[DBRO::article] != row[DBRI::article] || ordered[DBRO::unit] != row[DBRI::unit])
            continue;
        if (!was_typed(typed, row_term::price))
            typed.set(&OfRow::price,
                amount_in_document(ordered[DBRO::price], order, trade.head, rules::Figure::unit_price));
        if (!was_typed(typed, row_term::discount))
            typed.set(&OfRow::discount, discount_in_document(ordered, order, trade.head));
    }
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
}

void DocumentCard::order_taken(OrderHead order, int first)
{
    const bool brings_rate = lacks_rate(head) && order[DBOR::currency] == head[DBDF::currency];
    constexpr std::uint32_t terms = row_term::price | row_term::discount;
    constexpr std::uint32_t agreed = typed_terms_are_known | terms | row_term::in_currency(terms);
    for (int number = first; brings_rate && number <= rows().count(); ++number)
        note_typed(trade_row(rows()[number]), agreed);  // what was typed before is converted, these aren't
    if (brings_rate)
        take_agreed_rate(order, head);
    write_due_dates(trade.head, {});  // the order may have others
    show_head();
    change_head({}, DueDates::afresh);
    for (int number = first; brings_rate && number <= rows().count(); ++number)
        forget_typed(trade_row(rows()[number]), agreed);
    rows_added(first);
    follow_orders();
}

// Fewer goods were typed than the archive has of this document: the rest is its order's again.
bool DocumentCard::leaves_some_of(OrderHead order) const
{
    return std::ranges::any_of(unsaved_of_orders(), [&](const auto& part) {
        const auto& [place, pieces] = part;
        if (place.first != order[DBOR::internal_number])
            return false;
        const auto ordered = find_record(DBRO::by_head(place.first, place.second));
        return pieces.sign() * ordered[DBRO::quantity].sign() < 0;
    });
}

std::int32_t DocumentCard::ord_2_df()
{
    const std::int32_t number = (*this)[DBDF::FM01::BOND];
    if (number == 0)
        return 0;
    Record<DBOR::Stored> order;
    const Result found = find_open_order(number, text(DBDF::party), order);
    if (!found.ok() && !(found == refusal::order_delivered && leaves_some_of(order)))
        return found;
    const std::int32_t taken = take_order(order);
    // Numbers begin anew each year: last year's order may be open beside this one's.
    if (taken == 0)
        tell("Dall'ordine " + reference_of(order) + " del " + day_in_words(order[DBOR::date]));
    return taken == database::code::cancelled ? 0 : taken;
}

rules::Dec DocumentCard::still_open(RecordView<DBRO::Stored> row)
{
    return open_beside(trade, taken_before(), row);
}

Result DocumentCard::take_shipment(OrderHead order, std::span<ShippedRow> shipped)
{
    if (const std::int32_t refusal = may_take_orders())
        return refusal;
    take_from_forms();
    const int first = static_cast<int>(end_of_rows(trade)) + 1;
    const Record<DBDF::Stored> before(head.bytes());
    if (!has_goods()) {
        take_head_of(order);
        head_taken();
    }
    const Document without_rows = typed_document();
    const Result taken = add_one_dbro2df(trade, order, taken_before(), shipped);
    if (!taken.ok()) {
        head.assign(before);
        head_taken();
        return taken;
    }
    take_payments_of(order, without_rows);
    order_taken(order, first);
    for (const ShippedRow& row : shipped)
        if (row.taken.sign() > 0)
            lots->give(rows()[static_cast<int>(row.place) + 1], row.serials);
    if (const std::string told = about_other_rate(order, head); !told.empty())
        tell(told);
    tell_vat_of_advance(first);
    return 0;
}

void DocumentCard::choose_order()
{
    if (const std::int32_t refusal = lock_reason ? lock_reason : may_take_orders())
        return static_cast<void>(formalert(refusal));
    const auto order = choose_open_order((*this)[DBDF::party]);
    if (order && holder->edit())
        ignore(tell_failure(take_order(*order), MGetString(text_id::DFNE)), "it has been told");
}

}
