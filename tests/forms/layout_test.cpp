/*
 * Checks that AdjustRect places a layout inside its container and that CounterAdjustRect turns the
 * result back into the same layout.
 */
#include "kt4/forms/layout.h"

#include <gtest/gtest.h>

TEST(Layout, edges_stick_to_the_container)
{
    const Rect container {100, 200, 400, 700};
    const struct {
        // A far side of 0 means the container's far edge; 32000 is what yields its near edge.
        Rect layout;
        Rect expected;
    } cases[] = {
        {{0, 0, 0, 0}, container},
        {{10, 20, 40, 120}, {110, 220, 140, 320}},
        {{-50, 10, 0, -10}, {350, 210, 400, 690}},
        {{-38, -100, -10, -12}, {362, 600, 390, 688}},
        {{32001, 32001, 32001, 32001}, {99, 199, 401, 701}},
        {{10, 10, 32000, 32000}, {110, 210, 100, 200}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(AdjustRect(c.layout, container), c.expected);
        EXPECT_EQ(CounterAdjustRect(c.layout, c.expected, container), c.layout);
    }
}
