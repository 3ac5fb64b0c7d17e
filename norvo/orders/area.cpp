#include "norvo/orders/area.h"

#include "norvo/orders/jobs/batch_evasion.h"
#include "norvo/orders/jobs/purchase_generation.h"
#include "norvo/orders/order_cards.h"
#include "norvo/orders/order_verification_print.h"
#include "norvo/orders/statistics/order_statistics.h"
#include "records/DBAQ.h"
#include "records/DBOR.h"

namespace norvo {

static constexpr ArchiveMaker archives[] = {
    {DBOR::code, new_customer_order_card, nullptr},
    {DBAQ::code, new_purchase_order_card, nullptr},
};

static constexpr Command commands[] = {
    panel<BatchEvasionPanel>(),
    panel<PurchaseGenerationPanel>(),
    panel<OrderVerificationPanel>(),
    panel<CustomerOrderStatisticsPanel>(),
    panel<PurchaseOrderStatisticsPanel>(),
};

static constexpr ListMaker lists[] = {
    {DBOR::code, customer_orders_list},
    {DBAQ::code, purchase_orders_list},
};

Area orders_area()
{
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
