/*
 * Checks cards that describe records: finding fields by a path of ids and row numbers, flipping,
 * clearing and copying. The fixture builds the stored form byte by byte, reads it into card and
 * points card at record, so the calls work on its 14 bytes. The last test feeds in damaged
 * descriptions.
 */
#include "kt4/base/extended_card.h"

#include "kt4/base/flip.h"
#include "kt4/base/memory.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>
#include <string>

// A stored card of a name and two rows, each of a text of 3 and a number of 2 bytes.
class ExtendedCardTest : public testing::Test {
protected:
    void SetUp() override
    {
        add_card({{id("NAME"), item_type::text, 4, 0, 1}, {id("ROWS"), item_type::group, 5, 4, 2}}, 14);
        // These words must be stored before the second card, which starts at the end of stored.
        // The 36 leads from the 64-byte head past two items of 18 bytes to place 100, and the 40
        // there leads to 104, where that card begins.
        word(56, 1);
        word(60, 36);
        word(64 + 36, 40);
        add_card({{id("TEXT"), item_type::text, 3, 0, 1}, {id("NUMB"), item_type::integer, 2, 3, 1}}, 5);
        ASSERT_EQ(read_extended_card(std::as_bytes(std::span(stored)), card), 0);
        card.data = std::as_writable_bytes(std::span(record));
    }
    void word(std::size_t place, std::uint32_t value)
    {
        stored.resize(std::max(stored.size(), place + 4));
        store_little<std::uint32_t>(stored.data() + place, value);
    }
    void add_card(std::initializer_list<Kt2XItem> items, std::uint32_t length)
    {
        const std::size_t start = stored.size();
        word(start + 4, static_cast<std::uint32_t>(items.size()));
        word(start + 8, length);
        stored.resize(start + 64);
        for (const Kt2XItem& item : items) {
            // Written field by field, as the 18 bytes leave no gap between the 2-byte type and the
            // 4-byte length.
            char bytes[18];
            store_little<Code>(bytes, item.id);
            store_little<std::uint16_t>(bytes + 4, item.type);
            store_little<std::int32_t>(bytes + 6, item.length);
            store_little<std::int32_t>(bytes + 10, item.offset);
            store_little<std::int32_t>(bytes + 14, item.repeat);
            stored.append(bytes, sizeof bytes);
        }
    }

    std::string stored;
    // The length is given because the text has zero bytes in it.
    std::string record = std::string("abcdxyz\1\0uvw\2\0", 14);
    Kt2XCard card;
};

static std::int32_t key(const char (&text)[5])
{
    return static_cast<std::int32_t>(id(text));
}

TEST_F(ExtendedCardTest, fields_are_found_through_repeated_cards)
{
    // A path is group, row from 1, then field. The place is 4 for the group, 5 for the first row
    // and 3 within the row, so 12.
    const std::int32_t second_number[] = {key("ROWS"), 2, key("NUMB")};
    Kt2XItem item;
    EXPECT_EQ(SearchKt2XCardItem(card, second_number, &item), 2);
    EXPECT_EQ(item.offset, 12);
    EXPECT_EQ(Kt2XCardElemToDataPointer(card, second_number).value[0], std::byte {2});
    const std::int32_t third_row[] = {key("ROWS"), 3};
    EXPECT_EQ(SearchKt2XCardItem(card, third_row), bad_argument);
    EXPECT_EQ(SearchKt2XCardItem(card, std::span(second_number).first(1)), bad_argument);
    EXPECT_EQ(SearchKt2XCardItem(card, std::span(second_number).last(1)), not_found);

    FlipXCardData(card, FlipMode::numbers);
    EXPECT_EQ(record, std::string("abcdxyz\0\1uvw\0\2", 14));
    ZeroKt2XCard(card);
    EXPECT_EQ(record, std::string("       \0\0   \0\0", 14));
}

TEST_F(ExtendedCardTest, values_go_between_both_kinds_of_records)
{
    constexpr Kt2DataItem items[]
        = {{id("ROWS"), item_type::group | 2, 5, 0, 2}, {id("TEXT"), item_type::text, 3, 0, 1},
            {id("NUMB"), item_type::integer, 2, 3, 1}, {id("NAME"), item_type::text, 6, 10, 1}};
    std::string plain(16, '?');
    const Kt2Image image {items, std::as_writable_bytes(std::span(plain))};
    // Fields are matched by id, not by place: NAME moves from the front to the end and is filled
    // with blanks from 4 to 6.
    CopyKt2XCard(card, extended(image));
    EXPECT_EQ(plain, std::string("xyz\1\0uvw\2\0abcd  ", 16));
    const std::string before = record;
    ZeroKt2XCard(card);
    CopyKt2XCard(extended(image), card);
    EXPECT_EQ(record, before);
}

TEST_F(ExtendedCardTest, a_damaged_description_never_does_harm)
{
    std::mt19937 random(1);
    int refused = 0;
    for (int round = 0; round < 2000; ++round) {
        // Every fourth round also cuts the description short, 500 in all, so the count below asks
        // for more refusals than these.
        std::string damaged = stored.substr(0, round % 4 ? stored.size() : random() % stored.size());
        if (!damaged.empty())
            damaged[random() % damaged.size()] = static_cast<char>(random());
        Kt2XCard read {.data = card.data};
        refused += !read_extended_card(std::as_bytes(std::span(damaged)), read).ok();
        ZeroKt2XCard(read);
    }
    EXPECT_GT(refused, 500);
}
