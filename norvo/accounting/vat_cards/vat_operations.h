// The card of an operation in the yearly communication of what is relevant for VAT.
#pragma once

#include "norvo/cards/makers.h"

#include <cstdint>

namespace norvo {

std::unique_ptr<CardLogic> new_vat_operation();

std::int32_t NextNumIVARIL();  // a proposal: the database gives the number

}
