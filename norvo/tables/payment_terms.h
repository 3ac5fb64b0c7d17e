// Payment terms: when the instalments of a document fall due, and how its amount is shared between them.
#pragma once

#include "common/lists.h"
#include "norvo/cards/card.h"

namespace norvo {

// The three choices of the card that a record keeps in one number.
struct Calculation {
    int sharing = lcpc::equal_parts;
    int vat = 1;
    int taxable = 1;
};
Calculation tcpg_to_form(int code);

std::unique_ptr<CardLogic> new_payment_terms();

}
