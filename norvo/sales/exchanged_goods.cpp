#include "norvo/sales/exchanged_goods.h"

#include "norvo/sales/document.h"
#include "norvo/sales/last_prices.h"
#include "norvo/trade/proposals.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"

#include <tuple>

namespace norvo {

static bool is_ordered(TradeRow row)
{
    return RecordView<DBRI::Stored>(row.bytes)[DBRI::order] != 0;
}

Earning earning_in(TradeRow row)
{
    return {row[&OfRow::agent], {row[&OfRow::fixed_commission], row[&OfRow::variable_commission]}};
}

// Where ten leave for three, somebody has bought some, and so has who is given a price of its own for a used
// one, or brings back what he had for nothing.
ExchangedGoods::ExchangedGoods(const Trade& document)
    : document(document)
    , sign_of_returns(norvo::sign_of_returns(document.head))
{
    std::map<std::string, rules::Dec> left;
    std::set<std::string> others;
    for (std::size_t i = 0; i < document.row_count(); ++i) {
        const TradeRow row = document.row(i);
        if (!is_article(row) || is_ordered(row) || row[&OfRow::quantity].sign() == 0)
            continue;
        const std::string article = row[&OfRow::article];
        left[article] = left[article] + row[&OfRow::fiscal_quantity];
        if (row[&OfRow::quantity].sign() != sign_of_returns)
            continue;
        const TradeRow first = document.row(returned.emplace(article, i).first->second);
        const auto terms = [](TradeRow of) {
            return std::tuple(in_account_currency(of[&OfRow::price]), std::string(of[&OfRow::discount]),
                std::string(of[&OfRow::unit]));
        };
        if (terms(first) != terms(row) || in_account_currency(row[&OfRow::net_price]).sign() == 0
            || was_typed(row, terms_of_price | row_term::of_kit))
            others.insert(article);
        if (earning_in(first) != earning_in(row))
            of_several_agents.insert(article);
    }
    std::erase_if(returned,
        [&](const auto& back) { return left[back.first].sign() != 0 || others.contains(back.first); });
}

std::optional<TradeRow> ExchangedGoods::returned_for(TradeRow row) const
{
    const auto back = returned.find(row[&OfRow::article]);
    const bool leaves = row[&OfRow::quantity].sign() == -sign_of_returns && !is_ordered(row);
    return back != returned.end() && leaves ? std::optional(document.row(back->second)) : std::nullopt;
}

std::optional<Earning> ExchangedGoods::earning_of(TradeRow row) const
{
    const auto back = returned_for(row);
    if (!back || of_several_agents.contains(row[&OfRow::article])
        || in_account_currency((*back)[&OfRow::fiscal_value])
            != in_account_currency(row[&OfRow::fiscal_value]))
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
