// Payees: who gets fees from which the firm withholds tax.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

std::unique_ptr<CardLogic> new_payee_card();

// Adds the payee of a supplier with what his card says. Answers 0 or a warning; else why there is none.
Result create_perci_from_cf(CardLogic& supplier);

}
