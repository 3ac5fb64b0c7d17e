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

    // What comes back for the row; none where somebody has bought it.
    std::optional<TradeRow> returned_for(TradeRow row) const;
    // At one price nothing is sold: whoever loses a commission on what comes back has it again on the row.
    // None for what is sold, or comes back of several agents.
    std::optional<Earning> earning_of(TradeRow row) const;

private:
    const Trade& document;
    const int sign_of_returns;
    std::map<std::string, std::size_t> returned;  // rows that bring back as many as leave
    std::set<std::string> of_several_agents;
};

}
