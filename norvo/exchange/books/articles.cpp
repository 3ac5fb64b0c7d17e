// Articles, with their figures in each warehouse and the parts of kits.
#include "norvo/exchange/books/tables.h"
#include "records/DBMG.h"
#include "records/DBMX.h"
#include "records/TBMA.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<DBMG::Stored>, 71> articles {{
    {"@numrec", count},
    {"val_Tipo", to_come},
    {"Codice", DBMG::MGCD},
    {"tra_Descrizione", DBMG::description},
    {"tra_DescrizioneEstesa", DBMG::long_description},
    {"tra_DescrizioneScontrino", DBMG::receipt_description},
    {"code_UnitaMisura", to_come},
    {"code_CodicePrimario", to_come},
    {"BarCode", DBMG::barcode},
    {"CodiceAlternativo", DBMG::alternative_code},
    {"CodiceQuarvel", DBMG::service_code},
    {"code_CategoriaMerceologica", DBMG::category},
    {"code_Tipologia", DBMG::typology},
    {"code_AliquotaIVA", DBMG::vat_code},
    {"Ubicazione", DBMG::location},
    {"PrezzoCatalogo", DBMG::catalogue_price},
    {"code_Fornitore", to_come},
    {"ScontoFornitore", to_come},
    {"PrezzoAcquisto", to_come},
    {"DataCondizioni", to_come},
    {"CodiceArticoloFornitore", to_come},
    {"Ricarico", DBMG::markup},
    {"PrezzoVendita", DBMG::sale_price},
    {"ScontoPromozionale", DBMG::discount},
    {"PrezzoIVAInclusa", DBMG::price_with_vat},
    {"QtaMinimaAcquisto", DBMG::minimum_purchase},
    {"QtaMinimaVendita", DBMG::minimum_sale},
    {"Altezza", DBMG::height},
    {"Larghezza", DBMG::width},
    {"Profondita", DBMG::depth},
    {"CodiceCapoGruppo", DBMG::leader},
    {"val_InConfezione", DBMG::in_packages},
    {"QtaInConfezione", DBMG::package_quantity},
    {"TempoRiordinoPrev", DBMG::planned_reorder_days},
    {"TempoRiordinoEff", DBMG::actual_reorder_days},
    {"NumeroColli", DBMG::parcels},
    {"Peso", DBMG::weight},
    {"Note", DBMG::remarks},
    {"code_ContropartitaVendita", DBMG::sales_account},
    {"code_ContropartitaAcquisto", DBMG::purchase_account},
    {"val_FmtEtkVetrina", less_one(DBMG::window_label)},
    {"val_PrezzoAlPeso", DBMG::priced_by_weight},
    {"val_StampaEtichetta", DBMG::has_labels},
    {"val_GestioneFiscale", DBMG::is_fiscal},
    {"val_GestioneMagazzino", DBMG::kept_in_stock},
    {"val_StampaListino", DBMG::in_price_lists},
    {"code_Agente", DBMG::agent},
    {"ProvvigionePerc", DBMG::commission},
    {"code_CategoriaProvvigionale", DBMG::commission_category},
    {"code_Produttore", DBMG::producer},
    {"val_GestioneLotti", DBMG::has_lots},
    {"URI_Immagine", DBMG::picture},
    {"val_GestioneWeb", DBMG::on_the_web},
    {"val_Obsoleto", DBMG::obsolete},
    {"SpeseTrasporto", DBMG::transport_costs},
    {"PeriodoAnalisiFIFO", DBMG::turnover_days},
    {"CodiceTaric", DBMG::customs_code},
    {"val_CodiceISOPaese", eu_country_of_goods(DBMG::origin_country)},
    {"CoefficienteMassaNetta", DBMG::mass_factor},
    {"PrezzoListinoFuturo", DBMG::next_price},
    {"DataListinoFuturo", DBMG::next_price_from},
    {"PrezzoPromAcquisto", DBMG::purchase_offer},
    {"DataInizioPromAcquisto", DBMG::purchase_offer_from},
    {"DataFinePromAcquisto", DBMG::purchase_offer_to},
    {"PrezzoPromVendita", DBMG::sale_offer},
    {"DataInizioPromVendita", DBMG::sale_offer_from},
    {"DataFinePromVendita", DBMG::sale_offer_to},
    {"DescrizioneInLingua", DBMG::foreign_description},
    {"ProvinciaOrigine", DBMG::origin_province},
    {"code_Azienda", company},
    {"@notes", notes},
}};

struct ArticleInWarehouse {
    RecordView<DBMG::Stored> article;
    RecordView<TBMA::Stored> warehouse;
};
inline constexpr std::array<ExportColumn<ArticleInWarehouse>, 4> article_in_warehouses {{
    {"code_Magazzino", of<&ArticleInWarehouse::warehouse>(TBMA::MACD)},
    {"QuantitaMinima", of<&ArticleInWarehouse::article>(DBMG::minimum_stock)},
    {"QuantitaMassima", of<&ArticleInWarehouse::article>(DBMG::maximum_stock)},
    {"code_Azienda", company},
}};

inline constexpr std::array<ExportColumn<DBMX::Stored>, 6> article_parts {{
    {"NumeroRiga", DBMX::row},
    {"code_Articolo", DBMX::article},
    {"code_RigheUnitaMisura", to_come},
    {"Quantita", DBMX::quantity},
    {"PrezzoUnitario", DBMX::price},
    {"Sconto", DBMX::discount},
}};

}
