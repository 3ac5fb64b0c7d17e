// Other programs list the sites of their customers, and whom to ask for there, apart from the customers: by
// the customer's code, with names and addresses that aren't his. Here both stand on his card.
#pragma once

#include "norvo/upkeep/text_fields.h"

#include <map>
#include <string>

namespace norvo {

enum class PartyLines { cards, sites, contacts, left };  // left: the person goes back

// What a line says, as it stands there.
struct ListedParty {
    std::string code, name, surname, first_name, address, town;
};

inline constexpr int lines_that_tell = 100;  // the first ones: a client asks its server for each

// Where most lines of known cards have another name or place than these, the person says what they are.
// `letter` is that of their codes, or 0.
PartyLines ask_what_lines_are(const std::map<int, ListedParty>& lines, const TextFields& fields, char letter);

// The columns that have no place there are no fields any more.
void take_as(PartyLines lines, TextFields& fields);

}
