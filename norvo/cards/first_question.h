// A question about what was typed comes before anything that follows from it: who thinks better of it has
// lost nothing.
#pragma once

#include <cstdint>

namespace norvo {

class CardLogic;

// `answer` is what a field's rule says to a new value. A warning becomes 0, or brings the old value back as
// the person decides; without anybody to ask it stays. So does any other answer.
std::int32_t ask_first(const CardLogic& card, std::int32_t answer);

}
