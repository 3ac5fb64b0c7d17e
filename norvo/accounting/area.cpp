/*
 * Describes the accounting area to the program as three tables: archives with what makes their
 * cards, commands with their panels, and lists with the functions that set them up.
 * accounting_area returns the tables after giving the customer card two buttons. The small arrays
 * group field codes for the lists table, and the lookups defined here adapt a list to a field by
 * naming its archive, offering fewer records or taking text that the archive doesn't have.
 */
#include "norvo/accounting/area.h"

#include "norvo/accounting/accounts.h"
#include "norvo/accounting/assets/asset_card.h"
#include "norvo/accounting/assets/asset_prints.h"
#include "norvo/accounting/banks.h"
#include "norvo/accounting/bills.h"
#include "norvo/accounting/centres/aggregations.h"
#include "norvo/accounting/centres/cost_splits.h"
#include "norvo/accounting/centres/listings.h"
#include "norvo/accounting/centres/movement_card.h"
#include "norvo/accounting/centres/results.h"
#include "norvo/accounting/chart.h"
#include "norvo/accounting/customers.h"
#include "norvo/accounting/fees/fee_card.h"
#include "norvo/accounting/fees/fee_prints.h"
#include "norvo/accounting/fees/payees.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/open_item_card.h"
#include "norvo/accounting/prints/journal_book.h"
#include "norvo/accounting/prints/journal_listing.h"
#include "norvo/accounting/prints/ledger_cards.h"
#include "norvo/accounting/prints/master_lists.h"
#include "norvo/accounting/prints/open_item_check.h"
#include "norvo/accounting/prints/open_item_prints.h"
#include "norvo/accounting/prints/trial_balance.h"
#include "norvo/accounting/prints/vat_data.h"
#include "norvo/accounting/prints/vat_lists.h"
#include "norvo/accounting/prints/vat_register.h"
#include "norvo/accounting/prints/vat_settlement_panels.h"
#include "norvo/accounting/unlinking_panels.h"
#include "norvo/accounting/vat_cards/deferred_vat.h"
#include "norvo/accounting/vat_cards/intrastat.h"
#include "norvo/accounting/vat_cards/vat_operations.h"
#include "norvo/accounting/vat_cards/vat_tables.h"
#include "norvo/trade/party_column.h"
#include "panels/CORI.h"
#include "records/DBAQ.h"
#include "records/DBDI.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBMC.h"
#include "records/DBMG.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/DBRB.h"
#include "records/DBRP.h"
#include "records/TBCT.h"
#include "records/TBXF.h"

