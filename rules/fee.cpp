/*
 * Splits a fee into its taxable part, contributions and instalments, and works out the totals that
 * depend on them. Parts are rounded once and the other side is found by subtraction, so that they
 * add up to the whole. Whoever changes a figure of a fee has to call settle_fee afterwards, as
 * net_fee and to_pay are stored.
 */
#include "rules/fee.h"

#include "rules/awaited_vat.h"

namespace rules {

using namespace DBPM;

FeeParts parts_of_fee(const LireEuro& gross, const Dec& taxable_part)
{
    const LireEuro taxable = percent(taxable_part, gross);
    return {taxable, sum(gross, -taxable)};
}

Contribution contribution_on(const LireEuro& base, const Dec& rate, const Dec& share)
{
    const LireEuro total = percent(rate, base);
    const LireEuro of_payee = percent(share, total);
    return {total, of_payee, sum(total, -of_payee)};
}

void settle_fee(RecordRef<Stored> fee)
{
    // Taxable 800, not taxable 200, expenses 50, withholding 160 and contributions 40 make a net
    // fee of 840 and 850 to pay.
    fee.set(net_fee, sum(sum(fee[taxable], fee[not_taxable]), -fee[withholding]));
    fee.set(to_pay, sum(total_of(fee), -withheld_from(fee)));
}

void set_paid(RecordRef<Stored> fee, DayNumber day)
{
    fee.set(paid_on, day).set(year, day != 0 ? calendar_date(day).year : 0);
}

std::vector<Fee> fees_of_instalments(const Fee& whole, const std::vector<LireEuro>& amounts)
{
    // Without amounts the result is still one fee, with the figures of the whole.
    std::vector<Fee> fees(std::max<std::size_t>(amounts.size(), 1), whole);
    const Dec all = in_account_currency(whole[gross]);
    for (std::size_t i = 0; i < amounts.size(); ++i)
        fees[i].set(gross, amounts[i]).set(instalment, i + 1).set(instalments, fees.size());
    for (const auto& field : shared_figures) {
        LireEuro left = whole[field];
        for (Fee& fee : fees) {
            const Dec part = share(in_account_currency(whole[field]), in_account_currency(fee[gross]), all);
            // 100.00 over three equal instalments is 33.33, 33.33 and 33.34: the last takes what
            // rounding has left.
            fee.set(field, &fee == &fees.back() ? left : in_both(part));
            left = sum(left, -fee[field]);
        }
    }
    // Where taxable and not taxable make up the gross, they have to do so in each instalment too.
    // Rounding both by themselves could miss it by a cent, so the second is derived from the
    // first.
    const bool is_divided = in_account_currency(sum(whole[taxable], whole[not_taxable])) == all;
    for (Fee& fee : fees) {
        if (is_divided)  // each part is rounded, and they make the fee all the same
            fee.set(
                not_taxable, in_both(in_account_currency(fee[gross]) - in_account_currency(fee[taxable])));
        settle_fee(fee);
    }
    return fees;
}

}
