// Account groups, cost centres, jobs, groups of customers and suppliers, and the chart of accounts.
#include "norvo/exchange/books/tables.h"
#include "records/DBSK.h"
#include "records/TBCO.h"
#include "records/TBCR.h"
#include "records/TBMM.h"
#include "records/TBRG.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<TBCO::Stored>, 5> account_groups {{
    {"@numrec", count},
    {"Codice", TBCO::GCCD},
    {"tra_Descrizione", TBCO::GCDE},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBCO(Export& run)
{
    run.table({.names = {"QX_RaggruppamentoConti", account_groups},
                  .shown = "Raggruppamento Conti",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBCO::by_code, account_groups); });
}

inline constexpr std::array<ExportColumn<TBCR::Stored>, 10> cost_centres {{
    {"@numrec", count},
    {"Codice", TBCR::CRCD},
    {"tra_Descrizione", TBCR::CRDE},
    {"val_TipoCosto", less_one(TBCR::CRti)},
    {"QuotaPartecipazione", TBCR::CRqu},
    {"val_TipoProprieta", less_one(TBCR::CRpr)},
    {"DescrizioneAgg", TBCR::CRda},
    {"Note", TBCR::CRno},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBCR(Export& run)
{
    run.table(
        {.names = {"QX_CentriCosto", cost_centres}, .shown = "Centri di costo", .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBCR::by_code, cost_centres); });
}

inline constexpr std::array<ExportColumn<TBMM::Stored>, 6> jobs {{
    {"@numrec", count},
    {"Codice", TBMM::MMCD},
    {"tra_Descrizione", TBMM::MMDE},
    {"Note", TBMM::MMno},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBMM(Export& run)
{
    run.table({.names = {"QX_Commesse", jobs}, .shown = "Commesse", .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBMM::by_code, jobs); });
}

inline constexpr std::array<ExportColumn<TBRG::Stored>, 7> party_groups {{
    {"@numrec", count},
    {"Codice", TBRG::CGCD},
    {"tra_Descrizione", TBRG::CGDE},
    {"val_TipoGruppo", yes(TBRG::CGti)},
    {"code_GruppoClienteFornitore",
        [](JsonRow& out, const auto& group) {
            constexpr std::int32_t subgroup = 2;
            if (group[TBRG::CGti] == subgroup)
                out.dump_field_string(group.characters(TBRG::CGCD).substr(0, 2));
            else
                out.dump_field_null();
        }},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBRG(Export& run)
{
    run.table({.names = {"QX_GruppiClientiFornitori", party_groups},
                  .shown = "Raggruppamento Clienti-Fornitori",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBRG::by_code, party_groups); });
}

inline constexpr std::array<ExportColumn<DBSK::Stored>, 13> accounts {{
    {"@numrec", count},
    {"Codice", DBSK::code_of_account},
    {"tra_Descrizione", DBSK::description},
    {"val_TipoScheda", less_one(DBSK::level)},
    {"val_TipoMastro", less_one(DBSK::kind)},
    {"val_TipoMovimentazione", less_one(DBSK::movement)},
    {"code_RaggruppamentoConti", DBSK::grouping},
    {"val_ModificaCespiti", DBSK::of_assets},
    {"code_RaggruppamentoCEE", DBSK::layout_line},
    {"code_RaggruppamentoCEEAlt", DBSK::other_layout_line},
    {"code_RipartizioneCentriCosto", DBSK::distribution},
    {"code_Azienda", company},
    {"@notes", notes},
}};

struct YearBalance {
    rules::Dec balance;
    std::string year;  // code_esercizio()
};
inline constexpr std::array<ExportColumn<YearBalance>, 3> account_balances {{
    {"SaldoEsPreCEE", value<&YearBalance::balance>},
    {"code_Esercizio", value<&YearBalance::year>},
    {"code_Azienda", company},
}};

}
