/*
 * Reads and changes records through a description that lists code, type, length, offset and count
 * of their fields. One description with a repeated group serves most tests: they look up fields by
 * code, place or path, clear the record, walk through it and cut it short. Copying uses two
 * descriptions of its own, to show fields moving between different layouts.
 */
#include "kt4/base/record.h"

#include "kt4/base/fixed.h"

#include <gtest/gtest.h>

#include <array>
#include <cstring>

namespace {

// A title, a date, then three rows of a code and two amounts.
constexpr Kt2DataItem items[] = {
    {id("NAME"), item_type::text, 4, 0, 1},
    {id("DATE"), item_type::date, 2, 4, 1},
    {id("ROWS"), item_type::group | 2, 18, 6, 3},
    {id("CODE"), item_type::text, 2, 0, 1},
    {id("AMNT"), item_type::fixed, 8, 2, 2},
};

// The 60 bytes are 4 + 2 + 3 * 18. The image refers to the bytes beside it, so a copy of a Record
// would still work on the original's bytes.
struct Record {
    std::array<std::byte, 60> bytes {};
    Kt2Image image {items, bytes};
};

std::string text_of(std::span<const std::byte> bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}

TEST(Record, finds_fields_by_id_place_and_path)
{
    Record record;
    Kt2DataItem item;
    // A field is found by its code or by its place, which counts from 1 and includes the members
    // of groups; 0 and 6 lie outside the five items.
    EXPECT_EQ(SearchKt2DataItem(record.image, id("DATE"), &item), 2);
    EXPECT_EQ(SearchKt2DataItem(record.image, 2, &item), 2);
    EXPECT_EQ(item.id, id("DATE"));
    for (const Code missing : {Code {0}, Code {6}, id("NONE")})
        EXPECT_EQ(SearchKt2DataItem(record.image, missing, nullptr), not_found);

    const auto rows = static_cast<std::int32_t>(id("ROWS"));
    const auto amount = static_cast<std::int32_t>(id("AMNT"));
    // A path names a field and then the repetition, level by level. The offset found counts from
    // the start of the record: 6 before the rows, two rows of 18, 2 for the code and one amount of
    // 8 make 52.
    const std::int32_t second_amount_of_row_3[] = {rows, 3, amount, 2};
    EXPECT_EQ(SearchKt2DataItemEx(record.image, second_amount_of_row_3, &item), 2);
    EXPECT_EQ(item.offset, 6 + 2 * 18 + 2 + 8);

    // Setting a variable returns its former value. In a path it stands for a repetition, so row 2
    // starts at 6 + 18.
    EXPECT_EQ(Kt2SetDollarVar('B', 2), 1);
    const std::int32_t amount_of_row_b[] = {rows, dollar_var('B'), amount};
    EXPECT_EQ(SearchKt2DataItemEx(record.image, amount_of_row_b, &item), 2);
    EXPECT_EQ(item.offset, 6 + 18 + 2);
    // Puts the 1 back, since the variable belongs to no record and would keep its value after the
    // test.
    EXPECT_EQ(Kt2SetDollarVar('B', 1), 2);
    EXPECT_EQ(Kt2SetDollarVar('I', 7), -1);

    const std::int32_t row_4[] = {rows, 4};
    EXPECT_EQ(SearchKt2DataItemEx(record.image, row_4, &item), outside_range);
}

TEST(Record, clears_texts_to_blanks_and_numbers_to_zeros_in_every_row)
{
    Record record;
    // A filler that is neither blank nor zero reveals bytes that clearing has missed.
    record.bytes.fill(std::byte {0x55});
    ZeroKt2Image(record.image);
    const std::string zeros(16, '\0');
    const std::string row = "  " + zeros;
    EXPECT_EQ(text_of(record.bytes), "    " + std::string(2, '\0') + row + row + row);
}

TEST(Record, walks_rows_in_order_and_stops_when_told)
{
    Record record;
    std::string seen;
    const auto visitor = [&](const Kt2Visit& visit) {
        seen += code_text(visit.item.id).substr(0, 1) + std::to_string(visit.repetition);
        // An answer other than 0 ends the walk and becomes its result. It comes at the first field
        // of row 2, so the text ends with C1; the group itself is not visited, only its members.
        return visit.group && visit.group->repetition == 2 ? 7 : 0;
    };
    EXPECT_EQ(VisitKt2Image(record.image, visitor), 7);
    EXPECT_EQ(seen, "N1D1C1A1A2C1");
}

TEST(Record, copies_fields_of_the_same_id_through_their_types)
{
    // Order, lengths and one type differ from the source: the amount widens to 16 bytes and the
    // date becomes text. MORE has no counterpart here and is left out.
    constexpr Kt2DataItem other_items[] = {
        {id("AMNT"), item_type::fixed, 16, 0, 1},
        {id("DATE"), item_type::text, 8, 16, 1},
        {id("NAME"), item_type::text, 6, 24, 1},
    };
    constexpr Kt2DataItem source_items[] = {
        {id("NAME"), item_type::text, 4, 0, 1},
        {id("DATE"), item_type::date, 2, 4, 1},
        {id("AMNT"), item_type::fixed, 8, 6, 1},
        {id("MORE"), item_type::text, 2, 14, 1},
    };
    std::array<std::byte, 16> from {};
    std::array<std::byte, 30> to {};
    const Kt2Image source {source_items, from};
    // The date is 0xA6B2, or 42674, low byte first, and arrives as 31/12/16. The name is filled up
    // with blanks to 6.
    std::memcpy(from.data(), "Rosa\xB2\xA6", 6);
    BufToFixed(8, 2, Rounding::cut, "-12,34", from.data() + 6);
    CopyKt2Image(source, {other_items, to});
    EXPECT_EQ(fixed_text(16, to.data()), "-12,34");
    EXPECT_EQ(text_of(std::span(to).subspan(16)), "31/12/16Rosa  ");
}

TEST(Record, a_record_that_is_too_short_has_no_such_field)
{
    Record record;
    // The date needs bytes 4 and 5, of which only the first is there, so it counts as missing as a
    // whole.
    const Kt2Image cut {items, std::span(record.bytes).first(5)};
    EXPECT_TRUE(field_bytes(cut, id("DATE")).empty());
    EXPECT_EQ(field_bytes(cut, id("NAME")).size(), 4u);
    ZeroKt2Image(cut);
}
