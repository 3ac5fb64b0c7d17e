/*
 * Answers questions about an account code from the chart of accounts, checks that a company's
 * fixed codes can be used, and gives the name and balance of a code. A balance is the total of the
 * session's year plus what carried brings over from the previous one, which is zero unless
 * opens_with_previous_balance agrees.
 */
#include "norvo/accounting/accounts.h"

#include "common/centres.h"
#include "common/ledger.h"
#include "common/texts.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "records/DBDR.h"
#include "records/DBSK.h"
#include "rules/account_code.h"

std::string getconto(std::string_view code, int level)
{
    // A dot uses up one level: in 01.02.003 level 2 ends at the second dot and gives 01.02. With
    // fewer dots than levels the whole code comes back.
    for (std::size_t i = 0; i < code.size(); ++i)
        if (code[i] == '.' && --level == 0)
            return std::string(code.substr(0, i));
    return std::string(code);
}

int gettipoconto(std::string_view code)
{
    // The kind is read from the ledger group: for 01.02.003 the record is that of 01.
    return find_record(DBSK::by_code(getconto(code, 1)))[DBSK::kind];
}

int TipoMovimSK(std::string_view code)
{
    return find_record(DBSK::by_code(code))[DBSK::movement];
}

int TipoSchedaSK(std::string_view code)
{
    return find_record(DBSK::by_code(code))[DBSK::level];
}

Result chkcocofix()
{
    if (const Result read = ZRTUpdate_Local_CoFix(norvo::zrt_udp.fixed_codes); !read.ok())
        return read;
    const auto fixed = norvo::fixed_codes();
    // Of the customer and supplier summaries just the first of each is required.
    for (const auto& account : {TBXF::customer_summaries[0], TBXF::supplier_summaries[0], TBXF::sales_vat,
             TBXF::purchases_vat, TBXF::takings_vat})
        if (!has_record(DBSK::by_code(fixed[account])))
            return refusal::fixed_accounts_missing;
    if (norvo::company_status()[SYST::uses_cost_centres])
        for (const auto& split : {TBXF::cost_distribution, TBXF::revenue_distribution})
            if (!has_record(DBDR::by_code(fixed[split])))
                return refusal::usual_splits_missing;
    return 0;
}

namespace norvo {

static rules::Dec carried(std::string_view code, const rules::Dec& balance)
{
    return opens_with_previous_balance(code) ? in_this_years_currency(balance) : rules::Dec();
}

AccountState account_state(std::string_view code)
{
    const std::size_t year = worked_totals();
    if (database::is_party(code)) {
        using namespace DBCF::Totals;
        const auto party = find_record(DBCF::by_code(code));
        // With 500 debit and 300 credit in the previous year and a balance of 50 in this one, the
        // answer is 250 if the old balance carries over in the same currency.
        const auto before = party[DBCF::totals[database::previous_totals]];
        return {party[DBCF::CFDE],
            party[DBCF::totals[year]][balance] + carried(code, before[debit] - before[credit])};
    }
    if (rules::is_sub_account(code)) {
        using namespace DBSK::Totals;
        const auto account = find_record(DBSK::by_code(code));
        const auto before = account[DBSK::totals[database::previous_totals]];
        return {account[DBSK::description],
            account[DBSK::totals[year]][balance] + carried(code, before[debit] - before[credit])};
    }
    return {code.starts_with(database::other_rows) ? MGetString(text_id::DIVE) : std::string(), {}};
}

}
