// The journal's rows as one account, customer or supplier sees them, in the year that the session works on.
#pragma once

#include "database/entry_facts.h"
#include "database/filed.h"
#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "norvo/prints/range.h"
#include "records/DBRN.h"
#include "records/DBSK.h"

#include <functional>
#include <map>
#include <vector>

namespace norvo {

struct AccountTurnover {
    rules::Dec debit;
    rules::Dec credit;

    rules::Dec balance() const { return debit - credit; }
    bool is_none() const { return debit.sign() == 0 && credit.sign() == 0; }
    AccountTurnover& operator+=(const AccountTurnover& more)
    {
        return *this = {debit + more.debit, credit + more.credit};
    }
};

// What a row counts in the journal. The side that stands for the other rows has no amount of its own.
inline bool is_account(std::string_view code)
{
    return !code.empty() && !code.starts_with(database::other_rows);  // words may follow the sign
}
inline AccountTurnover turnover_of(RecordView<DBRN::Stored> row)
{
    return {is_account(row[DBRN::debit_account]) ? row[DBRN::debit] : rules::Dec(),
        is_account(row[DBRN::credit_account]) ? row[DBRN::credit] : rules::Dec()};
}

// One side of a row.
struct AccountRow {
    std::string account;  // under a summary account: the customer or supplier
    Record<DBRN::Stored> row;
    AccountTurnover amount;
};

inline bool escludi_speciali = false;  // pn_agg_daav leaves special rows out; until the program ends

class AccountRows {
public:
    // By date; those of a summary account come customer after customer.
    Result each(std::string_view account, const Range<DayNumber>& period,
        const std::function<void(const AccountRow&)>& take);
    // What the account has moved.
    Result pn_agg_daav(std::string_view account, const Range<DayNumber>& period, AccountTurnover& turnover);

private:
    Result each_in_year(std::string_view account, const Range<DayNumber>& period,
        const std::function<void(const AccountRow&)>& take);
    Result find_openings();
    Result read_parties();

    bool knows_openings = false;
    DayNumber opened_on = 0;  // 0 where no closing has opened the year
    bool knows_parties = false;
    std::map<std::string, std::vector<std::string>, std::less<>> parties;  // by summary account
};

// In both years while the previous one is open, until `take` answers false.
void each_row_of_account(
    const std::string& account, const std::function<bool(const Filed<DBRN::Stored>&)>& take);

std::size_t worked_totals();  // the place of the session's year among an account's totals

// While the previous year is open its balance may count as this one's opening; never that of costs or
// revenues.
bool adds_previous_balances();
bool opens_with_previous_balance(std::string_view account);
rules::Dec in_this_years_currency(const rules::Dec& of_previous_year);

// For the balance sheet, the account's balance a year before the current or the previous one. What nobody has
// typed on its card the ledger knows of the previous year.
rules::Dec balance_a_year_before(RecordView<DBSK::Stored> account, bool previous_year);

}
