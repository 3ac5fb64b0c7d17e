// A card out of a text file: what its lines say, and what is written with it.
#pragma once

#include "norvo/accounting/journal_entry.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/delivered_orders.h"
#include "norvo/exchange/cards/former_card.h"
#include "norvo/exchange/cards/left_out.h"
#include "norvo/exchange/cards/till_receipts.h"
#include "norvo/exchange/cards/typed_entries.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/trade/lots.h"
#include "records/DBRB.h"

#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace norvo {

struct ReadCard : TypedText {
    explicit ReadCard(const archinfo& archive);

    // Why its lots or shares can't be written, or 0. `which` gets the code.
    std::int32_t missing_beside(std::string* which = nullptr) const;
    // Its lots and shares are those of the stored card. Where a text has none these stay.
    bool has_what_is_beside();
    // The same lines have come before: those here have followed the amounts since, and nobody has typed
    // these.
    void forget_known_shares();
    void take_typed(const TypedEntry& typed);
    // In its transaction. What it goes with here has been made by now.
    Result write_with_it();

    const archinfo& archive;
    Card card;
    std::string text;
    std::span<const IEMColumn> columns;  // of its head's line,
    std::string sum;                     // by which they are known,
    std::string sum_of_lines;            // as they were written
    std::size_t end_of_head = 0;         // and where that ends in the text
    std::optional<std::string> by_text;  // a mark of what it says, for lines of a person
    MarkSum of_cells;                    // the same, in whatever file
    std::vector<LineCells> as_typed;     // and what these lines were
    std::optional<Card> as_read;         // before its changes were typed
    std::string typed_mark;              // of a new card that a person has typed, or copied from another one
    bool is_empty = true;                // somebody has prepared its lines, and typed nothing yet
    bool is_copy = false;                // never the card that its mark and number tell
    bool is_typed = false;               // into its card, which fills what the sheet has no columns for
    std::string mark;                    // to be noted
    bool has_new_mark = false;           // its text had none
    bool is_made_here = false;           // and leaves for the other installation
    bool returns = false;                // from there, after it was lost here
    std::int32_t number = 0;             // that it had where the text was written
    std::set<std::int32_t> rows_left_with;  // the cards that its rows had there
    int line = 0;                           // of its head
    std::int32_t was_deleted = 0;           // here, under this number
    bool had_left = false;                  // from here, and was deleted since
    FormerCard replaces;                    // of its lines as they were in another file
    bool is_draft_of_issued = false;        // whose lines were copied with its number
    bool takes_quote_number = false;        // the next of its type
    std::optional<Card> own;                // the one that has its number here, which it replaces
    std::vector<Code> told;  // by the line that was read last: the fields for which it has cells
    LeftOut left_out;
    bool is_made_by_another = false;
    std::optional<JournalEntry>
        before;                   // whose shares it has: as it is here, or that which it was copied from
    std::int32_t integrates = 0;  // the purchase, where the text was written
    std::vector<TypedEntry::Said> of_card;  // warnings where an entry was typed into its card
    std::vector<MissingCard> missing;
    std::map<int, RowWithLots> lots;
    bool follows_lots = false;     // those of its stored rows are to be these
    std::int32_t copied_from = 0;  // here
    std::vector<Record<DBRB::Stored>> shares;
    std::vector<std::pair<std::int32_t, std::string>> told_of_cells;  // warnings, each with its words
    bool has_no_end = false;                                          // its last line
    std::int32_t left_behind = 0;  // the movement that a document had here before it was deleted
    Deliveries deliveries;         // of an order that was deleted here
    bool moves_goods = false;
    ComingReceipt receipt;               // that does
    std::vector<std::int32_t> warnings;  // as it was written

private:
    std::string mark_of_shares() const;
    Result note_shares() const;
    Result deliver_again();
    Result join_document();
    Result move_goods();
    bool has_stored_lots() const;
    Result write_lots() const;
    Result write_shares() const;
};

std::size_t hash_of(const ReadCard& came);  // of its text
bool is_untouched(const ReadCard& came);    // since its lines were written
// Of a card that has a number of its own once it is stored. Whoever empties that makes a new card.
bool has_emptied_number(const ReadCard& came);

}
