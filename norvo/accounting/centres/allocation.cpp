/*
 * Divides a booked amount among centres and keeps percentages and values of the shares in
 * agreement. An account's kind tells whether it is divided; then a template is looked up and its
 * rows become shares. Values can be worked out from percentages and the reverse, and make_up puts
 * the difference on one share so that the total is exact. The company's settings are read at the
 * time of the call.
 */
#include "norvo/accounting/centres/allocation.h"

#include "common/ledger.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/session/company_records.h"
#include "records/DBDR.h"
#include "records/DBRH.h"
#include "records/DBSK.h"
#include "rules/account_code.h"
#include "rules/due_dates.h"
#include "rules/money.h"

namespace norvo {

using rules::Dec;
using Figure = Dec CentreShare::*;

bool date_is_in_gest_cori(DayNumber date)
{
    const auto status = company_status();
    return status[SYST::uses_cost_centres] && date_is_in_gestione(status[SYST::RCGI], date);
}

CentreKind kind_by_ledger_group(std::string_view account)
{
    // Only sub-accounts have a kind, so a code of a higher level is not divided.
    if (!rules::is_sub_account(account))
        return CentreKind::none;
    const int kind = gettipoconto(account);
    return kind == lskt::costs   ? CentreKind::cost
        : kind == lskt::revenues ? CentreKind::revenue
                                 : CentreKind::none;
}

CentreKind kind_to_allocate(std::string_view account)
{
    // The setting changes the criterion altogether: without it the ledger group decides, with it
    // the account's own card.
    if (!company_status()[SYST::centres_on_all_accounts])
        return kind_by_ledger_group(account);
    const auto card = find_record(DBSK::by_code(account));
    return card[DBSK::level] == lskl::sub_account && card[DBSK::is_allocated] ? CentreKind::other
                                                                              : CentreKind::none;
}

// ---- Figures

static Dec sum_of(std::span<const CentreShare> shares, Figure figure)
{
    Dec sum;
    for (const CentreShare& share : shares)
        sum = sum + share.*figure;
    return sum;
}

// The member pointer lets one routine complete values to an amount and percentages to 100. Three
// shares of 33.33 towards 100 become 33.34, 33.33 and 33.33, as the first of equal ones is taken.
static void make_up(std::span<CentreShare> shares, Figure figure, const Dec& whole)
{
    // Sizes are compared without their sign, so a negative amount also corrects its largest share.
    const auto is_smaller = [figure](const CentreShare& one, const CentreShare& other) {
        return (one.*figure).absolute().compare((other.*figure).absolute()) < 0;
    };
    if (const auto largest = std::ranges::max_element(shares, is_smaller); largest != shares.end())
        *largest.*figure = *largest.*figure + whole - sum_of(shares, figure);
}

Dec allocated(const Allocation& shares)
{
    return sum_of(shares, &CentreShare::value);
}

int check_val_cori(const Dec& amount, const Allocation& shares)
{
    // Negative when the shares fall short of the amount, 0 when they match, positive when they
    // exceed it.
    return allocated(shares).compare(amount);
}

Dec calcola_perc(const Dec& value, const Dec& amount)
{
    // Two decimals: 25.00 of 200.00 gives 12.50.
    return value.times(100, value.decimals()).over(amount.widened(3), 2);
}

void complete_percentages(Allocation& shares, const Dec& amount)
{
    // Shares that leave a rest keep their percentages as they are, and an amount of zero has none
    // to complete.
    if (amount.sign() != 0 && check_val_cori(amount, shares) == 0)
        make_up(shares, &CentreShare::percentage, 100);
}

void take_percentages_from_values(Allocation& shares, const Dec& amount)
{
    for (CentreShare& share : shares)
        share.percentage = rules::incidence(share.value, amount);
    complete_percentages(shares, amount);
}

// ---- Proposals

Result splitta_valore_nelle_ripartizioni(Allocation& shares, std::int32_t split, const Booking& booking)
{
    // The vector may already hold shares of something else; only those added from here on take the
    // rounding of this booking.
    const std::size_t first = shares.size();
    auto rows = scan(DBRH::by_split(split));
    for (const auto& row : rows)
        shares.push_back({.centre = row[DBRH::RHCC],
            .account = company_status()[SYST::centres_on_all_accounts] ? "" : booking.account,
            .percentage = row[DBRH::RHPC],
            .value = percent(row[DBRH::RHPC], booking.amount, get_valuta_di_conto()),
            .accrual_from = booking.date,
            .accrual_to = booking.date});
    make_up(std::span(shares).subspan(first), &CentreShare::value, booking.amount);
    return rows.result();
}

Result riempieDDSCostiRicavi(
    Allocation& shares, const Booking& booking, CentreKind kind, std::string_view split)
{
    const std::string own = split.empty() ? find_record(DBSK::by_code(booking.account))[DBSK::distribution]
                                          : std::string(split);
    const std::string usual
        = fixed_codes()[kind == CentreKind::cost ? TBXF::cost_distribution : TBXF::revenue_distribution];
    // A template that is not found leads to the next code, but a failed read ends the search with
    // its error. A named template that does not exist leads straight to the company's, without
    // trying the account's code.
    for (const std::string& code : {own.empty() ? booking.account : own, usual})
        if (const auto found = find_record(DBDR::by_code(code)); !found.missing())
            return found ? splitta_valore_nelle_ripartizioni(shares, found[DBDR::number], booking)
                         : found.result;
    // No template at all is no error: the shares stay as they were.
    return 0;
}

void recall_percentages(Allocation& shares, const Booking& booking)
{
    // Percentages worked out from rounded values are coarse. A template of 12.4 and 87.6 divides
    // 1.00 into 0.12 and 0.88, which read back as 12 and 88; on 1000.00 that would give 120.00
    // instead of 124.00.
    const CentreKind kind = kind_to_allocate(booking.account);
    Allocation proposed;
    if (kind == CentreKind::none || !riempieDDSCostiRicavi(proposed, booking, kind).ok())
        return;
    const auto alike = [](const CentreShare& one, const CentreShare& other) {
        return one.centre == other.centre && one.value == other.value;
    };
    // Centres and values must agree in number and order, which also makes the shared index below
    // valid. Otherwise the shares were divided by hand and keep their percentages.
    if (std::ranges::equal(shares, proposed, alike))
        for (std::size_t i = 0; i < proposed.size(); ++i)
            shares[i].percentage = proposed[i].percentage;
}

void riempieDDSCostiRicavifromImporto(Allocation& shares, const Dec& amount, std::string_view account)
{
    for (CentreShare& share : shares) {
        share.value = percent(share.percentage, amount, get_valuta_di_conto());
        if (share.account.empty())
            share.account = account;
    }
    // Only a full division is completed. Shares of 60 and 30 percent of 200.00 become 120.00 and
    // 60.00, and the other 20.00 stays unallocated.
    if (sum_of(shares, &CentreShare::percentage) == Dec(100))
        make_up(shares, &CentreShare::value, amount);
}

}
