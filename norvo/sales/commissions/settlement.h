// What a definitive list does: the agents' cards take its totals, and its days are closed.
#pragma once

#include "kt4/base/error.h"
#include "norvo/prints/range.h"
#include "norvo/sales/commissions/commission.h"
#include "norvo/session/fingerprint.h"

#include <map>
#include <string>

namespace norvo {

class CommissionSettlement {
public:
    explicit CommissionSettlement(const Range<DayNumber>& period)
        : period(period)
    {
    }
    void add(CommissionView commission);  // in the order of their agents

    bool empty() const { return days.empty(); }
    DayNumber first_day() const { return days.begin()->first; }

    // All or nothing; refused when a colleague has added or changed one since. Days that are settled already
    // are in the agents' totals, and don't count again.
    Result write() const;

private:
    struct Earned {
        rules::LireEuro sales;
        rules::LireEuro fixed;
        rules::LireEuro variable;

        void operator+=(const Earned& more);
    };
    using ByAgent = std::map<std::string, Earned>;

    // Adds to the totals on the agent's card.
    static Result provv_aggiorna_agente(const std::string& agent, const Earned& earned);

    Result check_unchanged() const;

    const Range<DayNumber> period;
    Fingerprint listed;
    std::map<DayNumber, ByAgent> days;
};

}
