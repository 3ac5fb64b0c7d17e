/*
 * Checks how pieces and units of an order's row are turned into each other, and how much of a row
 * counts as evaded when goods have left. A RowUnit knows a quantity in units and the same in
 * pieces, and their ratio converts the rest. Quantities go through six stored bytes, so rounding
 * there must not change the pieces that come back.
 */
#include "rules/row_quantity.h"

#include "rules/evasion.h"
#include "rules/settings.h"

#include <gtest/gtest.h>

#include <array>

using namespace rules;

// Through the six bytes that an order's row has for it.
static RowQuantity kept(const RowQuantity& quantity)
{
    std::array<std::byte, 6> place {};
    quantity.typed().store(place);
    return RowQuantity(Dec(place));
}

TEST(RowUnit, pieces_become_parts_of_a_unit_and_come_back_whole)
{
    for (const int decimals : {0, 2, 3}) {
        Settings company;
        company.quantity_decimals = decimals;
        const UsedSettings used(company);
        for (const int of_a_unit : {2, 3, 7, 12, 48, 144, 997}) {
            for (const int units : {1, 3, 70, 500}) {
                const RowUnit row {units, units * of_a_unit};
                // One piece, half a unit, one more than a unit and the whole row. One piece of a
                // box of 12 is 0,0833… units, and what the six bytes keep of it must still come
                // back as exactly 1.
                for (const int pieces : {1, of_a_unit / 2, of_a_unit + 1, units * of_a_unit})
                    ASSERT_EQ(row.pieces_in(kept(row.holding(pieces))), Dec(pieces))
                        << pieces << " of " << units << " × " << of_a_unit;
                ASSERT_EQ(row.holding(units * of_a_unit).typed(), Dec(units));
            }
        }
    }
}

TEST(RowUnit, a_part_of_a_row_is_what_the_stock_allows_in_whole_units)
{
    // 24 pieces a box, so 90 pieces are 3,75 boxes and give 3, while 23 give none. Half a box is
    // wanted as such and its 12 pieces are there, so it isn't cut to 0. With one piece a unit, or
    // no pieces stated, the stock is taken as it is.
    const RowUnit boxes {10, 240};
    const struct {
        const char* name;
        RowUnit unit;
        Dec available, wanted, expected;
    } cases[] = {
        {"enough", boxes, 240, 10, 10},
        {"three boxes and some pieces", boxes, 90, 10, 3},
        {"not even one", boxes, 23, 10, 0},
        {"less than nothing", boxes, -24, 10, 0},
        {"what is wanted may be a part", boxes, 12, Dec(5, 1), Dec(5, 1)},
        {"grams of kilograms", {2500, Dec(25, 1)}, Dec(12, 1), 2000, 1200},
        {"an article's own unit is cut anywhere", {10, 10}, Dec(75, 1), 10, Dec(75, 1)},
        {"a row that doesn't say", {10, 0}, 4, 10, 4},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.unit.within(c.available, RowQuantity(c.wanted)).typed(), c.expected) << c.name;
}

TEST(RowUnit, the_least_quantity_is_reached_by_whole_units)
{
    // 50 pieces are a little more than two boxes of 24 and need a third; 72 fill three exactly and
    // must not ask for a fourth.
    EXPECT_EQ((RowUnit {2, 48}).covering(50).typed(), 3);
    EXPECT_EQ((RowUnit {2, 48}).covering(72).typed(), 3);
    EXPECT_EQ((RowUnit {2, 2}).covering(Dec(75, 1)).typed(), Dec(75, 1));
}

// What is weighed is all although a little is missing. Who gets half of it waits for the rest, whatever was
// said.
TEST(Evasion, goods_by_weight_are_all_with_a_little_less)
{
    const Settings usual;
    const UsedSettings used(usual);
    Record<DBRO::Stored> row;
    row.set(DBRO::quantity, 8).set(DBRO::fiscal_quantity, 8);
    const struct {
        Dec left;
        bool are_all;
        Dec evaded;
    } cases[] = {{Dec(765, 2), true, 8}, {Dec(765, 2), false, Dec(765, 2)}, {4, true, 4},
        {Dec(81, 1), true, Dec(81, 1)}};
    for (const auto& [left, are_all, evaded] : cases)
        EXPECT_EQ(evaded_by<CustomerOrders>(row, left, are_all).typed(), evaded) << left.text();

    // Boxes of tiles are counted, also where one holds less than a square metre: two are missing.
    row.set(DBRO::quantity, 50).set(DBRO::fiscal_quantity, 48);
    // 0,96 a box, so 46,08 are 48 boxes. Only 4 % is missing, less than the 4,4 % that 7,65 of 8
    // lacks above, and still the row isn't taken as whole.
    EXPECT_EQ(evaded_by<CustomerOrders>(row, Dec(4608, 2), true).typed(), 48);
}

// Of 50 metres each; 97,4 have left, and somebody has said that it was all.
TEST(Evasion, two_shorter_rolls_are_two_of_however_many_are_ordered)
{
    const Settings usual;
    const UsedSettings used(usual);
    const struct {
        // 97,4 of 50 each are 1,948, which counts as two rolls. An order of 1,95 is no whole
        // number of rolls and is met as it stands, and for one ordered roll the 1,948 isn't cut.
        Dec ordered, never_delivered, evaded;
    } cases[] = {{2, 0, 2}, {3, 0, 2}, {3, 1, 2}, {Dec(195, 2), 0, Dec(195, 2)}, {1, 0, Dec(1948, 3)}};
    for (const auto& [ordered, never_delivered, evaded] : cases) {
        Record<DBRO::Stored> row;
        row.set(DBRO::quantity, RowQuantity(ordered))
            .set(DBRO::fiscal_quantity, ordered.times(50, 2))
            .set(DBRO::not_evadable, RowQuantity(never_delivered));
        EXPECT_EQ(evaded_by<CustomerOrders>(row, Dec(974, 1), true).typed(), evaded) << ordered.text();
        EXPECT_EQ(evaded_by<CustomerOrders>(row, Dec(974, 1), false).typed(), Dec(1948, 3)) << ordered.text();
        // 1,4 rolls are too far from a whole number to be shorter rolls, even if somebody says
        // that it was all.
        EXPECT_EQ(evaded_by<CustomerOrders>(row, 70, true).typed(), Dec(14, 1)) << ordered.text();
    }
}
