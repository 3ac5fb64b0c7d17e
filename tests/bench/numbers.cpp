// A ledger of a million rows must not feel its amounts.
#include "kt4/base/fixed.h"
#include "kt4/base/record.h"
#include "tests/bench/bench.h"

#include <array>
#include <cstdio>

namespace bench {

static constexpr int rows = 1000;
using Amount = std::array<std::byte, 8>;

void measure_numbers(Table& table)
{
    // Both arrays hold the same prices, as fixed amounts and as plain cents, so that the two sides
    // compute alike.
    std::array<Amount, rows> amounts;
    std::array<std::int64_t, rows> cents;
    for (int i = 0; i < rows; ++i) {
        cents[i] = 123456 + i;
        BinToFixed(2, &cents[i], 8, amounts[i].data(), 8);
        SetFixedDecimals(amounts[i].data(), 2);
    }
    // The first price's digits again, now with three decimals: 123.456. That is why the yardstick
    // divides by 1000.
    Amount quantity {};
    BinToFixed(0, &cents[0], 8, quantity.data(), 8);
    SetFixedDecimals(quantity.data(), 3);
    table.compare(
        "1000 prices by quantity",
        [&] {
            // Each price is a copy, so a repetition starts from the same amounts whatever the
            // product is written to.
            for (Amount price : amounts) {
                ignore(MulFixed(8, 2, Rounding::half_up, quantity.data(), price.data()), "nothing overflows");
                keep(price);
            }
        },
        "rounded 64-bit products",
        [&] {
            for (const std::int64_t price : cents) {
                std::int64_t product = 0;
                // Checks for overflow, as a fixed product has to, though these values stay far
                // below it.
                if (__builtin_mul_overflow(price, cents[0], &product))
                    product = 0;
                // Half of the divisor rounds half up: 123456 times 123456 is 15241383936, which
                // gives 15241384, or 152,413.84.
                keep((product + 500) / 1000);
            }
        },
        10);
    table.compare(
        "1000 amounts as text",
        [&] {
            for (const Amount& amount : amounts)
                keep(to_display(amount, item_type::fixed, 14 | display::right | display::separators).size());
        },
        "snprintf",
        [&] {
            // Reused for all rows; eleven characters and the final zero fit easily.
            char text[32];
            for (const std::int64_t amount : cents)
                keep(std::snprintf(text, sizeof text, "%11.2f", static_cast<double>(amount) / 100));
        },
        1.25);
}

}
