// A firm that goes on from another program may have forgotten to say which number it had come to there. Then
// the next document would have one that is on paper already.
#pragma once

#include "norvo/sales/document.h"

namespace norvo {

// What to ask before so many documents are numbered from this one on: others of its type have such numbers,
// whoever their customers are, or open items that came from elsewhere go beyond them. Empty when there is
// nothing to ask; also for whoever has agreed to it with the number before.
std::string question_of_numbers(DocumentHead first, std::size_t count = 1);

}
