// A question about what was typed comes before anything that follows from it: who thinks better of it has
// lost nothing.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

// Shows a refusal or a warning where it was typed, and answers above 0 to stay there. Whoever types ahead
// hasn't read it yet, so Return goes back to the field.
std::int32_t alert_at_field(std::int32_t code);

// `answer` is what a field's rule says to a new value. A warning becomes 0, or brings the old value back as
// the person decides; without anybody to ask it stays. So does any other answer.
std::int32_t ask_first(const CardLogic& card, std::int32_t answer);

// In check() and checked(): 0 when the person accepts the warning. Return stays on the card, at the field.
std::int32_t ask_before_save(CardLogic& card, std::int32_t warning, FieldId field, int row = 0);
// The same with a question that says more than a warning can. An empty one asks nothing; nor is anybody
// asked without a window.
std::int32_t ask_before_save(CardLogic& card, const std::string& question, FieldId field, int row = 0);
// Where no field is at fault: the caret stays where it is.
std::int32_t ask_before_save(const std::string& question);

}
