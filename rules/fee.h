// What follows from the figures of a payee's fee.
#pragma once

#include "records/DBPM.h"
#include "rules/money.h"
#include "rules/record.h"

#include <vector>

namespace rules {

using Fee = Record<DBPM::Stored>;

template <class Figures>
concept FeeFigures = requires(const Figures& fee)
{
    fee[DBPM::taxable];
};  // a record or a form

// Taxable, not taxable and expenses; and what the payee doesn't get of it.
template <FeeFigures Figures> LireEuro total_of(const Figures& fee)
{
    return sum(sum(fee[DBPM::taxable], fee[DBPM::not_taxable]), fee[DBPM::expenses]);
}
template <FeeFigures Figures> LireEuro contributions_of(const Figures& fee)
{
    return sum(sum(fee[DBPM::enasarco], fee[DBPM::inps_of_payee]), fee[DBPM::inail_of_payee]);
}
template <FeeFigures Figures> LireEuro withheld_from(const Figures& fee)
{
    return sum(fee[DBPM::withholding], contributions_of(fee));
}
// What payments on account have to reach: the payee's part of a fee without VAT.
template <FeeFigures Figures> LireEuro due_on_account(const Figures& fee)
{
    return sum(fee[DBPM::net_fee], -contributions_of(fee));
}

struct FeeParts {
    LireEuro taxable;
    LireEuro not_taxable;
};
FeeParts parts_of_fee(const LireEuro& gross, const Dec& taxable_part);  // a percentage

struct Contribution {
    LireEuro total;
    LireEuro share;  // the payee's
    LireEuro remainder;
};
Contribution contribution_on(const LireEuro& base, const Dec& rate, const Dec& share);

// All that the instalments of a fee share, but for its gross.
inline constexpr auto shared_figures = {DBPM::taxable, DBPM::not_taxable, DBPM::withholding, DBPM::expenses,
    DBPM::enasarco, DBPM::inps_taxable, DBPM::inps_of_payee, DBPM::inps_of_firm, DBPM::inail_taxable,
    DBPM::inail_of_payee, DBPM::inail_of_firm};

// Works out what a payment has to cover, and what is left to pay after all that is withheld.
void settle_fee(RecordRef<DBPM::Stored> fee);
void set_paid(RecordRef<DBPM::Stored> fee, DayNumber day);  // 0: it is open
// One for each gross amount, with its part of all that goes with the whole fee. The last takes the remainder.
std::vector<Fee> fees_of_instalments(const Fee& whole, const std::vector<LireEuro>& gross);

}
