// A payee who gets an instalment in parts: the tax of each is due by its own day, so each is a fee of its
// own.
#pragma once

#include "rules/fee.h"
#include "rules/fee_payment.h"

#include <vector>

namespace rules {

// What was paid of an instalment, one part after the other, and its rest. They share its number.
std::vector<Fee> parts_of_instalment(const Fee& whole, const std::vector<LireEuro>& paid);
bool are_of_one_instalment(const Fee& one, const Fee& other);

// The fees of one invoice, as its payments have it.
std::vector<Fee> parts_as_paid(
    const std::vector<Fee>& fees, const Dec& owed, const std::vector<PaymentMade>& payments);
// Whether they stand so, in whatever order the payments were typed. Whoever has typed another part, day or
// tax on a card meant it.
bool are_as_paid(const std::vector<Fee>& fees, const Dec& owed, const std::vector<PaymentMade>& payments);

}
