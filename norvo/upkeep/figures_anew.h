// Balances may have come into an empty company with their cards. Once it also gets the entries or documents
// that made them, they count twice. For stock see arrived_stock.h.
#pragma once

#include "kt4/base/error.h"

namespace norvo {

// Those that this archive moves, after cards from another installation. Only where most figures that differ
// from what was posted are exactly twice that: else the cards have brought what nothing here explains.
Result take_back_doubled_totals(Code archive);

// What is on order, and what customers and suppliers owe: for the first cards of this archive.
Result add_up_open_figures(Code archive);

}
