// Movements of cost centres, and open items with what is paid of each instalment.
#include "norvo/exchange/books/shared_rows.h"
#include "norvo/exchange/books/tables.h"
#include "records/DBMC.h"
#include "records/DBPA.h"
#include "records/DBRP.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<DBMC::Stored>, 14> centre_movements {{
    {"@numrec", count},
    {"NumeroInterno", DBMC::number},
    {"DataRegistrazione", DBMC::date},
    {"NumeroDocumento", DBMC::document},
    {"DataDocumento", DBMC::document_date},
    {"NumeroPrimaNota", DBMC::entry},
    {"code_CausaleContabile", DBMC::reason},
    {"NumeroProtocolloIVA", DBMC::protocol},
    {"code_ClienteFornitore", DBMC::party},
    {"code_Valuta", euro},
    {"DataCambio", DBMC::document_date},
    {"CoefficienteCambio", constant<1>},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_DBMC(Export& run)
{
    run.table({.names = {"QX_MovimentiCentriCosto", centre_movements,
                   {{"@rows", {"QX_RigheMovCentriCosto", rows_of_centres}}}},
                  .shown = "Movimenti Centri di Costo"},
        [](Table& table) {
            table.each_card<DBRB::Stored>(DBMC::by_number, [&](const auto& card) {
                const bool goes_with_its_entry = card.head[DBMC::entry] != 0;
                if (!goes_with_its_entry)
                    table.add(centre_movements, card.head,
                        [&](JsonRow& out) { out.rows(rows_of_centres, card.rows); });
            });
        });
}

inline constexpr std::array<ExportColumn<DBPA::Stored>, 21> open_items {{
    {"@numrec", count},
    {"NumeroInterno", DBPA::number},
    {"code_ClienteFornitore", DBPA::party},
    {"NumeroDocumento", DBPA::document},
    {"DataDocumento", DBPA::document_date},
    {"Anno", DBPA::year},
    {"code_CausaleContabile", DBPA::reason},
    {"code_CondizionePagamento", DBPA::terms},
    {"ProtocolloIVA", DBPA::protocol},
    {"code_Agente", DBPA::agent},
    {"code_Valuta", euro},
    {"DataCambio", DBPA::document_date},
    {"CoefficienteCambio", constant<1>},
    {"RifTracciabilita", DBPA::traceability},
    {"Importo", DBPA::total},
    {"ImportoVC", DBPA::total},
    {"IVA", DBPA::vat},
    {"Saldo", DBPA::balance},
    {"SaldoVC", DBPA::balance},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBPA::Stored>, 6> item_instalments {{
    {"NumeroRiga", count},
    {"AnDoc", to_come},
    {"Data", to_come},
    {"Importo", to_come},
    {"Pagato", to_come},
    {"val_StatoPagamento", DBPA::paid},
}};

inline constexpr std::array<ExportColumn<DBRP::Stored>, 11> item_payments {{
    {"NumeroScadenza", to_come},
    {"NumeroDocumento", DBRP::document},
    {"DataDocumento", DBRP::date},
    {"code_CausaleContabile", DBRP::reason},
    {"Segno", to_come},
    {"Importo", DBRP::amount},
    {"DataCambio", DBRP::date},
    {"CoefficienteCambio", constant<1>},
    {"ImportoVC", DBRP::amount},
    {"Descrizione", DBRP::description},
    {"code_Azienda", company},
}};

inline constexpr std::array<ExportColumn<DBRP::Stored>, 12> later_payments {{
    {"@numrec", count},
    {"code_Scadenza", to_come},
    {"NumeroDocumento", DBRP::document},
    {"DataDocumento", DBRP::date},
    {"code_CausaleContabile", DBRP::reason},
    {"Segno", to_come},
    {"Importo", DBRP::amount},
    {"DataCambio", DBRP::date},
    {"CoefficienteCambio", constant<1>},
    {"ImportoVC", DBRP::amount},
    {"Descrizione", DBRP::description},
    {"code_Azienda", company},
}};

}
