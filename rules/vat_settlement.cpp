/*
 * Works out what a VAT period leaves to pay, with interest, and splits takings among rates by what
 * the purchases cost with their VAT. Both work from their arguments and the settings alone.
 */
#include "rules/vat_settlement.h"

#include "rules/vat.h"

namespace rules {

SettlementOutcome settle(const SettlementBasis& basis)
{
    // A carried debt is below 0 and so adds up: 1000 owed, 600 deducted and -20 carried make 420
    // due.
    const Dec due = basis.owed - basis.deducted - basis.carried - basis.credit_used;
    const Dec unpaid = due - basis.advance;
    if (due.compare(basis.least_payment) <= 0 || unpaid.sign() <= 0)
        return {.due = due};
    const Dec interest = percent(basis.interest_rate, unpaid, get_valuta_di_conto());
    return {.due = due, .interest = interest, .to_pay = unpaid + interest};
}

std::vector<RatedAmount> apportion(const Dec& takings, const std::vector<RatedAmount>& purchases)
{
    constexpr int ratio_decimals = 9;
    Dec bought;
    for (const RatedAmount& purchase : purchases)
        bought = bought + purchase.taxable + purchase.vat;
    if (bought.sign() <= 0)
        return {};
    std::vector<RatedAmount> shares;
    Dec rest = takings;
    for (const RatedAmount& purchase : purchases) {
        const Dec ratio = (purchase.taxable + purchase.vat).over(bought, ratio_decimals);
        // The last purchase takes the rest, so no cent is lost: 100 over three equal ones gives
        // 33.33, 33.33 and 33.34.
        const Dec share
            = &purchase == &purchases.back() ? rest : takings.times(ratio, settings().account_decimals());
        const Dec vat = vat_within(purchase.rate, share, get_valuta_di_conto());
        shares.push_back({purchase.rate, share - vat, vat});
        rest = rest - share;
    }
    return shares;
}

}
