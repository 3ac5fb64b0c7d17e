// Framework agreements, bills, commissions, agents and zones.
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBEF.h"
#include "records/DBPR.h"
#include "records/DBRQ.h"
#include "records/TBZO.h"

namespace norvo::books {

// Turns five archives into tables for the receiver, each described by a list of columns that pairs
// the receiver's name with a stored field, a fixed value or a small function that writes the
// value. A dump function passes its list to run.table for the names and again to the table for the
// values, so a change to a list reaches both. Agreements and bills have a second list for the rows
// nested under "@rows": those of agreements are records of DBRQ, those of bills are places inside
// the bill itself.
inline constexpr std::array<ExportColumn<DBAC::Stored>, 12> agreements {{
    {"@numrec", count},
    {"Codice", DBAC::ACCD},
    {"Descrizione", DBAC::ACDE},
    {"code_Cliente", DBAC::ACcl},
    {"code_Fornitore", DBAC::ACfo},
    {"DataInizioValidita", DBAC::ACda},
    {"DataFineValidita", DBAC::ACal},
    {"RiferimentoFornitore", DBAC::ACri},
    {"Gruppo", DBAC::ACgr},
    {"code_Valuta", euro},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBRQ::Stored>, 7> agreement_rows {{
    {"NumeroRiga", DBRQ::row},
    {"code_Articolo", DBRQ::article},
    {"Quantita", DBRQ::quantity},
    {"PrezzoAcquisto", DBRQ::purchase_price},
    {"ScontoAcquisto", DBRQ::purchase_discount},
    {"PrezzoVendita", DBRQ::sale_price},
    {"ScontoVendita", DBRQ::sale_discount},
}};

void dump_DBAC(Export& run)
{
    // The row list goes in twice, for the names under "@rows" and as the last argument of
    // each_card. Both must be the same list, or values would stand under the wrong names.
    run.table(
        {.names = {"QX_AccordiQuadro", agreements, {{"@rows", {"QX_RigheAccordiQuadro", agreement_rows}}}},
            .shown = "Accordi Quadro"},
        [](Table& table) { table.each_card(DBAC::by_code, agreements, agreement_rows); });
}

inline constexpr std::array<ExportColumn<DBEF::Stored>, 17> bills {{
    {"@numrec", count},
    {"NumeroInterno", DBEF::number},
    {"StatoEffetto", DBEF::state},
    {"DataScadenza", DBEF::due},
    {"code_Cliente", DBEF::party},
    {"code_Banca", DBEF::bank},
    {"code_BancaAzienda", DBEF::our_bank},
    {"NumeroAssegnazone", DBEF::list_number},
    {"DataAssegnazione", DBEF::list_date},
    {"val_TipoEffetto", less_one(DBEF::kind)},
    {"val_TipoPresentazione", less_one(DBEF::presentation)},
    {"Importo", DBEF::amount},
    {"DataDisponibilita", DBEF::available_on},
    {"DataRegistrazionePN", DBEF::registered_on},
    {"RifTracciabilita", DBEF::traceability},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// The row number is written by count, since a document in a bill has no stored row field here, as
// agreement rows have in DBRQ::row.
inline constexpr std::array<ExportColumn<DBEF::Document::Stored>, 5> bill_rows {{
    {"NumeroRiga", count},
    {"NumeroFattura", DBEF::Document::reference},
    {"DataFattura", DBEF::Document::date},
    {"TotaleFattura", DBEF::Document::total},
    {"ImportoScadenza", DBEF::Document::instalment},
}};

void dump_DBEF(Export& run)
{
    // A place in the bill counts as used when it has a reference or an instalment. One with an
    // instalment but no reference is still exported; one with just a date or a total is not.
    const auto pays_an_invoice = [](const auto& document) {
        return !document.blank(DBEF::Document::reference) || !document.blank(DBEF::Document::instalment);
    };
    // The callback holds pays_an_invoice by reference, so it has to run before dump_DBEF returns.
    run.table(
        {.names = {"QX_Effetti", bills, {{"@rows", {"QX_RigheEffetti", bill_rows}}}}, .shown = "Effetti"},
        [&](Table& table) {
            table.each_record(DBEF::by_number, [&](const auto& bill) {
                table.add(bills, bill, [&](JsonRow& out) {
                    out.rows(on_lines, [&](JsonRows& rows) {
                        // Goes through all places and skips unused ones instead of stopping at the
                        // first. With places 1 and 3 filled and 2 blank, two rows are written.
                        for (const auto& place : DBEF::document)
                            if (const auto document = bill[place]; pays_an_invoice(document))
                                rows.add(bill_rows, document);
                    });
                });
            });
        });
}

static void whole_commission(JsonRow& out, const Exported<DBPR::Stored>& from)
{
    out.dump_field_fixed(from[DBPR::fixed_amount].euro + from[DBPR::variable_amount].euro);
}

// The last columns tell one story and must change together: 100 percent matured, the item closed,
// the whole commission both matured and paid, and so 0 left to pay. None of this is read from the
// record.
inline constexpr std::array<ExportColumn<DBPR::Stored>, 28> commissions {{
    {"@numrec", count},
    {"NumeroInterno", DBPR::number},
    {"code_Agente", DBPR::agent},
    {"Anno", DBPR::year},
    {"NumeroDocumento", DBPR::document},
    {"DataDocumento", DBPR::date},
    {"code_Articolo", article_of_row<DBPR::article>},
    {"DescrizioneRiga", DBPR::description},
    {"Quantita", DBPR::quantity},
    {"PrezzoUnitario", DBPR::price},
    {"Sconto", DBPR::discount},
    {"PercProvvFisse", DBPR::fixed_percentage},
    {"PercProvvVariabili", DBPR::variable_percentage},
    {"code_Cliente", DBPR::customer},
    {"code_CausaleMagazzino", DBPR::causal},
    {"ScontoGlobale", DBPR::document_discount},
    {"ValoreUnitario", DBPR::net_price},
    {"ValoreProvvFisse", DBPR::fixed_amount},
    {"ValoreProvvVariabili", DBPR::variable_amount},
    {"code_SottocontoVendita", DBPR::account},
    {"val_Stato", constant<1>},
    {"PercentualeMaturata", constant<100>},
    {"val_PartitaChiusa", constant<1>},
    {"ImportoProvvMaturato", whole_commission},
    {"ImportoProvvCorrisposto", whole_commission},
    {"ImportoProvvDaPagare", [](JsonRow& out, const auto&) { out.dump_field_fixed(0); }},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_DBPR(Export& run)
{
    run.table({.names = {"QX_Provvigioni", commissions}, .shown = "Provvigioni"},
        [](Table& table) { table.each_record(DBPR::by_number, commissions); });
}

// Codice is the agent's own code, while code_Agente names the superior. The values for nation and
// ISO code are the same for every agent, whatever the record holds.
inline constexpr std::array<ExportColumn<DBAG::Stored>, 22> agents {{
    {"@numrec", count},
    {"Codice", DBAG::agent},
    {"RagioneSociale", two_lines(DBAG::name, DBAG::AGDX)},
    {"Indirizzo", DBAG::AGIN},
    {"Localita", DBAG::AGLO},
    {"CAP", DBAG::AGCA},
    {"Provincia", DBAG::AGPR},
    {"val_Nazione", constant<107>},
    {"PartitaIVA", DBAG::AGPI},
    {"val_CodiceISO", constant<12>},
    {"CodiceFiscale", DBAG::AGCF},
    {"LuogoNascita", DBAG::birthplace},
    {"DataNascita", DBAG::birthday},
    {"val_TipoAgente", DBAG::sole_mandate},
    {"val_Dipendenti", DBAG::has_employees},
    {"PosizioneEnasarco", DBAG::pension_position},
    {"code_CategoriaProvvigionale", DBAG::commission_category},
    {"PercentualeProvvigioni", DBAG::commission},
    {"code_Agente", DBAG::superior},
    {"Livello", DBAG::level},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_DBAG(Export& run)
{
    run.table({.names = {"QX_Agenti", agents},
                  .shown = "Agenti",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(DBAG::by_code, agents); });
}

// code_Agente refers to an agent by code, so it has to match what the agents table writes as
// Codice.
inline constexpr std::array<ExportColumn<TBZO::Stored>, 6> zones {{
    {"@numrec", count},
    {"Codice", TBZO::ZOCD},
    {"Descrizione", TBZO::ZODE},
    {"code_Agente", TBZO::ZOag},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBZO(Export& run)
{
    run.table({.names = {"QX_Zone", zones},
                  .shown = "Zone",
                  .companies = Companies::shared_once,
                  .files = Files::one_a_turn},
        [](Table& table) { table.each_record(TBZO::by_code, zones); });
}

}
