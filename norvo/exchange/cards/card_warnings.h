// What a person hears of a card that his file has brought.
#pragma once

#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/read_card.h"

namespace norvo {

// All that there is to say of one that is to be taken next.
void warn_of(ReadCard& came, CardImport& cards);
// Of one that is here already: cells that have stayed behind.
void warn_of_cells(const ReadCard& came, CardImport& cards);
void warn_of_entry(const ReadCard& came, CardImport& cards);
// Goods that were counted here before their card came. Where somebody types it he is asked.
void warn_of_counted_goods(const ReadCard& came, CardImport& cards);
// The desk would ask about them. What another archive has made of an entry doesn't come with it.
void warn_of_payee_and_asset(ReadCard& came, CardImport& cards);
// The closing's own opening never leaves, but a person may have deleted it there and typed another one.
void warn_of_second_opening(database::EntryHead came, CardImport& cards);
// A shop on the web, or an agent's device, may send its file again: nothing else tells those orders.
void warn_of_order_before(Card& came, CardImport& cards);
// Of one that was typed there and is refused: all columns that such cards have and the file hasn't, so that
// nobody adds one after the other. Empty: there are none.
std::string columns_to_add(ReadCard& came);

}
