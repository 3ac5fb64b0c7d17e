// In which currency forms show and take amounts that are kept in lire and in euro: the company's own, or the
// other one while a person looks at them so. That is his alone. Files are in the books' currency, and nothing
// is calculated otherwise meanwhile.
#pragma once

#include "rules/settings.h"

namespace norvo {

enum class AmountsIn { own_currency, other_currency };
AmountsIn shown_amounts();
void show_amounts(AmountsIn currency);  // in all forms, once they are redrawn
void switch_amounts();
rules::Currency shown_currency();

// While one lives: for a list, when the card beside it may be shown in the other one.
class InOwnCurrency {
public:
    InOwnCurrency() { show_amounts(AmountsIn::own_currency); }
    ~InOwnCurrency() { show_amounts(of_card); }
    InOwnCurrency(const InOwnCurrency&) = delete;
    InOwnCurrency& operator=(const InOwnCurrency&) = delete;

private:
    const AmountsIn of_card = shown_amounts();
};

}
