// Goods that leave for their like, which comes back by the same document: another piece for a faulty one.
#pragma once

#include "norvo/trade/trade.h"
#include "rules/commissions.h"

#include <map>
#include <optional>
#include <set>
#include <string>

namespace norvo {

struct Earning {
    std::string agent;
    rules::Commission commission;
    bool operator==(const Earning&) const = default;
};

Earning earning_in(TradeRow row);
void take_earning(TradeRow row, const Earning& earning);

class ExchangedGoods {
public:
    explicit ExchangedGoods(const Trade& document);

    // What comes back for the row of that index; none where somebody has bought it.
    std::optional<TradeRow> returned_for(std::size_t row) const;
    // At one price nothing is sold: whoever loses a commission on what comes back has it again on the row.
    // None for what is sold, or comes back of several agents in other numbers than it leaves.
    std::optional<Earning> earning_of(std::size_t row) const;

private:
    struct Article;
    void pair(const Article& article);

    const Trade& document;
    std::map<std::size_t, std::size_t> returned;  // by the row that leaves
    std::set<std::size_t> of_several_agents;      // rows that leave
};

}
