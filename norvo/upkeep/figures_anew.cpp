/*
 * Corrects totals and open amounts that arrive twice, once with their cards and once with the
 * entries behind them. For account totals, count_differing() compares the cards with what the
 * entries add up to, and add_up_totals() rewrites a year only if doubled figures prevail there.
 * Both go through read_entries() and each_card(), which carries parties' turnovers into their
 * summary accounts. Orders and exposures are left to the checks that exist for them.
 */
#include "norvo/upkeep/figures_anew.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "database/summary_account.h"
#include "database/transaction.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/orders/order_verification.h"
#include "norvo/session/company_records.h"
#include "norvo/upkeep/exposure_check.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBSK.h"

#include <algorithm>
#include <array>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

namespace {

using Turnovers = std::map<std::string, AccountTurnover>;
using Years = std::array<Turnovers, 2>;

// Of the cards whose figures aren't what was posted.
struct Differing {
    int doubled = 0;  // twice that: it had come with them
    int others = 0;

    // A tie isn't enough: three doubled and three others leave the year as it is, and so does a
    // year without differences.
    bool come_from_cards() const { return doubled > others; }
};

}

// Sums all rows by account code, the current year at index 0 and the previous one at 1. Each row
// counts for its debit account and for its credit account.
static Result read_entries(Years& years)
{
    auto entries = scan(DBPN::by_number());
    for (const auto& entry : entries) {
        Turnovers& year = years[entry[DBPN::previous_year] ? 1 : 0];
        auto rows = scan(DBRN::by_entry(entry.id));
        for (const auto& row : rows) {
            year[row[DBRN::debit_account]] += {row[DBRN::debit], {}};
            year[row[DBRN::credit_account]] += {{}, row[DBRN::credit]};
        }
        if (!rows.result().ok())
            return rows.result();
    }
    return entries.result();
}

// Customers and suppliers come first: their accounts add them up.
static Result each_card(Years& years, const auto& visit)
{
    // Changes `years` by adding each party to its summary account, so the same sums must not be
    // passed in twice. A customer with 100 in debit has raised his summary account by 100 before
    // the accounts are visited.
    auto parties = scan(DBCF::by_code());
    for (auto& party : parties) {
        using namespace DBCF::Totals;
        const std::string code = party[DBCF::CFCD];
        const std::string summary = database::summary_account_of(party, fixed_codes());
        for (Turnovers& year : years)
            if (const auto moved = year.find(code); moved != year.end())
                year[summary] += AccountTurnover(moved->second);
        // Both archives have totals fields of their own, so these are handed over with the card
        // and one visitor serves for both.
        if (const Result done = visit(party, code, DBCF::totals, debit, credit, balance); !done.ok())
            return done;
    }
    auto accounts = scan(DBSK::by_code());
    for (auto& account : accounts) {
        using namespace DBSK::Totals;
        const std::string code = account[DBSK::code_of_account];
        if (const Result done = visit(account, code, DBSK::totals, debit, credit, balance); !done.ok())
            return done;
    }
    return parties.result().ok() ? accounts.result() : parties.result();
}

// In the order of Years: the same index means the same year in both.
constexpr std::size_t places[] = {database::current_totals, database::previous_totals};

static Result count_differing(std::array<Differing, 2>& differing)
{
    Years years;
    if (const Result read = read_entries(years); !read.ok())
        return read;
    return each_card(years,
        [&](const auto& card, const std::string& code, const auto& totals, const auto& debit,
            const auto& credit, const auto&) -> Result {
            for (std::size_t year = 0; year < years.size(); ++year) {
                const auto kept = card[totals[places[year]]];
                // An account without entries gets an empty turnover here, so anything its card
                // holds counts as a difference.
                const AccountTurnover moved = years[year][code];
                if (kept[debit] == moved.debit && kept[credit] == moved.credit)
                    continue;
                // Debit and credit must both be twice what was posted. Kept 200 and 0 against 100
                // and 0 is double; 200 and 50 against 100 and 50 is not.
                const bool is_double
                    = kept[debit] == moved.debit + moved.debit && kept[credit] == moved.credit + moved.credit;
                ++(is_double ? differing[year].doubled : differing[year].others);
            }
            return 0;
        });
}

// A year's totals all or none, or they would no longer balance.
static Result add_up_totals()
{
    std::array<Differing, 2> differing;
    const Result counted = count_differing(differing);
    // Ends here with a failure of the count, or with its ok when neither year needs correcting.
    if (!counted.ok() || std::ranges::none_of(differing, &Differing::come_from_cards))
        return counted;
    Transaction whole;
    // Read anew within the transaction: those of the count already have the parties added to their
    // summary accounts.
    Years years;
    if (const Result read = read_entries(years); !read.ok())
        return read;
    const Result stored = each_card(years,
        [&](auto& card, const std::string& code, const auto& totals, const auto& debit, const auto& credit,
            const auto& balance) -> Result {
            // Kept to compare with afterwards, so that a card whose bytes come out the same isn't
            // written.
            const std::vector<std::byte> before(card.bytes().begin(), card.bytes().end());
            for (std::size_t year = 0; year < years.size(); ++year) {
                const AccountTurnover moved = years[year][code];
                // The two years are judged apart: one may be rewritten while the other keeps its
                // figures.
                if (differing[year].come_from_cards())
                    card[totals[places[year]]]
                        .set(debit, moved.debit)
                        .set(credit, moved.credit)
                        .set(balance, moved.balance());
            }
            return std::ranges::equal(before, card.bytes()) ? Result(0) : Result(store_record(card));
        });
    // One failed card leaves the whole uncommitted, since totals corrected only in part wouldn't
    // balance.
    return stored.ok() ? whole.commit() : stored;
}

static Result add_up_exposures()
{
    ExposureCheck check;
    return check_exposures(check, [](std::string_view) { return true; });
}

Result take_back_doubled_totals(Code archive)
{
    return archive == DBPN::code || archive == DBDF::code ? add_up_totals() : Result(0);
}

Result add_up_open_figures(Code archive)
{
    Result done;
    if (archive == DBOR::code || archive == DBAQ::code)
        done = verifica_ordini({.corrects = true});
    // Exposures are added up only if the orders, where they were checked, gave no failure.
    if (done.ok()
        && (archive == DBPN::code || archive == DBPA::code || archive == DBDF::code || archive == DBEF::code))
        done = add_up_exposures();
    return done;
}

}