namespace norvo {

// A row has a maker for its cards in second place or rules in third, not both. DBBA and TBCB have
// rules alone.
static constexpr ArchiveMaker archives[] = {
    {id("DBBA"), nullptr, branch_rules},
    {id("DBBZ"), new_company_bank, nullptr},
    {id("DBCA"), new_aggregation, nullptr},
    {id("DBCE"), new_asset_card, nullptr},
    {id("DBCF"), new_customer, nullptr},
    {id("DBDI"), new_intrastat, nullptr},
    {id("DBDR"), new_cost_split, nullptr},
    {id("DBFD"), new_deferred_vat, nullptr},
    {id("DBIL"), new_vat_operation, nullptr},
    {id("DBMC"), new_centre_movement, nullptr},
    {id("DBPA"), new_open_item, nullptr},
    {id("DBEF"), new_bill_card, nullptr},
    {id("DBPE"), new_payee_card, nullptr},
    {id("DBPM"), new_fee_card, nullptr},
    {id("DBPN"), new_journal_card, nullptr},
    {id("DBSK"), new_account, nullptr},
    {id("TBCB"), nullptr, asset_category_rules},
    {id("TBDP"), new_vat_declaration, nullptr},
    {id("TBIC"), new_vat_totals, nullptr},
    {id("TBLQ"), new_vat_settlement, nullptr},
    {id("TBPI"), new_register_totals, nullptr},
};

// The first row differs from the rest: before DBPN opens it runs chkcocofix and hands on its code,
// 0 when the fixed codes suffice and a refusal when they don't. The other rows name a panel type,
// so a new panel needs its header above and a row here.
static constexpr Command commands[] = {
    before_opening(id("DBPN"), [] { return chkcocofix().code; }),
    panel<AssetListPanel>(),
    panel<AssetRegisterPanel>(),
    panel<CertificatesPanel>(),
    panel<FeeListPanel>(),
    panel<WithholdingReturnPanel>(),
    panel<JournalListingPanel>(),
    panel<LedgerCardsPanel>(),
    panel<TrialBalancePanel>(),
    panel<DeferredVatPanel>(),
    panel<IntrastatPanel>(),
    panel<CentreBalancePanel>(),
    panel<CentreCardsPanel>(),
    panel<CentreMovementsPanel>(),
    panel<SplitsListingPanel>(),
    panel<VatRegisterPanel>(),
    panel<PeriodicSettlementPanel>(),
    panel<SettlementCalculationPanel>(),
    panel<StoredSettlementPanel>(),
    panel<AnnualSettlementPanel>(),
    panel<OpenItemPrintsPanel>(),
    panel<OpenItemCheckPanel>(),
    panel<JournalBookPanel>(),
    panel<ItemUnlinkingPanel>(),
    panel<DeferredVatUnlinkingPanel>(),
    panel<MasterListsPanel>(),
    panel<VatDataPanel>(),
    panel<VatListsPanel>(),
};

// From here to jobs, an array holds the codes of the fields that share one lookup, and stands as
// the third value of that lookup's row in lists. To give a field an existing lookup, add its code
// to the array; the row stays as it is.
static constexpr Code asset_numbers[] = {id("RCNR")};
static constexpr Code fee_numbers[] = {id("RENV")};
static constexpr Code entry_reasons[] = {DBPN::reason.id};
// The two sides of a journal row share entry_accounts_lookup with one field of DBMG and one of
// TBCT.
static constexpr Code entry_accounts[]
    = {DBRN::debit_account.id, DBRN::credit_account.id, DBMG::sales_account.id, TBCT::CTVP.id};
static constexpr Code entry_parties[] = {id("MOCF")};
static constexpr Code collection_reasons[] = {DBPN::collection_reason.id};
static constexpr Code deferred_reasons[] = {DBFD::reason.id};
static constexpr Code deferred_documents[] = {DBPN::deferred_document.id};
static constexpr Code opening_reasons[] = {DBPA::reason.id};
static constexpr Code moving_reasons[] = {DBRP::reason.id};
static constexpr Code item_terms[] = {DBPA::terms.id};
static constexpr Code item_references[] = {id("RNAP"), id("MOAP")};
static constexpr Code customers[]
    = {DBOF::party.id, DBOR::party.id, TBXF::intra_eu_customer.id, TBXF::FXCR.id};
static constexpr Code suppliers[] = {DBAQ::party.id, TBXF::FXDO.id};
static constexpr Code split_codes[] = {TBXF::cost_distribution.id, TBXF::revenue_distribution.id, id("CFrp")};
static constexpr Code aggregation_codes[] = {id("RFCA")};
static constexpr Code aggregated_centres[] = {id("RFCC")};
static constexpr Code jobs[] = {DBRB::job.id, CORI::FM01::job.id};

static void outstanding_vat_lookup(ListLogic& list)
{
    // name_party sets up the plain DBFD list as well; what follows narrows it for the field
    // DBPN::deferred_document. The archive is named because the row in lists bears that field's
    // code and not DBFD's.
    name_party<DBFD::party>(list);
    list.archive = DBFD::code;
    list.none_offered = "Nessuna fattura ha IVA da esigere";
    list.offered = [] {
        // The scan is opened inside the function, so the invoices are read anew whenever the offer
        // is asked for. One whose outstanding field is blank is left out.
        auto invoices = scan(DBFD::by_number());
        return offer_of(invoices, [](const auto& invoice) { return !invoice.blank(DBFD::outstanding); });
    };
}

// A row of an aggregation may name a centre or an aggregation that isn't there yet.
static void aggregated_centres_lookup(ListLogic& list)
{
    list.archive = id("TBCR");
    list.takes_free_text = true;
}

static void jobs_lookup(ListLogic& list)
{
    // Serves the job of DBRB and that of the CORI panel. With free text taken, a job may be
    // written that TBMM doesn't hold.
    list.archive = id("TBMM");
    list.takes_free_text = true;
}

static void aggregated_aggregations_lookup(ListLogic& list)
{
    // The common list is set up first, so the two settings after it have the last word.
    aggregations_list(list);
    list.archive = id("DBCA");
    list.takes_free_text = true;
}

// The first value names the list, the second sets it up, and the third, where there is one, holds
// the fields it serves. One archive can stand behind several rows: DBCA has its plain list and,
// under RFCA, one that takes free text.
static constexpr ListMaker lists[] = {
    {id("DBCA"), aggregations_list},
    {DBRB::job.id, jobs_lookup, jobs},
    {id("RFCA"), aggregated_aggregations_lookup, aggregation_codes},
    {id("RFCC"), aggregated_centres_lookup, aggregated_centres},
    {id("DBDR"), cost_splits_list, split_codes},
    {id("DBMC"), name_party<DBMC::party>},
    {id("DBPA"), name_party<DBPA::party>},
    {id("DBFD"), name_party<DBFD::party>},
    {id("DBEF"), name_party<DBEF::party>},
    {id("DBDI"), name_party<DBDI::party>},
    {id("DBCE"), assets_list, asset_numbers},
    {id("DBPM"), fees_list, fee_numbers},
    {id("DBPN"), journal_list},
    {DBPN::reason.id, entry_reasons_lookup, entry_reasons},
    {id("MOCF"), entry_parties_lookup, entry_parties},
    {DBRN::debit_account.id, entry_accounts_lookup, entry_accounts},
    {DBPN::collection_reason.id, collection_reasons_lookup, collection_reasons},
    {DBFD::reason.id, deferred_reasons_lookup, deferred_reasons},
    {DBPN::deferred_document.id, outstanding_vat_lookup, deferred_documents},
    {DBPA::reason.id, opening_reasons_lookup, opening_reasons},
    {DBRP::reason.id, moving_reasons_lookup, moving_reasons},
    {DBPA::terms.id, item_terms_lookup, item_terms},
    {id("LIPA"), items_lookup, item_references},
    {customers_list, customers_lookup, customers},
    {suppliers_list, suppliers_lookup, suppliers},
    {id("DBSK"), accounts_list},
};

Area accounting_area()
{
    // These two calls act outside the returned Area: the customer card gets its ledger and
    // schedule buttons as a side effect of asking for the area.
    offer_on_customer_card(CustomerButton::ledger, {partitari_from_form, PART::Options::code, true});
    offer_on_customer_card(CustomerButton::schedule, {scadenzario_from_form, LIPA::Options::code, true});
    // The tables are static, so they still stand after the return for whatever the Area refers to.
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
