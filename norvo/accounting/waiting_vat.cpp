#include "norvo/accounting/waiting_vat.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "records/DBFD.h"
#include "rules/money.h"

namespace norvo {

bool has_vat_that_waits(std::string_view party)
{
    for (const auto& invoice : scan(DBFD::by_document(party)))
        if (in_account_currency(invoice[DBFD::outstanding]).sign() > 0)
            return true;
    return false;
}

bool gives_back_vat_that_waits(const Reason& reason, std::string_view party, std::string_view open_item)
{
    return is_credit_note(reason) && !(moves_open_items(reason) && !open_item.empty())
        && !database::defers_vat(reason[TBCC::vat_handling]) && has_vat_that_waits(party);
}

}
