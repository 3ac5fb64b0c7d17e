// Payment terms: when the instalments of a document fall due, and how its amount is shared between them.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

std::unique_ptr<CardLogic> new_payment_terms();

}
