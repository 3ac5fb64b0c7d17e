// Journal entries, each line with its payment, its deferred VAT and its cost centres.
#include "norvo/exchange/books/shared_rows.h"
#include "norvo/exchange/books/tables.h"
#include "records/DBPN.h"
#include "records/DBRN.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<DBPN::Stored>, 34> entries {{
    {"@numrec", count},
    {"NumeroInterno", DBPN::number},
    {"DataRegistrazione", DBPN::date},
    {"ProtocolloIVA", DBPN::protocol},
    {"code_RegistroIVA", DBPN::vat_register},
    {"AnnoIVA", to_come},
    {"code_CausaleContabile", DBPN::reason},
    {"val_TipoPrimaNota", constant<0>},
    {"NumeroDocumento", DBPN::document},
    {"DataDocumento", DBPN::document_date},
    {"DataCompetenzaIVA", DBPN::date},
    {"code_CondizionePagamento", DBPN::terms},
    {"code_ClienteFornitore", to_come},
    {"code_FornitoreEstero", DBPN::foreign_supplier},
    {"FlagsStato", to_come},
    {"code_CausaleIncasso", DBPN::collection_reason},
    {"code_Agente", DBPN::agent},
    {"TotaleImponibile", DBPN::taxable},
    {"TotaleImponibileVC", DBPN::taxable},
    {"TotaleIVA", DBPN::vat},
    {"TotaleIVAVC", DBPN::vat},
    {"RifTracciabilita", DBPN::traceability},
    {"RifGestDoc", DBPN::filing_reference},
    {"code_VariazioneAnniPrec", DBPN::of_earlier_years},
    {"code_Valuta", to_come},
    {"DataCambio", DBPN::date},
    {"CoefficienteCambio", to_come},
    {"val_DocumentoEU", to_come},
    {"NumIntIVADifferita", to_come},
    {"CodiceCIG", empty},
    {"CodiceCUP", empty},
    {"code_Esercizio", to_come},
    {"code_Azienda", company},
    {"@notes", notes},
}};

struct ExportedLine {
    RecordView<DBPN::Stored> entry;
    RecordView<DBRN::Stored> row;
};
inline constexpr std::array<ExportColumn<ExportedLine>, 20> entry_lines {{
    {"NumeroRiga", count},
    {"code_SchedaContabile", to_come},
    {"code_ClienteFornitore", to_come},
    {"Sezione", to_come},
    {"Importo", to_come},
    {"ImportoVC", to_come},
    {"Imponibile", to_come},
    {"ImponibileVC", to_come},
    {"ImportoIVA", to_come},
    {"code_AliquotaIVA", to_come},
    {"Descrizione", of<&ExportedLine::row>(DBRN::description)},
    {"FlagsStato", to_come},
    {"code_CPSchedaContabile", empty},
    {"code_CPClienteFornitore", empty},
    {"DataInizioCompetenza", of<&ExportedLine::entry>(DBPN::date)},
    {"DataFineCompetenza", of<&ExportedLine::entry>(DBPN::date)},
    {"TipoCodice", to_come},
    {"val_TipoMovPA", to_come},
    {"val_TipoIncassoIVA", to_come},
    {"val_StatoPagamento", of<&ExportedLine::entry>(DBPN::paid)},
}};

struct PaymentOfLine {
    RecordView<DBPN::Stored> entry;
    RecordView<DBRN::Stored> row;
};
inline constexpr std::array<ExportColumn<PaymentOfLine>, 11> payments_of_line {{
    {"code_Scadenza", to_come},
    {"NumeroDocumento", of<&PaymentOfLine::entry>(DBPN::document)},
    {"DataDocumento", of<&PaymentOfLine::entry>(DBPN::document_date)},
    {"code_CausaleContabile", of<&PaymentOfLine::entry>(DBPN::reason)},
    {"Segno", to_come},
    {"Importo", to_come},
    {"DataCambio", of<&PaymentOfLine::entry>(DBPN::document_date)},
    {"CoefficienteCambio", constant<1>},
    {"ImportoVC", to_come},
    {"Descrizione", of<&PaymentOfLine::row>(DBRN::description)},
    {"code_Azienda", company},
}};

inline constexpr std::array<ExportColumn<DBPN::Stored>, 3> vat_collected_by_line {{
    {"code_IVADifferita", DBPN::deferred_document},
    {"ImportoIVA", DBPN::vat},
    {"code_Azienda", company},
}};

inline constexpr auto centres_of_line = with(rows_of_centres, {"code_Azienda", company});

}
