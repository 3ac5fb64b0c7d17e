// A list that comes again may be corrected where it tells which card a line means: the number of an invoice,
// a customer, a bill's day, the article of a stock. That brings a new card, and the one of before is still
// here.
#pragma once

#include "norvo/cards/card_import.h"
#include "norvo/upkeep/kept_lines.h"

#include <map>
#include <string>
#include <vector>

namespace norvo {

class CorrectedLines {
public:
    CorrectedLines(const archinfo& archive, const FileSpec& file);

    void read(ConstBytes line);  // each card's, of whatever lines, before anything is made of it
    // The last one was in a list before.
    bool has_come() const { return known.contains(lines.back().text); }
    // And its card is here: where the line doesn't tell it any more somebody has corrected that at the desk.
    bool has_its_card() const;
    void note_taken(ImportOutcome done, std::int32_t card = 0);  // what it has become; 0: no card of its own

    // What a list had brought by a line that this one has with one cell changed. Only where all lines were
    // read, in a list of the same name, or one that has most of its lines from before.
    struct Former {
        FormerCard card;
        std::vector<std::byte> line;
    };
    std::vector<Former> replaced();
    Result keep();  // once all that was new is stored

    int changed_here = 0;  // and not in the list

private:
    struct Line {
        std::string text;
        ImportOutcome done = ImportOutcome::unchanged;
        std::int32_t card = 0;
        bool is_taken() const { return done == ImportOutcome::imported || done == ImportOutcome::changed; }
    };
    struct Known {
        std::string file;
        FormerCard card;
    };
    std::vector<std::string> with_one_cell_less(const std::string& text) const;

    const KeptLines kept;
    const std::string file;              // see mark_of_list
    std::vector<std::int32_t> places;    // of what is known
    std::map<std::string, Known> known;  // by the texts of their lines
    std::vector<Line> lines;
};

}
