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

// None where they are as the terms give them for the order's own day: those of the document are later.
static std::vector<Instalment> typed_dates(RecordView<DBOR::Stored> order, const rules::PaymentTerms& terms)
{
    using namespace DBOR::Instalment;
    std::vector<Instalment> due;
    for (const auto& slot : DBOR::instalment)
        if (const auto one = order[slot]; !one.blank(date))
            due.push_back({one[date], one[amount]});
    const auto proposed = fill_scadenze(order[DBOR::date], {}, {}, terms);
    return std::ranges::equal(due, proposed, {}, &Instalment::due, &Instalment::due)
        ? std::vector<Instalment>()
        : due;
}

static std::set<std::int32_t> orders_of_goods(const Document& document)
{
    std::set<std::int32_t> orders;
    for (const auto& row : document.rows)
        if (!rules::is_description(row[DBRI::article]))
            orders.insert(row[DBRI::order]);
    return orders;
}

OrderedDates take_ordered_dates(Document& document)
{
    const TradeHead head(document_fields.head, document.head.bytes());
    const auto payment = payment_of(head[&OfHead::payment]);
    if (!payment || !payment->terms.own_intervals)
        return OrderedDates::none;
    const auto orders = orders_of_goods(document);
    std::vector<Instalment> typed;
    for (const std::int32_t number : orders)
        if (const auto order = find_record(DBOR::by_internal_number(number)); number != 0 && order
            && typed.empty() && order[DBOR::party] == document.head[DBDF::party]
            && order[DBOR::payment] == document.head[DBDF::payment])
            typed = typed_dates(order, payment->terms);
    rules::Totals totals;
    if (typed.empty() || !totals_of(document, totals).ok())
        return OrderedDates::none;
    auto due = due_dates_of(head);
    const auto paid_at_once = due.begin() + (begins_with_paid_at_once(document.head, totals.owed) ? 1 : 0);
    const rules::LireEuro asked = sum_of({paid_at_once, due.end()});
    due.erase(paid_at_once, due.end());
    due.insert(due.end(), typed.begin(), typed.end());
    if (orders.size() > 1 || std::ssize(due) > rules::most_instalments
        || in_account_currency(asked) != in_account_currency(sum_of(typed)))
        return OrderedDates::differ;
    write_due_dates(head, due);
    return OrderedDates::taken;
}

}
