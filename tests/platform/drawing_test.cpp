/*
 * Checks drawing calls by what reaches a painter rather than by pixels: the fixture puts a port
 * over a `NotedPainter`, which notes fills, texts, pictures and told values for the tests to
 * compare. Tests that draw more than once empty these notes in between. The last two tests use
 * real windows and look at the desk's picture, the window's list and the current port. A `Rect` is
 * written top, left, bottom, right, but a `Point` has its horizontal place first.
 */
#include "desk_fixture.h"
#include "noted_painter.h"

#include "kt4/platform/grid.h"
#include "kt4/platform/looks.h"
#include "kt4/platform/pictures.h"
#include "kt4/platform/shapes.h"
#include "kt4/platform/text_box.h"

#include <array>

using namespace platform;

namespace {

constexpr Size page {500, 700};

}

class Drawing : public DeskTest {
protected:
    void SetUp() override
    {
        DeskTest::SetUp();
        painted.emplace(notes, page);
        WPU_NewFontIndirect({.slot = WPU_FontFromWPUName("HELVETICA12"), .size = 0});
    }
    void TearDown() override
    {
        painted.reset();
        DeskTest::TearDown();
    }

    static int width(std::string_view text) { return WPU_TextSize(text).width; }

    NotedPainter notes;
    // Optional, so that `TearDown` can end the port while the desk is still open; as a plain
    // member it would outlive the desk.
    std::optional<PaintedPort> painted;
};

TEST_F(Drawing, a_scope_sets_origin_and_clip_and_puts_them_back)
{
    const Rect area {10, 10, 60, 60};
    const Region clip = Rect {0, 0, 40, 40};
    WPU_SetClipRect({0, 0, 300, 300});
    // The origin is the coordinate that the port's corner gets. In the second case the two areas
    // meet in {10, 10, 40, 40}, and adding 100 both ways gives {110, 110, 140, 140}; with 0x60
    // they aren't moved. In the last case the old clip stays on its pixels, so its sides become 0
    // - 280 = -280 and 300 - 280 = 20.
    const struct {
        const char* what;
        Point origin;
        const Region* region;
        const Rect* rect;
        unsigned flags;
        Rect expected;
    } cases[] = {
        {"all is open", {}, nullptr, nullptr, 0, whole_plane},
        {"both areas under the new origin", {100, 100}, &clip, &area, 0, {110, 110, 140, 140}},
        {"areas in its own places", {100, 100}, &clip, &area, 0x60, {10, 10, 40, 40}},
        {"inside the old clip, which keeps its pixels", {-280, 0}, nullptr, nullptr, 0x11,
            {0, -280, 300, 20}},
    };
    for (const auto& c : cases) {
        DrawState state;
        Kt2BeginDraw(state, c.origin, c.region, c.rect, c.flags);
        EXPECT_EQ(WPU_GetClipRectRgn().box(), c.expected) << c.what;
        EXPECT_EQ(WPU_GetWindowOrigin(), c.origin) << c.what;
        // Each new clip starts from the one kept in `state`, so the second call, without areas,
        // opens the whole old clip again.
        Kt2NewClipDraw(state, {}, nullptr, &area, draw_flag::inside_clip);
        Kt2NewClipDraw(state, {}, nullptr, nullptr, draw_flag::inside_clip);
        EXPECT_EQ(WPU_GetClipRectRgn().box(), (Rect {0, 0, 300, 300})) << "clips don't add up";
        Kt2EndDraw(state);
        EXPECT_EQ(WPU_GetClipRectRgn().box(), (Rect {0, 0, 300, 300})) << c.what;
        EXPECT_EQ(WPU_GetWindowOrigin(), Point {}) << c.what;
    }
}

TEST_F(Drawing, regions_leave_out_what_is_cut_from_them)
{
    const Region ring = Region({0, 0, 30, 30}).without({10, 10, 20, 20});
    int area = 0;
    for (const Rect& part : ring.parts())
        area += part.width() * part.height();
    // 30 * 30 less the hole of 10 * 10 is 800, which also shows that the parts don't overlap.
    EXPECT_EQ(area, 800);
    EXPECT_EQ(ring.box(), (Rect {0, 0, 30, 30}));
    EXPECT_TRUE(ring.common(Rect {10, 10, 20, 20}).empty());
    WPU_SetClipRgn(ring);
    WPU_ColorRect({12, 0, 18, 30}, 0xFF112233);
    EXPECT_EQ(notes.fills.size(), ring.parts().size()) << "once for each part of the clip";
}

