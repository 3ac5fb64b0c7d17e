/*
 * Drives a print session with numbered rows and checks both the answers of its calls and the pages
 * that come out. Rows are printed until pages break, and the texts, lines and fonts collected in
 * SmallPrint show where things landed. Bands are changed before open hands the layout to the
 * session. For the totals, a small script added to the row band sums the rows and passes the sum
 * on to the footer.
 */
#include "kt4/base/script.h"
#include "kt4/platform/program_fonts.h"
#include "tests/printing/small_layout.h"

#include <set>

namespace printing {

namespace {

// Builds the bytes of a computed field step by step. Both methods return the script itself, so
// calls can be chained.
struct Script {
    Script& step(CKOperation operation)
    {
        bytes += static_cast<char>(operation);
        return *this;
    }
    // A step that names an item: the operation, one byte for the kind of operand, then the codes
    // of band and item as text.
    Script& refer(CKOperation operation, Code band, Code item)
    {
        step(operation).bytes += static_cast<char>(script_operand::function + 1);
        bytes += code_text(band) + code_text(item);
        return *this;
    }
    // This is an initializer list, so the text starts with two zero characters, and the steps
    // follow behind them.
    std::string bytes {0, 0};
};

// Each row adds its number to a variable, which the footer shows.
void sum_rows_in(SmallPrint& print, Code variable)
{
    using enum CKOperation;
    // Pushes the variable and the row's number, adds them, and hands the sum first to the variable
    // and then to the footer's number_item.
    Script script;
    script.refer(push, 0, variable).refer(push, 0, number_item).step(add);
    script.refer(call, 0, variable).refer(call, foot, number_item).step(end);
    pm_find_id(print.layout, row)->fields.push_back({.kind = field_kind::computed, .data = script.bytes});
}

}

TEST(Session, tells_what_it_did_beside_the_band)
{
    SmallPrint print;
    print.open();
    // With no_break the call just reports. The header is still to come, as the next call shows
    // with its answer.
    EXPECT_EQ(PMKmPrint(print.session, row, print_option::no_break), printed::needs_break);
    EXPECT_EQ(print.print_row(1), printed::header);
    for (int number = 2; number <= rows_of_a_page; ++number) {
        // Before row 2 there is room for 7 more rows, before row 8 for 1.
        EXPECT_EQ(PMTestVertSpace(print.session, std::array {row}), rows_of_a_page + 1 - number);
        EXPECT_EQ(print.print_row(number), 0);
    }
    EXPECT_EQ(PMTestPosition(print.session, row), 2);
    EXPECT_EQ(print.print_row(9), printed::closed_page | printed::opened_page | printed::header);
    // The layout can't be exchanged here, in the middle of a page.
    EXPECT_EQ(PMUseLayout(print.session, print.layout), bad_argument);
    EXPECT_EQ(print.end(), 0);
    // The footer's number is 0, which prints as nothing.
    EXPECT_EQ(lines_of(print.pages.at(1)), (std::vector<std::string> {"HEAD  2", "RIGA  9", "FOOT"}));
}

TEST(Session, the_row_at_the_break_counts_once_in_the_totals_of_pages)
{
    SmallPrint print;
    // Page 1 adds up 1 to 8, which is 36, and page 2 adds 9 and 10, which is 19. Row 9 causes the
    // break; if it also counted before the page changed, page 1 would show 45.
    sum_rows_in(print, id("__P0"));
    ASSERT_EQ(print.run(10), 0);
    EXPECT_EQ(lines_of(print.pages.at(0)).back(), "FOOT  36");
    EXPECT_EQ(lines_of(print.pages.at(1)).back(), "FOOT  19");
}

TEST(Session, chosen_pages_are_those_of_the_whole_print)
{
    SmallPrint whole;
    sum_rows_in(whole, id("__G0"));
    // Forty rows make five pages. The second print delivers just pages 3 and 4, and they must
    // equal those of the whole print, page numbers and footers included.
    ASSERT_EQ(whole.run(40), 0);
    SmallPrint part;
    sum_rows_in(part, id("__G0"));
    part.session.first_page = 3;
    part.session.last_page = 4;
    ASSERT_EQ(part.run(40), 0);
    EXPECT_TRUE(part.pages == std::vector(whole.pages.begin() + 2, whole.pages.begin() + 4));
    EXPECT_FALSE(part.session.all_pages_sent);
}

TEST(Session, a_row_behind_a_total_keeps_room_for_the_next_total)
{
    constexpr Code total = id("TOTA");
    SmallPrint print;
    print.layout.modules.push_back(small_band(total, module_flag::floats | module_flag::closes, number_item));
    print.open();
    for (int number = 1; number <= rows_of_a_page - 2; ++number)
        ASSERT_GE(print.print_row(number), 0);
    // Six rows leave two places. A row and a total fit once. A total and a row would fill both and
    // leave none for the total that has to follow the row, so the second answer is 0.
    EXPECT_EQ(PMTestVertSpace(print.session, std::array {row, total}), 1);
    EXPECT_EQ(PMTestVertSpace(print.session, std::array {total, row}), 0);
}

TEST(Session, columns_fill_one_after_the_other)
{
    SmallPrint print;
    print.open();
    PMSetNumOfColumns(print.session, 3);
    // 25 rows: three columns of eight, and one more to open a second page.
    for (int number = 1; number <= 3 * rows_of_a_page + 1; ++number)
        ASSERT_GE(print.print_row(number), 0);
    ASSERT_EQ(print.end(), 0);
    ASSERT_EQ(print.pages.size(), 2u);
    EXPECT_EQ(lines_of(print.pages[0]).at(1), "RIGA  1  RIGA  9  RIGA  17");
    std::set<int> edges;
    for (const platform::PageText& text : print.pages[0].texts)
        if (text.text == "RIGA")
            edges.insert(text.box.left);
    // The page is 300 wide and starts at 10, so its three columns start at 10, 110 and 210.
    EXPECT_EQ(edges, (std::set {10, 110, 210}));
    // The first two texts are the header's name and page number; the third belongs to row 25, back
    // in the first column.
    EXPECT_EQ(print.pages[1].texts.at(2).box.left, 10);
}

TEST(Session, the_rest_of_a_page_is_filled_or_cancelled)
{
    const auto lines_after = [](int flags, std::uint32_t row_flags) {
        SmallPrint print;
        pm_find_id(print.layout, row)->flags = row_flags;
        print.open();
        EXPECT_GE(print.print_row(1), 0);
        EXPECT_EQ(print.end(flags), 0);
        return print.pages.at(0).lines;
    };
    // A band draws one line, the border under its value. One row filled up to eight, with header
    // and footer, gives 10.
    EXPECT_EQ(lines_after(flush_flag::fill, module_flag::floats).size(), rows_of_a_page + 2u);
    EXPECT_EQ(lines_after(flush_flag::fill, 0).size(), 3u);  // one that doesn't move fills nothing
    const platform::PageLine across = lines_after(flush_flag::cancel_rest, module_flag::floats).back();
    // Header, row and footer of 10 points each, counted from the page's top at 10, end at 40. The
    // stroke starts there at the right edge and runs to the lower left corner.
    EXPECT_EQ(across.from, (platform::PagePoint {310, 40}));
    EXPECT_EQ(across.to, (platform::PagePoint {10, 110}));
}

TEST(Session, what_a_font_leaves_open_is_that_of_its_slot_or_band)
{
    constexpr int vellora_10 = 8, courier = 3;
    // A slot in the field's font brings its own size, so 10 wins over the band's 8. With -1 the
    // size is taken from the band, or from the band's slot if the band gives none. Tenths are
    // added on: 7 and 5 make 7.5.
    const struct {
        BandFont band, field;
        platform::PageFont expected;
    } cases[] = {
        {{.size = 8}, {.slot = vellora_10}, {WPU_MacFontNumber(vellora_10), 10}},
        {{.slot = vellora_10}, {.size = -1}, {WPU_MacFontNumber(vellora_10), 10}},
        {{.slot = courier, .size = 9}, {.face = 1, .size = -1}, {WPU_MacFontNumber(courier), 9, 1}},
        {{.size = 8}, {.size = 7, .tenths = 5}, {0, 7.5}},
    };
    for (const auto& c : cases) {
        SmallPrint print;
        Module& band = *pm_find_id(print.layout, row);
        band.font = c.band;
        band.fields[0].font = c.field;
        band.fields[0].flags |= field_flag::own_font;
        ASSERT_EQ(print.run(1), 0);
        const auto& texts = print.pages.at(0).texts;
        const auto found = std::ranges::find(texts, code_text(row), &platform::PageText::text);
        ASSERT_TRUE(found != texts.end());
        EXPECT_TRUE(found->font == c.expected) << found->font.size;
    }
}

TEST(Session, a_missing_band_fails_the_print)
{
    SmallPrint print;
    print.open();
    // The call itself answers 0; the error is kept and comes out when the print ends.
    EXPECT_EQ(PMKmPrint(print.session, id("NONE")), 0);
    EXPECT_EQ(print.end(), not_found);
}

}
