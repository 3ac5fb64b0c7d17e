/*
 * Sorts and searches records of equal length that lie side by side as bytes, and calculates
 * checksums over them. The order comes from a comparison handed in, often compare_bytes with the
 * offset and length of a key. Places found count from 1, with 0 for none, while the index for
 * inserting counts from 0.
 */
#include "kt4/base/sort.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <string>

// A writable view, not a copy: sorting through it changes the string itself.
static std::span<std::byte> bytes(std::string& text)
{
    return std::as_writable_bytes(std::span(text));
}

TEST(Sort, records_come_in_the_order_of_their_field)
{
    std::mt19937 random(1);
    std::string records;
    std::vector<std::string> expected;
    for (int i = 0; i < 500; ++i) {
        // Six digits without exception, so each record has 8 bytes, and sorting whole strings
        // gives the same order as sorting by the key.
        const std::string key = std::to_string(100'000 + random() % 900'000);
        expected.push_back("x" + key + "y");
        records += expected.back();
    }
    std::ranges::sort(expected);
    ASSERT_EQ(Kt2Sort(bytes(records), 8, compare_bytes(1, 6)), 0);
    for (std::size_t i = 0; i < expected.size(); ++i)
        EXPECT_EQ(records.substr(i * 8, 8), expected[i]);
    // 4000 bytes do not divide into records of 7.
    EXPECT_EQ(Kt2Sort(bytes(records), 7, compare_bytes(1, 6)), bad_argument);
    // A comparison that contradicts itself must not keep the sort from ending.
    EXPECT_EQ(Kt2Sort(bytes(records), 8, [](auto, auto) { return 1; }), 0);
}

TEST(Sort, finds_the_first_and_the_last_of_equal_records)
{
    std::string records = "137779";
    // The sevens stand at places 3 to 5. For the absent 4, first gives the next greater record at
    // 3, last the next smaller at 2, and any gives 0; the insert index 2 lies between them.
    const struct {
        char key;
        Equal which;
        int place;
        int insert;
    } cases[] = {{'7', Equal::any, 3, 2}, {'7', Equal::first, 3, 2}, {'7', Equal::last, 5, 2},
        {'4', Equal::any, 0, 2}, {'4', Equal::first, 3, 2}, {'4', Equal::last, 2, 2},
        {'0', Equal::last, 0, 0}};
    for (const auto& c : cases) {
        const auto key = static_cast<std::byte>(c.key);
        const Found found = Kt2BinarySearch(bytes(records), 1, &key, c.which, compare_bytes(0, 1));
        EXPECT_EQ(found.place, c.place) << c.key;
        EXPECT_EQ(found.insert_index, c.insert) << c.key;
    }
}

TEST(Sort, checksums_continue)
{
    std::string text = "abcd";
    const std::uint32_t three = Kt2CRC32(0, bytes(text).first(3));
    EXPECT_EQ(three, 0x352441C2u);
    EXPECT_EQ(Kt2CRC32(three, bytes(text).subspan(3)), Kt2CRC32(0, bytes(text)));
    // An empty run gives 0 and not the value handed in, so callers who join pieces must leave out
    // empty ones.
    EXPECT_EQ(Kt2CRC32(5, {}), 0u);
}

TEST(Sort, values_and_runs_are_found_too)
{
    std::int16_t small[] = {5, -3, 900, 1};
    std::int32_t large[] = {70'000, -70'000, 1};
    ASSERT_EQ(Kt2Sort2(small), 0);
    ASSERT_EQ(Kt2Sort4(large), 0);
    EXPECT_TRUE(std::ranges::is_sorted(small));
    // Sorted, the values are -3, 1, 5 and 900, which puts 900 at place 4.
    EXPECT_EQ(Kt2BinarySearch2(small, 900, Equal::any), 4);
    EXPECT_EQ(Kt2BinarySearch4(large, 2, Equal::any), 0);

    std::string records("b\0a\0c\0", 6);
    ASSERT_EQ(Kt2SortByString(bytes(records), 2, 0, 0), 0);
    EXPECT_EQ(records, std::string("a\0b\0c\0", 6));

    // The linear search needs no sorted records; the sevens stand at 3 to 5 between other values.
    std::string run = "9177718";
    const auto seven = static_cast<std::byte>('7');
    const auto none = static_cast<std::byte>('0');
    EXPECT_EQ(Kt2LinearSearch(bytes(run), 1, &seven, Equal::first, compare_bytes(0, 1)), 3);
    EXPECT_EQ(Kt2LinearSearch(bytes(run), 1, &seven, Equal::last, compare_bytes(0, 1)), 5);
    EXPECT_EQ(Kt2LinearSearch(bytes(run), 1, &none, Equal::any, compare_bytes(0, 1)), 0);
}
