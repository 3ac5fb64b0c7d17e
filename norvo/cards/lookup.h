// Filling a code field from a list: F4 in the field shows the archive that knows the code.
#pragma once

#include "kt4/forms/form_meaning.h"

#include <cstdint>
#include <string>

namespace norvo {

class CardLogic;
struct ListLogic;

// F4 looks the active field's code up; with Shift the card that the code stands for opens.
bool form_command(FMDesc& form, const platform::Event& event);

// What was typed where a code is wanted, but is none: the only card called so gives its code, of several the
// person chooses one.
FormMeaning meaning_of(FMDesc& form, const FormTyped& typed);

// A lookup of a table that offers only what suits the open card: the codes that `refusal` answers with 0.
using CodeCheck = std::int32_t (*)(CardLogic& card, const std::string& code);
void offer_suitable(ListLogic& list, Code table, Code card, CodeCheck refusal);

}
