#include "norvo/sales/goods_to_fetch.h"

#include "database/records.h"
#include "norvo/trade/paid_goods.h"
#include "norvo/trade/stock_tables.h"
#include "rules/goods_to_fetch.h"

#include <algorithm>
#include <ranges>

namespace norvo {

using rules::DocumentKind;

bool leaves_goods_here(DocumentHead document)
{
    return rules::leaves_goods_here(document, MVReadCau(document[DBDF::causal]));
}

// A purge takes an invoice together with the notes of its time: later ones that name it count no more.
GoodsToFetch goods_to_fetch(const std::string& party, const std::set<std::int32_t>& without)
{
    const PaidDocuments paid = find_paid_documents(DBDF::by_party(party),
        [&](DocumentHead head) { return !without.contains(head[DBDF::internal_number]); });
    GoodsToFetch goods;
    for (const auto& [number, invoice] : paid.invoices) {
        goods.invoices.push_back(invoice);
        add_goods(goods.left, goods_in(invoice));
    }
    for (const auto& [head, sign] : paid.later) {
        const bool comes_back = sign > 0;
        const PiecesByArticle pieces = goods_in(head);
        (comes_back ? add_goods : take_away)(goods.left, pieces);
        if (head[DBDF::fetched_invoice] != 0)
            (comes_back ? take_away : add_goods)(goods.brought, pieces);
        if (comes_back)
            add_goods(goods.taken_in, pieces);
    }
    return goods;
}

StoredHeads GoodsToFetch::invoices_of(const std::set<std::string>& articles) const
{
    PiecesByArticle open = left;
    StoredHeads found;
    for (const auto& invoice : std::views::reverse(invoices)) {
        bool has_some = false;
        for (const auto& [name, pieces] : goods_in(invoice)) {
            has_some |= articles.contains(name) && pieces.sign() > 0 && open[name].sign() > 0;
            open[name] = open[name] - pieces;
        }
        if (has_some)
            found.push_back(invoice);
    }
    std::ranges::reverse(found);
    return found;
}

bool GoodsToFetch::has_some_of(DocumentHead invoice) const
{
    std::set<std::string> articles;
    for (const auto& [name, pieces] : left)
        if (pieces.sign() > 0 && is_kept_in_stock(name))
            articles.insert(name);
    return std::ranges::any_of(invoices_of(articles),
        [&](DocumentHead other) { return other[DBDF::internal_number] == invoice[DBDF::internal_number]; });
}

bool has_goods_to_fetch(DocumentHead invoice)
{
    return invoice[DBDF::confirmed] && kind_of(invoice) == DocumentKind::invoice && leaves_goods_here(invoice)
        && goods_to_fetch(invoice[DBDF::party]).has_some_of(invoice);
}

Result find_documents_owing(const std::string& party, std::int32_t order, StoredHeads& documents)
{
    auto heads = scan(DBDF::by_party(party));
    for (const auto& head : heads)
        if (leaves_goods_here(head))
            for (const auto& row : scan(DBRI::by_head(head.id)))
                if (row[DBRI::order] == order) {
                    documents.emplace_back(head);
                    break;
                }
    return heads.result();
}

bool tell_what_is_left(const std::string& party, const std::set<std::int32_t>& documents)
{
    PiecesByArticle difference = goods_to_fetch(party).left;
    take_away(difference, goods_to_fetch(party, documents).left);
    return std::ranges::any_of(difference,
        [](const auto& goods) { return goods.second.sign() != 0 && is_kept_in_stock(goods.first); });
}

}
