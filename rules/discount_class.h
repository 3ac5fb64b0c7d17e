// Discounts that a customer gets by his class, and the framework agreements that documents name.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "rules/decimal.h"

#include <span>
#include <string>
#include <string_view>

namespace rules {

// What classes know of an article, and the rows they have for it. Blanks at the end don't count.
struct ArticleKind {
    std::string_view article;
    std::string_view category;  // its first two characters are the main category
    std::string_view producer;
};

struct ClassRow {
    std::string article;
    std::string category;
    std::string producer;
    std::string expression;
    LireEuro net_price;
};

struct ClassDiscount {
    enum class Kind { none = 0, expression = 1, net_price = 2 };
    Kind kind = Kind::none;
    std::string expression;
    LireEuro net_price;
};

// A row for the article itself wins; then producer and category together, the category, the producer, the
// main category. Of equal rows the last counts.
ClassDiscount class_discount(const ArticleKind& article, std::span<const ClassRow> rows);

struct Agreement {
    DayNumber start = 0;
    DayNumber end = 0;         // 0: open
    std::string_view partner;  // the customer, or the supplier, with whom it was made
};

// 0, -2289 outside its time, -4028 when it is another's.
Result check_agreement(const Agreement& agreement, DayNumber date, std::string_view partner);

}

// 0 when the category is selected: by its main category when two characters are given, else as a whole.
int test_categ(std::string_view category, std::string_view selection);
