// A kit goes into a document as the articles that it is made of.
#pragma once

#include "norvo/trade/trade.h"

namespace norvo {

// Inserts the rows of so many kits at that place, with the headings and texts that the company wants, priced
// by the party's class. Answers how many rows it made.
std::size_t SLkit2dfrows(Trade& trade, std::size_t at, const Article& kit, const rules::Dec& count);

}
