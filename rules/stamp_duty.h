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

// Of the first `count` instalments.
inline void calcbolli(
    LIEUVal out, int count, int payment_kind, std::span<const rules::Instalment> instalments)
{
    out = rules::stamp_duty(instalments.first(static_cast<std::size_t>(count)), payment_kind);
}
inline void bollirb(const rules::Dec& amount, StdVal duty, rules::Currency currency)
{
    duty = rules::bank_receipt_duty(amount, currency);
}
inline void permille(const rules::Dec& amount, StdVal duty, rules::Currency currency)
{
    duty = rules::per_mille_duty(amount, currency);
}
