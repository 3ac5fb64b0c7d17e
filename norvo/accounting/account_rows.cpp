/*
 * Reads the journal's rows of an account and settles what the previous year's balance adds to this
 * one. Calls to AccountRows go through each, which for a summary account also walks the customers
 * or suppliers under it; each_in_year puts the openings on the year's first day, and each_own_row
 * does the reading. Openings and parties are looked up once and kept, so one object can serve many
 * accounts but must not outlive a change of the session's year.
 */
#include "norvo/accounting/account_rows.h"

#include "common/ledger.h"
#include "database/records.h"
#include "database/summary_account.h"
#include "norvo/accounting/accounts.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "rules/money.h"

#include <limits>
#include <set>

namespace norvo {

void each_row_of_account(
    const std::string& account, const std::function<bool(const Filed<DBRN::Stored>&)>& take)
{
    if (account.empty())
        return;
    constexpr auto last = std::numeric_limits<DayNumber>::max();
    for (const int year : {DBRN::in_current_year, DBRN::in_previous_year})
        for (const auto& row : scan_between(
                 DBRN::by_account(account, year, DayNumber {0}), DBRN::by_account(account, year, last)))
            if (!take(row))
                return;
}

std::size_t worked_totals()
{
    return zrt_udp.previous_year ? database::previous_totals : database::current_totals;
}

bool adds_previous_balances()
{
    const auto status = company_status();
    return !zrt_udp.previous_year && status[SYST::previous_year_open] && status[SYST::adds_previous_balances];
}

bool opens_with_previous_balance(std::string_view account)
{
    if (!adds_previous_balances())
        return false;
    // Customers and suppliers are kept in DBCF, not in the chart that gettipoconto reads, so they
    // are settled first.
    if (database::is_party(account))
        return true;
    const int type = gettipoconto(account);
    return type == lskt::assets || type == lskt::liabilities || type == lskt::memorandum;
}

rules::Dec in_this_years_currency(const rules::Dec& of_previous_year)
{
    return rules::first_year_in_euro() ? rules::to_euro(of_previous_year, rules::settings().euro_decimals)
                                       : of_previous_year;
}

rules::Dec balance_a_year_before(RecordView<DBSK::Stored> account, bool previous_year)
{
    const rules::Dec typed = account[DBSK::sheet[previous_year]][DBSK::Sheet::year_before];
    if (previous_year || typed.sign() != 0)
        return typed;
    // A typed zero counts as not typed. Debit 800 and credit 300 in the previous year then give
    // 500.
    const auto kept = account[DBSK::totals[database::previous_totals]];
    return kept[DBSK::Totals::debit] - kept[DBSK::Totals::credit];
}

static bool is_summary_account(std::string_view account)
{
    const auto names = [&](const auto& field) { return fixed_codes()[field] == account; };
    return std::ranges::any_of(TBXF::customer_summaries, names)
        || std::ranges::any_of(TBXF::supplier_summaries, names);
}

Result AccountRows::read_parties()
{
    if (std::exchange(knows_parties, true))
        return 0;
    auto cards = scan(DBCF::by_code());
    for (const auto& party : cards)
        parties[database::summary_account_of(party, fixed_codes())].push_back(party[DBCF::CFCD]);
    return cards.result();
}

static Result each_own_row(std::string_view account, const Range<DayNumber>& period,
    const std::function<void(const AccountRow&)>& take)
{
    const int year = zrt_udp.previous_year ? DBRN::in_previous_year : DBRN::in_current_year;
    const DayNumber last = period.to ? period.to : std::numeric_limits<DayNumber>::max();
    auto rows
        = scan_between(DBRN::by_account(account, year, period.from), DBRN::by_account(account, year, last));
    std::set<std::int32_t> met;  // a row with the account on both sides comes twice
    for (const auto& row : rows) {
        // Insertion succeeds at the first meeting, which takes the debit, and fails at the second,
        // which takes the credit. So a row with 100 on both sides gives 100 debit, then 100
        // credit, and a balance of zero.
        const bool debited = row[DBRN::debit_account] == account
            && (row[DBRN::credit_account] != account || met.insert(row.id).second);
        take({std::string(account), row,
            debited ? AccountTurnover {row[DBRN::debit], {}} : AccountTurnover {{}, row[DBRN::credit]}});
    }
    return rows.result();
}

Result AccountRows::find_openings()
{
    const bool opened_by_hand = !zrt_udp.previous_year && company_status()[SYST::previous_year_open];
    // The exchange stands first so that the flag is set even when the year was opened by hand. In
    // that case opened_on stays 0 and each_in_year reads the rows plainly.
    if (std::exchange(knows_openings, true) || opened_by_hand)
        return 0;
    const DayNumber first = rules::settings().year().start;
    const DayNumber last = company_status()[SYST::journal_printed_to] + 1;
    // The search goes as far as the day after the last printed one; std::max keeps the range from
    // running backwards when that day lies before this year.
    auto entries = scan_between(DBPN::by_date(first), DBPN::by_date(std::max(first, last)));
    for (const auto& entry : entries)
        if (entry[DBPN::opens_year]) {
            opened_on = entry[DBPN::date];
            break;
        }
    return entries.result();
}

// Openings stand behind the days that the definitive journal had before the closing. They count from the
// year's first day all the same.
Result AccountRows::each_in_year(std::string_view account, const Range<DayNumber>& period,
    const std::function<void(const AccountRow&)>& take)
{
    const DayNumber first = rules::settings().year().start;
    Result result = find_openings();
    if (!result.ok() || opened_on <= first)
        return result.ok() ? each_own_row(account, period, take) : result;
    const auto is_opening = [&](const AccountRow& side) {
        // The date is compared first, so the entry is looked up just for rows of that one day.
        return side.row[DBRN::date] == opened_on
            && find_record(DBPN::by_number(side.row[DBRN::entry]))[DBPN::opens_year];
    };
    // The openings are read by their real day even when the period ends before it. With a year
    // from 1 January and openings on 15 March, a listing of January shows them dated 1 January.
    if (period.holds(first))
        result = each_own_row(account, {opened_on, opened_on}, [&](AccountRow side) {
            if (!is_opening(side))
                return;
            side.row.set(DBRN::date, first);
            take(side);
        });
    // The second pass leaves the openings out whether or not the first gave them, so they neither
    // count twice nor appear on their real day.
    return !result.ok() ? result : each_own_row(account, period, [&](const AccountRow& side) {
        if (!is_opening(side))
            take(side);
    });
}

Result AccountRows::each(std::string_view account, const Range<DayNumber>& period,
    const std::function<void(const AccountRow&)>& take)
{
    Result result = each_in_year(account, period, take);
    if (!result.ok() || !is_summary_account(account))
        return result;
    result = read_parties();
    if (const auto summed = parties.find(account); summed != parties.end())
        for (const std::string& party : summed->second)
            if (result.ok())
                result = each_in_year(party, period, take);
    return result;
}

Result AccountRows::pn_agg_daav(
    std::string_view account, const Range<DayNumber>& period, AccountTurnover& turnover)
{
    // Adds to what turnover already holds, so the caller clears it for a fresh sum or passes it on
    // to sum several accounts.
    return each(account, period, [&](const AccountRow& side) {
        if (!escludi_speciali || !side.row[DBRN::special])
            turnover += side.amount;
    });
}

}
