// What nobody can type any more into a document or order that was issued, invoiced or delivered: its entry,
// its open item and the customer's paper say the same. A sheet doesn't change it either.
#pragma once

#include "norvo/cards/card_record.h"

#include <string>
#include <vector>

namespace norvo {

// `came` is to take the place of the stored `own`, and gets back what its card locks: fields, rows that can't
// go, and none that can't come. Answers in words what the sheet had otherwise, and why it stays.
std::vector<std::string> keep_locked(const archinfo& archive, Card& own, Card& came);

}
