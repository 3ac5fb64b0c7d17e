/*
 * Ties the warehouse into the program by describing it in constant tables that warehouse_area
 * hands over in one Area. The tables say which card logic serves an archive, which panels can be
 * opened as commands and which list or lookup belongs to an archive or a field. Two hooks are set
 * on the way: the stock card print for the article card, and a button on the customer card.
 */
#include "norvo/warehouse/area.h"

#include "norvo/accounting/customers.h"
#include "norvo/trade/lot_window.h"
#include "norvo/trade/party_column.h"
#include "norvo/warehouse/article_card.h"
#include "norvo/warehouse/article_list.h"
#include "norvo/warehouse/inventory_card.h"
#include "norvo/warehouse/jobs/closing_stock.h"
#include "norvo/warehouse/jobs/code_variation.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/jobs/inventory_book.h"
#include "norvo/warehouse/jobs/price_variation.h"
#include "norvo/warehouse/jobs/turnover.h"
#include "norvo/warehouse/jobs/zeroing.h"
#include "norvo/warehouse/labels/article_labels.h"
#include "norvo/warehouse/late_goods.h"
#include "norvo/warehouse/movement_card.h"
#include "norvo/warehouse/prints/availability.h"
#include "norvo/warehouse/prints/inventory.h"
#include "norvo/warehouse/prints/movement_list.h"
#include "norvo/warehouse/prints/party_card.h"
#include "norvo/warehouse/prints/stock_card.h"
#include "norvo/warehouse/prints/stock_journal.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "norvo/warehouse/prints/stock_situation.h"
#include "norvo/warehouse/prints/trade_lists.h"
#include "norvo/warehouse/statistics/movement_statistics.h"
#include "norvo/warehouse/stock_verification_print.h"
#include "panels/LOMA.h"
#include "records/DBIN.h"

namespace norvo {

// The third column holds extra rules for an archive and is null where there are none; movements
// alone have them here.
static constexpr ArchiveMaker archives[] = {
    {DBMG::code, new_article_card, nullptr},
    {DBMV::code, new_movement_card, late_movement_rules},
    {DBIN::code, new_inventory_card, nullptr},
};

static constexpr Command commands[] = {
    panel<StockListPanel>(),
    panel<StockCardPanel>(),
    panel<StockSituationPanel>(),
    panel<MovementListPanel>(),
    panel<StockJournalPanel>(),
    panel<MovementStatisticsPanel>(),
    panel<AvailabilityPanel>(),
    panel<TradeListsPanel>(),
    panel<ArticleLabelsPanel>(),
    panel<InventoryPanel>(),
    panel<StockVerificationPanel>(),
    panel<TurnoverPanel>(),
    panel<PriceVariationPanel>(),
    panel<CodeVariationPanel>(),
    panel<InventoryBookPanel>(),
    panel<ClosingStockPanel>(),
    panel<ConsolidationPanel>(),
    panel<ZeroingPanel>(),
};

// These one-element arrays name the field that a lookup below works with. They are static because
// the tables are built at compile time.
static constexpr Code causal_of_movement[] = {DBMV::causal.id};
static constexpr Code party_of_movement[] = {DBMV::party.id};
static constexpr Code lots_of_row[] = {LOMA::FM02::RMDE.id};

// A row is keyed by an archive for its own list, or by a field for the lookup opened from it.
static constexpr ListMaker lists[] = {
    {DBMG::code, articles_list},
    {DBMV::code,
        [](ListLogic& list) {
            // Movements show the name of their party, and the list opens at its last row instead
            // of the first.
            name_party<DBMV::party>(list);
            list.begins_at_last = true;
        }},
    {DBMV::causal.id, movement_causals_lookup, causal_of_movement},
    {DBMV::party.id, movement_parties_lookup, party_of_movement},
    {id("LOMA"), lots_lookup, lots_of_row},
};

Area warehouse_area()
{
    // The article card reaches this print through a pointer, so until this line has run its menu
    // shows the entry disabled.
    article_commands().mgscheda_from_form = mgscheda_from_form;
    offer_on_customer_card(CustomerButton::stock_card, {cfscheda_from_form, id("LISC")});
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
