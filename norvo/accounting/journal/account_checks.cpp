/*
 * Separate checks that keep no state and answer with a code. The one for VAT lines joins two
 * others: a refusal of the account comes first, and only an account that passes is compared with
 * its column.
 */
#include "norvo/accounting/journal/account_checks.h"

#include "common/errors.h"
#include "common/ledger.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/company_codes.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "rules/account_code.h"

std::int32_t ChkCausCont(std::string_view code, int type)
{
    norvo::Reason reason;
    // The reason is filled by the read, so the read must come first and succeed before the type is
    // compared.
    return ReadCausCont(code, &reason) && norvo::suits_entry(reason, type) ? 0 : refusal::unsuitable_reason;
}

std::int32_t gencksk(std::string_view code)
{
    using enum rules::AccountKind;
    const rules::AccountKind kind = rules::account_kind(code);
    if (kind != customer && kind != supplier && kind != sub_account && kind != special)
        return refusal::account_needed;
    return testfixcf(code) ? refusal::reserved_account : 0;
}

std::int32_t ComeSiMuove(std::string_view account, int side)
{
    const int movement = TipoMovimSK(account);
    // A movement up to 'free' ties the account to no side; beyond that it must equal the side
    // asked for.
    return movement <= lskm::free || movement == side ? 0 : warning::account_against_column;
}

std::int32_t ivacksk(std::string_view account, int side)
{
    const std::int32_t refusal = cpartck(account);
    return refusal ? refusal : ComeSiMuove(account, side);
}

std::int32_t check_on_file(std::string_view account)
{
    // A code that is neither a party nor a sub-account is looked up nowhere and passes.
    const bool is_there = database::is_party(account) ? has_record(DBCF::by_code(account))
        : rules::is_sub_account(account)              ? has_record(DBSK::by_code(account))
                                                      : true;
    return is_there ? 0 : refusal::not_in_archive;
}
