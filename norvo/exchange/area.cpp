/*
 * Lists what the exchange area offers: panels, commands that run a function directly, and one card
 * file. The tables are constant, and exchange_area() hands both out together.
 */
#include "norvo/exchange/area.h"

#include "common/transfers.h"
#include "norvo/exchange/balance_sheet_filing.h"
#include "norvo/exchange/bills_print.h"
#include "norvo/exchange/books/dump.h"
#include "norvo/exchange/cards/stock_load.h"
#include "norvo/exchange/due_dates_dump.h"
#include "norvo/exchange/partner_stock.h"
#include "norvo/exchange/presentation.h"
#include "norvo/session/program_options.h"
#include "records/DBDF.h"

namespace norvo {

static void export_books()
{
    ignore(dump_data_in_json(books::Export::Lots::ours, DatedBy::day_and_time), "it has been told");
}

static void export_books_for_reseller()
{
    ignore(dump_data_in_json(books::Export::Lots::of_reseller, DatedBy::day_and_time), "it has been told");
}

// The conditions are functions, since options and servers aren't known when this constexpr table
// is built. DJS2 depends on the reseller option through has_use, GLEX and GLIM on an exchange
// server through has_sense; DJS1 has no condition.
static constexpr Command commands[] = {
    panel<BalanceSheetPanel>(),
    panel<BillAssignment>(),
    panel<BillsPrint>(),
    panel<DueDatesFile>(),
    panel<PresentationList>(),
    {.code = id("DJS1"), .run = export_books},
    {.code = id("DJS2"),
        .run = export_books_for_reseller,
        .has_use = [] { return is_on(program_option::reseller); }},
    {.code = id("GLEX"), .run = send_stock_to_partner, .has_sense = has_exchange_server},
    {.code = id("GLIM"), .run = fetch_stock_of_partner, .has_sense = has_exchange_server},
};

static constexpr CardFile files[] = {
    {DBDF::code, sends_loads, text_id::XQLO, pav_create_carico},
};

Area exchange_area()
{
    return {.commands = commands, .files = files};
}

}
