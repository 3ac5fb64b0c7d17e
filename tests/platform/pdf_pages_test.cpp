/*
 * Prints amounts into a PDF through the text box calls and reads them back with the pdftotext
 * program, to see where their right edges really lie. words_of puts a "page" entry ahead of the
 * words of a page, so the test can tell the pages apart. Without pdftotext the list comes out
 * empty and the count fails the test.
 */
#include "desk_fixture.h"

#include "kt4/platform/text_box.h"

#include <regex>

using namespace platform;

// The words of a PDF file with their right edges, as a reader of such files finds them.
static std::vector<std::pair<std::string, double>> words_of(const std::string& pdf)
{
    const std::string path = testing::TempDir() + "pages" + std::to_string(getpid()) + ".pdf";
    std::ofstream(path, std::ios::binary) << pdf;
    std::string found;
    if (std::FILE* reader = popen(("pdftotext -bbox " + path + " -").c_str(), "r")) {
        for (int c; (c = std::fgetc(reader)) != EOF;)
            found += static_cast<char>(c);
        pclose(reader);
    }
    std::remove(path.c_str());
    std::vector<std::pair<std::string, double>> words;
    // Matches a page start or a word; for a page both groups stay unmatched, which gives it the
    // edge 0.
    const std::regex word("<page|xMax=\"([0-9.]+)\" yMax=\"[0-9.]+\">([^<]*)</word>");
    for (std::sregex_iterator at(found.begin(), found.end(), word), end; at != end; ++at)
        words.emplace_back(
            (*at)[2].matched ? (*at)[2].str() : "page", (*at)[1].matched ? std::stod((*at)[1]) : 0);
    return words;
}

TEST_F(DeskTest, printed_amounts_end_exactly_at_their_edge)
{
    const auto pages = PdfPages::begin({595, 842}, "Fattura");
    for (const int page : {1, 2}) {
        const PaintedPort port(pages->next_page(), {595, 842});
        int top = 100;
        for (const char* amount : {"1.111,11", "77.000,40", "0,99"}) {
            WPU_NewFontIndirect({.slot = page == 1 ? 13 : 7, .size = 9});
            // The box ends at 501 and the text is expected at 500, one point inside it.
            WPU_TextBox(amount, {top, 300, top + 14, 501}, text_box_flag::right | text_box_flag::single_line);
            top += 14;
        }
    }
    const auto words = words_of(pages->finish());
    // Two pages, each with its page entry and three amounts, make 8; the second starts at index 4.
    ASSERT_EQ(words.size(), 8u);
    EXPECT_EQ(words[4].first, "page");
    for (const auto& [word, right] : words) {
        if (word == "page")
            continue;
        EXPECT_NEAR(right, 500, 0.02) << word;
    }
}
