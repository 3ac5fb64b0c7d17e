// Two installations may give one code to two new cards. Whichever comes second has another code here, and
// what arrives from the other side, which knows it by its own, is read with ours.
#pragma once

#include "database/client.h"

#include <string>

namespace norvo {

// Codes are as they are stored. A card has one code there, besides that which both sides know, and a code one
// card.
Result note_code_there(Code archive, std::int32_t card, ConstBytes code);
std::string code_known_there(Code archive, std::int32_t card, ConstBytes own_code);
// The card that has it there; 0: that which has it here too, or none.
Result card_with_code_there(Code archive, ConstBytes code);
// New cards of the archive get their codes from the program. What somebody has typed means the same on both
// sides.
bool proposes_codes(Code archive);
// A new card of theirs was refused: until it comes after all, its code isn't that of the card that has it
// here. Unless it was typed it names nobody either. Somebody may have typed the card here himself, by that
// code and name.
Result note_refused_card(Code archive, ConstBytes code, ConstBytes name);
Result forget_refused_card(Code archive, ConstBytes code);

// Our codes in place of theirs: that of the card itself, and those of all cards that its record names. A code
// that isn't known as theirs, and that another card has here, is refusal::code_taken, and so is that of a
// refused card; where a record names it, refusal::not_in_archive.
Result read_own_code(Code archive, std::span<std::byte> record);
Result read_named_codes(Code archive, std::span<std::byte> record);

}
