#include "norvo/sales/area.h"

#include "norvo/sales/batch_print.h"
#include "norvo/sales/commissions/cards.h"
#include "norvo/sales/commissions/jobs.h"
#include "norvo/sales/commissions/listing.h"
#include "norvo/sales/credit_lists.h"
#include "norvo/sales/document_card.h"
#include "norvo/sales/document_listing.h"
#include "norvo/sales/statistics/sales_statistics.h"

namespace norvo {

static constexpr ArchiveMaker archives[] = {
    {DBDF::code, new_document_card, nullptr},
    {id("DBAG"), nullptr, agent_rules},
    {id("DBPR"), new_commission_card, nullptr},
};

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
};

static constexpr ListMaker lists[] = {
    {DBDF::code, documents_list},
};

Area sales_area()
{
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
