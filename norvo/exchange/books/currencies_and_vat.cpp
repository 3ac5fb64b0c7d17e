// Currencies with their rates, VAT rates, and the rates and reasons of fees.
#include "norvo/exchange/books/tables.h"
#include "records/TBAI.h"
#include "records/TBQA.h"
#include "records/TBQC.h"
#include "records/TBVA.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<TBVA::Stored>, 5> currencies {{
    {"@numrec", count},
    {"Codice", TBVA::VACD},
    {"Descrizione", TBVA::VADE},
    {"Abbreviazione", TBVA::symbol},
    {"Simbolo", empty},
}};

inline constexpr std::array<ExportColumn<TBVA::Stored>, 6> exchange_rates {{
    {"@numrec", count},
    {"code_ValutaDa", euro},
    {"code_ValutaA", TBVA::VACD},
    {"TassoCambio", TBVA::VAEI},
    {"Arrotondamento", TBVA::VAar},
    {"TSUltimaVariazione",
        [](JsonRow& out, const auto& rate) {
            out.dump_field_datetime(rate[TBVA::VAdt], static_cast<Milliseconds>(rate[TBVA::VAor]));
        }},
}};

void dump_TBVA(Export& run)
{
    run.table({.names = {"QX_Valute", currencies},
                  .shown = "Valute",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBVA::by_code, currencies); });
    run.table({.names = {"QX_TassiCambio", exchange_rates},
                  .shown = "Tassi di Cambio",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBVA::by_code, exchange_rates); });
}

inline constexpr std::array<ExportColumn<TBAI::Stored>, 9> vat_rates {{
    {"@numrec", count},
    {"Codice", TBAI::AICD},
    {"tra_Descrizione", TBAI::AIDE},
    {"PercentualeIVA", TBAI::rate},
    {"PercentualeIndetraibile", TBAI::undeductible},
    {"val_RiferimentoElencoIVA",
        [](JsonRow& out, const auto& rate) { out.dump_field_bin(rate[TBAI::AIel] - 1); }},
    {"val_RichiedeInvCont", TBAI::reverse_charge},
    {"RiferimentoNormativo", TBAI::AIrn},
    {"@notes", notes},
}};

void dump_TBAI(Export& run)
{
    run.table({.names = {"QX_AliquoteIVA", vat_rates},
                  .shown = "Aliquote IVA",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBAI::by_code, vat_rates); });
}

inline constexpr std::array<ExportColumn<TBQA::Stored>, 5> fee_rates {{
    {"@numrec", count},
    {"Codice", TBQA::QACD},
    {"tra_Descrizione", TBQA::QADE},
    {"PercentualeAliquota", TBQA::QAal},
    {"@notes", notes},
}};

void dump_TBQA(Export& run)
{
    run.table({.names = {"QX_AliquoteCompensiTerzi", fee_rates},
                  .shown = "Aliquote compensi a terzi",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBQA::by_code, fee_rates); });
}

inline constexpr std::array<ExportColumn<TBQC::Stored>, 14> fee_reasons {{
    {"@numrec", count},
    {"Codice", TBQC::QCCD},
    {"tra_Descrizione", TBQC::QCDE},
    {"SiglaFiscale", TBQC::QCsf},
    {"val_TipoQuadro", less_one(TBQC::QCqu)},
    {"CodiceTributo", TBQC::QCtr},
    {"code_AliquotaCompensiTerzi", TBQC::QCal},
    {"CodiceGruppoTributo", TBQC::QCgt},
    {"PercentualeImponibile", TBQC::QCim},
    {"val_GestioneINPS", TBQC::QCGI},
    {"PercImponibileINPS", TBQC::QCii},
    {"PercContributoINPS", TBQC::QCPI},
    {"PercContributoINPSCaricoPerc", TBQC::QCPP},
    {"@notes", notes},
}};

void dump_TBQC(Export& run)
{
    run.table({.names = {"QX_CausaliCompensiTerzi", fee_reasons},
                  .shown = "Causali compensi a terzi",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBQC::by_code, fee_reasons); });
}

}
