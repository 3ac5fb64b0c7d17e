// Cards as the lists of other programs name them: by what they are called, by that program's codes, or by
// codes that a spreadsheet has taken the zeros off. Texts are in the program's characters.
#pragma once

#include "kt4/base/field.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace norvo {

// The code of the only card that has these digits behind zeros. Empty when there is none or several, or when
// the digits alone are a code.
std::string code_with_zeros(Code archive, std::string_view digits);

bool names_other_cards(Code archive, const Field& field);
// What stands in such a field of the archive becomes their code. `letter` is the one that the
// codes of the customers or suppliers begin with who may be meant; 0: both. Answers why nobody can be meant,
// or 0: also for a code that isn't there, which the card's own check tells.
std::int32_t find_named_card(Code archive, const Field& field, char letter, std::string& text);

}
