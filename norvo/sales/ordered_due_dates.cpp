/*
 * Lets days that were typed on an order or on earlier documents replace those that the payment
 * terms gave a document. No flag says that days were typed: the instalments are compared with what
 * the terms propose for the same date, and one other day makes them all count as typed.
 * take_ordered_dates asks the earlier documents first, then the orders of the goods, and take()
 * writes the outcome to the head. Payments at once are kept out of the comparison and stay in
 * front.
 */
#include "norvo/sales/ordered_due_dates.h"

#include "database/records.h"
#include "norvo/sales/paid_at_once.h"
#include "rules/due_dates.h"
#include "rules/evasion.h"
#include "rules/money.h"

#include <algorithm>
#include <set>

namespace norvo {

using rules::Instalment;

// None where they are as the terms give them for that day: those of the next document are later.
static std::vector<Instalment> unless_proposed(
    std::vector<Instalment> due, DayNumber day, const rules::PaymentTerms& terms)
{
    // Only days are compared, so the proposal needs no amounts. Another number of instalments
    // counts as typed, too.
    const auto proposed = fill_scadenze(day, {}, {}, terms);
    return std::ranges::equal(due, proposed, {}, &Instalment::due, &Instalment::due)
        ? std::vector<Instalment>()
        : due;
}

static std::vector<Instalment> typed_on(RecordView<DBOR::Stored> order, const rules::PaymentTerms& terms)
{
    using namespace DBOR::Instalment;
    std::vector<Instalment> due;
    // A slot without a date is passed over, wherever it stands, and doesn't end the list.
    for (const auto& slot : DBOR::instalment)
        if (const auto one = order[slot]; !one.blank(date))
            due.push_back({one[date], one[amount]});
    return unless_proposed(std::move(due), order[DBOR::date], terms);
}

bool has_typed_days(RecordView<DBOR::Stored> order)
{
    const auto payment = payment_of(order[DBOR::payment]);
    return payment && payment->terms.own_intervals && !typed_on(order, payment->terms).empty();
}

// But for what is paid at once.
static std::vector<Instalment> dates_of(const Document& document)
{
    Record<DBDF::Stored> head(document.head.bytes());
    auto due = due_dates_of({document_fields.head, head.bytes()});
    rules::Totals totals;
    // If the totals fail, the first instalment stays among the others.
    if (!due.empty() && totals_of(document, totals).ok() && begins_with_paid_at_once(head, totals.owed))
        due.erase(due.begin());
    return due;
}

static std::vector<Instalment> typed_on(const Document& document, rules::PaymentTerms terms)
{
    const auto due = dates_of(document);
    constexpr int beside_paid_at_once = rules::most_instalments - 1;
    // Where the payment at once takes a slot, the terms have one less for the rest. Without the
    // same cut here their proposal would be one longer, and untouched days would look typed.
    if (due.size() == beside_paid_at_once)
        terms.instalments = std::min(terms.instalments, beside_paid_at_once);
    return unless_proposed(due, document.head[DBDF::date], terms);
}

// Goods without an order put 0 in the set, so that they count as one more order: rows of order 7
// and a loose row give {0, 7}.
static std::set<std::int32_t> orders_of_goods(const Document& document)
{
    std::set<std::int32_t> orders;
    for (const auto& row : document.rows)
        if (!rules::is_description(row[DBRI::article]))
            orders.insert(row[DBRI::order]);
    return orders;
}

static OrderedDates take(Document& document, const std::vector<Instalment>& typed)
{
    const auto others = dates_of(document);
    const rules::LireEuro asked = sum_of(others);
    if (in_account_currency(asked).sign() == 0)
        return OrderedDates::none;
    const TradeHead head(document_fields.head, document.head.bytes());
    auto due = due_dates_of(head);
    // What is left in front is the payment at once, if there is one: of 3 instalments with 2
    // others, the first stays.
    due.resize(due.size() - others.size());
    const auto has_passed = [&](const Instalment& one) { return one.due < document.head[DBDF::date]; };
    // The typed days don't fit if there are too few slots, if their amounts add up to zero or to
    // the opposite sign, or if one lies before the document's date. The date itself will do.
    if (due.size() + typed.size() > rules::most_instalments
        || in_account_currency(sum_of(typed)).sign() != in_account_currency(asked).sign()
        || std::ranges::any_of(typed, has_passed))
        return OrderedDates::differ;
    const auto shares = in_their_shares(typed, asked);
    due.insert(due.end(), shares.begin(), shares.end());
    write_due_dates(head, due);
    return OrderedDates::taken;
}

std::vector<DayNumber> typed_days(const Document& document)
{
    const auto payment = payment_of(document.head[DBDF::payment]);
    std::vector<DayNumber> days;
    if (payment && payment->terms.own_intervals)
        for (const Instalment& one : typed_on(document, payment->terms))
            days.push_back(one.due);
    return days;
}

// Regular terms say one day, or none, as well. Several with days of their own are as they were agreed.
static bool leaves_day_open(const rules::PaymentTerms& terms)
{
    // Three instalments at 0, 0 and 0 days leave the day open; at 30, 60 and 90 they don't.
    const bool has_none = std::ranges::all_of(terms.intervals, [](int days) { return days == 0; });
    return terms.own_intervals && (terms.instalments <= 1 || has_none);
}

DayNumber day_in_place_of_typed(const Document& document)
{
    const auto payment = payment_of(document.head[DBDF::payment]);
    if (!payment || !leaves_day_open(payment->terms) || !typed_on(document, payment->terms).empty())
        return 0;
    const auto due = dates_of(document);
    return due.empty() ? 0 : due.front().due;
}

static std::vector<Instalment> typed_on_all(
    std::span<const Document> documents, const rules::PaymentTerms& terms)
{
    std::vector<Instalment> all;
    for (const Document& document : documents) {
        // The first document with typed days gives the days, and those with as many add their
        // amounts place by place: 100 and 200, then 50 and 50, make 150 and 250. Others are passed
        // over.
        const auto typed = typed_on(document, terms);
        if (all.empty())
            all = typed;
        else if (all.size() == typed.size())
            for (std::size_t i = 0; i < all.size(); ++i)
                all[i].amount = sum(all[i].amount, typed[i].amount);
    }
    return all;
}

OrderedDates take_ordered_dates(Document& document, std::span<const Document> earlier)
{
    const auto payment = payment_of(document.head[DBDF::payment]);
    if (!payment || !payment->terms.own_intervals)
        return OrderedDates::none;
    // Earlier documents settle it, and the orders are then not read at all.
    if (const auto typed = typed_on_all(earlier, payment->terms); !typed.empty())
        return take(document, typed);
    const auto orders = orders_of_goods(document);
    std::vector<Instalment> typed;
    for (const std::int32_t number : orders) {
        if (number == 0 || !typed.empty())
            continue;
        const auto order = find_record(DBOR::by_internal_number(number));
        // Days typed for another customer or under another payment don't hold here.
        if (order && order[DBOR::party] == document.head[DBDF::party]
            && order[DBOR::payment] == document.head[DBDF::payment])
            typed = typed_on(order, payment->terms);
    }
    if (typed.empty())
        return OrderedDates::none;
    // Checked last: goods of several orders differ as soon as one of these has typed days, and
    // give none if no order has.
    return orders.size() > 1 ? OrderedDates::differ : take(document, typed);
}

}
