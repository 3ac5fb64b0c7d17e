/*
 * Compares typed codes with stored ones: blanks, case and the kind of stroke don't matter and
 * strokes may be left out, but a typed stroke must be in the code.
 */
#include "rules/said_code.h"

#include <gtest/gtest.h>

TEST(SaidCode, has_the_strokes_that_were_typed_and_no_blanks)
{
    const struct {
        const char* code;
        const char* typed;
        bool expected;
    } cases[] = {
        {"0 986 901 101 ", "0986901101", true},
        {"W 703/4", "w7034", true},
        {"W 703/4", "W703-4", true},
        {"W 7034", "W703/4", false},
        {"125", "12.5", false},
        {"W 703/40", "W703/4", false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rules::is_said_so(c.code, c.typed), c.expected) << c.code << ' ' << c.typed;
}
