// A sheet changes only what somebody has changed in it. What was corrected here since its lines were written
// stays, also in the same card.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/touched_cells.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct CardInSheet {
    Card& card;                         // as it reads
    std::string_view text;              // its lines,
    const IEMType& columns;             // what these have,
    const std::string& sum_as_written;  // and the sum that they had when they left
    std::string file;                   // which may come again, also with more changes
};

class SheetChanges {
public:
    // `all`: the columns of an exported card. `own` is the card as it is here.
    SheetChanges(const archinfo& archive, const IEMType& all, const CardInSheet& sheet, Card& own);

    enum class Found {
        as_it_reads,  // nobody has changed the card here
        nothing,      // in the sheet, but here
        some_cells,   // on both sides: take() takes the sheet's
        unclear       // the same, but nobody can tell which
    };
    Found look();

    // The sheet's card becomes the one here, but for what somebody has changed there.
    void take(Card& into) const;
    bool touches_lots_or_shares() const;
    const std::vector<TouchedCell>& touched_cells() const { return touched; }  // never none by then

    // Once the card is written as `own`, with these cells if others had changed it.
    Result note(const std::vector<TouchedCell>& taken) const;

private:
    struct State {  // when the file has come last
        std::string of_sheet, here;
        std::vector<TouchedCell> touched;  // if others had changed the card by then
    };
    State last_state() const;
    MarkSum key_of_state() const;
    void find_here(const CardInSheet& sheet);
    void put_in_order(const CardInSheet& sheet);
    bool finds_touched(const std::string& sum);
    bool finds_touched_rows(const std::string& sum);
    void take_rows(Card& sheet, Card& into) const;

    const archinfo& archive;
    const IEMType& all;
    Card& own;
    const std::string as_written;
    const std::string file;
    std::vector<LineCells> cells;  // of the sheet,
    std::vector<LineCells> here;   // of the card,
    std::vector<int> places;       // and where that has each line of the sheet; below 0: nowhere
    std::vector<int> row_places;   // that the sheet's rows had when they left; 0: none
    std::vector<TouchedCell> touched;
    std::vector<std::size_t> added;  // lines of rows that are new in the sheet,
    std::vector<int> removed;        // and places of those here that were taken out there
};

}
