// The card of a kit: its components, their total, and their prices for another total.
#pragma once

#include <string>

namespace norvo {

class CardLogic;
class RowRules;
class Rules;

void kit_rules(Rules& r);
void kit_row_rules(CardLogic& kit, RowRules& r);
// A sentence to put behind another one: who has a price list pays another total than the one that was typed.
// Empty while everybody pays it.
std::string total_at_lists(CardLogic& kit);

}
