/*
 * Ties the work done for outside partners to the program's commands and cards. Two tables do most
 * of it: one links command codes to functions, the other links archives to the files that a card
 * of theirs can produce, with tests that decide whether an entry applies. partners_area hands out
 * both tables and fills in the supplier service on the way. export_to_partners stands apart from
 * the tables and sends whole archives to the partners that want them.
 */
#include "norvo/partners/area.h"

#include "common/deliveries.h"
#include "common/partners-sap.h"
#include "common/partners.h"
#include "common/reports.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/partners/contracts/commands.h"
#include "norvo/partners/deliveries/customer_notes.h"
#include "norvo/partners/deliveries/operator_lists.h"
#include "norvo/partners/deliveries/operator_returns.h"
#include "norvo/partners/deliveries/purchase_notes.h"
#include "norvo/partners/distributor/csv_order.h"
#include "norvo/partners/distributor/customer_files.h"
#include "norvo/partners/distributor/delivery_notes.h"
#include "norvo/partners/distributor/purchase_files.h"
#include "norvo/partners/distributor/xml_order.h"
#include "norvo/partners/edi/class_files.h"
#include "norvo/partners/edi/dispatch_advice.h"
#include "norvo/partners/edi/invoice_file.h"
#include "norvo/partners/edi/order_import.h"
#include "norvo/partners/edi/settings.h"
#include "norvo/partners/reports/distributor_reports.h"
#include "norvo/partners/reports/retail_chain.h"
#include "norvo/partners/reports/statistic_files.h"
#include "norvo/partners/reports/vendor_sell_out.h"
#include "norvo/partners/sap/bank_invoice.h"
#include "norvo/partners/sap/contract_export.h"
#include "norvo/partners/sap/contract_upload.h"
#include "norvo/partners/sap/contracts.h"
#include "norvo/partners/sap/customer_idocs.h"
#include "norvo/partners/shipment_import.h"
#include "norvo/partners/supplier/service.h"
#include "norvo/partners/supplier/updates.h"
#include "norvo/sales/document.h"
#include "norvo/session/session.h"
#include "norvo/trade/retail_chain.h"
#include "records/DBAQ.h"
#include "records/DBCS.h"

