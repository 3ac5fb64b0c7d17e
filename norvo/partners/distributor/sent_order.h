// An order on its way to a partner's program. Its rows name articles; the others are descriptions.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/orders/order.h"

namespace norvo {

// By the card's own number. A draft can still change: a single one is asked about. Those of a list stay out,
// and so does any that the partner would call by its order number, which it gets when it is confirmed.
enum class Drafts { asked_about, refused };
template <class Side>
Result read_sent_order(
    std::int32_t card, OrderOf<Side>& order, SentFile& sent, Drafts drafts = Drafts::asked_about);

// Who knows an article by its code alone counts its pieces: 2 boxes of 12 are 24. With the company's
// decimals.
template <class Side> rules::Dec pieces_of(const Record<typename Side::Row>& row)
{
    return rules::unit_of<Side>(row).all_pieces().widened(rules::settings().quantity_decimals);
}

// Texts alone are nothing to deliver, and use up no number. Some partners take them all the same.
Result names_articles(const OrderOf<Buying>& order);
// Files without a currency have euros alone.
Result prices_are_in_euro(RecordView<DBAQ::Stored> order);

std::string row_in_words(std::size_t place, std::string_view article);  // "Riga 3, articolo TAZ"
// Of single bytes, as partners count them; a control character is a blank.
std::string in_single_bytes(std::string_view text);

}
