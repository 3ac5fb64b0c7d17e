// The card of an open item: a document that a customer or a supplier has to settle, and what has moved it.
#pragma once

#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_open_item();
std::int32_t NextPARegNum();

}
