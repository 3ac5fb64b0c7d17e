#include "norvo/sales/ordered_due_dates.h"

#include "database/records.h"
#include "norvo/sales/paid_at_once.h"
#include "records/DBOR.h"
#include "rules/due_dates.h"
#include "rules/evasion.h"

#include <algorithm>
#include <set>

namespace norvo {

using rules::Instalment;

static rules::LireEuro sum_of(std::span<const Instalment> due)
{
    rules::LireEuro all;
    for (const Instalment& one : due)
        all = sum(all, one.amount);
    return all;
}

// None where they are as the terms give them for that day: those of the next document are later.
static std::vector<Instalment> unless_proposed(
    std::vector<Instalment> due, DayNumber day, const rules::PaymentTerms& terms)
{
    const auto proposed = fill_scadenze(day, {}, {}, terms);
    const bool are_proposed
        = std::ranges::equal(due, std::span(proposed).first(std::min(due.size(), proposed.size())), {},
            &Instalment::due, &Instalment::due);
    return are_proposed ? std::vector<Instalment>() : due;
}

static std::vector<Instalment> typed_on(RecordView<DBOR::Stored> order, const rules::PaymentTerms& terms)
{
    using namespace DBOR::Instalment;
    std::vector<Instalment> due;
    for (const auto& slot : DBOR::instalment)
        if (const auto one = order[slot]; !one.blank(date))
            due.push_back({one[date], one[amount]});
    return unless_proposed(std::move(due), order[DBOR::date], terms);
}

// But for what is paid at once.
static std::vector<Instalment> dates_of(const Document& document)
{
    Record<DBDF::Stored> head(document.head.bytes());
    auto due = due_dates_of({document_fields.head, head.bytes()});
    rules::Totals totals;
    if (!due.empty() && totals_of(document, totals).ok() && begins_with_paid_at_once(head, totals.owed))
        due.erase(due.begin());
    return due;
}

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
    const TradeHead head(document_fields.head, document.head.bytes());
    auto due = due_dates_of(head);
    const auto others = dates_of(document);
    due.resize(due.size() - others.size());
    due.insert(due.end(), typed.begin(), typed.end());
    if (std::ssize(due) > rules::most_instalments
        || in_account_currency(sum_of(others)) != in_account_currency(sum_of(typed)))
        return OrderedDates::differ;
    write_due_dates(head, due);
    return OrderedDates::taken;
}

OrderedDates take_ordered_dates(Document& document, const Document* note)
{
    const auto payment = payment_of(document.head[DBDF::payment]);
    if (!payment || !payment->terms.own_intervals)
        return OrderedDates::none;
    if (note)
        if (const auto typed = unless_proposed(dates_of(*note), note->head[DBDF::date], payment->terms);
            !typed.empty())
            return take(document, typed);
    const auto orders = orders_of_goods(document);
    std::vector<Instalment> typed;
    for (const std::int32_t number : orders)
        if (const auto order = find_record(DBOR::by_internal_number(number)); number != 0 && order
            && typed.empty() && order[DBOR::party] == document.head[DBDF::party]
            && order[DBOR::payment] == document.head[DBDF::payment])
            typed = typed_on(order, payment->terms);
    if (typed.empty())
        return OrderedDates::none;
    return orders.size() > 1 ? OrderedDates::differ : take(document, typed);
}

}
