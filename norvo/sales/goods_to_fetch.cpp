/*
 * Reckons what customers have paid for and not yet fetched, and which documents have to do with
 * that. goods_to_fetch adds up the goods on the paid invoices, then lets the later documents take
 * from them or give back. invoices_of spreads what is left over the invoices from the newest back;
 * open_invoices and InvoicesToFetch build on it. DocumentsOwing goes another way, from an order to
 * the documents whose goods are still here. Both classes keep what they have read and answer from
 * it, InvoicesToFetch until it is told to forget.
 */
#include "norvo/sales/goods_to_fetch.h"

#include "database/network/servers.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/trade/paid_goods.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBRO.h"
#include "rules/goods_to_fetch.h"

#include <algorithm>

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
        goods.sold.push_back(goods_in(invoice));
        add_goods(goods.left, goods.sold.back());
    }
    for (const auto& [head, sign] : paid.later) {
        const bool comes_back = sign > 0;
        PiecesByArticle pieces;
        for (const auto& row : scan(DBRI::by_head(head[DBDF::internal_number]))) {
            if (const std::string name = name_of_goods(row); !name.empty())
                add_goods(pieces, {{name, pieces_of_goods(row)}});
            // The given_pieces of a row are added to what is left whichever sign its document has,
            // apart from the row's own pieces.
            if (!row.blank(DBRI::given_pieces))
                add_goods(goods.left, {{row[DBRI::article], row[DBRI::given_pieces]}});
        }
        (comes_back ? add_goods : take_away)(goods.left, pieces);
        if (head[DBDF::fetched_invoice] != 0)
            (comes_back ? take_away : add_goods)(goods.brought, pieces);
        if (comes_back)
            add_goods(goods.taken_in, pieces);
    }
    return goods;
}

// What was fetched is taken to come from the oldest invoices. With 10 sold and then 3, and 5 left,
// the newest has 3 of them and open falls to 2, so the older one is found too; with 3 left open
// falls to 0 and the older one isn't.
StoredHeads GoodsToFetch::invoices_of(const std::set<std::string>& articles) const
{
    PiecesByArticle open = left;
    StoredHeads found;
    for (std::size_t i = invoices.size(); i-- > 0;) {
        bool has_some = false;
        for (const auto& [name, pieces] : sold[i]) {
            has_some |= articles.contains(name) && pieces.sign() > 0 && open[name].sign() > 0;
            open[name] = open[name] - pieces;
        }
        if (has_some)
            found.push_back(invoices[i]);
    }
    std::ranges::reverse(found);
    return found;
}

std::set<std::int32_t> GoodsToFetch::open_invoices() const
{
    std::set<std::string> articles;
    for (const auto& [name, pieces] : left)
        if (pieces.sign() > 0 && is_kept_in_stock(name))
            articles.insert(name);
    std::set<std::int32_t> numbers;
    for (const auto& invoice : invoices_of(articles))
        numbers.insert(invoice[DBDF::internal_number]);
    return numbers;
}

bool InvoicesToFetch::contain(DocumentHead invoice)
{
    if (!invoice[DBDF::confirmed] || !is_sales_invoice(kind_of(invoice)) || !leaves_goods_here(invoice))
        return false;
    const auto [of_party, is_new] = open.try_emplace(invoice[DBDF::party]);
    if (is_new)
        of_party->second = goods_to_fetch(of_party->first).open_invoices();
    return of_party->second.contains(invoice[DBDF::internal_number]);
}

static Result read_documents_owing(
    const KeyValue<DBDF::Stored>& among, std::map<std::int32_t, StoredHeads>& by_order)
{
    const database::AnswerWatch answers;
    StoredHeads documents;
    for (const auto& head : scan(among))
        if (leaves_goods_here(head))
            documents.emplace_back(head);
    for (const auto& head : documents)
        database::will_scan(DBRI::by_head(head[DBDF::internal_number]));
    for (const auto& head : documents) {
        std::set<std::int32_t> orders;
        for (const auto& row : scan(DBRI::by_head(head[DBDF::internal_number])))
            orders.insert(row[DBRI::order]);
        // Rows without an order have 0. The set lists a document once for an order that several of
        // its rows name.
        orders.erase(0);
        for (const std::int32_t order : orders)
            by_order[order].push_back(head);
    }
    return answers.result();
}

static bool is_owed_by_invoices(rules::OrderReference order)
{
    if (!order.purchase)
        for (const auto& row : scan(DBRO::by_head(order.order)))
            if (row[DBRO::carried_over].sign() != 0)
                return true;
    return false;
}

// A failed reading isn't kept, so the next call tries again. Once the documents of all customers
// are read, they serve the later orders too, whoever the party is.
Result DocumentsOwing::find(rules::OrderReference order, const std::string& party, StoredHeads& documents)
{
    const bool may_be_of_others = read.contains("") || is_owed_by_invoices(order);
    const std::string whose = may_be_of_others ? "" : party;
    if (!read.contains(whose)) {
        std::map<std::int32_t, StoredHeads> by_order;
        const Result found = read_documents_owing(
            whose.empty() ? DBDF::by_internal_number() : DBDF::by_party(whose), by_order);
        if (!found.ok())
            return found;
        read.emplace(whose, std::move(by_order));
    }
    documents = read[whose][order.to_store()];
    return 0;
}

// Reckons twice, with and without the documents. Taking away also names goods that just the second
// reckoning has, so a difference shows whichever way it goes.
bool tell_what_is_left(const std::string& party, const std::set<std::int32_t>& documents)
{
    PiecesByArticle difference = goods_to_fetch(party).left;
    take_away(difference, goods_to_fetch(party, documents).left);
    return std::ranges::any_of(difference,
        [](const auto& goods) { return goods.second.sign() != 0 && is_kept_in_stock(goods.first); });
}

}
