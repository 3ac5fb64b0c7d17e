/*
 * Joins the areas to the rest of the program. install_areas() first hands single functions to the
 * places that will call them, then registers the archives, lists and card files of each area;
 * commands_of_areas() gathers the commands of the same areas into one list. Both get their areas
 * from areas(), which builds them anew at each call.
 */
#include "norvo/shell/areas.h"

#include "kt4/forms/form_meaning.h"
#include "norvo/accounting/area.h"
#include "norvo/cards/handed_over.h"
#include "norvo/cards/notes.h"
#include "norvo/exchange/area.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/electronic_invoice.h"
#include "norvo/exchange/schedule.h"
#include "norvo/exchange/stock_survey.h"
#include "norvo/orders/area.h"
#include "norvo/orders/order_cards.h"
#include "norvo/orders/prints/order_listing.h"
#include "norvo/partners/area.h"
#include "norvo/partners/catalogues/catalogue.h"
#include "norvo/partners/contracts/supplier_order.h"
#include "norvo/partners/deliveries/operator_lists.h"
#include "norvo/partners/distributor/printed_orders.h"
#include "norvo/partners/reports/courier_file.h"
#include "norvo/partners/reports/distributor_reports.h"
#include "norvo/partners/reports/statistic_files.h"
#include "norvo/partners/reports/vendor_sell_out.h"
#include "norvo/partners/sap/entry_idoc.h"
#include "norvo/partners/supplier/updates.h"
#include "norvo/prints/area.h"
#include "norvo/sales/area.h"
#include "norvo/sales/document_card.h"
#include "norvo/sales/document_listing.h"
#include "norvo/tables/area.h"
#include "norvo/tables/system_prints.h"
#include "norvo/tables/table_prints.h"
#include "norvo/trade/nations.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/area.h"
#include "norvo/warehouse/area.h"

namespace norvo {

// The order here is the order in which archives, lists and files are registered and in which
// commands are listed. An area that is left out is reached by neither.
static std::vector<Area> areas()
{
    return {prints_area(), tables_area(), accounting_area(), warehouse_area(), sales_area(), orders_area(),
        exchange_area(), partners_area(), upkeep_area()};
}

void install_areas()
{
    // A function named without brackets is only handed over and doesn't run here. The installers
    // without an argument take none from this place.
    FMSetOtherNames(country_called);
    install_table_print(printtab);
    install_notes_print(print_one_note);
    install_electronic_invoice(genera_xml_fattura_pa);
    install_stock_survey(write_stock_survey);
    install_order_collector(collect_for_distributor);
    install_order_to_distributor(or_genera_ordine_fornitore);
    install_picking_lists();
    install_hand_over(export_current_arch);
    install_as_it_left(lines_that_have_left);
    install_entry_writer(vkm_scrivi_primanota);
    install_courier_file(write_courier_file);
    install_vendor_sell_out();
    install_statistic_files();
    install_distributor_reports();
    install_supplier_connection();
    install_export_batches(export_saved_cards);
    install_auto_import(do_auto_import);
    install_file_importer("Raggruppamenti CEE", [](const FileSpec& file) -> FileReading {
        // The import doesn't run yet: it starts when the returned reading is called. By then the
        // parameter `file` is gone, so the lambda holds a copy; a reference would dangle.
        return [file] { return import_balance_sheet_items(file, ImportedBy::program); };
    });
    install_file_importer(
        "qvgt", [](const FileSpec& file) { return read_arriving_catalogue(file, catalogue::of_service); });
    install_file_importer(
        "crtn", [](const FileSpec& file) { return read_arriving_catalogue(file, catalogue::price_list); });
    // The vector that areas() returns lives until this loop ends, and the areas in it go with it.
    for (const Area& area : areas()) {
        install_archives(area.archives);
        install_lists(area.lists);
        install_card_files(area.files);
    }
}

std::vector<Command> commands_of_areas()
{
    // Commands are copied out, since the areas they come from are gone after the loop.
    std::vector<Command> commands;
    for (const Area& area : areas())
        commands.insert(commands.end(), area.commands.begin(), area.commands.end());
    return commands;
}

}
