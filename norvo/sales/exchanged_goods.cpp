/*
 * Finds the articles that come back and leave in equal quantity on one document, and tells which
 * returned row each leaving row replaces. The constructor does all the matching: it groups the
 * rows without an order by article, and hands each group that balances to pair(), which fills the
 * two indexes that the queries read. Rows are kept by index and the document by reference, so the
 * document must outlive the object and its rows must keep their places. An earning found here
 * reaches a row only when a caller passes it to take_earning().
 */
#include "norvo/sales/exchanged_goods.h"

#include "norvo/sales/document.h"
#include "norvo/sales/last_prices.h"
#include "norvo/trade/proposals.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"

#include <algorithm>
#include <tuple>
#include <vector>

namespace norvo {

static bool is_ordered(TradeRow row)
{
    return RecordView<DBRI::Stored>(row.bytes)[DBRI::order] != 0;
}

Earning earning_in(TradeRow row)
{
    return {row[&OfRow::agent], {row[&OfRow::fixed_commission], row[&OfRow::variable_commission]}};
}

struct ExchangedGoods::Article {
    std::vector<std::size_t> back, leaving;  // its rows
    rules::Dec left;
};

ExchangedGoods::ExchangedGoods(const Trade& document)
    : document(document)
{
    // Which sign means coming back depends on the document's head, so a row's side can't be told
    // from its quantity alone.
    const int sign_of_returns = norvo::sign_of_returns(document.head);
    std::map<std::string, Article> articles;
    for (std::size_t i = 0; i < document.row_count(); ++i) {
        const TradeRow row = document.row(i);
        const int side = row[&OfRow::quantity].sign();
        if (!is_article(row) || is_ordered(row) || side == 0)
            continue;
        Article& article = articles[row[&OfRow::article]];
        article.left = article.left + row[&OfRow::fiscal_quantity];
        (side == sign_of_returns ? article.back : article.leaving).push_back(i);
    }
    // Quantities are summed with their signs: 2 back against 1 and 1 leaving give zero and are
    // paired, 3 against 10 are not. The check for returned rows also protects pair(), which reads
    // the first of them.
    for (const auto& [code, article] : articles)
        if (article.left.sign() == 0 && !article.back.empty())
            pair(article);
}

// Where ten leave for three, somebody has bought some, and so has who is given a price of its own for a used
// one, or brings back what he had for nothing. Of two agents' goods each piece is exchanged for one of its
// own.
void ExchangedGoods::pair(const Article& article)
{
    const auto& [back, leaving, left] = article;
    const TradeRow first = document.row(back.front());
    const auto terms = [](TradeRow of) {
        return std::tuple(in_account_currency(of[&OfRow::price]), std::string(of[&OfRow::discount]),
            std::string(of[&OfRow::unit]));
    };
    const auto has_other_price = [&](std::size_t i) {
        const TradeRow row = document.row(i);
        return terms(first) != terms(row) || in_account_currency(row[&OfRow::net_price]).sign() == 0
            || was_typed(row, terms_of_price | row_term::of_kit);
    };
    if (std::ranges::any_of(back, has_other_price))
        return;
    const auto is_of_another
        = [&](std::size_t i) { return earning_in(document.row(i)) != earning_in(first); };
    const auto pieces = [&](std::size_t i) { return pieces_of(document.row(i)).absolute(); };
    // Rows are paired one to one only if both lists have the same pieces in the same order, as 2
    // and 3 against 2 and 3. Equal lists are equally long, which keeps back[i] in range. With 5
    // leaving for 2 and 3, the row refers to the first one back.
    const bool are_pairs = std::ranges::equal(back, leaving, {}, pieces, pieces);
    for (std::size_t i = 0; i < leaving.size(); ++i)
        returned.emplace(leaving[i], back[are_pairs ? i : 0]);
    // These rows still have a returned row to show, but no single agent's earning could be chosen
    // for them, so earning_of() gives none.
    if (!are_pairs && std::ranges::any_of(back, is_of_another))
        of_several_agents.insert(leaving.begin(), leaving.end());
}

std::optional<TradeRow> ExchangedGoods::returned_for(std::size_t row) const
{
    const auto back = returned.find(row);
    return back != returned.end() ? std::optional(document.row(back->second)) : std::nullopt;
}

std::optional<Earning> ExchangedGoods::earning_of(std::size_t row) const
{
    // The earning is read from the returned row at each call, so later changes to its agent or
    // commission are seen.
    const auto back = returned_for(row);
    if (!back || of_several_agents.contains(row)
        || in_account_currency((*back)[&OfRow::fiscal_value])
            != in_account_currency(document.row(row)[&OfRow::fiscal_value]))
        return {};
    return earning_in(*back);
}

void take_earning(TradeRow row, const Earning& earning)
{
    row.set(&OfRow::agent, earning.agent);
    row.set(&OfRow::fixed_commission, earning.commission.fixed);
    row.set(&OfRow::variable_commission, earning.commission.variable);
}

}
