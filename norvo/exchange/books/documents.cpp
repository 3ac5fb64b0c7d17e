// Sales documents with their lots and instalments.
#include "norvo/exchange/books/shared_rows.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBRI.h"
#include "records/TBCM.h"
#include "records/TBPG.h"
#include "rules/document_kind.h"
#include "rules/evasion.h"
#include "rules/stock.h"

#include <algorithm>

namespace norvo::books {

struct ExportedDocument {
    RecordView<DBDF::Stored> head;
    std::int32_t nation;
    rules::MovementType goods;  // which way they go
    std::int32_t movement;      // that the document made; 0 = none
};

// It was gathered with the others, unless it was made meanwhile.
static std::int32_t movement_of(Export& run, std::int32_t document)
{
    const auto& known = run.gathered.movements[run.company()];
    const auto movement = known.find(document);
    return movement != known.end() ? movement->second
                                   : run.find_once(DBMV::by_document(document))[DBMV::number];
}

static ExportedDocument exported(Export& run, const RecordView<DBDF::Stored>& document)
{
    const auto causal = run.find(TBCM::by_code(document[DBDF::causal]));
    return {document, nation_of(run, document.characters(DBDF::party)),
        causal ? rules::causal_of(causal).type : rules::MovementType::sale_to_invoice,
        movement_of(run, document[DBDF::internal_number])};
}

static void deposit_of_entry(JsonRow& out, const Exported<ExportedDocument>& document)
{
    using enum rules::MovementType;
    static constexpr rules::MovementType brings_in[]
        = {purchase, customer_return, other_load, between_deposits, between_warehouses};
    const bool comes_in = std::ranges::count(brings_in, document->goods) > 0;
    out.dump_field_string(deposit_title(document.characters(DBDF::to_warehouse),
        document.characters(DBDF::to_deposit), comes_in ? first_deposit : ""));
}

static void deposit_of_exit(JsonRow& out, const Exported<ExportedDocument>& document)
{
    const bool goes_out = document->goods >= rules::MovementType::sale
        && document->goods != rules::MovementType::sale_to_fetch;
    out.dump_field_string(deposit_title(document.characters(DBDF::from_warehouse),
        document.characters(DBDF::from_deposit), goes_out ? first_deposit : ""));
}

static bool is_note(const Exported<ExportedDocument>& document)
{
    return document[DBDF::kind] == static_cast<int>(rules::DocumentKind::delivery_note);
}

// Notes that are to be invoiced are open until they are.
static int state_of(const Exported<ExportedDocument>& document)
{
    enum { draft, open, closed };
    if (!document[DBDF::confirmed])
        return draft;
    return is_note(document) && document[DBDF::to_invoice] && document[DBDF::invoice_number] == 0 ? open
                                                                                                  : closed;
}

inline constexpr std::array<ExportColumn<ExportedDocument>, 84> documents {{
    {"@numrec", count},
    {"NumeroInterno", DBDF::internal_number},
    {"code_Tipologia", DBDF::type},
    {"NumeroProgressivo", DBDF::number},
    {"Suffisso", DBDF::suffix},
    {"DataDocumento", DBDF::date},
    {"code_Cliente", DBDF::party},
    {"RagioneSociale", two_lines(DBDF::name, DBDF::more_name)},
    {"Indirizzo", DBDF::address},
    {"Localita", DBDF::town},
    {"CAP", DBDF::postcode},
    {"Provincia", DBDF::province},
    {"val_Nazione", value<&ExportedDocument::nation>},
    {"PartitaIVA", DBDF::vat_number},
    {"code_Indirizzo", DBDF::destination},
    {"RagSoc_Dest", two_lines(DBDF::destination_name, DBDF::destination_more_name)},
    {"Indirizzo_Dest", DBDF::destination_address},
    {"Localita_Dest", DBDF::destination_town},
    {"CAP_Dest", DBDF::destination_postcode},
    {"Provincia_Dest", DBDF::destination_province},
    {"val_NazioneDest", value<&ExportedDocument::nation>},
    {"ScontoGlobale", DBDF::discount},
    {"val_AddSpese", DBDF::charges_expenses},
    {"code_Listino", list_number(DBDF::price_list)},
    {"code_Agente", DBDF::agent},
    {"RiferimentoOrdine", DBDF::their_reference},
    {"code_CondizionePagamento", DBDF::payment},
    {"code_Banca", DBDF::bank},
    {"code_BancaAzienda", DBDF::our_bank},
    {"val_RaggruppamentoDdT", DBDF::groups_notes},
    {"val_DdTFatturare", DBDF::to_invoice},
    {"code_CondizioneConsegna", DBDF::delivery_terms},
    {"AspettoBeni", DBDF::appearance},
    {"NumeroColli", DBDF::parcels},
    {"Peso", DBDF::weight},
    {"Volume", DBDF::volume},
    {"val_AddettoTrasporto", carried_by<DBDF::carried_by>},
    {"RiferimentoVettore", DBDF::carrier_reference},
    {"code_Vettore1", empty},
    {"code_Vettore2", empty},
    {"SpeseImballo", DBDF::packing},
    {"SpeseTrasporto", DBDF::transport},
    {"SpeseIncasso", DBDF::collection},
    {"SpeseVarie", DBDF::other_expenses},
    {"SpeseBolli", DBDF::stamps},
    {"DataInizioTrasp", DBDF::departure_date},
    {"OraInizioTrasp", time(DBDF::departure_time)},
    {"code_CausaleMagazzino", DBDF::causal},
    {"CausaleTrasporto", DBDF::transport_reason},
    {"code_TitDepEntrata", deposit_of_entry},
    {"code_TitDepUscita", deposit_of_exit},
    {"Note", DBDF::remarks},
    {"RifAggiuntivo1", DBDF::contact},
    {"RifAggiuntivo2", DBDF::more_reference},
    {"RifTracciabilita", DBDF::traceability},
    {"code_Valuta", currency(DBDF::currency)},
    {"DataCambio", DBDF::date},
    {"CoefficienteCambio", rate(DBDF::exchange_rate)},
    {"code_CausContabile", DBDF::reason},
    {"AnNumDocPA", DBDF::open_item},
    {"Caparra", DBDF::down_payment},
    {"Contrassegno", DBDF::cash_on_delivery},
    {"Interessi", DBDF::interest},
    {"CostoRifTot", empty},
    {"ImportoRitenuta", empty},
    {"TotaleImponibile", DBDF::taxable},
    {"TotaleIVA", DBDF::vat},
    {"TotaleDocumento", DBDF::total},
    {"FlagsStato",
        [](JsonRow& out, const auto& document) {
            constexpr std::uint32_t exported = 0x1000000;
            const std::uint32_t flags = document[DBDF::flags] & ~std::uint32_t {DBDF::undeclared.mask};
            out.dump_field_bin(static_cast<std::int32_t>(flags | exported));
        }},
    {"val_FatturaDifferita",
        [](JsonRow& out, const auto& document) {
            const bool is_invoice = document[DBDF::kind] == static_cast<int>(rules::DocumentKind::invoice);
            out.dump_field_bin(is_invoice && document[DBDF::moved_elsewhere]);
        }},
    {"val_StatoDocumento",
        [](JsonRow& out, const auto& document) { out.dump_field_bin(state_of(document)); }},
    {"val_StatoFido", credit_state<DBDF::credit_state>},
    {"val_IntraCEE", DBDF::intra_eu},
    {"code_AccordoQuadro", DBDF::agreement},
    {"val_ModalitaTrasporto", less_one(DBDF::transport_mode)},
    {"DataEffCons", DBDF::delivered_on},
    {"NumIntCaricoScarico", value<&ExportedDocument::movement>},
    {"CodUnivocoUfficio", DBDF::office_code},
    {"NumProgInvioFE", DBDF::transmission},
    {"NFattNCperDdt", DBDF::invoice_number},
    {"SuffNFattNCperDdt", DBDF::invoice_suffix},
    {"code_Esercizio", fiscal_year<DBDF::previous_year>},
    {"code_Azienda", company},
    {"@notes", notes_of<&ExportedDocument::head>},
}};

inline constexpr std::array<ExportColumn<DBRI::Stored>, 23> document_rows {{
    {"NumeroRiga", DBRI::row},
    {"code_Articolo", article_of_row<DBRI::article>},
    {"DescArticolo", DBRI::description},
    {"code_RigheUnitaMisura", unit_of_row<DBRI::article, DBRI::unit>},
    {"Quantita", DBRI::quantity},
    {"ValoreUnitario", DBRI::price},
    {"Sconto", DBRI::discount},
    {"code_AliquotaIVA", DBRI::vat_code},
    {"code_SottRicavo", DBRI::account},
    {"code_Agente", DBRI::agent},
    {"ProvvigioneFissa", DBRI::fixed_commission},
    {"ProvvigioneVariabile", DBRI::variable_commission},
    {"RiferimentoInterno", DBRI::reference},
    {"ValoreUnitarioNetto", DBRI::net_price},
    {"ValoreUnitNettoVC", DBRI::net_price},
    {"QtaFiscale", DBRI::fiscal_quantity},
    {"ValoreUnitarioFiscale", DBRI::fiscal_value},
    {"ValoreUnitIVAInclusa", DBRI::price_with_vat},
    {"PrezzoVendita", DBRI::sale_price},
    {"PrezzoAcquisto", DBRI::purchase_price},
    {"CostoRiferimento", DBRI::cost},
    {"code_RigaOrdineCliente",
        [](JsonRow& out, const auto& row) {
            out.dump_field_string(
                row_of_order<rules::CustomerOrders>(row[DBRI::order], row[DBRI::order_row]));
        }},
    {"code_AccordoQuadro", DBRI::agreement},
}};

inline constexpr std::array<ExportColumn<DBDF::Instalment::Stored>, 3> document_instalments {{
    {"NumeroRiga", count},
    {"Data", DBDF::Instalment::date},
    {"Importo", DBDF::Instalment::amount},
}};

static std::vector<RecordView<DBDF::Instalment::Stored>> instalments_of(
    Export& run, const Record<DBDF::Stored>& document)
{
    constexpr std::int32_t by_single_instalments = 2;
    std::vector<RecordView<DBDF::Instalment::Stored>> instalments;
    if (run.find(TBPG::by_code(document[DBDF::payment]))[TBPG::CPTI] != by_single_instalments)
        return instalments;
    for (const auto& place : DBDF::instalment) {
        const auto instalment = document[place];
        if (instalment.blank(DBDF::Instalment::date))
            break;
        instalments.emplace_back(instalment);
    }
    return instalments;
}

void dump_DBDF(Export& run)
{
    const auto has_goods
        = [](const auto& row) { return rules::names_article(row.characters(DBRI::article)); };
    run.table({.names = {"QX_DocumentiFiscali", documents,
                   {{"@rows", {"QX_RigheDocFiscali", document_rows, {nested_lots()}}},
                       {"@QX_ScadenzeDocFiscali", {"QX_ScadenzeDocFiscali", document_instalments}}}},
                  .shown = "Documenti Fiscali"},
        [&](Table& table) {
            table.each_card<DBRI::Stored>(DBDF::by_internal_number, [&](const auto& card) {
                const ExportedDocument document = exported(run, card.head);
                gather_destination(
                    run, card.head.characters(DBDF::party), card.head.characters(DBDF::destination));
                table.add(documents, document, [&](JsonRow& out) {
                    const LotsOfMovement lots(run, document.movement);
                    int goods = 0;
                    out.rows(on_lines, [&](JsonRows& rows) {
                        for (const auto& row : card.rows)
                            rows.add(document_rows, row, [&](JsonRow& out) {
                                out.rows(lots_of_row, lots.of_row(has_goods(row) ? ++goods : 0));
                            });
                    });
                    out.rows(document_instalments, instalments_of(run, card.head));
                });
            });
        });
    // There is one for each document and article, and others will need the room.
    run.gathered.movements.clear();
    run.gathered.article_units.clear();
}

}
