// The card of a kit: its components, their total, and their prices for another total.
#pragma once

namespace norvo {

class CardLogic;
class RowRules;
class Rules;

void kit_rules(Rules& r);
void kit_row_rules(CardLogic& kit, RowRules& r);

}
