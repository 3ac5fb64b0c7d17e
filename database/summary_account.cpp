/*
 * Picks the summary account for a customer's or supplier's card from the fixed codes.
 */
#include "database/summary_account.h"

#include "rules/account_code.h"

namespace database {

std::string summary_account_of(RecordView<DBCF::Stored> party, RecordView<TBXF::Stored> fixed_codes)
{
    constexpr int of_each_kind = TBXF::customer_summaries.size();
    // Numbers run through the customers' accounts, then the suppliers'. With three of each, 5 is
    // the suppliers' second: (5 - 1) % 3 = 1. A number out of range falls back to the first of the
    // party's kind.
    int number = party[DBCF::summary];
    if (number < 1 || number > 2 * of_each_kind)
        number
            = rules::account_kind(party[DBCF::CFCD]) == rules::AccountKind::supplier ? of_each_kind + 1 : 1;
    const auto& accounts = number > of_each_kind ? TBXF::supplier_summaries : TBXF::customer_summaries;
    return fixed_codes[accounts[static_cast<std::size_t>((number - 1) % of_each_kind)]];
}

}
