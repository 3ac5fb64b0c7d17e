/*
 * Finds which of an order's typed expenses the customer has been charged before. agreed_expenses
 * gives the list to look for; charged_before takes it through the customer's documents, asks
 * has_expenses_of whether a document's expenses belong to this order, and strikes off each expense
 * at the first document that has it. If no document is found, has_deleted_documents looks in the
 * order for traces of one that is gone.
 */
#include "norvo/sales/repeated_expenses.h"

#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/accounting/prints/document_currency.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/trade/awaited_goods.h"
#include "norvo/trade/returned_goods.h"

#include <algorithm>

namespace norvo {

std::vector<AgreedExpense> agreed_expenses(OrderHead order)
{
    std::vector<AgreedExpense> agreed {
        {DBOR::packing, DBDF::packing, "imballo"}, {DBOR::other_expenses, DBDF::other_expenses, "varie"}};
    if (has_agreed_transport(order))
        agreed.push_back({DBOR::transport, DBDF::transport, "trasporto"});
    // This comes last, so that transport stays only if it is both agreed and filled in.
    std::erase_if(agreed, [&](const AgreedExpense& expense) { return order.blank(expense.ordered); });
    return agreed;
}

// A document that a person has made of several orders has those of the first. Goods on trial are charged when
// they are sold.
static bool has_expenses_of(std::int32_t order, DocumentHead document)
{
    const rules::DocumentKind kind = kind_of(document);
    if (kind == rules::DocumentKind::credit_note || kind == rules::DocumentKind::pro_forma
        || is_transfer(document[DBDF::causal]))
        return false;
    // The first row of ordered goods decides, unless the document adds up the expenses of its
    // orders. With rows of order 5 and then 8, only 5 gets true; where they are added up, both do.
    for (const auto& row : scan(DBRI::by_head(document[DBDF::internal_number])))
        if (has_ordered_goods(row) && (row[DBRI::order] == order || !document[DBDF::adds_up_expenses]))
            return row[DBRI::order] == order;
    return false;
}

// What has delivered its first part was deleted with the year's documents.
static bool has_deleted_documents(OrderHead order)
{
    if (!order[DBOR::partly_evaded] || order[DBOR::evasion] != DBOR::into_document)
        return false;
    for (const auto& head : scan(DBDF::by_party(order[DBOR::party])))
        if (head[DBDF::date] >= order[DBOR::date] - days_before_order)
            for (const auto& row : scan(DBRI::by_head(head[DBDF::internal_number])))
                if (row[DBRI::order] == order[DBOR::internal_number])
                    return false;
    for (const auto& row : scan(DBRO::by_head(order[DBOR::internal_number])))
        if (row[DBRO::evaded].sign() != 0)  // what will never be delivered counts as evaded, too
            return true;
    return false;
}

ChargedBefore charged_before(
    OrderHead order, std::vector<AgreedExpense> expenses, std::string_view customer, std::int32_t except)
{
    ChargedBefore before;
    if (expenses.empty())
        return before;
    for (const auto& head : scan(DBDF::by_party(customer))) {
        const auto is_free = [&](const AgreedExpense& expense) { return head.blank(expense.charged); };
        if (head[DBDF::internal_number] == except || head[DBDF::date] < order[DBOR::date] - days_before_order
            || std::ranges::all_of(expenses, is_free) || !has_expenses_of(order[DBOR::internal_number], head))
            continue;
        // The free ones move to the front and the charged ones come back as a range, which is
        // erased below. If document 12 has transport, and 15 transport and packing, 15 is named
        // for packing alone. Once no expense is left, all_of holds for the empty list and the
        // later documents are passed over.
        const auto charged = std::ranges::stable_partition(expenses, is_free);
        if (before.documents.empty())
            before.field = charged.front().charged;
        std::string amounts;
        for (const auto& [ordered, field, name] : charged)
            add_to_list(amounts,
                joined_words(
                    {std::string(name), grouped(rules::in_account_currency(head[field]).at(2).text()),
                        foreign_currency(head[DBDF::currency])},
                    " "));
        add_to_list(before.documents, in_words(head) + " (" + amounts + ")");
        expenses.erase(charged.begin(), charged.end());
    }
    // Without documents nothing was erased, so front() still has an expense to give. A call that
    // excepts a document doesn't look for deleted ones.
    if (before.documents.empty() && except == 0 && has_deleted_documents(order))
        before = {"un documento eliminato", expenses.front().charged};
    return before;
}

}
