/*
 * Checks how text passes between UTF-8, the program's one-byte Mac character set and the Windows
 * set, and the helpers for case, copies, blanks, numbers, line ends and file extensions. Many
 * cases are tables of input and expected result. What from_utf8 can't store is left out of the
 * result and added to refused, so that a caller can name it. Literals are written in UTF-8, while
 * \x88 is à as a byte of the program's set.
 */
#include "kt4/base/text.h"

#include <gtest/gtest.h>

TEST(Text, every_character_goes_out_as_utf8_and_comes_back)
{
    std::string all;
    for (int c = 1; c < 256; ++c)
        all += static_cast<char>(c);
    std::string refused;
    EXPECT_EQ(from_utf8(to_utf8(all), &refused), all);
    EXPECT_EQ(refused, "");
    EXPECT_EQ(to_utf8("Citt\x88 \xDB 5"), "Città € 5");
}

TEST(Text, a_character_that_cannot_be_stored_is_named)
{
    // The lone E8 at the end begins a UTF-8 sequence that isn't completed, so it's reported as
    // U+FFFD. The expected literal is split behind \x97 because the d that follows is a hex digit
    // and would become part of the escape.
    std::string refused;
    EXPECT_EQ(from_utf8("Łódź 😀 perché\xE8", &refused),
        "\x97"
        "d  perch\x8E");
    EXPECT_EQ(refused, "Łź😀\uFFFD");
}

// What comes from a Mac has them apart, and looks the same.
TEST(Text, an_accent_behind_its_letter_belongs_to_it)
{
    std::string refused;
    EXPECT_EQ(to_utf8(from_utf8("Caffe\u0300 Peru\u0300, A\u030Angstro\u0308m, c\u0327a\u0303o", &refused)),
        "Caffè Perù, Ångström, ção");
    EXPECT_EQ(refused, "");
    // An accent with no letter before it is refused. The set has no s with a caron, so the letter
    // stays and its accent is refused.
    EXPECT_EQ(to_utf8(from_utf8("\u0300s\u030C", &refused)), "s");
    EXPECT_EQ(refused, "\u0300\u030C");
}

// ’è and the like are one letter in UTF-8 too, but of a language that nobody writes here.
TEST(Text, of_a_file_is_taken_as_it_was_written)
{
    // In the Mac set ’è is D5 8F, which is also valid UTF-8 for U+054F, an Armenian letter.
    // Validity alone can't tell the encoding, and both forms must give the same text.
    for (const char* text : {"c’è 99", "e… È ‰", "com’è dov’é", "Gentilə", "caffè"}) {
        const std::string own = from_utf8(text);
        EXPECT_EQ(from_file_text(own), own) << text;
        EXPECT_EQ(from_file_text(text), own) << text;
    }
    std::string refused;
    EXPECT_EQ(from_file_text("Timișoara, Գյումրի", &refused), "Timioara, ");
    EXPECT_EQ(refused, "șԳյումրի");
}

