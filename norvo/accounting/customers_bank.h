// Where the bank and the terms of payment of a customer or supplier stand beside his card: notes and orders
// take them when they are typed, and receipts from their invoice.
#pragma once

#include <string>

namespace norvo {

// Asks once whether those that still have the bank of before take that of the card, as long as no bank has
// them. What names another one stays, and what had none takes it unasked.
void offer_new_bank(const std::string& party, const std::string& former);
// Which of his open documents and orders still have the terms of payment of before; empty where none has.
std::string left_on_terms(const std::string& party, const std::string& former);
// Which of those whose goods are still here send them to the street of before.
std::string left_at_destination(const std::string& party, const std::string& former);

}
