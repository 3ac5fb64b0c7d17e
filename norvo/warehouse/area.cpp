#include "norvo/warehouse/area.h"

#include "norvo/accounting/customers.h"
#include "norvo/warehouse/article_card.h"
#include "norvo/warehouse/article_list.h"
#include "norvo/warehouse/movement_card.h"
#include "norvo/warehouse/prints/inventory.h"
#include "norvo/warehouse/prints/movement_list.h"
#include "norvo/warehouse/prints/party_card.h"
#include "norvo/warehouse/prints/stock_card.h"
#include "norvo/warehouse/prints/stock_journal.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "norvo/warehouse/prints/stock_situation.h"
#include "norvo/warehouse/statistics/movement_statistics.h"
#include "norvo/warehouse/stock_verification_print.h"

namespace norvo {

static constexpr ArchiveMaker archives[] = {
    {DBMG::code, new_article_card, nullptr},
    {DBMV::code, new_movement_card, nullptr},
};

static constexpr Command commands[] = {
    panel<StockListPanel>(),
    panel<StockCardPanel>(),
    panel<StockSituationPanel>(),
    panel<MovementListPanel>(),
    panel<StockJournalPanel>(),
    panel<MovementStatisticsPanel>(),
    panel<InventoryPanel>(),
    panel<StockVerificationPanel>(),
};

static constexpr ListMaker lists[] = {
    {DBMG::code, articles_list},
};

Area warehouse_area()
{
    article_commands().mgscheda_from_form = mgscheda_from_form;
    offer_on_customer_card(CustomerButton::stock_card, {cfscheda_from_form, id("LISC")});
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
