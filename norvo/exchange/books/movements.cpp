// Stock movements with the lots that they moved.
#include "norvo/exchange/books/shared_rows.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/exchange/books/trade_columns.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "rules/evasion.h"

namespace norvo::books {

// Five stored kinds become three: load is 0, unload 1, and both transfers 2. The stored kind
// serves as the index in the array, so the order of the array has to follow the values of
// DBMV::kind.
static void kind_of_movement(JsonRow& out, const Exported<DBMV::Stored>& movement)
{
    static constexpr int by_kind[] = {0, 0, 1, 2, 2};  // load, unload, either transfer
    // As an unsigned number a negative kind becomes a huge one, so the single comparison below
    // catches both ends of the range.
    const auto kind = static_cast<std::size_t>(movement[DBMV::kind]);
    // A kind past the end of the array goes out as 0, the same as a load: kind 4 gives 2, kind 5
    // gives 0.
    out.dump_field_bin(kind < std::size(by_kind) ? by_kind[kind] : 0);
}

// The currency is the fixed euro, and the date of the exchange is simply that of the movement.
inline constexpr std::array<ExportColumn<DBMV::Stored>, 30> movements {{
    {"@numrec", count},
    {"NumeroInterno", DBMV::number},
    {"DataRegistrazione", DBMV::date},
    {"code_CausaleMagazzino", DBMV::causal},
    {"NumeroDDT", DBMV::note_number},
    {"DataDDT", DBMV::note_date},
    {"NumeroFatturaNC", DBMV::invoice_number},
    {"DataFatturaNC", DBMV::invoice_date},
    {"code_TitDepUscita", deposit<DBMV::from_warehouse, DBMV::from_deposit>},
    {"code_TitDepEntrata", deposit<DBMV::to_warehouse, DBMV::to_deposit>},
    {"code_ClienteFornitore", DBMV::party},
    {"code_Indirizzo", DBMV::destination},
    {"code_Zona", DBMV::zone},
    {"code_Agente", DBMV::agent},
    {"code_DocumentoFiscale", DBMV::sales_document},
    {"FlagsStato",
        [](JsonRow& out, const auto& movement) {
            // Clears the one bit of the undeclared mark and leaves the others as stored. With a
            // mask of 4, flags of 13 would go out as 9. The mask is widened to 32 bits before it
            // is inverted, so that the bits above it stay set and no other flag is lost.
            out.dump_field_bin(
                static_cast<std::int32_t>(movement[DBMV::flags] & ~std::uint32_t {DBMV::undeclared.mask}));
        }},
    {"val_TipoMovimento", kind_of_movement},
    {"code_AccordoQuadro", DBMV::agreement},
    {"DataCompetenzaContabile", DBMV::accounting_date},
    {"SpeseTrasporto", DBMV::transport_costs},
    {"NumeroPrimaNota", DBMV::entry},
    {"val_IntraCEE", DBMV::intra_eu},
    {"val_ModalitaTrasporto", less_one(DBMV::transport_mode)},
    {"code_CondizionePagamento", DBMV::payment},
    {"code_CondizioneConsegna", DBMV::delivery_terms},
    {"code_Valuta", euro},
    {"DataCambio", DBMV::date},
    {"code_Esercizio", fiscal_year<DBMV::previous_year>},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// Without the marks that only our own cards and jobs ask about.
static void flags_of_row(JsonRow& out, const Exported<DBRM::Stored>& row)
{
    // A new mark that is only for use in here has to be added to this mask, or else it goes out
    // with the rest of the flags.
    constexpr std::uint32_t own_marks = DBRM::typed_before_order.mask | DBRM::completes_order.mask
        | DBRM::costs_as_ordered.mask | DBRM::since_count.mask;
    out.dump_field_bin(static_cast<std::int32_t>(row[DBRM::flags] & ~own_marks));
}

// Two columns use this, one for each side of the orders. Each writes the reference only if the
// order is of its own side, and an empty string if not.
template <class Orders> static void order_of_row(JsonRow& out, const Exported<DBRM::Stored>& row)
{
    // One stored number tells both which order it is and whether it is a purchase, so it has to be
    // taken apart before the side can be compared.
    const auto taken_from = rules::OrderReference::stored(row[DBRM::order]);
    out.dump_field_string(taken_from.purchase == Orders::purchases
            ? row_of_order<Orders>(taken_from.order, row[DBRM::order_row])
            : std::string());
}

// The unit value fills three columns, the net one and the one in currency among them: the row
// holds no second price, and the movement goes out in euro.
inline constexpr std::array<ExportColumn<DBRM::Stored>, 19> movement_rows {{
    {"NumeroRiga", DBRM::row},
    {"code_Articolo", DBRM::article},
    {"code_RigheUnitaMisura", unit_of_row<DBRM::article, DBRM::unit>},
    {"Quantita", DBRM::quantity},
    {"ValoreUnitario", DBRM::unit_value},
    {"ValoreUnitarioNetto", DBRM::unit_value},
    {"ValoreUnitNettoVC", DBRM::unit_value},
    {"QuantitaFiscale", DBRM::fiscal_quantity},
    {"ValoreUnitarioFiscale", DBRM::fiscal_value},
    {"code_RigaOrdineCliente", order_of_row<rules::CustomerOrders>},
    {"code_RigaOrdineFornitore", order_of_row<rules::PurchaseOrders>},
    {"code_Agente", DBRM::agent},
    {"ProvvigioneFissa", DBRM::fixed_commission},
    {"ProvvigioneVariabile", DBRM::variable_commission},
    {"ValoreUnitIVAInclusa", DBRM::value_with_vat},
    {"code_AliquotaIVA", DBRM::vat_code},
    {"FlagsStato", flags_of_row},
    {"RiferimentoInterno", DBRM::reference},
    {"code_AccordoQuadro", DBRM::agreement},
}};

// Those that documents made travel with them.
void dump_DBMV(Export& run)
{
    // This test also gathers: for each company it notes which movement belongs to which sales
    // document. Whatever reads run.gathered.movements needs this table to have gone through first.
    const auto is_by_itself = [&](const auto& movement) {
        // Comes before the return, so that movements made by documents are noted although they
        // don't go out here. Document 0 means none and isn't noted. try_emplace keeps the first
        // movement met for a document: if 310 and 325 both name document 80, then 310 stays.
        if (const std::int32_t document = movement[DBMV::sales_document])
            run.gathered.movements[run.company()].try_emplace(document, movement[DBMV::number]);
        return !movement[DBMV::automatic];
    };
    run.table({.names = {"QX_CaricoScarico", movements,
                   {{"@rows", {"QX_RigheCaricoScarico", movement_rows, {nested_lots()}}}}},
                  .shown = "Carico-Scarico"},
        [&](Table& table) {
            // Only the cards that pass is_by_itself get as far as this function, but the test sees
            // every head that is read.
            table.each_card<DBRM::Stored>(DBMV::by_number, is_by_itself, [&](const auto& card) {
                table.add(movements, card.head, [&](JsonRow& out) {
                    // Made once for the card and shared by its rows, so the lots are tied to the
                    // number of the movement and not fetched anew for each row.
                    const LotsOfMovement lots(run, card.number());
                    out.rows(on_lines, [&](JsonRows& rows) {
                        // The lots of a row are asked for by rows.written, the place in the
                        // output, and not by DBRM::row. Leaving out or reordering rows in this
                        // loop would change which lots each one gets.
                        for (const auto& row : card.rows)
                            rows.add(movement_rows, row,
                                [&](JsonRow& out) { out.rows(lots_of_row, lots.of_row(rows.written)); });
                    });
                });
            });
        });
}

}
