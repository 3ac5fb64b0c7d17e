// What the lines of a person's sheet change in a card, or say of a new one, typed as at the desk.
#pragma once

#include "norvo/exchange/cards/integrations.h"
#include "norvo/exchange/cards/read_card.h"
#include "norvo/exchange/cards/sheet_memory.h"
#include "norvo/exchange/cards/typed_card.h"

namespace norvo {

Field day_of_card(Code archive);  // of a document, an order, a movement or an entry

// A code that is missing is named when the card is written.
void type_lines(SheetCard as, Card& former, ReadCard& came);
// The lines were copied from those of this card.
void follow_original(ReadCard& came, Card& original);
// Cells that this file had emptied beside another article or party have what that brings: the card hasn't
// refused them, and they stay when the file comes again.
void forget_emptied_cells(
    Code archive, const IEMType& columns, const std::string& file, std::vector<KnownLines>& known);
void follow_entry(ReadCard& came, Card& own, Integrations& integrations);
void keep_locked_cells(ReadCard& came, Card& own);

// Such as the kind of a movement: nobody types it, and whoever copies a line has it.
bool lacks_what_cards_fill(ReadCard& came);
// Neither a card that was here or elsewhere, nor one copied from that.
bool was_typed(ReadCard& came);
// The card would say nothing else if it took these lines.
bool is_as_stored(const ReadCard& came, Card& own);

}
