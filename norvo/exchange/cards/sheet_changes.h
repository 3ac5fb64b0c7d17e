// A sheet changes only what somebody has changed in it since its lines were written. What was corrected here
// meanwhile stays, also in the same card.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/exchange/cards/sheet_memory.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct CardInSheet {
    std::string_view text;                    // its lines,
    const std::vector<bool>& rows_of_others;  // which of its rows were dropped when it was read,
    const IEMType& columns;                   // what these have,
    const std::string& sum_as_written;        // and the sum that they had when they left
    std::string file;                         // which may come again: see CardReader::mark_of_file
};

// The lines of a card by their kinds.
struct SortedLines {
    LineCells head;
    std::vector<LineCells> rows;
    std::vector<LineCells> beside;  // lots, and shares of the cost centres

    std::vector<LineCells> all() const;
};

struct SheetColumn {
    bool is_told = false;    // the sheet has it
    bool is_place = false;   // it says which row this is, or whose
    bool names_row = false;  // and it what that is about
};

class SheetChanges {
public:
    // `all`: the columns of an exported card. `own` is the card as it is here.
    SheetChanges(const archinfo& archive, const IEMType& all, const CardInSheet& sheet, Card& own);

    bool is_as_it_left() const { return sum_here == as_written; }

    enum class Found {
        as_it_reads,  // the card is as it left: all that the sheet says may come
        known,        // nobody has changed anything since it came last
        nothing,      // in the sheet, but here
        some_cells,   // in the sheet: take() takes them
        unclear       // on both sides, and not both can be
    };
    // `known`: see SheetMemory. The sheet was begun as this file came last, or else as its lines left. Where
    // others have brought nearly the same it may be theirs, too: then it changes nothing that they have.
    Found look(const std::vector<KnownLines>& known);

    // Where it is unclear: a field that was changed on both sides, or whose row isn't here any more.
    Code changed_twice() const { return clash; }

    // The sheet's card becomes the one here, but for what somebody has changed there.
    void take(Card& into) const;
    bool touches_lots_or_shares() const { return has_other_beside; }

    // To be asked after look().
    KnownLines lines() const { return {filled().all(), here.all(), file}; }
    // These are of the card as it was written with what the sheet has changed. Whoever has that has never
    // seen what was corrected here before.
    void hide_corrections(KnownLines& written) const;
    std::vector<LineCells> lines_here() const { return here.all(); }

private:
    using Places = std::vector<int>;  // by the rows, from 0; below 0: there is none
    struct Touched {
        int row = 0;  // of the sheet, from 0; below 0: its head
        std::size_t column = 0;
    };

    void find_columns(const IEMType& columns_of_sheet);
    void find_read_rows(const std::vector<bool>& rows_of_others);
    Places rows_in(const SortedLines& known) const;
    std::size_t differences(const SortedLines& known, const Places& rows) const;
    SortedLines filled() const;
    Found look_without_memory();
    using Candidates = std::vector<const KnownLines*>;
    Candidates find_begun(const std::vector<KnownLines>& known);
    bool changes_the_same_in(const SortedLines& other);
    bool has_new_row_twice() const;
    int copied_from(std::size_t copy) const;
    bool is_joined_with(const Places& in_was);
    void find_refused(const SortedLines& left, const Places& in_was);
    bool finds_touched(int row, const LineCells& from, const LineCells* was, const LineCells* is);

    const archinfo& archive;
    const IEMType& all;
    Card& own;
    const std::string as_written;
    const std::string file;
    std::string sum_here;
    SortedLines sheet, here;
    std::vector<SheetColumn> of_head, of_rows;
    std::size_t column_of_places = 0;  // that the rows had; 0: the sheet has none
    std::vector<int> read_rows;        // those of the card that was read, from 1; 0: others have made it

    SortedLines begun;  // as the sheet was when nobody had touched it,
    Places in_begun;    // with its rows,
    Places in_here;     // and those that the card has of them by now
    SortedLines was;    // the card then,
    Places now;         // and where its rows are by now
    std::vector<Touched> touched;
    Code clash = 0;
    std::vector<int> removed;  // rows here that were taken out there, from 1
    bool has_new_rows = false;
    bool has_other_beside = false;
};

}
