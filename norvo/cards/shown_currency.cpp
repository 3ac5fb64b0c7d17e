/*
 * Keeps one choice for the whole program, own or other currency, and works out lire or euro from
 * the settings at each call.
 */
#include "norvo/cards/shown_currency.h"

namespace norvo {

static AmountsIn shown = AmountsIn::own_currency;

AmountsIn shown_amounts()
{
    return shown;
}

void show_amounts(AmountsIn currency)
{
    shown = currency;
}

void switch_amounts()
{
    shown = shown == AmountsIn::own_currency ? AmountsIn::other_currency : AmountsIn::own_currency;
}

rules::Currency shown_currency()
{
    const rules::Currency own = rules::settings().shown_currency;
    if (shown == AmountsIn::own_currency)
        return own;
    // With euro as its own currency, a company sees lire here.
    return own == rules::Currency::euro ? rules::Currency::lire : rules::Currency::euro;
}

}
