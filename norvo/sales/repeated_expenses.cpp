#include "norvo/sales/repeated_expenses.h"

#include "norvo/sales/prepayments_left.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

#include <algorithm>
#include <set>

namespace norvo {

using Expenses = std::vector<ChargedBefore::Expense>;

static Expenses typed_expenses(OrderHead order)
{
    Expenses typed {
        {DBOR::packing, DBDF::packing, "imballo"}, {DBOR::other_expenses, DBDF::other_expenses, "varie"}};
    if (has_agreed_transport(order))
        typed.push_back({DBOR::transport, DBDF::transport, "trasporto"});
    std::erase_if(typed, [&](const auto& expense) { return order.blank(expense.ordered); });
    return typed;
}

// A document that a person has made of several orders has those of the first.
static bool has_expenses_of(const Document& document, std::int32_t order)
{
    const auto first = std::ranges::find_if(document.rows, has_ordered_goods<Record<DBRI::Stored>>);
    return kind_of(document.head) != rules::DocumentKind::credit_note
        && (document.head[DBDF::adds_up_expenses]
            || (first != document.rows.end() && (*first)[DBRI::order] == order));
}

ChargedBefore charged_before(OrderHead order, std::int32_t document)
{
    const Expenses typed = typed_expenses(order);
    if (typed.empty())
        return {};
    const std::int32_t number = order[DBOR::internal_number];
    std::set<std::int32_t> movements;
    for (const auto& row : scan(DBRM::by_order(rules::OrderReference {number, false}.to_store())))
        movements.insert(row[DBRM::head]);
    for (const std::int32_t movement : movements) {
        const std::int32_t owner = find_record(DBMV::by_number(movement))[DBMV::sales_document];
        Document earlier;
        if (owner == 0 || owner == document || !read_card(owner, earlier).ok()
            || !has_expenses_of(earlier, number))
            continue;
        ChargedBefore found {in_words(earlier.head), typed};
        std::erase_if(
            found.expenses, [&](const auto& expense) { return earlier.head.blank(expense.charged); });
        if (!found.expenses.empty())
            return found;
    }
    return {};
}

}
