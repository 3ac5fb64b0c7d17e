// Cards that are built here for another installation, and aren't stored: entries where that one keeps the
// journal, documents that a statistic makes.
#pragma once

#include "norvo/cards/card_record.h"

#include <string>

namespace norvo {

// The card leaves with the next export if the caller's transaction is stored, also from a client.
// `document`: the sales document that it is being made of, for formats that tell of it.
Result hand_over(const archinfo& archive, Card& card, ConstBytes document = {});

using HandOver = Result (*)(const archinfo& archive, Card& card, ConstBytes document);
void install_hand_over(HandOver procedure);  // the exchange does, at the start, and the next one

// What another installation has of a stored card that has left, or may have left, for good: no change of it
// follows. Empty: nothing, or changes do follow.
std::string as_it_left(const archinfo& archive, std::int32_t card);

using AsItLeft = std::string (*)(const archinfo& archive, std::int32_t card);
void install_as_it_left(AsItLeft procedure);

}
