// Discounts as people write them: 10+5 (one after the other), 10-5 (5 % back on), =3 (an amount), *1,5 (that
// percentage, as it stands), /A5 (an entry of the table of discounts).
#pragma once

#include "kt4/base/error.h"
#include "rules/decimal.h"
#include "rules/settings.h"

#include <string>
#include <string_view>

namespace rules {

enum class DiscountKind { percentage = 0, amount = 1, from_table = 2 };

struct Discount {
    DiscountKind kind = DiscountKind::percentage;
    Dec value;
    std::string expression;  // of the table's entry, when it came from there
};

// Entries come from the company's table. Blanks at the end don't count, and nothing typed is no discount. A
// refusal leaves an empty discount.
Result read_discount(std::string_view expression, Discount& discount);
// What is added to a cost or a price is written alike, but may pass a hundred: 150 is 150 %.
Result read_markup(std::string_view expression, Discount& markup);

// What a discount takes off an amount; an expression that can't be read takes nothing. An amount counts once
// for each of `quantity`, unless that is 0.
struct Reduction {
    Dec value;
    bool is_amount = false;
};
Reduction discount_on(const Dec& amount, const Discount& discount, const Dec& quantity, Currency currency,
    Figure figure = Figure::amount);
Reduction discount_on(const Dec& amount, std::string_view expression, const Dec& quantity, Currency currency,
    Figure figure = Figure::amount);

}

// The kind (0 to 2) or an error; `stored` gets the expression of a table's entry, 12 characters.
Result CompSconto(std::string_view expression, StdVal value, char* stored = nullptr);
// What it takes off the amount. They answer 1 when the discount is an amount, else 0; `length` is that of the
// expression.
int _getsconto(const char* expression, const rules::Dec& quantity, const rules::Dec& amount, StdVal out,
    int length, rules::Currency currency, rules::Figure figure = rules::Figure::amount);
int getsconto(const char* expression, const rules::Dec& quantity, const rules::Dec& amount, StdVal out,
    int length, rules::Figure figure = rules::Figure::amount);
int getscontoinEURO(const char* expression, const rules::Dec& quantity, const rules::Dec& amount, StdVal out,
    int length, rules::Figure figure = rules::Figure::amount);
