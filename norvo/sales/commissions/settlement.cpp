/*
 * Collects the commissions of a definitive list by day and agent, then settles them: their totals
 * go onto the agents' cards, and the company's mark of the last settled day moves on. add() has to
 * run for each listed commission before write(), which first compares the archive with what was
 * added and then sums the days not settled yet. The fingerprint and the map of days are filled
 * together.
 */
#include "norvo/sales/commissions/settlement.h"

#include "common/meanwhile.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/session/company_records.h"
#include "records/DBAG.h"
#include "rules/money.h"

#include <algorithm>

namespace norvo {

void CommissionSettlement::Earned::operator+=(const Earned& more)
{
    sales = rules::sum(sales, more.sales);
    fixed = rules::sum(fixed, more.fixed);
    variable = rules::sum(variable, more.variable);
}

void CommissionSettlement::add(CommissionView commission)
{
    listed.add(commission);
    days[commission[DBPR::date]][commission[DBPR::agent]]
        += {commission_base(commission), commission[DBPR::fixed_amount], commission[DBPR::variable_amount]};
}

// An agent without a card has no totals.
Result CommissionSettlement::provv_aggiorna_agente(const std::string& agent, const Earned& earned)
{
    auto card = find_record(DBAG::by_code(agent));
    if (!card)
        return card.missing() ? Result(0) : card.result;
    card.add(DBAG::sales, earned.sales);
    card.add(DBAG::fixed_earned, earned.fixed).add(DBAG::variable_earned, earned.variable);
    return store_record(static_cast<const Filed<DBAG::Stored>&>(card));
}

// Later days stay open, and so do their commissions.
Result CommissionSettlement::check_unchanged() const
{
    // Needs at least one commission added: an empty map has no last day.
    const DayNumber last_day = days.rbegin()->first;
    Fingerprint now;
    // By agent, the order in which add() is given them.
    auto commissions = scan(DBPR::by_agent());
    for (const auto& commission : commissions)
        if (period.holds(commission[DBPR::date]) && commission[DBPR::date] <= last_day)
            now.add(commission);
    return !commissions.result().ok() ? commissions.result()
        : now == listed               ? Result()
                                      : Result(refusal::printed_data_changed);
}

Result CommissionSettlement::write() const
{
    Transaction transaction;
    if (const Result same = check_unchanged(); !same.ok())
        return same;
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    const DayNumber settled = company_status()[SYST::commissions_printed];
    ByAgent totals;
    // Starts after the settled day: with 10 settled and days 8, 10 and 12 listed, just 12 is
    // added.
    for (auto day = days.lower_bound(day_after(settled)); day != days.end(); ++day)
        for (const auto& [agent, earned] : day->second)
            totals[agent] += earned;
    for (const auto& [agent, earned] : totals)
        if (const Result written = provv_aggiorna_agente(agent, earned); !written.ok())
            return written;
    // Listing an old period again mustn't move the mark back: settled to 20 and listed to 15, it
    // stays at 20.
    company_status().set(SYST::commissions_printed, std::max(settled, days.rbegin()->first));
    const Result written = ZRTWrite_Systatus(zrt_udp.status);
    return written.ok() ? transaction.commit() : written;
}

}
