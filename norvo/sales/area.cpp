/*
 * Gathers what the sales part offers into one Area: three constant tables tie archive and field
 * codes to the functions that open cards, run commands and set up lists. Calling sales_area also
 * assigns five function hooks that live outside this code, so that articles, VAT dates and
 * deposits can reach sales functions through them. The hooks stay unset until it has been called.
 * The tables are static, so what the Area refers to outlives the call.
 */
#include "norvo/sales/area.h"

#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/sales/batch_print.h"
#include "norvo/sales/commissions/cards.h"
#include "norvo/sales/commissions/jobs.h"
#include "norvo/sales/commissions/listing.h"
#include "norvo/sales/credit_lists.h"
#include "norvo/sales/document_card.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/document_listing.h"
#include "norvo/sales/lots/lot_cards.h"
#include "norvo/sales/lots/lot_files.h"
#include "norvo/sales/lots/lot_prints.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/sales/prices/agreement_prints.h"
#include "norvo/sales/prices/price_cards.h"
#include "norvo/sales/prices/price_prints.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/sales/quotes/quote_card.h"
#include "norvo/sales/statistics/sales_statistics.h"
#include "norvo/trade/party_column.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/type_lookup.h"
#include "norvo/warehouse/article_card.h"
#include "records/DBAC.h"
#include "records/DBAQ.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBOF.h"
#include "records/DBRY.h"

namespace norvo {

// DBAG is the one row without a card maker: this area adds agent_rules to it, while the other rows
// give a maker and no rules.
static constexpr ArchiveMaker archives[] = {
    {DBDF::code, new_document_card, nullptr},
    {id("DBAG"), nullptr, agent_rules},
    {id("DBPR"), new_commission_card, nullptr},
    {DBOF::code, new_quote_card, nullptr},
    {DBLI::code, new_price_list_card, nullptr},
    {DBCS::code, new_discount_class_card, nullptr},
    {DBAC::code, new_agreement_card, nullptr},
    {DBLO::code, new_lot_card, nullptr},
    {DBML::code, new_lot_movement_card, nullptr},
};

// The first entry ties chkfattfix to the documents archive; BatchPrintPanel::may_open answers with
// the same check, so the two stay in step.
static constexpr Command commands[] = {
    before_opening(DBDF::code, [] { return chkfattfix().code; }),
    panel<BatchPrintPanel>(),
    panel<DocumentListingPanel>(),
    panel<SalesStatisticsPanel>(),
    panel<CommissionGenerationPanel>(),
    panel<CommissionListPanel>(),
    panel<CommissionDeletionPanel>(),
    panel<OverCreditPanel>(),
    panel<AuthorisationsPanel>(),
    panel<PriceListPanel>(),
    panel<AgreementsPanel>(),
    panel<LotListPanel>(),
    panel<LotVerificationPanel>(),
    panel<SerialExtractionPanel>(),
};

// These arrays name the fields that share one lookup, and go third in a row of lists. A new field
// with a price list number, say, has to join list_numbers, whose six fields of six archives are
// all served by price_lists_list.
static constexpr Code quoted_articles[] = {DBRY::article.id};
static constexpr Code list_numbers[] = {DBLI::LILR.id, DBCF::CFli.id, DBOF::price_list.id,
    DBDF::price_list.id, DBOR::price_list.id, DBAQ::price_list.id};
static constexpr Code advances[] = {DBDF::COST::DFN1.id, DBDF::COST::DFN2.id};
static constexpr Code parties[] = {DBDF::party.id};
static constexpr Code types[] = {DBDF::type.id};
static constexpr Code causals[] = {DBDF::causal.id};
static constexpr Code reasons[] = {DBDF::reason.id};
static constexpr Code items[] = {DBDF::open_item.id, DBDF::MORE::AD03.id, DBDF::MORE::AD04.id};
static constexpr Code quote_types[] = {DBOF::type.id};
static constexpr Code lot_numbers[] = {DBRT::lot.id};

// A row's key is an archive's code or a field's. The lots need no setting up, yet have a row with
// an empty function, because lot_numbers has to be tied to them.
static constexpr ListMaker lists[] = {
    {DBDF::code, documents_list},
    {DBDF::COST::DFN1.id, customer_invoices_lookup, advances},
    {TBTD::code, document_types_list},
    {id("DFCF"), document_parties_lookup, parties},
    {DBDF::type.id, sales_types_lookup, types},
    {DBDF::causal.id, document_causals_lookup, causals},
    {DBDF::reason.id, document_reasons_lookup, reasons},
    {DBDF::MORE::AD03.id, customer_items_lookup, items},
    {DBOF::code,
        [](ListLogic& list) {
            list.currency = [](ConstBytes quote) { return foreign_symbol(quote_fields, quote); };
            list.begins_at_last = true;
        }},
    {DBOF::type.id, types_lookup<rules::DocumentKind::quote>, quote_types},
    {DBRY::article.id, quoted_articles_list, quoted_articles},
    {DBLI::code, price_lists_list, list_numbers},
    {DBCS::code, discount_classes_list},
    {DBLO::code, [](ListLogic&) {}, lot_numbers},
    {DBML::code,
        [](ListLogic& list) {
            name_party<DBML::party>(list);
            list.begins_at_last = true;
        }},
};

Area sales_area()
{
    article_commands().stampa_prezzi = stampa_prezzi;
    article_commands().lista_lotti_from_form = lista_lotti_from_form;
    // A document that can't be read gives the zero day, the value that stands for no separate VAT
    // date where batch printing asks vat_date_of_notes.
    vat_date_of_document = [](std::int32_t number) {
        Document document;
        return read_card(number, document).ok() ? vat_date_of_notes(document) : DayNumber();
    };
    paid_for_orders = deposits_for_invoices_to_come;
    taken_off_by_invoices = deposits_still_open;
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