TEST_F(Drawing, names_lead_to_fonts)
{
    EXPECT_EQ(WPU_FontFromWPUName("TRESOLO9"), 10);
    EXPECT_EQ(WPU_FontFromWPUName("Novella"), -1);
    WPU_NewFontIndirect({.slot = 8, .size = 0});
    EXPECT_EQ(WPU_GetCurrentFont(), (FontDescription {2, 0, 10})) << "the first slot with that font";
    Font before;
    WPU_OpenFont(before, {.slot = 10, .face = font_style::bold, .size = 14});
    EXPECT_EQ(width("iiii"), width("WWWW")) << "a font of one width, or its like";
    WPU_CloseFont(before);
    EXPECT_EQ(WPU_GetCurrentFont().size, 10);
    ASSERT_TRUE(WPU_SetFontNames(33, "etichette", "Courier"));
    EXPECT_EQ(WPU_FontLocalName(WPU_FontFromWPUName("Etichette")), "Courier");
    EXPECT_FALSE(WPU_SetFontNames(40, "etichette", "Courier"));
}

TEST_F(Drawing, a_look_is_put_back)
{
    WPU_SetForeColor(0xFF102030);
    const Look before = Kt2GetLook();
    Look saved;
    Kt2OpenLook(saved, {.slot = 3, .size = 20}, WPU_SetStdColor(5), WPU_SetStdColor(10));
    EXPECT_EQ(WPU_GetCurrentFont().size, 20);
    // The environment is saved inside the open look, so the two are undone from the inside out:
    // first the pen's black goes, then the look's own colour and font.
    SavedEnvironment environment;
    SaveEnv(nullptr, environment);
    WPU_NewPenIndirect({.size = 4, .colour = 0xFF000000});
    RestoreEnv(environment);
    EXPECT_EQ(WPU_GetForeColor(), WPU_SetStdColor(5));
    Kt2CloseLook(saved);
    EXPECT_EQ(Kt2GetLook(), before);
}

TEST_F(Drawing, boxes_wrap_align_and_justify_their_text)
{
    // Room for two words and a little more, so "ricevute" wraps by itself, while "bancarie" starts
    // a line because of the \r.
    const int room = width("Distinta delle") + 3;
    const Rect box {100, 50, 300, 50 + room};
    const auto lines = WPU_NeoTextBox("Distinta delle ricevute\rbancarie", box, Justify::right);
    EXPECT_EQ(notes.lines(), "Distinta delle/ricevute/bancarie");
    EXPECT_EQ(lines.count, 3);
    EXPECT_EQ(notes.texts[2].baseline, static_cast<int>(lines.last_baseline));
    EXPECT_NEAR(notes.texts[1].x + width("ricevute"), box.right - 1, 1);
    EXPECT_EQ(notes.told, std::vector<std::string> {"Distinta delle ricevute\rbancarie"});

    notes.texts.clear();
    WPU_NeoTextBox("uno due tre quattro\rcinque sei", box, Justify::full);
    const auto& words = notes.texts;
    ASSERT_GT(words.size(), 3u);
    // Justified words are drawn one by one, so the third piece is "tre", the end of the first
    // line, and it must reach the right edge.
    EXPECT_NEAR(words[2].x + width("tre"), box.right, 2) << "the line is spread";
    EXPECT_EQ(words.back().text, "cinque sei") << "the last one isn't";

    notes.texts.clear();
    WPU_TextBox("più", box, text_box_flag::secret | text_box_flag::centre);
    // The ù takes two bytes, so "più" has four bytes but three letters. The mask must be three
    // marks long, whatever the bytes of one mark.
    EXPECT_EQ(after_letter(notes.texts.at(0).text, 0) * 3, notes.texts[0].text.size()) << "a mask a letter";
    EXPECT_EQ(notes.texts[0].text.find('p'), std::string::npos);
}

TEST_F(Drawing, long_words_are_broken_and_nothing_is_lost)
{
    const std::string path = "/casa/archivi/perché/così.SOLV";
    for (const int room : {1, 20, 50, 500}) {
        std::string all;
        for (const std::string_view line : text_lines(path, platform::port().font, room))
            all += line;
        EXPECT_EQ(all, path) << room;
    }
    const Font& font = platform::port().font;
    // The room ends inside "così", yet the break falls back to the last slash instead of cutting
    // the word.
    EXPECT_EQ(text_lines(path, font, TextMetrics::width("/casa/archivi/perché/cos", font)),
        (std::vector<std::string_view> {"/casa/archivi/perché/", "così.SOLV"}));
}