// A key can be longer than its text: ß gives SS and Œ gives OE. The sign € has no plainer form and
// stays.
TEST(Text, keys_lose_accents_ligatures_and_case)
{
    const struct {
        const char* text;
        const char* key;
    } cases[] = {
        {"Forlì", "FORLI"},
        {"L’Aquila", "L'AQUILA"},
        {"Straße", "STRASSE"},
        {"ÀÁÂÃÄÅ ÈÉÊË ÌÍÎÏ ÒÓÔÕÖ ÙÚÛÜ", "AAAAAA EEEE IIII OOOOO UUUU"},
        {"àáâãäå èéêë ìíîï òóôõö ùúûü", "AAAAAA EEEE IIII OOOOO UUUU"},
        {"Œuvre ÆØæø ÿŸ ñÑçÇ ﬁﬂ «5 €»", "OEUVRE AEOAEO YY NNCC FIFL \"5 €\""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(to_utf8(folded(from_utf8(c.text))), c.key);
}

// What both sets hold survives an exchange; the rest is marked.
TEST(Text, exchanged_files_keep_what_both_character_sets_have)
{
    const auto there_and_back = [](const char* utf8) {
        std::string text = from_utf8(utf8);
        MacAsciiStringToWin(text);
        WinAsciiStringToMac(text);
        return to_utf8(text);
    };
    constexpr auto both = "SOCIETÀ ÁÈÉÌÍÒÓÙÚ àèéìòù £ € § © ® “” ‘’ « » … – — ß ñ ç";
    EXPECT_EQ(there_and_back(both), both);
    EXPECT_EQ(MacAsciiCharToWin(0xCB), 0xC0);
    EXPECT_EQ(MacAsciiCharToWin(0xD2), 0x94);
    EXPECT_EQ(MacAsciiCharToWin(0xBC), 0xB0);
    // FE is the mark: ∞, Mac B0, isn't in the Windows set, and Ž, Windows 8E, isn't in the Mac
    // set.
    EXPECT_EQ(MacAsciiCharToWin(0xB0), 0xFE);
    EXPECT_EQ(WinAsciiCharToMac(0x80), 0xDB);
    EXPECT_EQ(WinAsciiCharToMac(0x8E), 0xFE);
}

TEST(Text, characters_know_their_kind_and_case)
{
    EXPECT_TRUE(kt2isprint(0xCA) && kt2isspace(0xCA) && kt2isalpha(0x88) && kt2isxdigit('f'));
    EXPECT_FALSE(kt2isalpha('5') || kt2isdigit('a') || kt2isprint(0x7F));
    EXPECT_EQ(kt2toupper(0x8A), 0x80);
    EXPECT_EQ(kt2toupper(-1), -1);
    // A plain char may be signed; the mask keeps the byte from arriving as a negative number.
    EXPECT_EQ(kt2tolower(from_utf8("Ö")[0] & 0xFF), from_utf8("ö")[0] & 0xFF);
    EXPECT_EQ(utf8_to_capitals("perché no"), "PERCHÉ NO");
    EXPECT_EQ(stricmp("Abc", "aBC"), 0);
    EXPECT_LT(stricmp("ab", "ABC"), 0);
    EXPECT_EQ(strnicmp("abcX", "ABCD", 3), 0);
}

TEST(Text, a_copy_is_bounded_cut_and_filled)
{
    const struct {
        const char* text;
        int size;
        int flags;
        // The length is given because the expected bytes contain zeros, and # marks bytes that
        // must stay untouched. A cut copy answers the full size, 6 for five characters and the
        // zero, and a short one its length unless it's filled. With fill_blanks no zero is
        // written. Size 0 writes nothing and -1 sets no limit.
        std::string_view expected;
        int answer;
    } cases[] = {
        {"abcdefghij", 6, 0, {"abcde\0", 6}, 6},
        {"abcdefghij", 6, copy_flag::ellipsis, {"abcd\xC9\0", 6}, 6},
        {"abcdefghij", 6, copy_flag::ellipsis_middle,
            {"ab\xC9"
             "cd\0",
                6},
            6},
        {"abc", 6, copy_flag::capital, {"ABC\0##", 6}, 3},
        {"aBC", 6, copy_flag::first_capital, {"Abc\0##", 6}, 3},
        {"abc", 6, copy_flag::fill_zeros, {"abc\0\0\0", 6}, 6},
        {"abc", 6, copy_flag::fill_blanks, {"abc   ", 6}, 6},
        {"abc", 1, 0, {"\0#####", 6}, 0},
        {"abc", 0, 0, {"######", 6}, 0},
        {"abc", -1, 0, {"abc\0##", 6}, 3},
    };
    for (const auto& c : cases) {
        std::string out(6, '#');
        EXPECT_EQ(strcpylimit(out.data(), c.text, c.size, c.flags), c.answer) << c.text << c.flags;
        EXPECT_EQ(out, c.expected) << c.text << c.flags;
    }
}

TEST(Text, fields_are_filled_with_blanks_and_read_without)
{
    // The fifth # shows that the field is filled up to 4 without a closing zero. Reading with a
    // negative size keeps the blanks.
    char field[] = "#####";
    EXPECT_EQ(CToString(field, "AB", 4), 2);
    EXPECT_STREQ(field, "AB  #");
    char text[8];
    EXPECT_EQ(StringToC(text, field, 4), 2);
    EXPECT_STREQ(text, "AB");
    EXPECT_EQ(StringToC(text, field, -4), 4);
    EXPECT_EQ(TrimTrail("    ", 4), 0);
    EXPECT_EQ(TrimLead("  AB", 4), 2);
    EXPECT_EQ(trim("  A B "), "A B");
    EXPECT_EQ(trim("   "), "");
}

// used counts blanks and the sign too, so "  -1F" takes 5. Reading 12x4 stops at the x after 2
// characters, or with 0x20 passes over it and gives 124.
TEST(Text, whole_numbers_are_read_and_written_in_any_radix)
{
    const struct {
        const char* text;
        int flags;
        int value;
        int used;
    } cases[] = {{"  -1F", 0x18, -31, 5}, {"12x4", 0, 12, 2}, {"12x4", 0x20, 124, 4}, {"", 0x10, 0, 0},
        {"-2147483648", 0, INT32_MIN, 11}, {"102", 1, 2, 2}};
    for (const auto& c : cases) {
        int used = -1;
        EXPECT_EQ(NAsciiToLongEx(c.text, &used, c.flags), c.value) << c.text;
        EXPECT_EQ(used, c.used) << c.text;
    }
    EXPECT_EQ(LongToAscii(255, 16, 4), "00ff");
    EXPECT_EQ(LongToAscii(-5, -10, 2), "-5");
    // The width includes the minus, so -5 in 4 is -005. A negative radix writes a signed number; a
    // positive one reads the 32 bits as unsigned.
    EXPECT_EQ(LongToAscii(-5, -10, 4), "-005");
    EXPECT_EQ(LongToAscii(-1, 10), "4294967295");
    EXPECT_EQ(LongToAscii(INT32_MIN, -10), "-2147483648");
}

TEST(Text, line_ends_change_between_the_three_conventions)
{
    using namespace line_end;
    // Stray halves of a line end vanish: with from_crlf a single \r or \n is dropped. Between cr
    // and crlf the characters change sets as well, 88 to E0 for à, unless keep_characters is
    // given. Without a target the result is empty.
    const struct {
        std::string_view text;
        int flags;
        std::string_view expected;
    } cases[] = {
        {"a\r\nb", from_crlf | to_lf, "a\nb"},
        {"a\rb\nc\r\n", from_crlf | to_cr, "abc\r"},
        {"a\nb\r", from_lf | to_crlf, "a\r\nb"},
        {"a\r\x88", from_cr | to_crlf, "a\r\n\xE0"},
        {"a\r\x88", from_cr | to_crlf | keep_characters, "a\r\n\x88"},
        {"\xE0\r\n", from_crlf | to_cr | close_with_zero, {"\x88\r\0", 3}},
        {"a\nb\r", from_lf | to_lf, "a\nb\r"},
        {"a\nb", from_lf, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(EOLTranslate(c.text, c.flags), c.expected) << c.text << c.flags;
}

TEST(Text, file_names_change_their_extension)
{
    using namespace extension_flag;
    // The old extension comes back as four characters, padded with zeros or, on request, blanks.
    // cut_equal removes just the extension it was given. A dot before a colon belongs to no
    // extension.
    const struct {
        const char* name;
        int flags;
        const char* extension;
        const char* expected;
        Code old;
    } cases[] = {
        {"report.txt", cut | append, "csv", "report.csv", id("txt\0")},
        {"report.txt", blanks, "", "report.txt", id("txt ")},
        {"Rossi s.r.l..NORV", cut_equal, "NORV", "Rossi s.r.l.", id("NORV")},
        {"Rossi s.r.l", cut_equal, "NORV", "Rossi s.r.l", id("l\0\0\0")},
        {"disk.1:file", cut | append, "csv", "disk.1:file.csv", 0},
    };
    for (const auto& c : cases) {
        std::string name = c.name;
        EXPECT_EQ(SetFileExt(name, c.flags, c.extension), c.old) << c.name;
        EXPECT_EQ(name, c.expected);
    }
    constexpr FileExtension table[] = {{id("JPEG"), "jpg"}};
    EXPECT_EQ(GetFileExtFromID(id("JPEG"), table), "jpg");
    // Without a table entry the code itself serves, cut to three characters unless a larger limit
    // is passed.
    EXPECT_EQ(GetFileExtFromID(id("TEXT")), "TEX");
    EXPECT_EQ(GetFileExtFromID(id("gz\0\0"), {}, 4), "gz");
}
