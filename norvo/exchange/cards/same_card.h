// Whether a card that comes says the same as a stored one, or is meant to be that at all.
#pragma once

#include "database/archive.h"
#include "norvo/exchange/cards/left_out.h"

namespace norvo {

// With its rows, but for what each archive notes for itself.
bool holds_the_same(const archinfo& archive, Card& own, Card& came);

// What lists find the card by, where a file without marks tells it.
std::vector<database::Segment> told_keys(const database::Archive& archive, const LeftOut& left_out);
// A file whose marks somebody has taken out may come from another archive, where another card has this
// number: most of what lists find the card by has to agree.
bool is_same_card(const archinfo& info, Card& own, Card& came, const LeftOut& left_out);

}
