// Account groups, cost centres, jobs, groups of customers and suppliers, and the chart of accounts.
#include "common/ledger.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/session/company_records.h"
#include "norvo/session/sharing.h"
#include "records/DBSK.h"
#include "records/TBCO.h"
#include "records/TBCR.h"
#include "records/TBMM.h"
#include "records/TBRG.h"

namespace norvo::books {

// The size is part of the type, here and in the tables below. A column added without raising it
// doesn't compile, and one removed without lowering it leaves an empty entry at the end.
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
    // `companies` isn't set, so its default applies, unlike for the account groups, which are
    // marked as shared.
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
            // Only a subgroup has a group above it, and the first two characters of its code name
            // that group: "0312" goes out with "03". Any other group gets null, so that the column
            // is there in each row.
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

// The balances aren't among these columns: dump_DBSK adds them to each account as rows of their
// own.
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

// Holds its texts by value, because the rows of a shared chart are gathered company by company and
// written out only later.
struct YearBalance {
    rules::Dec balance;
    std::string year;     // code_esercizio()
    std::string company;  // its code, also in a chart that companies share
};
inline constexpr std::array<ExportColumn<YearBalance>, 3> account_balances {{
    {"SaldoEsPreCEE", value<&YearBalance::balance>},
    {"code_Esercizio", value<&YearBalance::year>},
    {"code_Azienda", value<&YearBalance::company>},
}};

// The balances of each company stand by themselves, and the index leaves them out.
static constexpr RowsForm first_company {
    "\n\t\t\t\t[ ", "\n\t\t\t\t\t[ ", " ],", " ]", "", ",\n", "\n\t\t\t\t]\n", Counts::nothing};
// Differs from `first_company` in its opening text alone, which is empty, so that the rows of
// several companies run on in one list. The other parts are taken from there and change along with
// it.
static constexpr RowsForm next_company {"", first_company.row, first_company.between,
    first_company.after_last, "", first_company.another, first_company.no_more, Counts::nothing};

static std::vector<YearBalance> balances_of(const Export& run, const RecordView<DBSK::Stored>& account)
{
    // The codes of the year and of the company come from `run` as it stands, so this has to be
    // called while the company in question is the open one.
    const auto in = [&](Year year) {
        return YearBalance {balance_a_year_before(account, year == Year::previous), run.code_esercizio(year),
            run.company_code()};
    };
    std::vector<YearBalance> balances {in(Year::current)};
    // The current year always gives a row; the one before gives a second only while it is still
    // open.
    if (company_status()[SYST::previous_year_open])
        balances.push_back(in(Year::previous));
    return balances;
}

using BalancesByAccount = std::map<std::string, std::vector<std::vector<YearBalance>>, std::less<>>;

// Of a chart that companies share, each has its own.
static BalancesByAccount balances_of_sharing(Export& run)
{
    BalancesByAccount balances;
    run.in_each_company([&] {
        // A company that keeps this chart in archives of its own has no part in the shared one, so
        // its balances must not be mixed in. For the others each sub-account gets one more list
        // per company, in the order in which the companies are visited.
        if (!xx_is_separate_db(DBSK::code, company_status()[SYST::separate_archives]))
            for (const auto& account : run.all(DBSK::by_code))
                if (account[DBSK::level] == lskl::sub_account)
                    balances[std::string(account.characters(DBSK::code_of_account))].push_back(
                        balances_of(run, account));
    });
    return balances;
}

void dump_DBSK(Export& run)
{
    run.table({.names = {"QX_SchedeContabili", accounts,
                   {{"@QX_ProgressiviSchedeCont", {"QX_ProgressiviSchedeCont", account_balances}}}},
                  .shown = "Schede Contabili",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn,
                  .breaks = Breaks::flat},
        [&](Table& table) {
            // Gathered once, ahead of the walk, because it reads the chart in company after
            // company; inside the walk an account then needs only a look-up.
            const BalancesByAccount shared = balances_of_sharing(run);
            const auto balances_by_company
                = [&](const auto& account) -> std::vector<std::vector<YearBalance>> {
                // A chart that isn't shared belongs to the company at hand, so there is a single
                // list, worked out on the spot.
                if (!run.is_shared())
                    return {balances_of(run, account)};
                const auto found = shared.find(account.characters(DBSK::code_of_account));
                // An account that no company reported gets one empty list and not none: the loop
                // below then still runs once and rows() is called for it.
                return found == shared.end() ? std::vector<std::vector<YearBalance>>(1) : found->second;
            };
            table.each_record(DBSK::by_code, [&](const auto& account) {
                table.add(accounts, account, [&](JsonRow& out) {
                    // Balances are gathered for sub-accounts only, so the levels above them go out
                    // with an empty list.
                    if (account[DBSK::level] != lskl::sub_account)
                        return out.empty_rows();
                    // The pointer moves on after its first use and stays there: three companies
                    // are written with `first_company`, `next_company` and `next_company`.
                    const RowsForm* form = &first_company;
                    for (const auto& balances : balances_by_company(account))
                        out.rows(account_balances, balances, *std::exchange(form, &next_company));
                });
            });
        });
}

}
