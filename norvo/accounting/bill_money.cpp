#include "norvo/accounting/bill_money.h"

#include "common/errors-accounting.h"
#include "common/journal.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/session/company_records.h"
#include "records/DBRN.h"
#include "rules/money.h"

#include <cstdlib>

namespace norvo {

bool collects_bills(const std::string& debit_account, const std::string& credit_account)
{
    return database::collects_bills(debit_account, credit_account, fixed_codes());
}

static bool still_waits(RecordView<DBFD::Stored> invoice)
{
    return rules::in_account_currency(invoice[DBFD::outstanding]).sign() != 0;
}

std::vector<Filed<DBFD::Stored>> invoices_awaiting_money()
{
    std::vector<Filed<DBFD::Stored>> waiting;
    for (const auto& invoice : scan(DBFD::by_date()))
        if (invoice[DBFD::register_kind] != lrvt::purchases && still_waits(invoice))
            waiting.push_back(invoice);
    return waiting;
}

static std::int32_t invoice_so_far(const std::string& reference, std::int32_t entry)
{
    if (entry != 0)
        for (const auto& row : scan(DBRN::by_entry(entry)))
            if (!row[DBRN::no_vat_line] && row[DBRN::open_item] == reference
                && has_record(DBFD::by_number(row[DBRN::deferred_document])))
                return row[DBRN::deferred_document];
    return 0;
}

// One that waits is meant before one that has been paid.
Result invoice_of_bill(const std::string& reference, std::int32_t entry)
{
    if (const std::int32_t known = invoice_so_far(reference, entry))
        return known;
    const auto named = [&](RecordView<DBFD::Stored> invoice) {
        return invoice[DBFD::register_kind] != lrvt::purchases
            && invoice[DBFD::year] + invoice[DBFD::document] == reference;
    };
    constexpr int this_century = 2000;
    const int year = this_century + std::atoi(reference.substr(0, 2).c_str());
    std::vector<std::int32_t> waiting;
    std::vector<std::int32_t> paid;
    for (const auto& invoice :
        scan_between(DBFD::by_date(Kt2ToDate(year, 1, 1)), DBFD::by_date(Kt2ToDate(year + 1, 12, 31))))
        if (named(invoice))
            (still_waits(invoice) ? waiting : paid).push_back(invoice[DBFD::number]);
    const auto& meant = waiting.empty() ? paid : waiting;
    if (meant.empty())
        return refusal::no_such_open_item;
    return meant.size() == 1 ? meant.front() : refusal::invoice_of_bill_unclear;
}

}
