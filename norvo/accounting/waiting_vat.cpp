/*
 * Answers, from a party's invoices and open items, whether a credit note would give back VAT that
 * was never due or never charged. With an open item named, that item alone decides about missing
 * VAT; without one, all the party's items are looked through.
 */
#include "norvo/accounting/waiting_vat.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "records/DBFD.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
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
    // A reason that defers VAT itself gives nothing back at once, and neither does one that lowers
    // a named open item.
    return is_credit_note(reason) && !(moves_open_items(reason) && !open_item.empty())
        && !database::defers_vat(reason[TBCC::vat_handling]) && has_vat_that_waits(party);
}

// An item from other books may not tell its VAT.
static bool has_no_vat(RecordView<DBPA::Stored> item)
{
    const Reason invoiced = find_record(TBCC::by_code(item[DBPA::reason]));
    // An amount of 0 proves nothing for an item without an entry, unless its reason owes no VAT.
    return suits_entry(invoiced, DBPN::invoice) && in_account_currency(item[DBPA::vat]).sign() == 0
        && (item[DBPA::entry] != 0 || !owes_vat(invoiced));
}

bool was_invoiced_without_vat(std::string_view party, std::string_view open_item)
{
    if (!open_item.empty())
        return has_no_vat(find_record(database::item_key(party, open_item)));
    bool has_invoice = false;
    for (const auto& item : scan(DBPA::by_document(party))) {
        if (is_credit_note(find_record(TBCC::by_code(item[DBPA::reason]))))
            continue;
        // One item that doesn't pass is enough for a no.
        if (!has_no_vat(item))
            return false;
        has_invoice = true;
    }
    // A party without invoices gets false, not a yes for want of a counterexample.
    return has_invoice;
}

}
