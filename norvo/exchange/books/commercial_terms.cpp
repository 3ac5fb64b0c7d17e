// Discounts, carriers, terms of delivery and payment, commission categories, document types.
#include "norvo/exchange/books/tables.h"
#include "norvo/session/company_records.h"
#include "records/TBCP.h"
#include "records/TBPG.h"
#include "records/TBSC.h"
#include "records/TBTC.h"
#include "records/TBTD.h"
#include "records/TBVE.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<TBSC::Stored>, 4> discounts {{
    {"@numrec", count},
    {"Codice", TBSC::SCCD},
    {"Descrizione", TBSC::SCSC},
    {"@notes", notes},
}};

void dump_TBSC(Export& run)
{
    run.table({.names = {"QX_Sconti", discounts},
                  .shown = "Sconti",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBSC::by_code, discounts); });
}

inline constexpr std::array<ExportColumn<TBVE::Stored>, 16> carriers {{
    {"@numrec", count},
    {"Codice", TBVE::VECD},
    {"Descrizione", TBVE::VEDE},
    {"Telefono", TBVE::VEte},
    {"Fax", TBVE::VEfx},
    {"Note", TBVE::VEno},
    {"Indirizzo", TBVE::VEin},
    {"Localita", TBVE::VElo},
    {"CAP", TBVE::VEcp},
    {"Provincia", TBVE::VEpr},
    {"val_Nazione", constant<107>},
    {"val_CodiceISO", constant<12>},
    {"PartitaIVA", TBVE::VEpi},
    {"CodiceFiscale", TBVE::VEcf},
    {"NumIscrizioneAlbo", TBVE::VEal},
    {"@notes", notes},
}};

void dump_TBVE(Export& run)
{
    run.table({.names = {"QX_Vettori", carriers},
                  .shown = "Vettori",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBVE::by_code, carriers); });
}

inline constexpr std::array<ExportColumn<TBTC::Stored>, 6> delivery_terms {{
    {"@numrec", count},
    {"Codice", TBTC::TCCD},
    {"Descrizione", TBTC::TCDE},
    {"DescrizioneEstesa", TBTC::TCes},
    {"val_CodiceIncoterm", less_one(TBTC::TCin)},
    {"@notes", notes},
}};

void dump_TBTC(Export& run)
{
    run.table({.names = {"QX_CondizioniConsegna", delivery_terms},
                  .shown = "Condizioni di consegna",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBTC::by_code, delivery_terms); });
}

// How the receiver splits instalments, VAT and taxable, by our way to calculate them.
struct SplitOfTerms {
    int instalments = 0;
    int vat = 0;
    int taxable = 0;
};

static SplitOfTerms split_of(const Exported<TBPG::Stored>& terms)
{
    static constexpr SplitOfTerms by_way[]
        = {{}, {}, {1, 0, 0}, {1, 1, 0}, {1, 0, 1}, {1, 1, 1}, {1, 0, 2}, {1, 1, 2}, {2, 1, 2}};
    const auto way = static_cast<std::size_t>(terms[TBPG::CPca]);
    return way < std::size(by_way) ? by_way[way] : SplitOfTerms {};
}

template <const Number<TBPG::Stored>& month>
static void excluded_month(JsonRow& out, const Exported<TBPG::Stored>& terms)
{
    constexpr std::int32_t none = 13;
    out.dump_field_bin(terms[month] == none ? 0 : terms[month]);
}