TEST_F(Drawing, a_menus_path_breaks_behind_its_sign)
{
    const std::string path = "Scegli Archivi > Banche";
    const Font& font = platform::port().font;
    // "Scegli Archivi" would fit by itself, but the sign would then begin the next line; "Archivi"
    // moves down to stay with it.
    EXPECT_EQ(text_lines(path, font, TextMetrics::width("Scegli Archivi ", font)),
        (std::vector<std::string_view> {"Scegli", "Archivi >", "Banche"}));
}

TEST_F(Drawing, a_text_is_squeezed_by_its_spaces_then_by_its_size)
{
    const std::string text = "Ferramenta Brambilla e figli";
    const Font before = SaveFont();
    // `part` is the room as a share of the text's natural width. `Shrunk::no` has two meanings: at
    // 1.1 the text fits as it is, at 0.02 it can't be made to fit and stays too wide, so the width
    // isn't checked for it.
    const struct {
        double part;
        Shrunk expected;
    } cases[] = {{1.1, Shrunk::no}, {0.91, Shrunk::closer}, {0.5, Shrunk::smaller}, {0.02, Shrunk::no}};
    for (const auto& c : cases) {
        const int room = static_cast<int>(width(text) * c.part);
        BestShrink shrink;
        EXPECT_EQ(WPU_StartBestShrink(shrink, text, {0, 0, 20, room}), c.expected) << c.part;
        EXPECT_TRUE(c.expected == Shrunk::no || width(text) <= room) << c.part;
        WPU_EndBestShrink(shrink);
        EXPECT_EQ(SaveFont(), before) << c.part;
    }
}

TEST_F(Drawing, a_flowing_text_changes_its_style_and_goes_on_in_the_next_box)
{
    EXPECT_EQ(TextDraw("A|bB|b C", 0, {0, 0, 50, 400}), -1);
    ASSERT_EQ(notes.lines(), "AB C");
    EXPECT_EQ(notes.texts[1].font.style, font_style::bold);
    EXPECT_EQ(notes.texts[2].font.style, 0u);

    notes.texts.clear();
    const std::string text = "|bSpett.le ditta\rla merce viaggia a rischio del destinatario";
    const int line = static_cast<int>(WPU_GetFontInfo().line_height()) + 1;
    const Font before = SaveFont();
    std::int32_t at = 0;
    int boxes = 0;
    // `at` is where the next box goes on, and negative once all is drawn. The limit of 20 ends the
    // loop if a box takes nothing.
    for (; at >= 0 && boxes < 20; ++boxes)
        at = TextDraw(text, static_cast<std::size_t>(at), {0, 0, 2 * line, 150});
    EXPECT_EQ(at, -1);
    EXPECT_GT(boxes, 1);
    std::string all;
    // The |b stands before the place where the later boxes start, so bold must be found again from
    // the text already passed.
    for (const auto& piece : notes.texts) {
        all += (all.empty() ? "" : " ") + piece.text;
        EXPECT_EQ(piece.font.style, font_style::bold) << piece.text;
    }
    EXPECT_EQ(all, "Spett.le ditta la merce viaggia a rischio del destinatario");
    EXPECT_EQ(SaveFont(), before);
    EXPECT_EQ(TextDraw("W", 0, {0, 0, 50, 16}), -1) << "a letter wider than the box ends too";
}

TEST_F(Drawing, dotted_lines_side_by_side_interleave)
{
    WPU_DrawDotLine({0, 0}, {9, 0});
    const auto first = std::exchange(notes.fills, {});
    WPU_DrawDotLine({9, 1}, {0, 1});
    // Places 0 to 9 give dots at 0, 2, 4, 6, 8 in the first row and 1, 3, 5, 7, 9 in the second.
    // The dots follow the place, not the direction of the line, which is why the second is drawn
    // backwards.
    ASSERT_EQ(first.size(), 5u);
    ASSERT_EQ(notes.fills.size(), 5u);
    EXPECT_EQ(first[0].first.left + 1, notes.fills[0].first.left);
}

