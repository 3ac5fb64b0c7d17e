// The lines of a card that is no longer the one they were written of: its log has them so that whoever
// corrects it changes the right card.
#pragma once

#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/read_card.h"

namespace norvo {

// Into its head's line, where that has the column.
void put_cell(ReadCard& came, Code field, std::string_view value);
// Whoever corrected their log would change the card that they were copied from.
void forget_original(ReadCard& came);
// Its log gets it, too: a file that is read again after a restore gives a second one, and whoever corrects
// both has the card once.
void add_mark(ReadCard& came, const TypesInFile& types, const std::string& card);

// Of lines that have become a new card its log tells what that says: whoever corrects it changes this one.
Result write_anew(ReadCard& came, const TypesInFile& types);
// A card has more decimals than its lines show: a figure stays while its cell says the same.
void keep_figures(Card& own, ReadCard& came, const TypesInFile& types);

}