inline constexpr std::array<ExportColumn<TBPG::Stored>, 17> payment_terms {{
    {"@numrec", count},
    {"Codice", TBPG::CPCD},
    {"tra_Descrizione", TBPG::CPDE},
    {"val_TipologiaPagamento",
        [](JsonRow& out, const auto& terms) {
            constexpr int unknown = 4;
            out.dump_field_bin(terms[TBPG::CPtp] > 0 ? terms[TBPG::CPtp] - 1 : unknown);
        }},
    {"NumeroRate", TBPG::CPnr},
    {"val_TipologiaScadenza", less_one(TBPG::CPTI)},
    {"val_TipologiaGiornoFisso", less_one(TBPG::CPTG)},
    {"GiornoFisso", TBPG::CPGF},
    {"val_Mese1", excluded_month<TBPG::CPm1>},
    {"val_Mese2", excluded_month<TBPG::CPm2>},
    {"Sconto", TBPG::CPSC},
    {"Intervallo", TBPG::CPI2},
    {"PrimaRata", TBPG::CPI1},
    {"val_TipologiaCalcoloRate",
        [](JsonRow& out, const auto& terms) { out.dump_field_bin(split_of(terms).instalments); }},
    {"val_RipartizioneIVA", [](JsonRow& out, const auto& terms) { out.dump_field_bin(split_of(terms).vat); }},
    {"RipartizioniImponibile",
        [](JsonRow& out, const auto& terms) { out.dump_field_bin(split_of(terms).taxable); }},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<Nth<TBPG::Stored>>, 3> payment_term_rows {{
    {"NumeroRiga", count},
    {"Intervallo", nth<TBPG::CPI>},
    {"PercImporto", nth<TBPG::CPQ>},
}};

static std::vector<Nth<TBPG::Stored>> instalments_of(const RecordView<TBPG::Stored>& terms)
{
    constexpr std::int32_t by_single_instalments = 2;
    constexpr std::int32_t first_way_with_instalments = 6;
    constexpr std::int32_t last_way = 8;
    std::vector<Nth<TBPG::Stored>> instalments;
    const std::int32_t way = terms[TBPG::CPca];
    if (terms[TBPG::CPTI] != by_single_instalments && (way < first_way_with_instalments || way > last_way))
        return instalments;
    for (std::size_t n = 0; n < TBPG::CPI.size(); ++n) {
        if (terms.blank(TBPG::CPI.at(n)) && terms.blank(TBPG::CPQ.at(n)))
            break;
        instalments.push_back({terms, n});
    }
    return instalments;
}

void dump_TBPG(Export& run)
{
    run.table({.names = {"QX_CondizioniPagamento", payment_terms,
                   {{"@rows", {"QX_RigheCondizioniPagamento", payment_term_rows}}}},
                  .shown = "Condizioni di pagamento",
                  .companies = Companies::together},
        [](Table& table) {
            table.each_record(TBPG::by_code, [&](const auto& terms) {
                table.add(payment_terms, terms,
                    [&](JsonRow& out) { out.rows(payment_term_rows, instalments_of(terms)); });
            });
        });
}

inline constexpr std::array<ExportColumn<TBCP::Stored>, 12> commission_categories {{
    {"@numrec", count},
    {"Codice", TBCP::PVCD},
    {"tra_Descrizione", TBCP::PVDE},
    {"ProvvigioneBase", TBCP::PVba},
    {"Ricarico", TBCP::PVri},
    {"ScontoMassimo", TBCP::PVsm},
    {"RicaricoMinimo", TBCP::PVr1},
    {"RicaricoMassimo", TBCP::PVr2},
    {"ProvvigioneMinima", TBCP::PVp1},
    {"ProvvigioneMassima", TBCP::PVp2},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<Nth<TBCP::Stored>>, 3> commission_rows {{
    {"NumeroRiga", count},
    {"Sconto", nth<TBCP::PVS>},
    {"Provvigione", nth<TBCP::PVP>},
}};

void dump_TBCP(Export& run)
{
    run.table({.names = {"QX_CategorieProvvigionali", commission_categories,
                   {{"@rows", {"QX_RigheCatProvvigionali", commission_rows}}}},
                  .shown = "Categorie Provvigionali",
                  .companies = Companies::shared_once},
        [](Table& table) {
            table.each_record(TBCP::by_code, [&](const RecordView<TBCP::Stored>& category) {
                table.add(commission_categories, category, [&](JsonRow& out) {
                    out.rows(on_lines, [&](JsonRows& rows) {
                        for (std::size_t n = 0; n < TBCP::PVS.size(); ++n)
                            if (!category.blank(TBCP::PVS.at(n)))
                                rows.add(commission_rows, Nth<TBCP::Stored> {category, n});
                    });
                });
            });
        });
}

inline constexpr std::array<ExportColumn<TBTD::Stored>, 11> document_types {{
    {"@numrec", count},
    {"Codice", TBTD::TDCD},
    {"tra_Descrizione", TBTD::TDDE},
    {"Suffisso", TBTD::TDsu},
    {"val_TipoDocumento", [](JsonRow& out, const auto& type) { out.dump_field_bin(type[TBTD::TDTI] - 1); }},
    {"NumeroStampante", TBTD::TDst},
    {"NumeroCopie", TBTD::TDNC},
    {"code_CausaleMagazzino", TBTD::TDCM},
    {"code_CausaleContabile", TBTD::TDCC},
    {"code_Azienda", company},
    {"@notes", notes},
}};

struct NumbersOfYear {
    std::int32_t last_number;
    DayNumber last_date;
    std::string year;  // code_esercizio()
};
inline constexpr std::array<ExportColumn<NumbersOfYear>, 4> document_type_rows {{
    {"NumeroRiga", count},
    {"UltimoNumConfermato", value<&NumbersOfYear::last_number>},
    {"DataUltimoDocConfermato", value<&NumbersOfYear::last_date>},
    {"code_Esercizio", value<&NumbersOfYear::year>},
}};

// The numbers stand closer together than other rows, and the index leaves them out.
static constexpr RowsForm numbers_form {
    "[\n", "\t\t\t\t[ ", "],\n", "]\n", "\t\t\t] ", "", "", Counts::nothing};

void dump_TBTD(Export& run)
{
    run.table({.names = {"QX_TipologieDocumenti", document_types,
                   {{"@rows", {"QX_RigheTipologieDocumenti", document_type_rows}}}},
                  .shown = "Tipologie Documenti",
                  .files = Files::one_a_turn,
                  .breaks = Breaks::flat},
        [&](Table& table) {
            table.each_record(TBTD::by_code, [&](const auto& type) {
                std::vector<NumbersOfYear> years {
                    {type[TBTD::TDu1], type[TBTD::TDd1], run.code_esercizio(Year::current)}};
                if (company_status()[SYST::previous_year_open])
                    years.push_back({type[TBTD::TDu2], type[TBTD::TDd2], run.code_esercizio(Year::previous)});
                table.add(document_types, type,
                    [&](JsonRow& out) { out.rows(document_type_rows, years, numbers_form); });
            });
        });
}

}
