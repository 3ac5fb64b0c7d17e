/*
 * Checks that the bytes made from keys sort in the order that each kind of key calls for. The
 * tests take a key from find_archive(), encode values with encode_whole() and compare the results
 * as plain strings, first against lists written by hand, then against BT_Compare_SUPER_SPECIAL()
 * on random documents. The last test is about encode(), which turns what someone looks for into
 * the beginning of such bytes, or into nothing if it cannot fit.
 */
#include "database/keys.h"

#include "kt4/files/key_order.h"

#include <gtest/gtest.h>

#include <random>
#include <vector>

using database::encode;
using database::encode_whole;
using database::find_archive;

static std::string little(std::int64_t value, int length)
{
    // Lowest byte first: 256 in four bytes is 00 01 00 00 and would sort before 255, FF 00 00 00,
    // so encoding has to rearrange numbers.
    std::string bytes;
    for (int i = 0; i < length; ++i)
        bytes += static_cast<char>(value >> 8 * i);
    return bytes;
}

// Each list is in the order that a user expects of the key.
TEST(Keys, sort_as_people_read_them)
{
    const struct {
        Code archive;
        std::size_t key;
        std::vector<std::string> in_order;
    } cases[] = {
        {id("DBPN"), 1, {little(-70000, 4), little(-1, 4), little(0, 4), little(255, 4), little(256, 4)}},
        {id("DBMV"), 2, {little(0, 2), little(1, 2), little(40000, 2)}},
        {id("DBCF"), 1, {"C00001", "C0001 ", "C0001A", "F00001"}},
        {id("DBPN"), 5,
            {"A " + little(9, 2) + little(300, 4), "A " + little(300, 2) + little(9, 4),
                "A " + little(300, 2) + little(256, 4), "B " + little(1, 2) + little(1, 4)}},
        {id("DBPA"), 2,
            {"C0000198999       ", "C0000199/         ", "C00001999         ", "C000019910        ",
                "C0000199010       ", "C000019910/A      ", "C000019910/B      ", "C0000199A         ",
                "C0000105007       ", "C00002981         "}},
    };
    for (const auto& c : cases) {
        const database::Key& key = find_archive(c.archive)->keys[c.key - 1];
        // Neighbours are enough, since the order carries over along the list.
        for (std::size_t i = 1; i < c.in_order.size(); ++i)
            EXPECT_LT(encode_whole(key, c.in_order[i - 1]), encode_whole(key, c.in_order[i]))
                << code_text(c.archive) << " key " << c.key << " entry " << i;
    }
}

// Index files of documents sort by a comparison of two keys, the archive by bytes.
TEST(Keys, documents_sort_as_in_index_files)
{
    const database::Key& key = find_archive(id("DBPA"))->keys[1];
    std::mt19937 random(5);
    const auto any_document = [&] {
        std::string document = random() % 2 ? "C00001" : "c00002";
        document += random() % 2 ? "99" : "07";
        // The first three signs drawn come from "0019A", later ones may also be a slash or a
        // blank. So few signs make long common beginnings likely.
        for (int i = 0; i < 10; ++i)
            document += "0019A/ "[random() % (i < 3 ? 5 : 7)];
        return document;
    };
    for (int i = 0; i < 20000; ++i) {
        const std::string a = any_document();
        const std::string b = any_document();
        const int expected = BT_Compare_SUPER_SPECIAL(a, b);
        const int order = encode_whole(key, a).compare(encode_whole(key, b));
        ASSERT_EQ(order < 0, expected < 0) << a << "|" << b;
        ASSERT_EQ(order > 0, expected > 0) << a << "|" << b;
    }
}

TEST(Keys, a_search_may_be_shorter_or_blank_at_the_end)
{
    const auto& code = find_archive(id("DBCF"))->keys[0];
    const std::string whole = encode_whole(code, "C00001");
    EXPECT_TRUE(whole.starts_with(encode(code, "C00")->from));
    // The code has six places: blanks beyond them are dropped, any other sign there makes the
    // search impossible.
    EXPECT_EQ(encode(code, "C00001    ")->from, whole);
    EXPECT_FALSE(encode(code, "C000012"));

    const auto& name = find_archive(id("DBCF"))->keys[1];
    const std::string town = "Forl\x93 ";  // Forlì
    // The name is filled up to its 40 bytes; neither case nor accent counts.
    EXPECT_TRUE(encode_whole(name, town + std::string(34, ' ')).starts_with(encode(name, "forli")->from));

    const auto& number = find_archive(id("DBPN"))->keys[0];
    EXPECT_FALSE(encode(number, std::string_view("\1\0", 2))) << "half a number finds nothing";
}
