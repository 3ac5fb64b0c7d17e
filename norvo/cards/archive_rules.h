// The whole table of a card's rules: its logic's, then those that its ArchiveMaker adds.
#pragma once

namespace norvo {

class CardLogic;

void make_rules(CardLogic& logic);  // of a logic that knows its archive

}
