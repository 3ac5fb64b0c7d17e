// Whose work needs what not everybody may read. Who holds none of the rights in a line is refused its
// archives; all others are read by everybody, for cards show each other's names. Rows go by their head.
#include "database/door.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <string_view>

namespace database {

namespace {

struct Readers {
    std::string_view archives;
    std::string_view rights;      // cards by their archive, commands and buttons by their right
    std::string_view other = {};  // more of them
};

// Documents and bills lead to their entries.
constexpr std::string_view ledger = "DBPN DBPA DBFD DBMC DBCE DBPM DBIL DBDI TBLQ TBPI TBIC TBDP TBRV DBSK "
                                    "DBDF DBEF COFA STDF LIEF ASEF DIST "
                                    "CKPA UIVD UPAP GEIN SIVD BILV GIOR INTE LIPA LIPN PART STCE BICR MVCC "
                                    "PACR BEAM LICE ALLE CALP LIAN LIDI "
                                    "LIPE REGV STLP PNES SYST XAZI VMCF";
// Customers and articles show what is open, ordered and owed.
constexpr std::string_view trade
    = "DBCF DBMG DBDF DBOF DBOR DBAQ DBMV DBML DBLO DBEF DBPR DBAG DBAC DBLI DBCS DBIN DBMI "
      "COFA CODD COOR COAQ PROR PRAQ PROF VIMA LISC ARCO VARC VARL "
      "ASEF CLPR DFDA DIST GEPR LCFF LIAC LIDF LIEF LILI LIPR STDF STVE RPGO DUSC "
      "EVAS GENA GIAF LIAQ LIOR SIAA SIAO SIAQ SIOR STAQ STOR VERO "
      "ARMG AZZM CIDR DIMG ETIC GIOM INFI KBMA LILO LIMG LIMV QVLK RIMF RIPG SCHE SITD STMG UTIN VERG VERL "
      "EXPO IMPO PNES RICO RIEU SYST XAZI XQVL";

constexpr Readers table[] = {
    {"DBPN DBFD TBLQ TBPI TBIC TBDP", ledger},
    {"DBPN", "DBCF DBOR EVAS LCFF DFDA"},  // what a customer has left of his credit follows from his payments
    {"DBDF DBOR DBAQ DBMV DBEF DBPA", trade, ledger},
    {"DBAC DBLP", trade},
    {"DBOF", "DBOF PROF ARCO VARC EXPO IMPO PNES"},
    {"DBPR", "DBPR DBAG DBDF LIDF LIPR GEPR CLPR RPGO ARCO VARC EXPO IMPO PNES"},
    {"DBMC", "DBMC DBPN TBCR TBMM DBDR DBCA BICR MVCC PACR COFA DBDF STDF AZMM VMCF"},
    {"DBCE", "DBCE DBPN DBMC BEAM LICE PNES"},
    {"DBPM", "DBPM DBPN DBPE LIPM PECE PEQD PNES"},
    {"DBPE", "DBPE DBPM DBPN DBCF LIPM PECE PEQD ARCO VARC"},

    // What the archive says of its users and its own past
    {"LGLG", "JOUR"},
    {"IERR", "PDER"},
};

}

// Each request asks.
std::span<const Code> readers_of(Code archive)
{
    static const std::map<Code, std::vector<Code>> rights = [] {
        std::map<Code, std::vector<Code>> all;
        for (const Readers& line : table)
            for (const Code each : codes_in(line.archives))
                for (const std::string_view some : {line.rights, line.other})
                    std::ranges::copy(codes_in(some), std::back_inserter(all[each]));
        return all;
    }();
    const auto found = rights.find(archive);
    return found == rights.end() ? std::span<const Code>() : found->second;
}

}
