// Whose work needs what not everybody may read. Who holds none of the rights in a line is refused its
// archives; all others are read by everybody, for cards show each other's names. Rows go by their head.
#include "database/door.h"
#include "kt4/base/memory.h"

#include <algorithm>
#include <string_view>

namespace database {

namespace {

struct Readers {
    std::string_view archives;
    std::string_view rights;  // cards by their archive, commands and buttons by their right
};

constexpr Readers table[] = {
    // The ledger. Documents and bills lead to their entries
    {"DBPN DBFD TBLQ TBPI TBIC TBDP",
        "DBPN DBPA DBFD DBMC DBCE DBPM DBIL DBDI TBLQ TBPI TBIC TBDP TBRV DBSK DBDF DBEF COFA STDF LIEF ASEF "
        "DIST "
        "CKPA UIVD UPAP GEIN SIVD BILV GIOR INTE LIPA LIPN PART STCE BICR MVCC PACR BEAM LICE ALLE CALP LIAN "
        "LIDI "
        "LIPE REGV STLP PNES SYST XAZI VMCF"},
    {"DBMC", "DBMC DBPN TBCR TBMM DBDR DBCA BICR MVCC PACR COFA DBDF STDF AZMM VMCF"},
    {"DBCE", "DBCE DBPN DBMC BEAM LICE PNES"},
    {"DBPM", "DBPM DBPN DBPE LIPM PECE PEQD"},
    {"DBPE", "DBPE DBPM DBPN DBCF LIPM PECE PEQD ARCO VARC"},

    // What the archive says of its users and its own past
    {"LGLG", "JOUR"},
    {"IERR", "PDER"},
};

}

std::vector<Code> readers_of(Code archive)
{
    const auto line = std::ranges::find_if(table,
        [&](const Readers& readers) { return std::ranges::count(codes_in(readers.archives), archive) != 0; });
    return line == std::end(table) ? std::vector<Code>() : codes_in(line->rights);
}

}
