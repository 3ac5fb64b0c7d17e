// The companies, each with its site, its activities and its fiscal years.
#include "norvo/exchange/books/tables.h"
#include "norvo/session/company_records.h"
#include "records/TBUT.h"

namespace norvo::books {

static void own_code(JsonRow& out, const Exported<TBUT::Stored>& company)
{
    out.dump_field_string(get_code_azienda(company.source));
}

inline constexpr std::array<ExportColumn<TBUT::Stored>, 37> companies {{
    {"@numrec", count},
    {"Codice", own_code},
    {"RagioneSociale", TBUT::UTDE},
    {"Indirizzo", TBUT::UTin},
    {"Localita", TBUT::UTlo},
    {"CAP", TBUT::UTcp},
    {"Provincia", TBUT::UTpr},
    {"val_Nazione", constant<107>},
    {"val_CodiceISO", constant<12>},
    {"val_PersonaFisica", TBUT::UTPF},
    {"PartitaIVA", TBUT::UTpi},
    {"CodiceFiscale", TBUT::UTcf},
    {"Cognome", TBUT::UTCG},
    {"Nome", TBUT::UTNM},
    {"DataNascita", TBUT::UTDN},
    {"val_Sesso", yes(TBUT::UTSE)},
    {"ComuneNascita", TBUT::UTCN},
    {"ProvinciaNascita", TBUT::UTPN},
    {"val_TipoLiquidazione", yes(TBUT::UTli)},
    {"RagioneSocialeDest", two_lines(TBUT::UTD1, TBUT::UTD2)},
    {"IndirizzoDest", TBUT::UTID},
    {"LocalitaDest", TBUT::UTLD},
    {"CAPDest", TBUT::UTCD},
    {"ProvinciaDest", TBUT::UTPD},
    {"Email", TBUT::UTem},
    {"SitoWeb", TBUT::UTwb},
    {"val_AttivitaIVA", TBUT::UTAI},
    {"Telefono", TBUT::UTte},
    {"Fax", TBUT::UTfx},
    {"val_RegimeFiscale", less_one(TBUT::UTrg)},
    {"val_StatoLiquidazione", TBUT::UTsl},
    {"val_TipoSocieta", less_one(TBUT::UTts)},
    {"val_SocioUnico", TBUT::UTsu},
    {"CapitaleSociale", TBUT::UTcs},
    {"ProvinciaREA", TBUT::UTra},
    {"REA", TBUT::UTre},
    {"val_CodiceISO", eu_country(TBUT::UTci)},
}};

void dump_TBUT(Export& run)
{
    run.table({.names = {"QX_Aziende", companies},
                  .shown = "Aziende",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBUT::by_code, companies); });
}

inline constexpr std::array<ExportColumn<TBUT::Stored>, 12> sites {{
    {"@numrec", count},
    {"Codice", own_code},
    {"code_Azienda", own_code},
    {"val_TipoSede", constant<0>},
    {"val_DestinazioneMerce", constant<0>},
    {"Denominazione", TBUT::UTDE},
    {"Indirizzo", TBUT::UTin},
    {"Localita", TBUT::UTlo},
    {"CAP", TBUT::UTcp},
    {"Provincia", TBUT::UTpr},
    {"Telefono", TBUT::UTte},
    {"Email", TBUT::UTem},
}};

void dump_SEDI(Export& run)
{
    run.table(
        {.names = {"QX_Sedi", sites}, .shown = "Sedi", .companies = Companies::together, .files = Files::one},
        [](Table& table) { table.each_record(TBUT::by_code, sites); });
}

// ---- Activities

// The first is there even without a code; the others only where the company has several.
static bool has_activity(const RecordView<TBUT::Stored>& company, std::size_t n)
{
    return n == 0 || (company[TBUT::UTAI] && !company.blank(TBUT::UTC.at(n)));
}

static int activities_before(const RecordView<TBUT::Stored>& company, std::size_t n)
{
    int before = 0;
    for (std::size_t i = 0; i < n; ++i)
        before += has_activity(company, i);
    return before;
}

inline constexpr std::array<ExportColumn<Nth<TBUT::Stored>>, 7> activities {{
    {"@numrec", count},
    {"NumeroInterno", count},
    {"code_Azienda",
        [](JsonRow& out, const auto& from) { out.dump_field_string(get_code_azienda(from->record)); }},
    {"CodiceAttivita", nth<TBUT::UTC>},
    {"Descrizione", nth<TBUT::UTA>},
    {"PercProRata", nth<TBUT::UTR>},
    {"NumeroRiga",
        [](JsonRow& out, const auto& from) {
            out.dump_field_bin(activities_before(from->record, from->n) + 1);
        }},
}};

void dump_ATTIVITA(Export& run)
{
    run.table({.names = {"QX_Attivita", activities},
                  .shown = "Attività",
                  .companies = Companies::together,
                  .files = Files::one},
        [&](Table& table) {
            table.each_record(TBUT::by_code, [&](const RecordView<TBUT::Stored>& company) {
                for (std::size_t n = 0; n < TBUT::UTC.size(); ++n) {
                    if (!has_activity(company, n))
                        continue;
                    table.add(activities, Nth<TBUT::Stored> {company, n});
                    run.gathered.activities.add(
                        key_of(get_code_azienda(company), company.characters(TBUT::UTC.at(n))),
                        {table.number()});
                }
            });
        });
}

// ---- Fiscal years

namespace {

struct FiscalYear {
    std::string code;
    std::string previous;  // empty: none that is still open
    DayNumber from;
    DayNumber to;
    std::int32_t adds_previous_balances;

    std::string days() const
    {
        constexpr int form = date_form::separators | date_form::full_year;
        return date_text(from, form) + '-' + date_text(to, form);
    }
};

}

static constexpr std::array<ExportColumn<FiscalYear>, 8> fiscal_years {{
    {"@numrec", count},
    {"Codice", value<&FiscalYear::code>},
    {"DataInizio", value<&FiscalYear::from>},
    {"DataFine", value<&FiscalYear::to>},
    {"tra_Descrizione", [](JsonRow& out, const auto& year) { out.dump_field_string(year->days()); }},
    {"code_EsercizioPrecedente",
        [](JsonRow& out, const auto& year) {
            if (year->previous.empty())
                out.dump_field_null();
            else
                out.dump_field_string(year->previous);
        }},
    {"AddSaldoPrec", value<&FiscalYear::adds_previous_balances>},
    {"code_Azienda", company},
}};

void dump_TBES(Export& run)
{
    run.table({.names = {"QX_Esercizi", fiscal_years},
                  .shown = "Esercizi",
                  .files = Files::one_a_turn,
                  .stops = Stops::after_table},
        [&](Table& table) {
            table.each_turn(0, [&] {
                const auto company = company_record();
                FiscalYears& years = run.gathered.fiscal_years.at(run.company());
                std::string previous;
                if (company_status()[SYST::previous_year_open]) {
                    years.previous = 1;
                    previous = run.code_esercizio(Year::previous);
                    table.add(
                        fiscal_years, FiscalYear {previous, {}, company[TBUT::UTIP], company[TBUT::UTFP], 0});
                }
                years.current = years.previous + 1;
                table.add(fiscal_years,
                    FiscalYear {run.code_esercizio(Year::current), previous, company[TBUT::UTIC],
                        company[TBUT::UTFC], company_status()[SYST::adds_previous_balances]});
            });
        });
}

}
