// Payees: who gets fees from which the firm withholds tax.
#pragma once

#include "norvo/cards/card.h"

#include <string>

namespace norvo {

std::unique_ptr<CardLogic> new_payee_card();

// Whose card names this supplier; blank if there is none.
std::string payee_naming(std::string_view supplier);

// Adds the payee of a supplier with what his card says. Answers 0 or a warning; else why there is none.
Result create_perci_from_cf(CardLogic& supplier);

}
