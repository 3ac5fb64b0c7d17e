#include "norvo/upkeep/figures_anew.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "database/summary_account.h"
#include "database/transaction.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/orders/order_verification.h"
#include "norvo/session/company_records.h"
#include "norvo/upkeep/exposure_check.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBSK.h"

#include <algorithm>
#include <array>
#include <map>
#include <string>
#include <vector>

namespace norvo {

namespace {

using Turnovers = std::map<std::string, AccountTurnover>;

}

static Result read_entries(std::array<Turnovers, 2>& years)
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

// A year without entries keeps what its cards have brought: it may be closed.
static Result store_totals(auto& card, const std::string& code, std::array<Turnovers, 2>& years,
    const auto& totals, const auto& debit, const auto& credit, const auto& balance)
{
    constexpr std::size_t places[] = {database::current_totals, database::previous_totals};
    const std::vector<std::byte> before(card.bytes().begin(), card.bytes().end());
    for (std::size_t year = 0; year < years.size(); ++year) {
        if (years[year].empty())
            continue;
        const AccountTurnover moved = years[year][code];
        card[totals[places[year]]]
            .set(debit, moved.debit)
            .set(credit, moved.credit)
            .set(balance, moved.balance());
    }
    return std::ranges::equal(before, card.bytes()) ? Result(0) : Result(store_record(card));
}

static Result add_up_totals()
{
    std::array<Turnovers, 2> years;
    Transaction whole;
    if (const Result read = read_entries(years); !read.ok())
        return read;
    auto parties = scan(DBCF::by_code());
    for (auto& party : parties) {
        using namespace DBCF::Totals;
        const std::string code = party[DBCF::CFCD];
        const std::string summary = database::summary_account_of(party, fixed_codes());
        for (Turnovers& year : years)
            if (const auto moved = year.find(code); moved != year.end())
                year[summary] += AccountTurnover(moved->second);
        const Result stored = store_totals(party, code, years, DBCF::totals, debit, credit, balance);
        if (!stored.ok())
            return stored;
    }
    auto accounts = scan(DBSK::by_code());
    for (auto& account : accounts) {
        using namespace DBSK::Totals;
        const std::string code = account[DBSK::code_of_account];
        const Result stored = store_totals(account, code, years, DBSK::totals, debit, credit, balance);
        if (!stored.ok())
            return stored;
    }
    const Result read = parties.result().ok() ? accounts.result() : parties.result();
    return read.ok() ? whole.commit() : read;
}

static Result add_up_exposures()
{
    ExposureCheck check;
    return check_exposures(check, [](std::string_view) { return true; });
}

Result add_up_figures_of(Code archive)
{
    Result done;
    if (archive == DBPN::code)
        done = add_up_totals();
    if (done.ok() && (archive == DBMV::code || archive == DBDF::code))
        done = verifica_giacenze({.corrects = true});
    if (done.ok() && (archive == DBOR::code || archive == DBAQ::code))
        done = verifica_ordini({.corrects = true});
    if (done.ok()
        && (archive == DBPN::code || archive == DBPA::code || archive == DBDF::code || archive == DBEF::code))
        done = add_up_exposures();
    return done;
}

}
