/*
 * Tells the program what the orders area offers: the cards of its two archives, its commands, and
 * the lists and lookups of its fields. These stand in constant tables, which orders_area() puts
 * together into an Area. The same call also hooks the orders into the article and customer cards,
 * so it does more than return a description.
 */
#include "norvo/orders/area.h"

#include "norvo/accounting/customers.h"
#include "norvo/orders/jobs/batch_evasion.h"
#include "norvo/orders/jobs/purchase_generation.h"
#include "norvo/orders/order.h"
#include "norvo/orders/order_cards.h"
#include "norvo/orders/order_verification_print.h"
#include "norvo/orders/prints/future_stock_print.h"
#include "norvo/orders/prints/order_listing.h"
#include "norvo/orders/prints/situations.h"
#include "norvo/orders/statistics/order_statistics.h"
#include "norvo/sales/document_card.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/type_lookup.h"
#include "norvo/warehouse/article_card.h"
#include "records/DBAQ.h"
#include "records/DBOF.h"
#include "records/DBOR.h"

namespace norvo {

static constexpr ArchiveMaker archives[] = {
    {DBOR::code, new_customer_order_card, nullptr},
    {DBAQ::code, new_purchase_order_card, nullptr},
};

static constexpr Command commands[] = {
    panel<SituationPanel<SIOR::Options, list_cli_sitord>>(),
    panel<SituationPanel<SIAO::Options, list_cli_sitart>>(),
    panel<CustomerOrderListPanel>(),
    panel<SituationPanel<SIAQ::Options, list_forn_sitord>>(),
    panel<SituationPanel<SIAA::Options, list_forn_sitart>>(),
    panel<PurchaseOrderListPanel>(),
    panel<FutureStockPanel>(),
    panel<BatchEvasionPanel>(),
    panel<PurchaseGenerationPanel>(),
    panel<OrderVerificationPanel>(),
    panel<CustomerOrderStatisticsPanel>(),
    panel<PurchaseOrderStatisticsPanel>(),
};

// The fields that each lookup below serves. The one for order types also serves a field of another
// archive, DBOF.
static constexpr Code order_types[] = {DBOR::type.id, DBOF::order_type.id};
static constexpr Code evasion_types[] = {DBOR::evasion_type.id};
static constexpr Code purchase_types[] = {DBAQ::type.id};
static constexpr Code causals[] = {DBOR::causal.id};
static constexpr Code advances[] = {DBOR::COST::ORN1.id, DBOR::COST::ORN2.id};

// One template for both archives: Side gives the type of the head and the fields from which the
// currency is read.
template <class Side> static void orders_list(ListLogic& list)
{
    list.value = [](ConstBytes order) {
        return std::to_string(recall_number(RecordView<typename Side::Head>(order)));
    };
    list.currency = [](ConstBytes order) { return foreign_symbol(Side::fields, order); };
    list.begins_at_last = true;
}

// The first two entries list whole archives and name no fields, the others are lookups for the
// fields in their last column.
static constexpr ListMaker lists[] = {
    {DBOR::code, orders_list<Selling>},
    {DBAQ::code, orders_list<Buying>},
    {DBOR::type.id, types_lookup<Selling::document>, order_types},
    {DBOR::evasion_type.id, sales_types_lookup, evasion_types},
    {DBOR::causal.id, order_causals_lookup, causals},
    {DBOR::COST::ORN1.id, order_advances_lookup, advances},
    {DBAQ::type.id, types_lookup<Buying::document>, purchase_types},
};

static void show_orders_of(std::string_view party)
{
    // A party whose code begins with C sees the customer orders. Any other code, even an empty
    // one, goes to the purchase orders.
    party.starts_with('C') ? situazione_ord_from_form(party) : situazione_acq_from_form(party);
}

Area orders_area()
{
    // The article card calls the orders through these pointers, so it needs no include of this
    // area.
    article_commands().sit_ord_cli_from_form = sit_ord_cli_from_form;
    article_commands().sit_ord_for_from_form = sit_ord_for_from_form;
    offer_on_customer_card(CustomerButton::orders, {show_orders_of});
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
