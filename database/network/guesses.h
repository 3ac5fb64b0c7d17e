// The requests that a program is likely to make next. A client sends them along with one that it has to make.
#pragma once

#include "database/archive.h"
#include "database/protocol.h"

#include <set>

namespace database {

using Guesses = std::set<std::vector<std::byte>>;

// Who reads a row by its number, or the n-th record of a key, goes on with the next.
void guess_next_rows(ConstBytes request, Guesses& guesses);

// What is read one by one, in this order: the records that a search has found, or cards that the program
// names. With one of them come the next.
class FoundRecords {
public:
    void take(const Header& search, ConstBytes reply);
    void take_cards(Code of, std::span<const std::int32_t> numbers);
    void guess_next(const Header& ask, Guesses& guesses) const;

private:
    Code archive = 0;
    bool are_cards = false;
    std::vector<std::int32_t> records;
};

// What a lock holds.
std::vector<std::byte> locked_record(const Header& lock);
// The first block that a list reads.
std::vector<std::byte> first_rows(const Archive& archive, int list_key);

// Windows show the names of the cards that a card, a page of a list or the fixed codes refer to. A card that
// was read or saved is looked for in its list, which is sorted by `list_key`.
Guesses guesses_after(const Header& ask, ConstBytes reply, int list_key);

}
