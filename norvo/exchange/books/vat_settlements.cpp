// VAT settlements, deferred VAT with its collections, and VAT returns.
#include "common/ledger.h"
#include "norvo/exchange/books/shared_rows.h"
#include "norvo/exchange/books/tables.h"
#include "records/DBFD.h"
#include "records/DBRD.h"
#include "records/TBDP.h"
#include "records/TBIC.h"
#include "records/TBLQ.h"
#include "records/TBPI.h"

namespace norvo::books {

// The heads of the settlements. Nearly all columns are stored fields; the VAT that has become due
// is the one that is added up here.
inline constexpr std::array<ExportColumn<TBLQ::Stored>, 37> vat_settlements {{
    {"@numrec", count},
    {"NumeroInterno", TBLQ::number},
    {"tra_Descrizione", TBLQ::description},
    {"DaData", TBLQ::from},
    {"AData", TBLQ::to},
    {"AnnoIVA", TBLQ::year},
    {"NumeroProgressivo", TBLQ::progressive},
    {"IVAEsigibile",
        [](JsonRow& out, const auto& settlement) {
            // Split VAT is stored apart from the rest but counts as due: 1000,00 and 200,00 give
            // 1200,00. It is written once more by itself in "IVAScissionePagamenti".
            out.dump_field_fixed(settlement[TBLQ::owed] + settlement[TBLQ::split_vat]);
        }},
    {"IVADetratta", TBLQ::deducted},
    {"IVADebito", TBLQ::debit},
    {"IVACredito", TBLQ::credit},
    {"CreditoUtilizzatoComTrib", TBLQ::LQtr},
    {"DebitoPeriodoPrecedente", TBLQ::previous_debit},
    {"CreditoPeriodoPrecedente", TBLQ::previous_credit},
    {"CreditoPortatoInDetrazione", TBLQ::credit_used},
    {"TotaleIVADovuta", TBLQ::total_due},
    {"TotaleIVACredito", TBLQ::total_credit},
    {"InteressiIndetraibili", TBLQ::interest},
    {"AccontoVersato", TBLQ::advance},
    {"ImportoDaVersare", TBLQ::to_pay},
    {"CreditoDisponCompensazioni", TBLQ::IDCT},
    {"CreditoUtilCompensazioni", TBLQ::IUCL},
    {"CreditoUtilDetrazioni", TBLQ::IUCT},
    {"IVADebDifferita", TBLQ::sales_deferred},
    {"IVADebEsigibile", TBLQ::sales_collected},
    {"IVACredDifferita", TBLQ::purchases_deferred},
    {"IVACredEsigibile", TBLQ::purchases_collected},
    {"ProgrIVAVentilata", TBLQ::apportioned_vat},
    {"IVADiffPerCassa", TBLQ::cash_sales_deferred},
    {"IVAEsigPerCassa", TBLQ::cash_sales_collected},
    {"IVACreditoDiffPerCassa", TBLQ::cash_purchases_deferred},
    {"IVACredEsigPerCassa", TBLQ::cash_purchases_collected},
    {"FlagsStato", TBLQ::LQst},
    {"DataStampaDefinitiva", TBLQ::printed_on},
    {"IVAScissionePagamenti", TBLQ::split_vat},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// The rows by register and VAT code. They are numbered as they are written, not by a stored
// number.
inline constexpr std::array<ExportColumn<TBPI::Stored>, 15> vat_settlement_rows {{
    {"NumeroRiga", count},
    {"code_RegistroIVA", TBPI::vat_register},
    {"code_AliquotaIVA", TBPI::vat_code},
    {"Imponibile", TBPI::taxable},
    {"ImportoIVA", TBPI::vat},
    {"ImportoIVAIndetr", TBPI::undeductible},
    {"IVADifferita", TBPI::deferred},
    {"IVADifferitaCassa", TBPI::cash_basis},
    {"ImponIntraCEE", TBPI::intra_eu},
    {"ImponAutoCEE", TBPI::integrated},
    {"ImponibileFC", TBPI::out_of_scope},
    {"ImponInversione", TBPI::reverse_charged},
    {"ImponAutoInversione", TBPI::mirrored},
    {"ImponibileSP", TBPI::split_taxable},
    {"ImportoIVASP", TBPI::split_vat},
}};

// A second list under the same settlement, with its own numbering.
inline constexpr std::array<ExportColumn<TBIC::Stored>, 3> apportioned_takings {{
    {"NumeroRiga", count},
    {"code_AliquotaIVA", TBIC::vat_code},
    {"Imponibile", TBIC::taxable},
}};

// Writes each settlement with two lists of rows, which come from two other archives and are found
// by its internal number.
void dump_TBLQ(Export& run)
{
    run.table({.names = {"QX_LiquidazioniIVA", vat_settlements,
                   {{"@rows", {"QX_RigheLiquidazioniIVA", vat_settlement_rows}},
                       {"@QX_ImpCorrispVentilati", {"QX_ImpCorrispVentilati", apportioned_takings}}}},
                  .shown = "Liquidazioni / Riepiloghi IVA"},
        [&](Table& table) {
            table.each_record(TBLQ::by_number, [&](const auto& settlement) {
                const std::int32_t number = settlement[TBLQ::number];
                table.add(vat_settlements, settlement, [&](JsonRow& out) {
                    // Both lists are written in the order in which `.names` declares them above;
                    // keep the two orders alike. A settlement with no takings still gets its
                    // second, empty list.
                    out.rows(vat_settlement_rows, run.all(TBPI::by_settlement(number)));
                    out.rows(apportioned_takings, run.all(TBIC::by_settlement(number)));
                });
            });
        });
}

// The documents with deferred VAT that `dump_DBFD` writes, each with what is still outstanding.
inline constexpr std::array<ExportColumn<DBFD::Stored>, 16> deferred_vat {{
    {"@numrec", count},
    {"NumeroInterno", DBFD::number},
    {"Anno", DBFD::year},
    {"NumeroDocumento", DBFD::document},
    {"DataDocumento", DBFD::document_date},
    {"DataIVA", DBFD::date},
    {"code_ClienteFornitore", DBFD::party},
    {"code_CausaleContabile", DBFD::reason},
    {"code_RegistroIVA", DBFD::vat_register},
    {"Imponibile", DBFD::taxable},
    {"ImportoIVA", DBFD::vat},
    {"SaldoIVA", DBFD::outstanding},
    {"NumeroProtocolloIVA", DBFD::protocol},
    {"val_TipoEsigibilita",
        [](JsonRow& out, const auto& document) {
            // 1 for documents on a cash basis, 0 for any other kind.
            out.dump_field_bin(document[DBFD::kind] == lfdk::cash_basis);
        }},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// Collections inside their document, which therefore need no key to it. `later_collections` has
// nearly the same columns for those that are written apart.
inline constexpr std::array<ExportColumn<DBRD::Stored>, 7> deferred_vat_rows {{
    {"NumeroRiga", DBRD::row},
    {"DataEsigibilita", DBRD::date},
    {"DataDocumento", DBRD::document_date},
    {"NumeroDocumento", DBRD::document},
    {"code_CausaleContabile", DBRD::reason},
    {"ImportoIVA", DBRD::vat},
    {"FlagsStato", DBRD::flags},
}};

// Writes the documents that belong to no entry, together with those of their collections that have
// none either. `dump_DBFD_incassi` goes through the same cards again for the rest, so a change to
// either condition has to be matched in `comes_later`, or collections are written twice or not at
// all.
void dump_DBFD(Export& run)
{
    run.table(
        {.names = {"QX_IVADifferita", deferred_vat, {{"@rows", {"QX_RigheIVADifferita", deferred_vat_rows}}}},
            .shown = "IVA Differita"},
        [](Table& table) {
            // A document with entry 0 was typed in by itself. One that came from an entry is
            // passed over here, and its collections with it.
            const auto is_typed = [](const auto& document) { return document[DBFD::entry] == 0; };
            table.each_card<DBRD::Stored>(DBFD::by_number, is_typed, [&](const auto& card) {
                table.add(deferred_vat, card.head, [&](JsonRow& out) {
                    out.rows(on_lines, [&](JsonRows& rows) {
                        // Filtered by hand, as the card holds all collections: those with an entry
                        // may come later, and those without VAT have nothing to collect.
                        for (const auto& collection : card.rows)
                            if (collection[DBRD::entry] == 0 && !collection.blank(DBRD::vat))
                                rows.add(deferred_vat_rows, collection);
                    });
                });
            });
        });
}

// A collection with its document. The plain columns read the collection, which is the `head` here;
// the document is needed for the key alone. Both are views of a card, so this is made and written
// while the card is at hand.
struct LaterCollection {
    RecordView<DBRD::Stored> head;
    RecordView<DBFD::Stored> document;
};
inline constexpr std::array<ExportColumn<LaterCollection>, 9> later_collections {{
    {"@numrec", count},
    {"key_IVADifferita",
        [](JsonRow& out, const auto& collection) {
            const auto& document = collection->document;
            // Outside its document a collection has to say where it belongs: by party, year and
            // document number together, since the internal number isn't written here.
            out.dump_field_string(document_reference(document.characters(DBFD::party),
                document.characters(DBFD::year), document.characters(DBFD::document)));
        }},
    {"NumeroRiga", DBRD::row},
    {"DataEsigibilita", DBRD::date},
    {"DataDocumento", DBRD::document_date},
    {"NumeroDocumento", DBRD::document},
    {"code_CausaleContabile", DBRD::reason},
    {"ImportoIVA", DBRD::vat},
    {"code_Azienda", company},
}};

// Neither with its document nor with a line of the entry that has freed it. What is collected with an invoice
// is made by the receiver.
static bool comes_later(
    Export& run, const RecordView<DBFD::Stored>& document, const RecordView<DBRD::Stored>& collection)
{
    // With no entry on either side the collection has gone out with its document. With none on the
    // collection but 55 on the document it comes now, as `dump_DBFD` has passed over that
    // document.
    const std::int32_t entry = collection[DBRD::entry];
    if (entry == 0)
        return document[DBFD::entry] != 0;
    // A collection with entry 70 comes now if it has VAT, if no line of entry 70 has freed this
    // document in this company, and if entry 70 isn't automatic. The lines must have been gathered
    // by then, or the collection would be written a second time. The entry is looked up last, when
    // the cheaper tests have left the question open.
    return !collection.blank(DBRD::vat)
        && !run.gathered.freed_in_lines[run.company()].contains({entry, document[DBFD::number]})
        && !run.find_once(DBPN::by_number(entry))[DBPN::automatic];
}

// Fills the same table as the rows of `dump_DBFD`, but by "insert" and with a key to the document
// in each record.
void dump_DBFD_incassi(Export& run)
{
    run.table({.names = {"QX_RigheIVADifferita", later_collections},
                  .shown = "Incassi IVA Differita",
                  .method = "insert"},
        [&](Table& table) {
            // No condition on the documents here, unlike in `dump_DBFD`: those with an entry
            // matter as well, and each collection is judged by itself.
            table.each_card<DBRD::Stored>(DBFD::by_number, [&](const auto& card) {
                for (const auto& collection : card.rows)
                    if (comes_later(run, card.head, collection))
                        table.add(later_collections, LaterCollection {collection, card.head});
            });
        });
}

// One record for each yearly return. The type of form is fixed at 0, and the office of the signer
// is written one lower than it is stored: 3 becomes 2.
inline constexpr std::array<ExportColumn<TBDP::Stored>, 44> vat_returns {{
    {"@numrec", count},
    {"NumeroInterno", TBDP::DPNU},
    {"val_TipoModello", constant<0>},
    {"RagioneSociale", TBDP::DPrs},
    {"Cognome", TBDP::DPcg},
    {"Nome", TBDP::DPnm},
    {"CodiceFiscale", TBDP::DPcf},
    {"PartitaIVA", TBDP::DPpi},
    {"Anno", TBDP::DPan},
    {"CodiceAttivita", TBDP::DPat},
    {"val_ContSeparate", TBDP::DPcs},
    {"val_DichGruppo", TBDP::DPgr},
    {"val_EventoEccezionale", TBDP::DPev},
    {"CodiceFiscale2", TBDP::DPc2},
    {"val_TipoCarica", less_one(TBDP::DPtc)},
    {"CodFiscDich", TBDP::DPcd},
    {"OperazioniAttive", TBDP::DPoa},
    {"OANonImponibili", TBDP::DPo1},
    {"OAEsenti", TBDP::DPo2},
    {"OAIntraCEE", TBDP::DPau},
    {"OACessioneBS", TBDP::DP30},
    {"OperazioniPassive", TBDP::DPpa},
    {"OPNonImponibili", TBDP::DPp1},
    {"OPEsenti", TBDP::DPp2},
    {"OPIntraCEE", TBDP::DPpu},
    {"OPCessioneBS", TBDP::DP31},
    {"ImpOroArgento", TBDP::DPoi},
    {"IVAOroArgento", TBDP::DPov},
    {"ImponibileRottami", TBDP::DPri},
    {"IVARottami", TBDP::DPrv},
    {"IVAEsigibile", TBDP::DP24},
    {"IVADetratta", TBDP::DP25},
    {"IVADebito", TBDP::DP26},
    {"IVACredito", TBDP::DP27},
    {"val_Firmata", TBDP::DPfi},
    {"CodFiscInterm", TBDP::DPin},
    {"NumeroCAF", TBDP::DPca},
    {"val_TrasmContr", TBDP::DPt1},
    {"val_TrasmSogg", TBDP::DPt2},
    {"DataPresentazione", TBDP::DPdp},
    {"val_FirmataInt", TBDP::DPf2},
    {"val_ConfermaTrasm", TBDP::DPct},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_TBDP(Export& run)
{
    run.table({.names = {"QX_ModelliIVA", vat_returns}, .shown = "Modelli IVA"}, [](Table& table) {
        table.each_record(TBDP::by_number, [&](const auto& vat_return) {
            constexpr std::int32_t of_year = 2;
            // The archive holds other kinds of returns too. They are passed over without a record.
            if (vat_return[TBDP::DPti] == of_year)
                table.add(vat_returns, vat_return);
        });
    });
}

}
