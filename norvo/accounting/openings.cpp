/*
 * Turns the balances that accounts, customers and suppliers had at the end of the previous year
 * into the entries that open this one. read_openings parts the sub-accounts into those that carry
 * their balance over and those that go into one result. add_party_rows then gives each party its
 * own rows and takes their sums off the summary accounts, so it must run before the accounts
 * become rows. make_opening_entries cuts all rows into entries and makes each balance. Throughout,
 * a balance above zero stands in debit, one below in credit.
 */
#include "norvo/accounting/openings.h"

#include "common/ledger.h"
#include "common/lists.h"
#include "common/year-books.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "database/summary_account.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "rules/account_code.h"

namespace norvo {

using rules::Dec;

static Dec previous_balance(RecordView<DBSK::Stored> account)
{
    // Converted at once, so that all sums below are in one currency even if the previous year was
    // kept in another.
    return in_this_years_currency(account[DBSK::totals[database::previous_totals]][DBSK::Totals::balance]);
}

// Who closes all accounts himself has the result on the closing accounts, once on each side.
CarriedAccounts::CarriedAccounts()
{
    if (!adds_previous_balances())
        return;
    // A single sub-account that should carry over and still has a balance proves that nobody
    // closed them all by hand, so the search ends there.
    for (const auto& account : scan(DBSK::by_code()))
        if (const std::string code = account[DBSK::code_of_account]; rules::is_sub_account(code)
            && previous_balance(account).sign() != 0 && opens_with_previous_balance(code)) {
            were_closed_by_hand = false;
            return;
        }
}

// Openings that were typed in part leave the rest on the closing account of the balance sheet. There it shows
// that something is missing; in the result it would pass for a profit.
bool CarriedAccounts::holds(std::string_view account) const
{
    // The account under FXPP is left out even among the closing accounts: its balance goes into
    // the result.
    return opens_with_previous_balance(account)
        || (!were_closed_by_hand && gettipoconto(account) == lskt::closing
            && account != fixed_codes()[TBXF::FXPP]);
}

Result read_openings(OpeningBalances& balances)
{
    balances.clear();
    if (!adds_previous_balances())
        return 0;
    Dec result;
    const CarriedAccounts carried_accounts;
    auto accounts = scan(DBSK::by_code());
    for (const auto& account : accounts) {
        const std::string code = account[DBSK::code_of_account];
        if (!rules::is_sub_account(code))
            continue;
        // Refers either to the account's own place, which starts at zero when it is new, or to the
        // common result, so the sum below serves both.
        Dec& carried = carried_accounts.holds(code) ? balances[code] : result;
        carried = carried + previous_balance(account);
    }
    if (result.sign() != 0) {
        // Revenue of 500 in credit and costs of 300 in debit give -200, which goes to FXUT; a
        // result above zero goes to FXPE. It is added, because that account may carry a balance of
        // its own.
        Dec& carried = balances[fixed_codes()[result.sign() < 0 ? TBXF::FXUT : TBXF::FXPE]];
        carried = carried + result;
    }
    // Tells whether the accounts were read to the end; if not, the balances are incomplete and
    // must not be used.
    return accounts.result();
}

Result look_for_previous_balances(bool& found)
{
    auto accounts = scan(DBSK::by_code());
    found = false;
    // Only asks whether there is anything but zero, so no currency is converted, and accounts of
    // every level count.
    for (const auto& account : accounts)
        found |= account[DBSK::totals[database::previous_totals]][DBSK::Totals::balance].sign() != 0;
    return accounts.result();
}

static GeneralRow row_on_its_side(const std::string& account, const Dec& balance, const std::string& words)
{
    const std::string others(database::other_rows);
    // Amounts in a row are positive, the side tells the sign: -200 becomes 200 in credit against
    // the other rows.
    return balance.sign() > 0 ? GeneralRow {account, others, {}, balance, {}, words}
                              : GeneralRow {others, account, {}, {}, -balance, words};
}

// What a party has on account stands in a row of its own: beside his open items nothing else would tell it.
static void add_rows_of(const std::string& party, const Dec& balance, const Dec& on_account,
    const std::string& words, std::vector<GeneralRow>& rows)
{
    const Dec money = database::raised_by(party, on_account, {});
    // The two rows together always give the balance. With a balance of 70 and 30 for the money,
    // one row has 100 and the other -30. Either is left out when it is zero.
    if (const Dec owed = balance + money; owed.sign() != 0)
        rows.push_back(row_on_its_side(party, owed, words));
    if (money.sign() != 0)
        rows.push_back(row_on_its_side(party, -money, std::string(money_in_opening)));
}

// The rows of customers and suppliers move their summary accounts too: these have only what is left.
static Result add_party_rows(OpeningBalances& balances, const std::string& words,
    std::vector<GeneralRow>& rows, const std::function<bool()>& go_on)
{
    const std::map<std::string, Dec> on_account = money_on_account_of_previous_year();
    auto parties = scan(DBCF::by_code());
    for (const auto& party : parties) {
        if (!go_on())
            return database::code::cancelled;
        const Dec balance
            = in_this_years_currency(party[DBCF::totals[database::previous_totals]][DBCF::Totals::balance]);
        const auto money = on_account.find(party[DBCF::CFCD]);
        add_rows_of(
            party[DBCF::CFCD], balance, money == on_account.end() ? Dec() : money->second, words, rows);
        // Comes after the rows on purpose: a party whose items and money on account cancel out
        // needs both rows, though its summary account doesn't change.
        if (balance.sign() == 0)
            continue;
        Dec& summed = balances[database::summary_account_of(party, fixed_codes())];
        // If the summary account has 500 and its parties 300 and 150, 50 are left for a row of its
        // own.
        summed = summed - balance;
    }
    return parties.result();
}

static Result read_rows(
    const std::string& words, std::vector<GeneralRow>& rows, const std::function<bool()>& go_on)
{
    OpeningBalances balances;
    Result read = read_openings(balances);
    // Without balances to carry over, parties get no rows either.
    if (read.ok() && !balances.empty())
        read = add_party_rows(balances, words, rows, go_on);
    for (const auto& [account, balance] : balances)
        if (balance.sign() != 0)
            rows.push_back(row_on_its_side(account, balance, words));
    return read;
}

static bool has_account(const std::string& code)
{
    return rules::is_sub_account(code) && has_record(DBSK::by_code(code));
}

Result make_opening_entries(
    DayNumber date, std::vector<JournalEntry>& entries, const std::function<bool()>& go_on)
{
    constexpr std::size_t longest = 1000;  // far below what an entry can hold, and still a page to read
    entries.clear();
    const auto reason = find_record(TBCC::by_code(fixed_codes()[TBXF::opening_reason]));
    std::vector<GeneralRow> rows;
    // Nothing to open is no error, and is answered before the reason is tested, so a firm without
    // openings needs none.
    if (const Result read = read_rows(reason[TBCC::row_text], rows, go_on); !read.ok() || rows.empty())
        return read;
    // The reason must not touch open items: they go on from the previous year by themselves, and
    // an opening would move them again.
    if (!reason || !suits_entry(reason, DBPN::general) || reason[TBCC::open_items] != lcap::none)
        return refusal::opening_reason_missing;
    const std::string balancing = fixed_codes()[TBXF::FXSP];
    // 2500 rows make entries of 1000, 1000 and 500, each of which may get one more row to balance
    // it.
    for (std::size_t first = 0; first < rows.size(); first += longest) {
        JournalEntry entry = new_entry(DBPN::general, reason[TBCC::CACD], date);
        entry.head.set(DBPN::opens_year);
        const std::size_t count = std::min(longest, rows.size() - first);
        entry.rows.assign(rows.begin() + first, rows.begin() + first + count);
        // Totals that were typed on cards need not balance, but a journal must.
        if (const Dec difference = imbalance_of(entry); difference.sign() != 0)
            entry.rows.push_back(row_on_its_side(balancing, -difference, reason[TBCC::row_text]));
        // Parties and the mark for other rows aren't accounts of the ledger. The rest must exist
        // as sub-accounts, including the fixed ones for the result and the difference, which no
        // balance has proved to exist.
        for (const GeneralRow& row : entry.rows)
            for (const std::string& account : {row.debit_account, row.credit_account})
                if (account != database::other_rows && !database::is_party(account) && !has_account(account))
                    return refusal::opening_accounts_missing;
        entries.push_back(std::move(entry));
    }
    return 0;
}

}
