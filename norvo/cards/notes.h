// The notes of a card: free text that belongs to it and is saved with it.
#pragma once

namespace norvo {

class CardWindow;

void edit_notes(CardWindow& card);

}
