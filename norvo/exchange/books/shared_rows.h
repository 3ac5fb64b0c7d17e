// Nested rows that more than one table has, and what rows refer to.
#pragma once

#include "norvo/accounting/centres/allocation.h"
#include "norvo/exchange/books/export.h"
#include "records/DBPN.h"
#include "records/DBRB.h"
#include "records/DBRT.h"

namespace norvo::books {

// An open item, or a document with deferred VAT: "C00001~26~12/A".
inline std::string document_reference(
    std::string_view party, std::string_view year, std::string_view document)
{
    return std::string(party).append("~").append(year).append("~").append(document);
}

// Of a cost centre's movement, or of a line of the entry that made it.
inline constexpr std::array<ExportColumn<DBRB::Stored>, 15> rows_of_centres {{
    {"NumeroRiga", DBRB::row},
    {"code_CentroCosto", DBRB::centre},
    {"code_SchedaContabile", DBRB::account},
    {"Importo",
        [](JsonRow& out, const auto& row) {
            out.dump_field_fixed(
                row[row.source.blank(DBRB::amount_in_currency) ? DBRB::amount : DBRB::amount_in_currency]);
        }},
    {"ImportoVC", DBRB::amount},
    {"Descrizione", DBRB::description},
    {"DataInizioCompetenza", DBRB::accrual_from},
    {"DataFineCompetenza", DBRB::accrual_to},
    {"val_Ripetibile", DBRB::repeatable},
    {"val_FuoriBudget", DBRB::off_budget},
    {"code_Commessa", DBRB::job},
    {"code_Contratto", empty},
    {"Raggruppamento", DBRB::grouping},
    {"Progetto", DBRB::project},
    {"NumeroAzioni", DBRB::actions},
}};

// Else the movement that it made goes out by itself.
inline bool brings_its_centres(RecordView<DBPN::Stored> entry)
{
    return !entry[DBPN::automatic] && date_is_in_gest_cori(entry[DBPN::date]);
}

// What a row of a movement or of a document took from each lot.
inline constexpr std::array<ExportColumn<DBRT::Stored>, 2> lots_of_row {{
    {"code_Lotto", DBRT::lot},
    {"Quantita", DBRT::quantity},
}};
inline NestedNames nested_lots()
{
    return {"@QX_RigheMovimentiLotti", {"QX_RigheMovimentiLotti", lots_of_row}};
}

}
