// Fees of payees, remittances of the tax withheld, and receipts of the tills.
#include "norvo/exchange/books/tables.h"
#include "records/DBPM.h"
#include "records/DBRE.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "records/TBQC.h"

namespace norvo::books {

struct ExportedFee {
    RecordView<DBPM::Stored> fee;
    RecordView<TBQC::Stored> reason;
};
inline constexpr std::array<ExportColumn<ExportedFee>, 45> fees {{
    {"@numrec", count},
    {"NumeroInterno", of<&ExportedFee::fee>(DBPM::number)},
    {"DataDocumento", of<&ExportedFee::fee>(DBPM::document_date)},
    {"NumeroDoc", of<&ExportedFee::fee>(DBPM::document)},
    {"DataRegistrazione", of<&ExportedFee::fee>(DBPM::entered_on)},
    {"DataPagamento", of<&ExportedFee::fee>(DBPM::paid_on)},
    {"AnnoRiferimento", of<&ExportedFee::fee>(DBPM::reference_year)},
    {"AnnoCertificazione", of<&ExportedFee::fee>(DBPM::year)},
    {"ProtocolloIVA", of<&ExportedFee::fee>(DBPM::protocol)},
    {"code_CausaleCompensiTerzi", of<&ExportedFee::fee>(DBPM::reason)},
    {"code_Percipiente", of<&ExportedFee::fee>(DBPM::payee)},
    {"NumeroRata", of<&ExportedFee::fee>(DBPM::instalment)},
    {"NumeroRate", of<&ExportedFee::fee>(DBPM::instalments)},
    {"Compenso", of<&ExportedFee::fee>(DBPM::gross)},
    {"SpeseNonImponibili", of<&ExportedFee::fee>(DBPM::expenses)},
    {"Imponibile", of<&ExportedFee::fee>(DBPM::taxable)},
    {"NonImponibili", of<&ExportedFee::fee>(DBPM::not_taxable)},
    {"code_AliquotaCompensiTerzi", of<&ExportedFee::fee>(DBPM::rate_code)},
    {"ImportoRitenuta", of<&ExportedFee::fee>(DBPM::withholding)},
    {"DaPagare", of<&ExportedFee::fee>(DBPM::to_pay)},
    {"Pagato", of<&ExportedFee::fee>(DBPM::net_fee)},
    {"val_RitTitImposta", of<&ExportedFee::fee>(DBPM::final_tax)},
    {"NumeroBollettino", of<&ExportedFee::fee>(DBPM::slip)},
    {"DataVersamento", of<&ExportedFee::fee>(DBPM::remitted_on)},
    {"CodiceTributo", of<&ExportedFee::fee>(DBPM::tribute)},
    {"NumIntVersamento", of<&ExportedFee::fee>(DBPM::remittance)},
    {"val_GestINPS", of<&ExportedFee::fee>(DBPM::has_inps)},
    {"val_GestINAIL", of<&ExportedFee::fee>(DBPM::has_inail)},
    {"ImponibileINPS", of<&ExportedFee::fee>(DBPM::inps_taxable)},
    {"ContributoINPS", to_come},
    {"ContributoINPSPerc", of<&ExportedFee::fee>(DBPM::inps_of_payee)},
    {"ContributoINPSCI", of<&ExportedFee::fee>(DBPM::inps_of_firm)},
    {"RitenutaENASARCO", of<&ExportedFee::fee>(DBPM::enasarco)},
    {"ImponibileINAIL", of<&ExportedFee::fee>(DBPM::inail_taxable)},
    {"ContributoINAIL", to_come},
    {"ContributoINAILPerc", of<&ExportedFee::fee>(DBPM::inail_of_payee)},
    {"ContributoINAILCI", of<&ExportedFee::fee>(DBPM::inail_of_firm)},
    {"PercImpINAIL", of<&ExportedFee::fee>(DBPM::inail_base_rate)},
    {"PercImpINPS", of<&ExportedFee::reason>(TBQC::QCii)},
    {"PercContrINAIL", of<&ExportedFee::fee>(DBPM::inail_rate)},
    {"PercContrINPS", of<&ExportedFee::reason>(TBQC::QCPI)},
    {"PercContrINPSCaricoPerc", of<&ExportedFee::reason>(TBQC::QCPP)},
    {"PercContrINAILCaricoPerc", of<&ExportedFee::fee>(DBPM::inail_share)},
    {"code_Azienda", company},
    {"@notes", notes_of<&ExportedFee::fee>},
}};

inline constexpr std::array<ExportColumn<DBPM::Stored>, 10> remittances {{
    {"@numrec", count},
    {"NumeroInterno", DBPM::number},
    {"val_LuogoVersamento", less_one(DBPM::place)},
    {"val_TipoVersamento", less_one(DBPM::way)},
    {"MeseCorresponsione", DBPM::month},
    {"AnnoCorresponsione", DBPM::year},
    {"NumeroBollettino", DBPM::slip},
    {"DataVersamento", DBPM::remitted_on},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBRE::Stored>, 6> remittance_rows {{
    {"NumeroRiga", count},
    {"code_CompensoTerzi", DBRE::fee},
    {"CodiceTributo", DBRE::tribute},
    {"code_Percipiente", DBRE::payee},
    {"Importo", DBRE::amount},
    {"Interessi", DBRE::interest},
}};

inline constexpr std::array<ExportColumn<DBSN::Stored>, 13> receipts {{
    {"@numrec", count},
    {"NumeroInterno", DBSN::internal_number},
    {"NumeroScontrino", DBSN::number},
    {"NumeroOperatore", DBSN::cashier},
    {"DataScontrino", DBSN::date},
    {"OraEmissione", time(DBSN::time)},
    {"code_Cliente", DBSN::customer},
    {"code_Agente", DBSN::agent},
    {"code_MisuratoreFiscale", to_come},
    {"code_Sede", company},
    {"val_Movimentato", to_come},
    {"code_Azienda", company},
    {"@notes", notes},
}};

inline constexpr std::array<ExportColumn<DBRS::Stored>, 11> receipt_rows {{
    {"NumeroRiga", DBRS::row},
    {"val_OperazioneScontrino", to_come},
    {"code_Articolo", DBRS::article},
    {"Quantita", DBRS::quantity},
    {"Importo", DBRS::value},
    {"Reparto", DBRS::department},
    {"PercentualeIVA", DBRS::vat_percentage},
    {"ImportoIVAEsclusa", DBRS::second_value},
    {"Sconto", empty},
    {"code_Lotto", empty},
    {"code_RigaOrdineCliente", to_come},
}};

}
