/*
 * Splits lines at tabs and checks that texts survive being written as a field and read again. Each
 * call of next_field takes one field off the front of the view, so calls in turn walk the line
 * until nothing is left.
 */
#include "kt4/files/delimited.h"

#include <gtest/gtest.h>

#include <vector>

TEST(DelimitedText, has_the_fields_that_a_spreadsheet_meant)
{
    // Quotes are taken off only when they enclose the whole field; an unclosed one stays as text.
    const struct {
        std::string_view line;
        std::vector<std::string> fields;
    } cases[] = {
        {"AB\tCD", {"AB", "CD"}},
        {"\t\tZ", {"", "", "Z"}},
        {"\"Bar \"\"Sport\"\"\"\t\"a\tb\"", {"Bar \"Sport\"", "a\tb"}},
        {"\"Sport\" Bar\tx", {"\"Sport\" Bar", "x"}},
        {"\"aperto\tx", {"\"aperto", "x"}},
    };
    for (const auto& c : cases) {
        std::string_view rest = c.line;
        for (const std::string& field : c.fields)
            EXPECT_EQ(next_field(rest), field) << c.line;
        EXPECT_TRUE(rest.empty()) << c.line;
    }
    for (const std::string_view text : {"Bar", "\"Bar\"", "a\tb", "", "\""}) {
        const std::string field = as_field(text);
        std::string_view rest = field;
        EXPECT_EQ(next_field(rest), text);
    }
}
