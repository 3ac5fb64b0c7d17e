/*
 * Exercises a list of fixed-length elements that are found by their leading bytes, and the
 * conversion of typed text into the bytes of a record field. The list has to be opened before
 * elements are added and is closed at the end. Positions count from 1, so that 0 can mean that
 * nothing was found.
 */
#include "norvo/cards/token_list.h"

#include "database/client.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"

#include <gtest/gtest.h>

#include <array>
#include <string>

namespace norvo {

static std::string element(std::string code, char mark)
{
    // Pads with the mark up to the 20 bytes of an element; a code longer than that would make the
    // unsigned difference wrap round.
    return code + std::string(20 - code.size(), mark);
}

TEST(TokenList, finds_elements_by_the_bytes_they_begin_with)
{
    tok_list list {.element_length = 20, .key_length = 6};
    ASSERT_EQ(open_tok_list(list), 0);
    for (const auto& [code, mark] : {std::pair("C00001", 'a'), {"C00002", 'b'}, {"C00001", 'c'}})
        ASSERT_EQ(add_tok(list, key_bytes(element(code, mark))), 0);
    EXPECT_EQ(find_tok(list, key_bytes("C00001")), 1);
    EXPECT_EQ(find_next_tok(list, 2, key_bytes("C00001")), 3);
    EXPECT_EQ(find_next_tok(list, 4, key_bytes("C00001")), 0);
    EXPECT_EQ(find_tok(list, key_bytes("C00003")), 0);

    std::string read(20, '-');
    const auto room = std::as_writable_bytes(std::span(read));
    // Three elements are stored, so 0 and 4 lie just outside on either side, and the room keeps
    // its dashes.
    for (const int nowhere : {0, 4})
        get_tok(list, nowhere, room);
    EXPECT_EQ(read, std::string(20, '-'));
    put_tok(list, 2, key_bytes(element("F00007", 'd')));
    get_tok(list, 2, room);
    EXPECT_EQ(read, element("F00007", 'd'));
    EXPECT_EQ(close_tok_list(list), 0);
    EXPECT_EQ(find_tok(list, key_bytes("C00001")), 0);
}

TEST(TokenList, a_typed_text_becomes_the_value_of_a_record)
{
    std::array<std::byte, 8> value {};
    EXPECT_EQ(convert_str2dataitem("1234", value, {0, item_type::integer, 4}), 4);
    EXPECT_EQ(load_little<std::int32_t>(value.data()), 1234);
    // The day comes first: 12/03 is the twelfth of March.
    EXPECT_EQ(convert_str2dataitem("12/03/2026", value, {0, item_type::date, 2}), 2);
    EXPECT_EQ(load_little<DayNumber>(value.data()), day_number(2026, 3, 12));
    // The field has two bytes, so the third letter is dropped and the length returned is 2.
    EXPECT_EQ(convert_str2dataitem("ABC", value, {0, item_type::text, 2}), 2);
    EXPECT_EQ(value[1], std::byte {'B'});
    // Case is ignored, and 0 means that the text is contained.
    EXPECT_EQ(ric_contains("ABCdef", "cde"), 0);
    EXPECT_EQ(ric_contains("ABCdef", "xyz"), 1);
    EXPECT_EQ(ric_contains("AB", "ABC"), 1);
}

}
