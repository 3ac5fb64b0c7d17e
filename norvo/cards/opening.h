// Opening lists and cards from anywhere in the program.
#pragma once

#include "database/client.h"
#include "norvo/session/session.h"

#include <string_view>

namespace norvo {

bool open_and_stack_arch(const archinfo& archive);  // the list window; false: not permitted
void open_form(const archinfo& archive);            // the card window
// Both. While a dialog or a panel waits for its answer the card alone, which then stands before it. False:
// not permitted, or the card is open behind what waits, and the person was told.
bool open_list_and_form(const archinfo& archive);
bool open_form_in_front(const archinfo& archive);  // the card alone, also before another card
bool question_waits();                             // a modal window is in front
// The card whose key begins with the value (UTF-8), in its window; false: not found or not permitted.
bool open_form_from_key(Code archive, int key, std::string_view value);
bool open_form_from_key(Code archive, int key, ConstBytes value);  // as the record stores it
bool open_form_from_recspec(const archinfo& archive, int key, RecordSpec spec);

}
