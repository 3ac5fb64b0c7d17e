// The items of the balance sheet, with totals where it has none.
#include "norvo/exchange/books/tables.h"
#include "records/TBXE.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<TBXE::Stored>, 11> balance_sheet_items {{
    {"@numrec", count},
    {"Codice", TBXE::XECD},
    {"tra_Descrizione", to_come},
    {"val_TipoScheda", to_come},
    {"val_TipoGruppo", to_come},
    {"SequenzaStampa", to_come},
    {"Livello", to_come},
    {"ElementoXBRL", TBXE::XEx1},
    {"Formattazione", empty},
    {"code_Azienda", company},
    {"@notes", notes},
}};

struct MemberOfItem {
    std::string code;
    bool is_subtracted;
};
inline constexpr std::array<ExportColumn<MemberOfItem>, 3> balance_sheet_item_rows {{
    {"NumeroRiga", count},
    {"code_RaggruppamentoOP", value<&MemberOfItem::code>},
    {"val_Operazione", value<&MemberOfItem::is_subtracted>},
}};

}
