/*
 * Checks how text from Windows is told from the program's own Mac characters and from UTF-8, and
 * how signs that the program lacks are replaced. Samples are written in UTF-8; to_windows and
 * from_utf8 turn them into the two one-byte sets, so one sample serves three expectations.
 */
#include "kt4/base/windows_text.h"

#include "kt4/base/text.h"

#include <gtest/gtest.h>

// Reverses windows_to_utf8 by trying byte values until one yields the letter in front. The loop
// ends when the text is used up, so a sample must consist of characters that Windows has.
static std::string to_windows(std::string_view utf8)
{
    std::string text;
    while (!utf8.empty())
        for (int c = 1; c < 256; ++c) {
            const std::string byte(1, static_cast<char>(c));
            if (const std::string letter = windows_to_utf8(byte); utf8.starts_with(letter)) {
                text += byte;
                utf8.remove_prefix(letter.size());
            }
        }
    return text;
}

static bool is_from_windows(std::string_view text)
{
    AccentCount accents;
    for (const char c : text)  // in as many parts as can be
        accents.add({&c, 1});
    accents.add("\r\n");
    return accents.is_from_windows();
}

// The byte E8 is è in Windows and Ë in the Mac set, so its value alone doesn't tell the two apart.
TEST(WindowsText, is_known_by_a_single_accent_or_sign)
{
    for (const char* text : {"Caffè", "perché", "Il bar è chiuso", "È chiuso", "SOCIETÀ AGRICOLA", "CAFFÈ",
             "PERCHÉ", "COSÌ", "PIÙ", "LIBERTà", "CAFFè", "VIA ROMA N° 5", "Max 90°C", "1ª scelta", "€ 5",
             "5,00 €", "dell’olio", "SANT’ANGELO", "Bicchiere “Calice”", "TUBO “SUPER”", "Tubo «super» da 5",
             "ecc…", "ECC…", "Tubo – 5 m", "François", "JALAPEÑO", "MÜLLER & C.", "Straße 5", "Tubo Ø 20",
             "Marca® 5", "C’è «CAFFÈ» a 5 €…"}) {
        EXPECT_TRUE(is_from_windows(to_windows(text))) << text;
        EXPECT_FALSE(is_from_windows(from_utf8(text))) << text;
        EXPECT_FALSE(is_from_windows(text)) << text;
    }
    for (const char* text : {"Vite 5×20", "Telo 3 m²", "½ kg"})  // signs that the program lacks
        EXPECT_TRUE(is_from_windows(to_windows(text))) << text;
}

// A letter that was cut where its column ends doesn't make other characters of the rest.
TEST(WindowsText, is_no_damaged_utf8)
{
    EXPECT_FALSE(is_from_windows("Caffè dell’Etna, 5 €; Libert\xC3 \xE2 90° “Tè”"));
    EXPECT_FALSE(is_from_windows("Caffe\xCC\x80, Timișoara"));  // the accent is a character of its own
}

// The replacement depends on what stands before: m² can become m2, but 10² as 102 or 1½ as 11/2
// would be other numbers. Invisible marks vanish. Cyrillic, the emoji and the broken byte stay as
// they are.
TEST(WindowsText, what_the_program_lacks_is_written_as_people_do_without_it)
{
    const struct {
        const char* text;
        const char* known;
    } cases[] = {
        {"Łukasz Żółć, Timișoara", "Lukasz Zólc, Timisoara"},
        {"caffè, Œuvre, Ÿ, ı", "caffè, Œuvre, Ÿ, ı"},
        {"5×20, m², 10², 1½", "5x20, m2, 10^2, 1 1/2"},
        {"\u202A+39 333 1234567\u202C, ma\u00ADgazzino\u200B", "+39 333 1234567, magazzino"},
        {"Яна 😀 \xC5", "Яна 😀 \xC5"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(with_known_signs(c.text), c.known);
}
