/*
 * Checks the functions that turn numbers, dates and text into fixed places, each against its exact
 * result. The last test reads a list of holidays and the name of a folder from files in the
 * program folder, which it moves to a scratch folder through the environment.
 */
#include "norvo/exchange/fixed_formats.h"

#include "norvo/exchange/plain_text.h"
#include "norvo/session/paths.h"
#include "tests/files/scratch.h"

#include <fstream>
#include <gtest/gtest.h>

using norvo::Sign;
using rules::Dec;

TEST(FixedFormats, fill_their_places)
{
    // Dec(125, 1) is 12.5, so five places and three decimals give 00012500. Digits beyond the
    // decimals are cut, not rounded: 12.3456 becomes 0001234.
    const std::pair<std::string, const char*> cases[] = {
        {fixed2ediel_fmt(Dec(125, 1), 5, 3, Sign::none), "00012500"},
        {fixed2ediel_fmt(Dec(-125, 1), 5, 3, Sign::first), "-00012500"},
        {fixed2ediel_fmt(Dec(123456, 4), 5, 2, Sign::none), "0001234"},
        {fixed2ediel_fmt(7, 2, 1, Sign::first), "+070"},
        {bin2ediel_fmt(1234567, 6), "123456"},
        {ediel_format_filename("F/T", 125), "FT0000125.txt"},
        {ltoformat(1234567, 12), "   1.234.567"},
        {ltoformat(-123, 0), "-123"},
        {Kt2DateToISO8601String(0), "0000-00-00"},
        {fixed_to_puntostr(Dec(-5, 2)), "-0.05"},
        {vkm_filter_buffer("a\x01\x8E\tb"), "a  \tb"},
        {norvo::in_ascii("Caffè d’Ÿ\r\nß€ÿÀ"), "Caffe d'?  sEyA"},
        {norvo::within_latin_1("È 5 €—Œ"), "È 5 EUR-?"},
    };
    for (const auto& [made, expected] : cases)
        EXPECT_EQ(made, expected);
}

TEST(FixedFormats, show_the_bytes_of_a_record)
{
    // The byte C8 must print as two digits, although it is negative where char is signed.
    testing::internal::CaptureStdout();
    hexdump("A\n\xC8");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "41 0A C8 \n");
}

TEST(FixedFormats, read_holidays_and_a_folder_from_the_files_of_the_program)
{
    const Scratch scratch;
    setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
    EXPECT_TRUE(load_ediel_holidays().empty());
    EXPECT_FALSE(ediel_custom_path_is_present("USCITA.TXT"));

    // The line with dashes is not taken as a holiday. Text after a date does no harm, and the last
    // line needs no line end.
    std::ofstream(norvo::program_folder() + "/ediel-date-feste.txt")
        << "25/12/2016 Natale\r\n2016-12-26\n06/01/2017";
    std::vector<std::string> holidays;
    for (const DayNumber day : load_ediel_holidays())
        holidays.push_back(Kt2DateToAAAAMMGG(day));
    EXPECT_EQ(holidays, (std::vector<std::string> {"20161225", "20170106"}));

    const std::string folder = scratch / "norvo/";
    const std::pair<std::string, std::optional<std::string>> named[] = {{"file://" + folder, folder},
        {scratch / "norvo", folder}, {folder + "USCITA.TXT", {}}, {scratch / "altrove", {}}};
    for (const auto& [line, expected] : named) {
        std::ofstream(folder + "USCITA.TXT") << line << "\r\naltro";
        EXPECT_EQ(ediel_custom_path_is_present("USCITA.TXT"), expected) << line;
    }
    unsetenv("XDG_DATA_HOME");
}
