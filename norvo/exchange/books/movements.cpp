// Stock movements with the lots that they moved.
#include "norvo/exchange/books/shared_rows.h"
#include "norvo/exchange/books/tables.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<DBMV::Stored>, 30> movements {{
    {"@numrec", count},
    {"NumeroInterno", DBMV::number},
    {"DataRegistrazione", DBMV::date},
    {"code_CausaleMagazzino", DBMV::causal},
    {"NumeroDDT", DBMV::note_number},
    {"DataDDT", DBMV::note_date},
    {"NumeroFatturaNC", DBMV::invoice_number},
    {"DataFatturaNC", DBMV::invoice_date},
    {"code_TitDepUscita", to_come},
    {"code_TitDepEntrata", to_come},
    {"code_ClienteFornitore", DBMV::party},
    {"code_Indirizzo", DBMV::destination},
    {"code_Zona", DBMV::zone},
    {"code_Agente", DBMV::agent},
    {"code_DocumentoFiscale", DBMV::sales_document},
    {"FlagsStato", DBMV::flags},
    {"val_TipoMovimento", to_come},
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
    {"code_Esercizio", to_come},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBRM::Stored>, 19> movement_rows {{
    {"NumeroRiga", DBRM::row},
    {"code_Articolo", DBRM::article},
    {"code_RigheUnitaMisura", to_come},
    {"Quantita", DBRM::quantity},
    {"ValoreUnitario", DBRM::unit_value},
    {"ValoreUnitarioNetto", DBRM::unit_value},
    {"ValoreUnitNettoVC", DBRM::unit_value},
    {"QuantitaFiscale", DBRM::fiscal_quantity},
    {"ValoreUnitarioFiscale", DBRM::fiscal_value},
    {"code_RigaOrdineCliente", to_come},
    {"code_RigaOrdineFornitore", to_come},
    {"code_Agente", DBRM::agent},
    {"ProvvigioneFissa", DBRM::fixed_commission},
    {"ProvvigioneVariabile", DBRM::variable_commission},
    {"ValoreUnitIVAInclusa", DBRM::value_with_vat},
    {"code_AliquotaIVA", DBRM::vat_code},
    {"FlagsStato", DBRM::flags},
    {"RiferimentoInterno", DBRM::reference},
    {"code_AccordoQuadro", DBRM::agreement},
}};

}
