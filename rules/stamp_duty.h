// Stamp duty on the instalments of a document, by the company's rate and brackets.
#pragma once

#include "rules/due_dates.h"

namespace rules {

inline constexpr int paid_by_bank_receipt = 2;

// Each on the amount with its own duty. Above the last bracket there is none.
Dec bank_receipt_duty(const Dec& amount, Currency currency);
Dec per_mille_duty(const Dec& amount, Currency currency);  // in whole euro, or hundreds of lire

LireEuro stamp_duty(std::span<const Instalment> instalments, int payment_kind);

}
