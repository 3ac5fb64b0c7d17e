// Where the bank of a customer or supplier stands beside his card: notes and orders take it when they are
// typed, and receipts from their invoice.
#pragma once

#include <string>

namespace norvo {

// Asks once whether those that still have the bank of before take that of the card, as long as no bank has
// them. What names another one stays, and what had none takes it unasked.
void offer_new_bank(const std::string& party, const std::string& former);

}
