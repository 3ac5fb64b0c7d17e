// Who writes in an archive beside its own card. A right on one of them opens the engine's door for that
// change. What postings write needs no line here, and rows go by their head.
#include "database/door.h"
#include "kt4/base/memory.h"

#include <algorithm>
#include <string_view>

namespace database {

namespace {

constexpr unsigned adds = static_cast<unsigned>(Change::add);
constexpr unsigned rewrites = static_cast<unsigned>(Change::rewrite);
constexpr unsigned removes = static_cast<unsigned>(Change::remove);
constexpr unsigned all = adds | rewrites | removes;

struct Writers {
    std::string_view archives;
    unsigned changes;
    std::string_view writers;  // cards by their archive, commands and buttons by their right
};

constexpr Writers table[] = {
    // Settings, last numbers and last dates
    {"CMMN", rewrites, "XAZI SYST"},
    {"DBPP DBSN LGAT TBGS", all, "SYST"},  // they have no card, and so no right of their own
    {"SYST", rewrites, "XAZI TBXF DBMG DBDF COFA STDF SCHE LIPE LIAN CALP REGV GEIN BEAM"},

    // The ledger
    {"DBPN", adds, "COFA"},
    {"DBPA", rewrites, "DBEF"},
    {"DBMC", all, "DBPN COFA"},
    {"DBDI", adds, "GEIN"},
    {"DBPE", adds, "DBCF"},
    {"DBCE", all, "DBPN"},
    {"DBPM", adds | rewrites, "DBPN"},
    {"DBBA", adds, "DBCF DBBZ"},
    {"TBRV", rewrites, "REGV LIPE LIAN CALP STLP INTE"},
    {"TBLQ", rewrites, "STLP"},
    {"TBPI TBIC TBLQ TBDP", all, "REGV LIPE LIAN CALP"},

    // Sales and orders
    {"DBDF", rewrites, "COFA CODD STDF"},
    {"DBDF", adds, "STDF"},
    {"DBEF", adds, "COFA"},
    {"DBEF", rewrites, "LIEF ASEF DIST"},
    {"DBOR", rewrites, "COOR CODD COFA VERO"},
    {"DBAQ", rewrites, "COAQ VERO"},
    {"DBAQ", adds, "GENA"},
    {"DBDF DBMV", adds, "EVAS"},
    {"DBDF DBMV", rewrites, "LIOR"},
    {"DBMV", rewrites, "LIAQ LIDF"},
    {"TBTD", rewrites, "COFA CODD COOR COAQ DBOF"},
    {"DBCS", rewrites, "DBDF DBOR DBOF"},
    {"DBPR", adds | rewrites, "GEPR LIPR"},
    {"DBPR", removes, "CLPR"},
    {"DBAG", rewrites, "LIPR"},
    {"SYST", rewrites, "GEPR LIPR"},
    {"DBLO", rewrites, "VERL"},

    // The books of the year
    {"SYST", rewrites, "GIOR ALLE"},
    {"DBPN DBPA", rewrites, "GIOR UPAP"},
    {"DBPN DBFD", rewrites, "UIVD"},
    {"DBCF", rewrites, "ALLE"},
    {"SYST TBUT DBCF DBSK DBPN DBAG DBMG DBMV DBDF TBTD", rewrites, "PNES"},

    // The warehouse
    {"DBMG", rewrites, "VERG VERO LIMG AGGI INFI"},
    {"DBLP", all, "DBLI DBMG"},
    {"DBMV", adds, "AGGI INFI"},
    {"DBMV", rewrites, "STDF"},
    {"DBLO DBML", all, "DBMV DBDF"},

    // The warehouse's jobs
    {"SYST", rewrites, "RIPG DBIN UTIN RIMF ETKF"},
    {"DBMG", rewrites, "RIPG AZZM CIDR VARL VARC"},
    {"DBCF DBSK DBPE", rewrites, "VARC"},
    {"DBLP", adds | rewrites, "VARL"},
    {"DBMV", adds, "RIMF"},
    {"DBMV", removes, "RIPG"},
    {"DBOR DBAQ", rewrites, "RIPG"},
    {"DBIN", adds | rewrites, "UTIN"},
    {"DBIN", rewrites, "RIMF AZZM"},
    {"DBAG", rewrites, "AZZM"},
};

std::vector<Code> codes_in(std::string_view words)
{
    std::vector<Code> codes;
    for (std::size_t at = 0; at < words.size(); at += sizeof(Code) + 1)
        codes.push_back(load_big<Code>(&words[at]));
    return codes;
}

}

std::vector<Code> other_writers(Code archive, Change change)
{
    std::vector<Code> writers;
    for (const Writers& line : table)
        if (line.changes & static_cast<unsigned>(change)
            && std::ranges::count(codes_in(line.archives), archive))
            std::ranges::copy(codes_in(line.writers), std::back_inserter(writers));
    return writers;
}

}
