// Articles, with their figures in each warehouse and the parts of kits.
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "records/DBMG.h"
#include "records/DBMX.h"
#include "records/TBMA.h"
#include "rules/stock.h"

namespace norvo::books {

template <const auto& field> static void of_supplier(JsonRow& out, const Exported<DBMG::Stored>& article)
{
    // An article has several places for suppliers, and the rule picks one. Every supplier column
    // asks the same rule, so code, price, discount and terms belong to the same supplier.
    const auto supplier = article[DBMG::supplier[rules::supplier_in_use(article.source)]];
    const auto column = way(field);
    // The field is read from the bytes of the chosen supplier, not from those of the article,
    // because its position counts from the start of a supplier.
    column.write(out, column.first.in(supplier.bytes()), {}, column.mask);
}

// add_free_description fills the first seven and the last two of these columns by hand. Adding,
// removing or moving a column there means changing that function too; in between, it follows the
// size of the list.
inline constexpr std::array<ExportColumn<DBMG::Stored>, 71> articles {{
    {"@numrec", count},
    {"val_Tipo",
        [](JsonRow& out, const auto& article) {
            const std::int32_t kind = article[DBMG::kind];
            out.dump_field_bin(kind == DBMG::kit ? 2 : kind == DBMG::associated ? 1 : 0);
        }},
    {"Codice", DBMG::MGCD},
    {"tra_Descrizione", DBMG::description},
    {"tra_DescrizioneEstesa", DBMG::long_description},
    {"tra_DescrizioneScontrino", DBMG::receipt_description},
    {"code_UnitaMisura", dump_one_unita_misura},
    {"code_CodicePrimario",
        [](JsonRow& out, const auto& article) {
            // Only an associated article has a primary code; others export an empty one, even if
            // they have a leader. CodiceCapoGruppo further down gives the leader for every kind.
            const bool is_associated = article[DBMG::kind] == DBMG::associated;
            out.dump_field_string(is_associated ? article.characters(DBMG::leader) : "");
        }},
    {"BarCode", DBMG::barcode},
    {"CodiceAlternativo", DBMG::alternative_code},
    {"CodiceQuarvel", DBMG::service_code},
    {"code_CategoriaMerceologica", DBMG::category},
    {"code_Tipologia", DBMG::typology},
    {"code_AliquotaIVA", DBMG::vat_code},
    {"Ubicazione", DBMG::location},
    {"PrezzoCatalogo", DBMG::catalogue_price},
    {"code_Fornitore", of_supplier<DBMG::Supplier::party>},
    {"ScontoFornitore", of_supplier<DBMG::Supplier::discount>},
    {"PrezzoAcquisto", of_supplier<DBMG::Supplier::price>},
    {"DataCondizioni", of_supplier<DBMG::Supplier::terms_date>},
    {"CodiceArticoloFornitore", of_supplier<DBMG::Supplier::own_code>},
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

// Holds views, so the article and the warehouse must outlive the row that is written from them.
struct ArticleInWarehouse {
    RecordView<DBMG::Stored> article;
    RecordView<TBMA::Stored> warehouse;
};
// Both quantities come from the article, so they repeat in each warehouse: with a minimum of 5 and
// two warehouses, both rows say 5.
inline constexpr std::array<ExportColumn<ArticleInWarehouse>, 4> article_in_warehouses {{
    {"code_Magazzino", of<&ArticleInWarehouse::warehouse>(TBMA::MACD)},
    {"QuantitaMinima", of<&ArticleInWarehouse::article>(DBMG::minimum_stock)},
    {"QuantitaMassima", of<&ArticleInWarehouse::article>(DBMG::maximum_stock)},
    {"code_Azienda", company_in_turn},
}};

// Plain columns such as DBMX::row read from `head`. The article is there just for its unit of
// measure, which the row of the kit doesn't supply.
struct PartOfKit {
    RecordView<DBMX::Stored> head;
    RecordView<DBMG::Stored> article;
};
inline constexpr std::array<ExportColumn<PartOfKit>, 6> article_parts {{
    {"NumeroRiga", DBMX::row},
    {"code_Articolo", DBMX::article},
    {"code_RigheUnitaMisura",
        [](JsonRow& out, const auto& part) {
            // The writer of units expects an exported article, so one is put together from the
            // part's article with the run and number of the row.
            dump_one_unita_misura(out, {part->article, part.run, part.number});
        }},
    {"Quantita", DBMX::quantity},
    {"PrezzoUnitario", DBMX::price},
    {"Sconto", DBMX::discount},
}};

static void add_parts(Export& run, JsonRows& rows, const std::vector<Record<DBMX::Stored>>& parts)
{
    constexpr int most = 100;
    for (const auto& part : parts) {
        const auto article = run.find(DBMG::by_code(part[DBMX::article]));
        // Ends the list, not just this part: if the second of three parts has no article, only the
        // first is written. The limit is tested before adding, so a kit gets at most 100 rows.
        if (!article || rows.written == most)
            return;
        rows.add(article_parts, PartOfKit {part, article});
    }
}

// Stands for descriptions in rows.
struct FreeDescription { };
inline constexpr std::array<ExportColumn<FreeDescription>, 1> free_description {{{"@numrec", count}}};

static void add_free_description(Table& table)
{
    // Only the number is written through a column. The callback adds the remaining columns first
    // and then the nested lists, in the order of `articles`.
    table.add(free_description, FreeDescription {}, [](JsonRow& out) {
        // Differs from the 0, 1 and 2 that real articles get in val_Tipo.
        constexpr int kind = 4;
        out.dump_field_bin(kind);
        for (const char* const text : {"#", "Descrizione libera", "", "", "PZ"})
            out.dump_field_string(text);
        // The number, the kind and the five texts, which end with the unit of measure. Of 71
        // columns, those at 7 to 68 are then left empty, 62 in all.
        constexpr std::size_t written = 7;
        constexpr std::size_t at_end = 2;
        for (std::size_t column = written; column < articles.size() - at_end; ++column)
            out.dump_field_empty();
        // The last two columns: null for the company and empty for the notes.
        out.dump_field_null();
        out.dump_field_empty();
        // One for the warehouses and one for the parts, so that the line has the same shape as
        // that of an article.
        out.empty_rows();
        out.empty_rows();
    });
    table.leave_out_of_index();
}

void dump_DBMG(Export& run)
{
    const auto write = [&](Table& table) {
        const auto warehouses = run.all(TBMA::by_code);
        table.each_in_turn(DBMG::by_code, [&](const auto& article) {
            // Made anew for each article, so no parts carry over from the kit before. For other
            // articles it stays empty, and so does their list of parts.
            WholeCard<DBMG::Stored, DBMX::Stored> kit;
            // Only kits cost a second read. If it fails, the article is left out altogether rather
            // than exported without its parts.
            if (article[DBMG::kind] == DBMG::kit && !table.read_whole(article[any_card::number], kit))
                return;
            table.add(articles, article, [&](JsonRow& out) {
                // The warehouses come first and the parts second, as in the names given to
                // run.table below.
                out.rows(on_lines_uncounted, [&](JsonRows& rows) {
                    for (const auto& warehouse : warehouses)
                        rows.add(article_in_warehouses, ArticleInWarehouse {article, warehouse});
                });
                out.rows(on_lines, [&](JsonRows& rows) { add_parts(run, rows, kit.rows); });
            });
        });
        add_free_description(table);
    };
    run.table({.names = {"QX_Articoli", articles,
                   {{"@QX_DatiArticoliMagazzino", {"QX_DatiArticoliMagazzino", article_in_warehouses}},
                       {"@QX_PartiArticoli", {"QX_PartiArticoli", article_parts}}}},
                  .shown = "Articoli di Magazzino",
                  .companies = Companies::shared_once,
                  .breaks = Breaks::flat},
        [&](Table& table) { table.each_turn(DBMG::code, [&] { write(table); }); });
}

}