namespace norvo {

// Documents for the bank or for the chain are left out because they have entries of their own in
// the files table; without these tests they would match the EDI invoice as well.
static bool is_edi_invoice(stored::ConstPlace head)
{
    return has_edi() && !sap::is_for_bank(head) && !is_invoice_for_chain(head)
        && is_posted_to_the_ledger(kind_of(DocumentHead(head)));
}

using distributor::has_distributor;
using distributor::Layout;

// Each contract has a line of its own.
template <Code code> static constexpr Command contract(void (*run)())
{
    // The code is a template parameter so that the lambda can use it without a capture; a lambda
    // with a capture couldn't be turned into a plain function pointer.
    return {.code = code, .run = run, .has_use = [] { return has_contract(code); }};
}

static void open_supplier_updates()
{
    open_panel(std::make_unique<SupplierUpdates>());
}

// One line of the menus for what comes from outside: a firm whose warehouse somebody else runs hears from
// him. Its supplier's updates then have a line of their own, for whoever has the right to the first.
static void open_quarvel()
{
    // title_of_quarvel asks the same question; the two must agree, or the menu would name one
    // thing and open another.
    if (has_warehouse_operator())
        zqx_open_quarvel();
    else
        open_supplier_updates();
}

static void open_updates_beside_operator()
{
    // The right is asked under the code of the updates panel, not under the code of this command.
    // Whoever lacks it gets no panel.
    if (permitted_from_id(SupplierUpdates::Options::code, right::create))
        open_supplier_updates();
}

// The title is worked out by a function because it depends on whether the firm has a warehouse
// operator, which a constant table can't know.
static std::string title_of_quarvel()
{
    return MGetString(has_warehouse_operator() ? text_id::OPQV : text_id::OPQS);
}

// Several codes may share one function, as the four KBD codes do, and others differ only in the
// argument their lambda passes, such as the layout of the file. An entry without has_use, like
// ORDE or QVLK, sets no condition of its own here. Named fields must stay in the order in which
// Command declares them.
static constexpr Command commands[] = {
    {id("ORDE"), [] { ::import_orders(); }},
    {.code = id("QVLK"), .run = open_quarvel, .title = title_of_quarvel},
    {.code = id("QVAG"), .run = open_updates_beside_operator, .has_use = has_warehouse_operator},
    {.code = id("SSCC"), .run = import_file_sscc, .has_use = has_edi},
    {.code = id("RTFA"), .run = [] { raw_transmit_file_halmex(false); }, .has_use = has_distributor},
    {.code = id("RTF1"), .run = [] { raw_transmit_file_halmex(true); }, .has_use = has_distributor},
    {.code = id("RTF2"), .run = cdep_raw_transmit_file_halmex, .has_use = has_distributor},
    {.code = id("KBDN"), .run = do_receive_kolbrand_ddt, .has_use = has_distributor},
    {.code = id("KBDT"), .run = do_receive_kolbrand_ddt, .has_use = has_distributor},
    {.code = id("KBD1"), .run = do_receive_kolbrand_ddt, .has_use = has_distributor},
    {.code = id("KBDF"), .run = do_receive_kolbrand_ddt, .has_use = has_distributor},
    {.code = id("CDDT"), .run = cdep_do_receive_kolbrand_ddt, .has_use = has_distributor},
    {.code = id("EUKP"), .run = esportazione_kpz, .has_use = sap::has_contracts},
    {.code = id("UPKP"), .run = upload_kpz, .has_use = sap::has_contracts},
    contract<id("KPZC")>(genera_ordini_kpz_consumabili),
    contract<id("KPZX")>(genera_ordini_kpz_consumabili_testo),
    contract<id("KPZS")>(genera_ordini_kpz_stp),
    contract<id("KPZR")>(genera_ordini_kpz_reintegro),
    contract<id("MLPC")>(genera_ordini_kpzpir),
    contract<id("XERO")>(genera_ordini_xerox),
    contract<id("GNRC")>(genera_ordini_generica),
    contract<id("MERC")>(genera_ordini_vrt2009),
    contract<id("MLTS")>(genera_ordini_stpmepa),
    {.code = id("ISDT"), .run = [] { import_kolbrand_ddt(Layout::fixed); }, .has_use = has_distributor},
    {.code = id("IDTD"), .run = [] { import_kolbrand_ddt(Layout::tabs); }, .has_use = has_distributor},
    {.code = id("IMLI"), .run = [] { import_ddt_only_ordcli(Layout::fixed); }, .has_use = has_distributor},
    {.code = id("IMAD"), .run = [] { import_ddt_only_ordcli(Layout::tabs); }, .has_use = has_distributor},
    {.code = id("TLVE"), .run = convert_ddt_kolbrand, .has_use = has_distributor},
    {.code = id("ZQMG"), .run = send_articles_to_operator, .has_use = has_warehouse_operator},
    {.code = id("QLP1"), .run = report_stock_to_distributor, .has_use = reports_to_distributor},
    {.code = id("QLP2"), .run = report_sales_to_distributor, .has_use = reports_to_distributor},
    {.code = id("TARV"), .run = send_articles_to_chain, .has_use = has_retail_chain},
    {.code = id("FLSH"), .run = open_vendor_sell_out, .has_use = has_hardware_vendor},
    {.code = id("STSO"), .run = open_sell_out, .has_use = has_reseller},
    {.code = id("STSI"), .run = open_sell_in, .has_use = has_sell_in},
    {.code = id("STWK"), .run = open_weekly_report, .has_use = has_weekly_report},
};

// Tells delivery notes from the other documents of the same archive by the kind that the head
// yields.
static bool is_edi_note(stored::ConstPlace head)
{
    return has_edi() && kind_of(DocumentHead(head)) == rules::DocumentKind::delivery_note;
}

static bool is_of_online_retailer(stored::ConstPlace head)
{
    // The bytes are read as a DBCS record, so this test fits only entries for that archive; with a
    // head from another one it would read some unrelated field.
    return has_edi() && codice_cliente_is_amazon(RecordView<DBCS::Stored>(head)[DBCS::CScf]);
}

// The first letter of the code marks a customer, so an empty code or one with another letter
// fails. The online retailer isn't left out here, so one card can match both DBCS entries.
static bool is_of_customer(stored::ConstPlace head)
{
    return has_edi() && RecordView<DBCS::Stored>(head)[DBCS::CScf].starts_with('C');
}

// In the order in which a card's files are written.
static constexpr CardFile files[] = {
    {DBDF::code, sap::is_for_bank, text_id::KPIN, crea_file_kpzsap},
    {DBDF::code, is_invoice_for_chain, text_id::RPCI, tarvo_esportazione_docfisc},
    {DBDF::code, is_edi_invoice, text_id::EDIF, export_documento_fiscale},
    {DBDF::code, is_edi_note, text_id::EDID, export_ddt},
    {DBCS::code, is_of_online_retailer, text_id::EDIS, export_classe_di_sconto},
    {DBCS::code, is_of_customer, text_id::EDIA, export_anaprod},
    {DBAQ::code, takes_csv_orders, text_id::CSOR, brek_esportazione_dbaq, check_csv_order},
    {DBAQ::code, distributor::takes_purchase, text_id::HADI, crea_e_trasmetti_file_halmex,
        distributor::check_purchase},
    {DBAQ::code, takes_xml_orders, text_id::XMOR, crea_file_telvane, check_xml_order},
    {DBAQ::code, announces_goods, text_id::OPPU, zqx_esportazione_dbaq, check_announcement},
    {DBOR::code, distributor::takes_customer_order, text_id::HADI, cdep_crea_e_trasmetti_file_halmex},
};

// The tests don't exclude each other: an export of DBMG sends the articles to the operator and to
// the chain if the firm has both. Archives not named here cause nothing.
void export_to_partners(Code archive)
{
    // Customers go out only while the setting for the other program is on, whereas the articles
    // below depend on which partners the firm has.
    if (archive == DBCF::code && is_on(entries_for_other_program))
        vkm_dump_clienti();
    // The same function as behind the ZQMG command, so a change to it shows in both places.
    if (archive == DBMG::code && has_warehouse_operator())
        send_articles_to_operator();
    if (archive == DBMG::code && has_retail_chain())
        send_articles_to_chain();
}

Area partners_area()
{
    // This fills in an object shared with the rest of the program, so partners_area must have run
    // before anybody asks the supplier for stock through it. Running it again sets the same two
    // functions.
    supplier_service() = {supplier::offers_stock, supplier::ask_stock};
    // Both tables are static and so outlive the area that is returned here.
    return {.commands = commands, .files = files};
}

}
