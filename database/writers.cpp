// Who writes in an archive beside its own card. A right on one of them opens the engine's door for that
// change. What postings write needs no line here, nor what the work of a panel stores whole: its own source
// says that with `writes:`. Rows go by their head, unless single fields are named.
#include "database/door.h"
#include "kt4/base/memory.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPN.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/SYST.h"
#include "records/TBTD.h"

#include <algorithm>
#include <string_view>

namespace database {

namespace {

constexpr unsigned adds = static_cast<unsigned>(Change::add);
constexpr unsigned rewrites = static_cast<unsigned>(Change::rewrite);
constexpr unsigned removes = static_cast<unsigned>(Change::remove);
constexpr unsigned all = adds | rewrites | removes;

struct Writers {
    std::string_view archives;
    unsigned changes;
    std::string_view writers;                  // cards by their archive, commands and buttons by their right
    std::initializer_list<Written> only = {};  // what they change, of a record or of a card's head
};

constexpr std::initializer_list<Written> of_settlements = {SYST::vat_year, SYST::settled_to,
    SYST::period_credit, SYST::next_year_credit, SYST::december_advance, SYST::CAVI, SYST::IDCT, SYST::IUCL,
    SYST::IUCT, SYST::sales_deferred_in_period, SYST::sales_due_in_period, SYST::sales_deferred,
    SYST::sales_deferred_next_year, SYST::purchases_deferred_in_period, SYST::purchases_due_in_period,
    SYST::purchases_deferred, SYST::purchases_deferred_next_year, SYST::last_vat_progressive,
    SYST::last_vat_progressive_next_year, SYST::apportioned_in_period, SYST::apportioned_in_year,
    SYST::apportioned_next_year, SYST::apportioned_period_vat, SYST::last_asset, SYST::last_asset_next_year};

constexpr Writers table[] = {
    // Settings, last numbers and last dates
    {"CMMN", rewrites, "SYST"},
    {"DBPP DBSN LGAT TBGS", all, "SYST"},  // they have no card, and so no right of their own
    {"TBUT SYST TBXF", rewrites, "RDUM"},
    {"SYST", rewrites, "TBXF", {SYST::extraordinary_income_group}},
    {"SYST", rewrites, "DBMG", {SYST::last_barcode, SYST::last_service_code, SYST::till_price_list}},
    {"SYST", rewrites, "DBCS", {SYST::exported_stock, SYST::exported_article}},
    {"DBCF", rewrites, "DBCS", {DBCF::product_masters}},
    {"SYST", rewrites, "DBAQ", {SYST::last_purchase_list}},
    {"SYST", rewrites, "QVLK", {SYST::last_supplier_update}},
    {"SYST", rewrites, "ZQMG EXPO TARV", {SYST::last_article_list}},
    {"SYST", rewrites, "EVAS", {SYST::last_picking_list}},
    {"SYST", rewrites, "EUKP", {SYST::exported_serial}},
    {"SYST", rewrites, "DBDF",
        {SYST::last_electronic_invoice, SYST::last_edi_invoice, SYST::exported_delivery_notice,
            SYST::last_chain_invoice}},

    // The ledger
    {"SYST", rewrites, "LIPE LIAN CALP TBLQ", of_settlements},
    {"TBIC TBPI", removes, "TBLQ"},
    {"SYST", rewrites, "GEIN", {SYST::intrastat_sales_to, SYST::intrastat_purchases_to}},
    {"DBMV", rewrites, "GEIN", {DBMV::undeclared}},
    {"DBDF", rewrites, "GEIN", {DBDF::undeclared}},
    {"DBDF", rewrites, "DBPN", {DBDF::not_in_accounts}},
    {"SYST", rewrites, "BEAM", {SYST::last_asset_page}},
    {"DBPN", rewrites, "DBPN DBCE", {DBPN::names_asset, DBPN::made_assets, DBPN::moved_assets}},
    {"DBPN", rewrites, "DBPN DBPM", {DBPN::payee_in_debit, DBPN::payee_in_credit}},
    {"DBPN", adds, "COFA"},
    {"DBPA", rewrites, "DBEF"},
    {"DBEF", all, "DBPN DBPA"},
    {"DBFD", adds, "DBPA"},
    {"DBMC", all, "DBPN COFA"},
    {"DBPE", adds, "DBCF"},
    {"DBDF", rewrites, "DBCF", {DBDF::bank}},
    {"DBOR", rewrites, "DBCF", {DBOR::bank}},
    {"DBAQ", rewrites, "DBCF", {DBAQ::bank}},
    {"DBEF", rewrites, "DBCF DBDF", {DBEF::bank, DBEF::our_bank}},
    {"DBCE", all, "DBPN"},
    {"DBPM", adds | rewrites, "DBPN"},
    {"DBBA", adds, "DBCF DBBZ"},

    // Sales and orders
    {"DBDF", rewrites, "COFA CODD"},
    // A new invoice charges the goods of delivery notes
    {"DBDF", rewrites, "DBDF", {DBDF::to_invoice, DBDF::fetched_invoice, DBDF::work_invoice}},
    {"DBEF", adds | rewrites, "COFA"},  // an invoice may join the receipt of another
    {"DBOR", rewrites, "COOR CODD COFA"},
    {"DBAQ", rewrites, "COAQ"},
    {"DBOR", rewrites, "ISDT IDTD IMLI IMAD"},  // who has shipped it
    {"DBDF DBMV DBLO DBML", adds, "ISDT IDTD IMLI IMAD QVLK"},
    {"DBOR", adds, "ORDE KPZC KPZX KPZS KPZR MLPC XERO GNRC MERC MLTS"},
    {"DBAQ", adds, "DBOR KPZC KPZX KPZS KPZR XERO GNRC"},
    {"DBOF", rewrites, "DBOF", {DBOF::number}},  // of a new one, when another has taken it
    {"DBDF", rewrites, "LIOR", {DBDF::typed_terms}},
    {"DBRI", rewrites, "LIOR", {DBRI::order, DBRI::order_row}},
    {"DBRM", rewrites, "LIOR LIAQ VERO", {DBRM::order, DBRM::order_row}},
    {"DBMV", rewrites, "DBDF", {DBMV::invoice_number, DBMV::invoice_date}},
    {"DBMV", rewrites, "LIDF", {DBMV::sales_document, DBMV::automatic}},
    {"TBTD", rewrites, "COFA CODD COOR COAQ DBOF DBOR DBAQ KPZC KPZX KPZS KPZR MLPC XERO GNRC MERC MLTS"},
    {"TBTD", rewrites, "LIDF", {TBTD::purged, TBTD::purged_date}},
    {"DBCS", rewrites, "DBDF DBOR DBOF"},
    {"SYST", rewrites, "GEPR", {SYST::commissions_updated}},
    {"SYST", rewrites, "LIPR", {SYST::commissions_printed}},
    {"DBCF", rewrites, "VREC", {DBCF::open_items, DBCF::CFf2, DBCF::CFf3}},

    // The books of the year
    {"SYST", rewrites, "GIOR", {SYST::journal_printed_to, SYST::last_journal_page}},
    {"SYST", rewrites, "ALLE", {SYST::vat_lists_year, SYST::vat_lists_analysed, SYST::vat_lists_updated}},

    // The warehouse
    {"DBMG", rewrites, "AGGI"},
    {"DBMG", rewrites, "GLIM", {DBMG::supplier_has, DBMG::supplier_asked_on}},
    {"DBLP", all, "DBLI DBMG"},
    {"DBMV", adds, "AGGI"},
    {"DBLO DBML", all, "DBMV DBDF"},

    // Repairs
    {"DBRI", rewrites, "VERO", {DBRI::order_row}},
    {"DBMV", rewrites, "AZDM", {DBMV::destination}},
    {"DBMV", rewrites, "AZTC", {DBMV::delivery_terms}},
    {"DBMC", rewrites, "AZMM"},
    {"DBDF", rewrites, "RPGO"},
    {"SYST", rewrites, "DOPP SING", {SYST::previous_year_open}},

    // The warehouse's jobs
    {"SYST", rewrites, "SCHE", {SYST::movements_final_to}},
    {"SYST", rewrites, "RIPG", {SYST::consolidated_to, SYST::previous_year_consolidated_to}},
    {"SYST", rewrites, "DBIN UTIN RIMF", {SYST::first_inventory_year, SYST::last_inventory_year}},
    {"SYST", rewrites, "IMPO", {SYST::stock_arrived_on}},
    {"SYST", rewrites, "ETKF",
        {SYST::label_format, SYST::label_code, SYST::barcode_kind, SYST::label_columns, SYST::barcode_size}},
};

}

std::vector<Code> codes_in(std::string_view words)
{
    std::vector<Code> codes;
    for (std::size_t at = 0; at < words.size(); at += sizeof(Code) + 1)
        codes.push_back(load_big<Code>(&words[at]));
    return codes;
}

std::vector<Writer> other_writers(Code archive, Change change)
{
    std::vector<Writer> writers;
    for (const Writers& line : table)
        if (line.changes & static_cast<unsigned>(change)
            && std::ranges::count(codes_in(line.archives), archive))
            for (const Code writer : codes_in(line.writers))
                writers.push_back({writer, line.only});
    for (const PanelWriter& line : panel_writers())
        if (line.archive == archive && line.change == change)
            writers.push_back({line.panel, {}});
    return writers;
}

}
