// The table of archives, written by hand until data/archives makes it.
#include "database/archive.h"

#include <charconv>
#include <deque>
#include <vector>

namespace database {

// Keys read "kind offset:length", segments joined by +, keys by blanks; - keeps a number free.
// Kinds: n number, d date, c code, f folded text, o document.
struct Line {
    std::uint16_t number;
    // Four letters and the closing zero; a longer code doesn't compile.
    char code[5];
    Home home;
    std::uint16_t length;
    // Four letters, or empty for an archive without detail rows: read_lines then stores 0.
    char rows[5];
    // A key's number is its position in this text, so dropping one from the middle would renumber
    // those behind it; a - holds the place instead. "c26:16 - n0:4" gives keys 1 and 3, and
    // has_key answers false for 2.
    std::string_view keys;
    std::string_view name;
};

using enum Home;

// archives() hands the lines out in this order. Numbers 25 and 46 have no line. An archive named
// as another's rows has the same home as that master, and its key 1 is n0:4+n4:2; keep to both
// when adding a pair.
static constexpr Line lines[] = {
    {1, "DBAC", company, 136, "DBRQ", "c26:16 - n0:4", "Contratti quadro"},
    {2, "DBAG", customers, 446, "", "c26:4 f30:40", "Agenti"},
    {3, "DBAQ", company, 980, "DBRA", "n0:4 n28:4 d34:2 c36:6", "Ordini a fornitori"},
    {4, "DBBA", shared, 220, "", "c26:6 - c190:5+c196:5", "Banche"},
    {5, "DBBZ", company, 580, "", "c26:6", "Banche azienda"},
    {6, "DBCA", company, 76, "DBRF", "n0:4 c26:10", "Aggregazioni centri di costo"},
    {7, "DBCE", company, 290, "DBRC", "n0:4 f26:40 - n230:4", "Beni ammortizzabili"},
    {8, "DBCF", customers, 2176, "", "c26:6 f32:40 c206:12 c1006:6 c218:16", "Clienti e fornitori"},
    {9, "DBCS", company, 38, "DBRL", "n0:4 c26:6 c32:4", "Classi di sconto"},
    {10, "DBDF", company, 1672, "DBRI", "n0:4 n30:4 d36:2+n30:4 - c38:6+n0:4", "Documenti di vendita"},
    {11, "DBDI", company, 156, "", "n0:4", "Intrastat"},
    {12, "DBDR", company, 76, "DBRH", "n0:4 c26:10", "Modelli di ripartizione"},
    {13, "DBEF", company, 1438, "", "n0:4 d26:2 c1348:6", "Effetti"},
    {14, "DBFD", company, 114, "DBRD", "n0:4 o26:18 - n104:4", "IVA in sospensione"},
    {15, "DBIL", company, 450, "", "n0:4", "Operazioni rilevanti IVA"},
    {16, "DBIN", company, 748, "", "c26:16", "Inventario"},
    {17, "DBLI", customers, 116, "", "n26:2", "Listini"},
    {18, "DBLP", articles, 24, "", "n0:2+n2:4", "Prezzi di listino"},
    {19, "DBLO", company, 96, "", "n0:4 c26:16+c42:30 c42:30 c26:16+d72:2", "Lotti"},
    {20, "DBMC", company, 60, "DBRB", "n0:4 d26:2", "Movimenti centri di costo"},
    {21, "DBMG", articles, 3788, "DBMX",
        "c26:16 f42:40 c82:6+c26:16 c82:6+f42:40 c88:16 c104:16 - n0:4 c738:16", "Articoli"},
    {22, "DBMI", company, 306, "", "c26:16", "Articoli non desiderati"},
    {23, "DBML", company, 60, "DBRT", "n0:4", "Movimenti lotti"},
    {24, "DBMV", company, 146, "DBRM", "n0:4 d26:2 - - - n76:4 c64:6 d26:2", "Movimenti di magazzino"},
    {26, "DBOR", company, 1608, "DBRO", "n0:4 n30:4 d36:2 c38:6", "Ordini clienti"},
    {27, "DBPA", company, 408, "DBRP", "n0:4 o26:18 - - c134:4+c26:6 n126:4", "Partite"},
    {28, "DBPE", customers, 478, "", "c26:6", "Percipienti"},
    {29, "DBPM", company, 344, "DBRE", "n0:4 - d46:2 c54:6 n50:2 d48:2", "Movimenti percipienti"},
    {30, "DBPN", company, 392, "DBRN", "n0:4 d28:2+n0:4 - - c58:2+d28:2+n54:4", "Prima nota"},
    {31, "DBPP", company, 122, "", "n0:4", "Punti fedelta"},
    {32, "DBPR", company, 240, "", "n0:4 c26:4+d42:2+c32:10", "Provvigioni"},
    {33, "DBSK", accounts, 274, "", "c26:10 f36:40", "Piano dei conti"},
    {34, "DBSN", company, 52, "DBRS", "n0:4 - d32:2+n28:2", "Scontrini"},

    {35, "DBMX", articles, 56, "", "n0:4+n4:2", "Righe articoli"},
    {36, "DBRA", company, 300, "", "n0:4+n4:2 c10:16+c264:6+n0:4 c264:6+c10:16 c264:6+d270:2",
        "Righe ordini a fornitori"},
    {37, "DBRB", company, 132, "", "n0:4+n4:2 n64:4+n68:2+c70:6", "Righe movimenti centri di costo"},
    {38, "DBRC", company, 76, "", "n0:4+n4:2 n72:4", "Righe beni ammortizzabili"},
    {39, "DBRD", company, 48, "", "n0:4+n4:2 - d10:2", "Righe IVA in sospensione"},
    {40, "DBRE", company, 52, "", "n0:4+n4:2", "Righe movimenti percipienti"},
    {41, "DBRF", company, 38, "", "n0:4+n4:2", "Righe aggregazioni"},
    {42, "DBRH", company, 26, "", "n0:4+n4:2", "Righe modelli di ripartizione"},
    {43, "DBRI", company, 322, "", "n0:4+n4:2", "Righe documenti di vendita"},
    {44, "DBRL", company, 62, "", "n0:4+n4:2", "Righe classi di sconto"},
    {45, "DBRS", company, 82, "", "n0:4+n4:2", "Righe scontrini"},
    {47, "DBRM", company, 192, "", "n0:4+n4:2 c8:16+n144:2+d6:2+n0:4 n62:4+n66:2", "Righe movimenti"},
    {48, "DBRN", company, 148, "", "n0:4+n4:2 - d6:2", "Righe prima nota"},
    {49, "DBRO", company, 378, "", "n0:4+n4:2 c10:16+c294:6+n0:4+n4:2 c294:6+c10:16 c294:6+d302:2",
        "Righe ordini clienti"},
    {50, "DBRP", company, 78, "", "n0:4+n4:2 n6:4", "Righe partite"},
    {51, "DBRQ", company, 96, "", "n0:4+n4:2 c6:16+n0:4", "Righe contratti quadro"},
    {52, "DBRT", company, 22, "", "n0:4+n4:2 n6:4 n16:4+n20:2", "Righe movimenti lotti"},

    {53, "TBAI", shared, 182, "", "c26:4 f30:40", "Aliquote IVA"},
    {54, "TBGS", shared, 88, "", "c26:16 f42:40", "Gruppi di sconto"},
    {55, "TBNC", shared, 178, "", "c26:10 f36:80", "Nomenclatura combinata"},
    {56, "TBPG", shared, 178, "", "c26:8 f34:40", "Condizioni di pagamento"},
    {57, "TBQA", shared, 74, "", "c26:4 f30:40", "Aliquote compensi a terzi"},
    {58, "TBQC", shared, 104, "", "c26:4 f30:40", "Causali compensi a terzi"},
    {59, "TBSC", shared, 40, "", "c26:2 f28:12", "Sconti"},
    {60, "TBTC", shared, 142, "", "c26:4 f30:30", "Condizioni di consegna"},
    {61, "TBUT", shared, 876, "", "c26:10", "Aziende"},
    {62, "TBVA", shared, 102, "", "c26:2 f28:40", "Valute"},
    {63, "TBVE", shared, 324, "", "c26:2 f28:50", "Vettori"},
    {64, "TBPU", shared, 1620, "", "n0:4 f26:40", "Utenti"},
    {65, "TBRG", customers, 72, "", "c26:4 f30:40", "Gruppi clienti e fornitori"},
    {66, "TBZO", customers, 72, "", "c26:2 f28:40", "Zone"},
    {67, "TBCM", articles, 116, "", "c26:4 f30:40", "Causali di magazzino"},
    {68, "TBCP", articles, 282, "", "c26:4 f30:40", "Categorie provvigionali"},
    {69, "TBCT", articles, 120, "", "c26:6 f32:40", "Categorie merceologiche"},
    {70, "TBDE", articles, 72, "", "c26:2 f28:40", "Depositi"},
    {71, "TBMF", articles, 224, "", "c26:4", "Casse"},
    {72, "TBOL", articles, 84, "", "c26:12 f38:40", "Categorie del listino esterno"},
    {73, "TBTP", articles, 68, "", "c26:2 f28:40", "Tipologie prodotti"},
    {74, "TBCB", accounts, 160, "", "c26:2 f28:40", "Categorie beni"},
    {75, "TBCC", accounts, 310, "", "c26:4 f30:40", "Causali contabili"},
    {76, "TBCO", accounts, 68, "", "c26:2 f28:40", "Raggruppamenti conti"},
    {77, "TBXE", accounts, 818, "", "c26:12 f38:60", "Schema di bilancio"},
    {78, "TBCR", company, 390, "", "c26:16 f42:40", "Centri di costo"},
    {79, "TBMA", company, 70, "", "c26:2 f28:40", "Magazzini"},
    {80, "TBMM", company, 334, "", "c26:8 f34:60", "Commesse"},
    {81, "TBRV", company, 102, "", "c26:2 f28:40", "Registri IVA"},
    {82, "TBTD", company, 100, "", "c26:2 f28:40", "Tipologie documenti"},
    {83, "TBDP", company, 582, "", "n0:4", "Dichiarazioni IVA"},
    {84, "TBLQ", company, 278, "", "n0:4 n60:2+n62:2", "Liquidazioni IVA"},
    {85, "TBPI", company, 326, "", "c26:2+c28:4* n224:4+c26:2+c28:4", "Riepiloghi IVA"},
    {86, "TBIC", company, 52, "", "c26:4*", "Importi IVA dei corrispettivi"},

    {87, "SYST", shared, 946, "", "", "Stato archivi"},
    {88, "TBXF", shared, 1086, "", "", "Codici fissi"},
    {89, "CMMN", shared, 70, "", "", "Dati comuni"},
    {90, "DBNO", shared, 292, "", "n26:2+n28:4+n32:4+n36:2 n28:4+c274:16", "Note"},
    {91, "LGLG", shared, 82, "", "", "Giornale"},
    {92, "IERR", shared, 52, "", "", "Errori interni"},
    {93, "LGAT", articles, 698, "", "", "Articoli di cassa"},
};

// The letter o gives document, and so does whatever else isn't n, d, c or f. SegmentKind::side has
// no letter, so no line of the table can ask for it.
static SegmentKind kind_of(char letter)
{
    switch (letter) {
    case 'n': return SegmentKind::number;
    case 'd': return SegmentKind::date;
    case 'c': return SegmentKind::code;
    case 'f': return SegmentKind::folded;
    default: return SegmentKind::document;
    }
}

// Reads each key text in one pass: the outer loop takes a key at a time, the inner one its
// segments. From DBDF's "n0:4 n30:4 d36:2+n30:4 - c38:6+n0:4" come five keys: the third has a date
// at 36 and a number at 30, the fourth has no segments.
static std::vector<Archive> read_lines()
{
    // Archives hold spans of `keys`, and keys hold spans of `segments`, so both are static to
    // outlive this call. Growing a deque at its end moves none of its elements: references and
    // spans taken earlier stay good while later lines are read.
    static std::deque<std::vector<Segment>> segments;
    static std::deque<std::vector<Key>> keys;
    std::vector<Archive> table;
    for (const Line& line : lines) {
        // One list for each archive, even if its text is empty, as for SYST: the loop below then
        // doesn't run and the archive has no keys.
        auto& own = keys.emplace_back();
        const char* at = line.keys.data();
        const char* const end = at + line.keys.size();
        while (at < end) {
            // Made before a character is looked at, so that a - too leaves a key behind, one
            // without segments, and the keys after it keep their numbers.
            auto& parts = segments.emplace_back();
            // Key 1 is unique unless an asterisk says otherwise, as in TBIC's "c26:4*"; from key 2
            // on, keys may repeat anyway.
            bool repeats = !own.empty();
            for (; at < end && *at != ' '; ++at) {
                if (*at == '*')
                    repeats = true;
                // None of these begins a segment: + merely separates two of them, and - leaves
                // `parts` empty.
                if (*at == '*' || *at == '-' || *at == '+')
                    continue;
                // second_offset keeps its default of 0: the segment lies at the same place in a
                // second entry.
                Segment& part = parts.emplace_back(Segment {kind_of(*at), 0, 0});
                // Reads the digits behind the letter and leaves `at` on the colon: for c190:5 the
                // offset is 190.
                at = std::from_chars(at + 1, end, part.offset).ptr;
                // One back, because the loop's own ++at follows. In "c190:5+c196:5" `at` stops on
                // the 5 and the loop goes on to the +. Without the step back, the blank behind a
                // key would be skipped, and the next key's segments would join this one.
                at = std::from_chars(at + 1, end, part.length).ptr - 1;
            }
            // The span is taken only now that all segments are in, since `parts` may move them in
            // memory while it grows. For the same reason the table gets its span of `own` after
            // the last key.
            own.push_back({parts, repeats});
            // Steps over the blank, to the letter or the - of the next key.
            ++at;
        }
        table.push_back({id(line.code), line.number, line.home, line.length,
            *line.rows ? id(line.rows) : 0, own, line.name});
    }
    return table;
}

std::span<const Archive> archives()
{
    // Read once, at the first call, even if several threads ask together. Later calls return the
    // same records, so the pointers that find_archive gives out stay good.
    static const std::vector<Archive> table = read_lines();
    return table;
}

}
