// Filling a code field from a list: F4 in the field shows the archive that knows the code.
#pragma once

#include "kt4/forms/form.h"
#include "norvo/session/session.h"

namespace norvo {

class CardLogic;
struct ListLogic;

// F4 looks the active field's code up; with Shift the card that the code stands for opens.
bool form_command(FMDesc& form, const platform::Event& event);

// The same for the field with the caret, in these archives or lookups with a name of their own (ListMaker).
void look_up(FMDesc& form, std::vector<Code> lists);

// A card that was begun from a lookup is stored: F4 in the empty field then begins with it.
void follow_new_card(Code archive, const std::string& code);

// A lookup of a table that offers only what suits the open card: the codes that `refusal` answers with 0.
using CodeCheck = std::int32_t (*)(CardLogic& card, const std::string& code);
void offer_suitable(ListLogic& list, Code table, Code card, CodeCheck refusal);

// The same window without a field: the card of what is chosen opens.
void find_in_table(const archinfo& table);

}
