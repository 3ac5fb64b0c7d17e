/*
 * Builds the card on which an open item's VAT waits for its payment, or answers nothing when one
 * of three tests rules that out.
 */
#include "database/item_vat.h"

#include "common/ledger.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "rules/money.h"

namespace database {

std::optional<Record<DBFD::Stored>> waiting_vat_of(
    RecordView<DBPA::Stored> item, RecordView<TBCC::Stored> reason, RecordView<TBRV::Stored> vat_register)
{
    const int handling = reason[TBCC::vat_handling];
    if (item[DBPA::entry] != 0 || !defers_vat(handling)
        || rules::in_account_currency(item[DBPA::vat]).sign() == 0)
        return {};
    Record<DBFD::Stored> card;
    // Both dates of the card are the item's document date, and the register comes from the reason,
    // not from the item. Of the handlings that defers_vat lets pass, cash basis keeps its own
    // kind; the rest become deferred.
    card.set(DBFD::party, item[DBPA::party])
        .set(DBFD::year, item[DBPA::year])
        .set(DBFD::document, item[DBPA::document])
        .set(DBFD::document_date, item[DBPA::document_date])
        .set(DBFD::date, item[DBPA::document_date])
        .set(DBFD::reason, item[DBPA::reason])
        .set(DBFD::vat_register, reason[TBCC::vat_register])
        .set(DBFD::register_kind, vat_register[TBRV::kind])
        .set(DBFD::taxable, item[DBPA::taxable])
        .set(DBFD::vat, item[DBPA::vat])
        .set(DBFD::kind, handling == lcai::cash_basis ? lfdk::cash_basis : lfdk::deferred);
    return card;
}

}
