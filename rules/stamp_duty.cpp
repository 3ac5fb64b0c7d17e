/*
 * Works out the duty on each instalment, in lire and in euro apart, and sums the two halves; the
 * kind of payment chooses between brackets and a rate.
 */
#include "rules/stamp_duty.h"

#include <algorithm>

namespace rules {

static Dec bracket_duty(const Dec& amount, Currency currency)
{
    const auto half = currency == Currency::euro ? &LireEuro::euro : &LireEuro::lire;
    const auto& brackets = settings().duty_brackets;
    // The first limit that reaches the amount wins, so brackets must stand in rising order.
    const auto bracket = std::ranges::find_if(
        brackets, [&](const DutyBracket& b) { return (b.limit.*half).compare(amount) >= 0; });
    return bracket == brackets.end() ? Dec() : bracket->duty.*half;
}

static Dec rate_duty(const Dec& amount, Currency currency)
{
    const Dec step = currency == Currency::euro ? 1 : 100;
    // At 12 per mille, 1550 euro give 18.60, cut to 18.
    return amount.times(settings().duty_per_mille, settings().account_decimals())
        .over(1000, 4)
        .to_step(step, Rounding::cut)
        .at(settings().decimals(currency, Figure::amount));
}

Dec bank_receipt_duty(const Dec& amount, Currency currency)
{
    // The duty itself can lift the amount over a limit: with 2 due up to 100, 99 becomes 101 and
    // pays the next bracket's.
    return bracket_duty(amount + bracket_duty(amount, currency), currency);
}

Dec per_mille_duty(const Dec& amount, Currency currency)
{
    return rate_duty(amount + rate_duty(amount, currency), currency);
}

LireEuro stamp_duty(std::span<const Instalment> instalments, int payment_kind)
{
    const auto duty = payment_kind == paid_by_bank_receipt ? bank_receipt_duty : per_mille_duty;
    LireEuro total;
    for (const Instalment& instalment : instalments)
        total = sum(total,
            {duty(instalment.amount.lire, Currency::lire), duty(instalment.amount.euro, Currency::euro)});
    return total;
}

}