TEST_F(Drawing, pictures_are_cut_or_fitted)
{
    save_picture(testing::TempDir() + "desk.png");
    const std::string png = contents_of(testing::TempDir() + "desk.png");
    // The picture only views the bytes, so `png` must outlive it. Its frame has to be wider than
    // `place`, or cutting and whole size would look alike.
    const Picture picture = std::as_bytes(std::span(png));
    const Rect frame = WPU_GetPicFrame(picture);
    ASSERT_GT(frame.width(), 100);
    const Rect place {10, 20, 60, 90};
    const Rect own = frame.moved(20, 10);
    EXPECT_TRUE(WPU_DrawPict(picture, place));
    EXPECT_TRUE(WPU_DrawPict(picture, place, picture_flag::fit));
    EXPECT_TRUE(WPU_DrawPict(picture, place, picture_flag::whole_size));
    const std::vector<std::pair<Rect, Rect>> expected {{own, place}, {place, place}, {own, own}};
    EXPECT_EQ(notes.pictures, expected);
    EXPECT_FALSE(WPU_DrawPict(picture.first(5), place));
}

TEST_F(Drawing, one_bit_images_are_read_row_by_row)
{
    // Nine pixels a row take two bytes. 0xC1 0x80 sets pixels 0, 1, 7 and 8 of the first row, from
    // left 5: the runs 5 to 7 and 12 to 14, the second joined across the bytes. The missing byte
    // of the second row counts as blank.
    constexpr std::array bits {
        std::byte {0xC1}, std::byte {0x80}, std::byte {0x00}};  // the last byte is missing
    WPU_DrawBits(bits, {5, 5, 7, 14});
    std::vector<Rect> places;
    for (const auto& [place, colour] : notes.fills)
        places.push_back(place);
    EXPECT_EQ(places, (std::vector<Rect> {{5, 5, 6, 7}, {5, 12, 6, 14}}));
}

TEST_F(Drawing, a_grid_has_lines_between_its_cells_and_titles_above)
{
    Grid grid {.corner = {10, 20}, .rows = 3, .row_height = 15, .header_height = 18, .unit = 10};
    grid.columns = {5, 8, 4};
    grid.titles = {"Codice", "Descrizione", "Prezzo"};
    // The width is (5 + 8 + 4) * 10 = 170, from 10 to 180. The height is 18 + 3 * 15 = 63 and one
    // more, from 20 to 84.
    EXPECT_EQ(GetGridRect(grid), (Rect {20, 10, 84, 180}));
    DrawGrid(grid);
    const auto lines = [this](auto is_line) { return std::ranges::count_if(notes.fills, is_line); };
    // Two in the body and one below the titles; two columns' ends, in the body and in the header.
    EXPECT_EQ(lines([](const auto& fill) { return fill.first.height() == 1; }), 3);
    EXPECT_EQ(lines([](const auto& fill) { return fill.first.width() == 1; }), 4);
    EXPECT_EQ(notes.told, grid.titles);
    notes.fills.clear();
    DrawGrid({.rows = 0, .row_height = 15, .columns = {5}});
    EXPECT_TRUE(notes.fills.empty());
}

// ---- In windows

TEST_F(DeskTest, what_is_drawn_over_a_window_keeps_its_list)
{
    const auto window = open({100, 100, 200, 300});
    window->draw({0, 0, 100, 200}, [](Painter& painter) {
        painter.fill({0, 0, 100, 200}, 0xFFFFFFFF);
        painter.tell({.value = "Totale", .place = {10, 10, 30, 100}});
    });
    const std::string before = picture();
    SavedPort saved;
    WPU_SetNewStdDC(window.get(), &saved);
    // The same text in the same place twice: the list must end with two entries, not three, as the
    // second drawing replaces the first.
    for (int i = 0; i < 2; ++i)
        WPU_TextBox("1.234,56", {10, 110, 30, 190});
    EXPECT_NE(picture(), before);
    WPU_RestoreOldStdDC(saved);
    EXPECT_EQ(WPU_GetCurrentWindow(), nullptr);
    ASSERT_EQ(window->shown().size(), 2u);
    EXPECT_EQ(window->shown()[1].value, "1.234,56");
}

TEST_F(DeskTest, a_port_ends_with_its_window)
{
    auto window = open({100, 100, 200, 300});
    const auto above = open({150, 100, 250, 300}, Layer::palette);
    // The palette is placed 50 below the window's top, but only 20 rows stay visible, as the 30
    // above its place are covered too.
    EXPECT_EQ(WPU_GetVisibleRgn(*window).box(), (Rect {0, 0, 20, 200}));
    WPU_SetNewStdDC(window.get());
    // The window goes while it is still the current port, with no restore before, so the port must
    // let go of it by itself.
    window.reset();
    WPU_ColorRect({0, 0, 10, 10}, 0xFF000000);  // nowhere
    EXPECT_EQ(WPU_GetCurrentWindow(), nullptr);
}
