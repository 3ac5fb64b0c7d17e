// What tells a card from all others, in both of two installations: 16 digits, which each card gets before it
// leaves. A card that names another one by its number, which means nothing elsewhere, travels with that one's
// mark.
#pragma once

#include "database/exchanged_cards.h"
#include "norvo/cards/card_record.h"

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// New cards get theirs by chance: numbers and moments are the same on both sides now and then. All others lay
// in the archive before it was copied, and are known by just these.
Result give_marks(Code archive, std::span<const std::int32_t> new_cards);

// As both sides know it. One that isn't stored, with number 0, gets one.
Result mark_of(Code archive, std::int32_t card, std::string& mark);
Result card_with_mark(Code archive, std::string_view mark);  // its number, also once it is deleted; 0: none
Result has_arrived(Code archive, std::int32_t card);         // above 0: it was made elsewhere
bool exists(Code archive, std::int32_t card);                // of cards that are known by their numbers
// A card that was deleted is back under another number.
Result move_mark(Code archive, std::int32_t from, std::int32_t to);

// Of one that follows from what the sum is of, in whichever installation, and each time that this comes
// again. One that was built or typed for the installation that gets it is kept nowhere else, and so is one
// with the number 0 of mark_of().
class MarkSum;
enum class Kept { where_made, nowhere };
std::string mark_of_sum(const MarkSum& of, Kept kept);
bool is_kept_where_made(std::string_view mark);
std::string as_kept_where_made(const std::string& mark);  // of the same sum

// Drafts wait until they are final.
bool is_final(Code archive, ConstBytes head);

// ---- The cards that a head or a row names

// Behind a line's columns, each a field of its own.
Result add_named_cards(Code archive, ConstBytes record, std::string& line);
// Takes them from the line into a record of the card at hand. What hasn't come yet stands in `missing`.
struct MissingCard {
    int row = 0;  // of the card that names it; 0: its head
    std::string named;
};
Result find_named_cards(Code archive, std::string_view line, int row, std::span<std::byte> record,
    std::vector<MissingCard>& missing);
// An order that is there may have been corrected where the card was made: where the row that one of its rows
// names holds another article here, the first one with its own that is still open is delivered. `archive` is
// that of the rows. Where the order has no such row the goods wait for it like for a missing card.
Result find_order_rows(Code archive, Card& card, std::vector<MissingCard>& missing);
// The delivery notes that are here, of those that an invoice with this text names. None are named by one that
// an earlier version has written.
struct NotesInText {
    bool are_named = false;
    std::vector<std::int32_t> here;
};
Result find_invoiced_notes(std::string_view text, NotesInText& notes);
// Once the card has its number. It names them as soon as they are here.
Result wait_for_cards(Code archive, std::int32_t card, std::span<const MissingCard> missing);
// As its text named them, by the rows; 0: its head. It goes home with them, where they may lie.
using NamesByRow = std::map<int, std::string>;
using AwaitedNames = std::map<std::pair<Code, std::int32_t>, NamesByRow>;
Result names_of_awaited(AwaitedNames& names);  // of all cards of the company at work
// Looks for all that is waited for. A card that somebody has open is tried another time.
class AwaitedCards {
public:
    bool join_some();  // as many as a moment has room for; false behind the last

private:
    std::size_t room = 0;
    WaitingCard waiting;
};

// For marks of other things.

class MarkSum {
public:
    void add(std::uint64_t value);
    void add(ConstBytes bytes);
    std::string digits(int count) const;

private:
    std::uint64_t sum = 14695981039346656037u;
};
// Under which it is noted where it isn't that of a card: no card has it.
std::int32_t number_of_mark(const std::string& mark);

}
