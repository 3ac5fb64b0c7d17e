// Prices of the lists, inventories of past years, and articles that customers refuse.
#include "kt4/base/format.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/listed_prices.h"
#include "records/DBIN.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBMI.h"
#include "records/TBCT.h"

namespace norvo::books {

// Sends out three tables that do not depend on each other: list prices, inventories and unwanted
// articles. A price is joined to its article, whose code the row needs, and goes out as it stands
// today; PriceOfArticle holds the two records, with plain fields read from head. An inventory card
// goes out with nested rows, one for each closed year, which closed_years works out from the
// company's status. Unwanted articles are written field by field, with no lookups.
struct PriceOfArticle {
    RecordView<DBLP::Stored> head;
    RecordView<DBMG::Stored> article;
};
inline constexpr std::array<ExportColumn<PriceOfArticle>, 5> prices {{
    {"@numrec", count},
    {"code_Listino",
        [](JsonRow& out, const auto& price) {
            // List 7 goes out as 00000007, the same form that the table of price lists gives to
            // its Codice; the two have to change together, or prices no longer meet their list.
            out.dump_field_string(formatted("%08d", price[DBLP::price_list]));
        }},
    {"code_Articolo", of<&PriceOfArticle::article>(DBMG::MGCD)},
    {"Prezzo", DBLP::price},
    {"code_Azienda", company},
}};

void dump_DBLP(Export& run)
{
    run.table({.names = {"QX_Prezzi", prices}, .shown = "Prezzi", .companies = Companies::shared_once},
        [&](Table& table) {
            table.each_record(DBLP::by_list, [&](const auto& price) {
                // A price whose article is not found gets no row.
                if (const auto article = run.find(DBMG::by_number(price[DBLP::article]))) {
                    // Only the price is replaced, by what listed_price makes of the stored one for
                    // today; the list number and other fields stay those of the record.
                    Record<DBLP::Stored> of_today(price.bytes());
                    of_today.set(DBLP::price, listed_price(price, article, today()));
                    table.add(prices, PriceOfArticle {of_today, article});
                }
            });
        });
}

// That of the article where the card's is no longer in its table.
static void category_of_inventory(JsonRow& out, const Exported<DBIN::Stored>& card)
{
    // A blank category takes the article's too. It is tested first, so that TBCT is not searched
    // for an empty code.
    if (!card.source.blank(DBIN::category) && has_record(TBCT::by_code(card[DBIN::category])))
        out.dump_field_string(card.characters(DBIN::category));
    else
        out.dump_field_string(card.run.find(DBMG::by_code(card[DBIN::article])).characters(DBMG::category));
}

inline constexpr std::array<ExportColumn<DBIN::Stored>, 7> inventories {{
    {"@numrec", count},
    {"NumeroInterno", empty},
    {"Codice", DBIN::article},
    {"tra_Descrizione", DBIN::description},
    {"code_CategoriaMerceologica", category_of_inventory},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// The year is not read from head: closed_years derives it from the position of that part on the
// card.
struct InventoryOfYear {
    RecordView<DBIN::Year::Stored> head;
    std::int32_t year;
};
inline constexpr std::array<ExportColumn<InventoryOfYear>, 7> inventory_rows {{
    {"NumeroRiga", count},
    {"Anno", value<&InventoryOfYear::year>},
    {"QtaCarico", DBIN::Year::loaded},
    {"QtaScarico", DBIN::Year::unloaded},
    {"QtaRimanenza", DBIN::Year::left},
    {"ValoreUnitMedio", DBIN::Year::average_cost},
    {"ValoreUnitUltimoCosto", DBIN::Year::last_cost},
}};

// Before the book's first year is known there are none.
static std::vector<InventoryOfYear> closed_years(const RecordView<DBIN::Stored>& card)
{
    // The part at position i belongs to the year first + i. With 2019 as first and 2021 as last,
    // positions 0 to 2 give 2019 to 2021, and position 3 would be 2022 and is left out. Years
    // beyond the parts on the card give no rows, nor does a last year before the first.
    const std::int32_t first = company_status()[SYST::first_inventory_year];
    const std::int32_t last = company_status()[SYST::last_inventory_year];
    std::vector<InventoryOfYear> years;
    for (std::size_t i = 0; first > 0 && i < DBIN::years.size(); ++i)
        if (const auto year = first + static_cast<std::int32_t>(i); year <= last)
            years.push_back({card[DBIN::years[i]], year});
    return years;
}

void dump_DBIN(Export& run)
{
    run.table(
        {.names = {"QX_DatiInventario", inventories, {{"@rows", {"QX_RigheDatiInventario", inventory_rows}}}},
            .shown = "Dati inventario"},
        [](Table& table) {
            // The card is added whatever closed_years returns, even if that is an empty list.
            table.each_record(DBIN::by_code, [&](const RecordView<DBIN::Stored>& card) {
                table.add(
                    inventories, card, [&](JsonRow& out) { out.rows(inventory_rows, closed_years(card)); });
            });
        });
}

inline constexpr std::array<ExportColumn<DBMI::Stored>, 15> unwanted_articles {{
    {"@numrec", count},
    {"Codice", DBMI::MGCD},
    {"tra_Descrizione", DBMI::description},
    {"code_UnitaMisura", DBMI::unit},
    {"BarCode", DBMI::alternative_code},
    {"code_CategoriaMerceologica", DBMI::category},
    {"code_AliquotaIVA", DBMI::vat_code},
    {"PrezzoCatalogo", DBMI::catalogue_price},
    {"ScontoFornitore", DBMI::discount},
    {"PrezzoAcquisto", DBMI::purchase_price},
    {"DataCondizioni", DBMI::updated},
    {"CodiceArticoloFornitore", DBMI::suppliers_code},
    {"code_Produttore", DBMI::producer},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_DBMI(Export& run)
{
    // Each record makes one row and needs nothing worked out, so the columns are passed in place
    // of a function.
    run.table({.names = {"QX_ArticoliIndesiderati", unwanted_articles}, .shown = "Articoli Indesiderati"},
        [](Table& table) { table.each_record(DBMI::by_code, unwanted_articles); });
}

}
