// Discounts as people write them: 10+5 (one after the other), 10-5 (5 % back on), =3 (an amount), *1,5 (a
// factor), /A5 (an entry of the table of discounts).
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace rules {

enum class DiscountKind { percentage, amount, from_table };

struct Discount {
    DiscountKind kind = DiscountKind::percentage;
    std::int64_t value = 0;  // in ten-thousandths: 14,5 % is 145000
    std::string expression;  // of the table's entry, when it came from there
};

namespace discount_error {
inline constexpr std::int32_t unreadable = -2004;
inline constexpr std::int32_t not_in_table = -2015;
inline constexpr std::int32_t above_hundred = -2062;
}

// The expression of a table's entry by its two characters; nothing when there is none.
using DiscountTable = std::function<std::optional<std::string>(std::string_view code)>;

Result read_discount(std::string_view expression, const DiscountTable& table, Discount& discount);

}
