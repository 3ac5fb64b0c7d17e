// Units of measure and producers, both out of the articles.
#include "norvo/exchange/books/tables.h"
#include "records/DBCF.h"

namespace norvo::books {

inline constexpr std::array<ExportColumn<Unit>, 3> units {{
    {"@numrec", count},
    {"Codice", value<&Unit::code>},
    {"tra_Descrizione", value<&Unit::description>},
}};

struct FormOfUnit {
    std::string_view abbreviation;
    rules::Dec coefficient;  // of the second; the first has a bare 1
    bool is_first;
};
inline constexpr std::array<ExportColumn<FormOfUnit>, 3> unit_rows {{
    {"Abbreviazione", value<&FormOfUnit::abbreviation>},
    {"CoefficienteConversione", to_come},
    {"val_UnitaMisFiscale", value<&FormOfUnit::is_first>},
}};

inline constexpr std::array<ExportColumn<DBCF::Stored>, 4> producers {{
    {"@numrec", count},
    {"Codice", DBCF::CFCD},
    {"RagioneSociale", DBCF::CFDE},
    {"@notes", notes},
}};

}
