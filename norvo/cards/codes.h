// Codes that stand for a card elsewhere: which archives know them, and what they mean.
#pragma once

#include "database/client.h"

#include <string>
#include <vector>

namespace norvo {

// The archives that know a field's codes: the one that its form names, then others.
std::vector<Code> GetExtraDBDataList(Code field, Code first);

// 0, -2015 for a code that nobody knows, or -2013 for one whose card is marked as deleted. `name` gets the
// card's description (UTF-8). A code that begins with '#' stands for several cards.
Result dbdecode(const std::vector<Code>& archives, ConstBytes code, std::string& name);

}
