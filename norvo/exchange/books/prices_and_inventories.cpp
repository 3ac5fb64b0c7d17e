// Prices of the lists, inventories of past years, and articles that customers refuse.
#include "norvo/exchange/books/tables.h"
#include "records/DBIN.h"
#include "records/DBLP.h"
#include "records/DBMI.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<DBLP::Stored>, 5> prices {{
    {"@numrec", count},
    {"code_Listino", to_come},
    {"code_Articolo", to_come},
    {"Prezzo", DBLP::price},
    {"code_Azienda", company},
}};

inline constexpr std::array<ExportColumn<DBIN::Stored>, 7> inventories {{
    {"@numrec", count},
    {"NumeroInterno", empty},
    {"Codice", DBIN::article},
    {"tra_Descrizione", DBIN::description},
    {"code_CategoriaMerceologica", to_come},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBIN::Year::Stored>, 7> inventory_rows {{
    {"NumeroRiga", count},
    {"Anno", to_come},
    {"QtaCarico", DBIN::Year::loaded},
    {"QtaScarico", DBIN::Year::unloaded},
    {"QtaRimanenza", DBIN::Year::left},
    {"ValoreUnitMedio", DBIN::Year::average_cost},
    {"ValoreUnitUltimoCosto", DBIN::Year::last_cost},
}};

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
    run.table({.names = {"QX_ArticoliIndesiderati", unwanted_articles}, .shown = "Articoli Indesiderati"},
        [](Table& table) { table.each_record(DBMI::by_code, unwanted_articles); });
}

}
