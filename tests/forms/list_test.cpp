/*
 * Drives a list control as its window would and checks its answers, the rows in sight and the
 * texts that are painted. The fixture opens a list with room for ten rows, whose callbacks note in
 * the fixture's fields what was read, typed and clicked. Keys and clicks go straight to LBKey and
 * LBClick, while painting goes through the window or through a NotedPainter, which keeps inks and
 * cut texts. LBSetDisplayProc says how rows are made, and LBNewMax then says how many there are.
 */
#include "kt4/forms/list_order.h"

#include "tests/platform/desk_fixture.h"
#include "tests/platform/noted_painter.h"

using platform::Key;

namespace {

class ListTest : public DeskTest {
protected:
    void SetUp() override
    {
        DeskTest::SetUp();
        // The height is 28 for the titles, ten rows of 24 and 5 to spare, 273 in all; the spare 5
        // cannot hold an eleventh row.
        window = open({0, 0, 28 + 10 * 24 + 5, 500});
        list = LBOpen(*window, {0, 0, 28 + 10 * 24 + 5, 500}, 24, 28);
        ListSource source;
        source.columns = {{"Codice", 6, false, true, true}, {"Ragione sociale", 30}, {"Saldo", 10, true}};
        source.row = [this](int row) {
            ++read;
            return ListRow {{std::to_string(row), "Cliente", "0,00"}};
        };
        source.letters_typed = [this](const std::string& letters) { typed = letters; };
        source.title_clicked = [this](int column) { clicked = column; };
        LBSetDisplayProc(*list, std::move(source));
    }
    void TearDown() override
    {
        // The list lies on the window, so it is let go first.
        list.reset();
        window.reset();
        DeskTest::TearDown();
    }

    ListAnswer press(Key key, std::string_view text = "", unsigned modifiers = 0)
    {
        platform::Event event;
        event.modifiers = modifiers;
        event.kind = platform::EventKind::key;
        event.key = key;
        event.text = text;
        return LBKey(*list, event);
    }
    ListAnswer click(Point at, int clicks = 1)
    {
        platform::Event event;
        event.kind = platform::EventKind::mouse_down;
        event.at = at;
        event.clicks = clicks;
        return LBClick(*list, event);
    }
    std::pair<int, int> rows_seen()
    {
        window->draw({0, 0, 400, 500}, [this](platform::Painter& painter) { LBPaint(*list, painter, true); });
        int first = 0, last = 0;
        for (const platform::Shown& thing : window->shown())
            if (thing.kind == platform::Shown::Kind::row) {
                // Rows count from 1, so 0 can stand for no row seen yet.
                first = first ? first : thing.row;
                last = thing.row;
            }
        return {first, last};
    }

    std::unique_ptr<platform::Window> window;
    ListHandle list;
    int read = 0;
    int clicked = -1;
    std::string typed;
};

using Rows = std::pair<int, int>;

}

TEST_F(ListTest, figures_below_zero_are_red_and_codes_are_not)
{
    constexpr platform::Colour red = 0xFFC92A2A;
    LBSetDisplayProc(
        *list, {.columns = {{"Codice", 6}, {"Giacenza", 10, true}, {"Impegnato", 10, true}}, .row = [](int) {
                    // The code begins with a minus too, but its column lacks the flag that both
                    // amounts carry, so it must keep its ink.
                    return ListRow {{"-A1", "-3,00", "2,00"}};
                }});
    LBNewMax(*list, 1);
    NotedPainter painted;
    LBPaint(*list, painted, true);
    EXPECT_EQ(painted.inks["-3,00"], red);
    EXPECT_NE(painted.inks["-A1"], red);
    EXPECT_NE(painted.inks["2,00"], red);
}

TEST_F(ListTest, a_name_stands_behind_its_code_and_before_the_amounts)
{
    ListSource source;
    source.columns = {{"Cliente", 6}, {"Saldo", 10, true}, {"Nome", 30}};
    // The row still gives its cells in the order of the columns: code, amount, name. Only the
    // place on the screen changes, to the one after column 0.
    source.columns[2].behind = 0;
    source.row = [](int) { return ListRow {{"C00001", "12,00", "Bar Aurora"}}; };
    LBSetDisplayProc(*list, source);
    LBNewMax(*list, 1);
    EXPECT_EQ(LBString(*list, 1), "C00001 Bar Aurora 12,00");
    NotedPainter painted;
    LBPaint(*list, painted, true);
    EXPECT_EQ(painted.inks["12,00"], painted.inks["Bar Aurora"]);
    EXPECT_NE(painted.inks["C00001"], painted.inks["Bar Aurora"]);
}

TEST_F(ListTest, what_is_too_wide_scrolls_sideways)
{
    EXPECT_EQ(press(Key::right), ListAnswer::unused);
    LBNewWidth(*list, 2000);
    click({30, 10});
    EXPECT_EQ(clicked, 0);
    EXPECT_EQ(press(Key::right), ListAnswer::moved);
    // Put back to -1, or the earlier click on column 0 would hide that this one reaches no title.
    clicked = -1;
    click({30, 10});
    EXPECT_EQ(clicked, -1) << "the first column has moved out";
    LBNewMax(*list, 12);
    press(Key::end);
    // The bar for scrolling sideways takes the room of one row, so nine are left: 4 to 12 instead
    // of 3 to 12.
    EXPECT_EQ(rows_seen(), Rows(4, 12)) << "the last one lies above the bar";
    LBHaschanged(*list);
    EXPECT_EQ(rows_seen(), Rows(4, 12));
}

TEST_F(ListTest, a_bar_that_wider_columns_bring_covers_no_chosen_row)
{
    LBSetDisplayProc(*list, {.columns = {5, {"Nome", 40}}, .row = [](int row) {
                                 // The first ten rows are short and need no bar. The long names
                                 // come into sight only with the last rows, and the bar comes with
                                 // them, so nine rows remain, 52 to 60, and the chosen row 60 has
                                 // to be among them.
                                 const char* name = row > 10 ? "Officina Meccanica Fratelli Rossi" : "Bar";
                                 return ListRow {std::vector<std::string>(5, name)};
                             }});
    LBNewMax(*list, 60);
    EXPECT_EQ(rows_seen(), Rows(1, 10));
    press(Key::end);
    EXPECT_EQ(rows_seen(), Rows(52, 60));
}

TEST_F(ListTest, columns_give_way_to_others_but_a_wider_one_shows_more)
{
    const auto steps_sideways = [this](int columns, int width) {
        LBSetDisplayProc(*list, {.columns = {static_cast<std::size_t>(columns), {"Nome", width}}});
        int steps = 0;
        // The loop ends at the first key that moves nothing, so the count tells how far the
        // columns stick out of the window.
        while (press(Key::right) == ListAnswer::moved)
            ++steps;
        return steps;
    };
    EXPECT_EQ(steps_sideways(2, 40), 0);
    EXPECT_LT(steps_sideways(5, 40), steps_sideways(5, 80));
}

TEST_F(ListTest, in_their_fair_room_all_that_is_in_sight_is_whole_whichever_column_sorts)
{
    const std::vector<ListColumn> columns = {{"Data", 8}, {"Numero", 11, true}, {"Ragione sociale", 40},
        {"Valido fino al", 8}, {"Totale", 14, true}, {"Stato", 10}};
    const auto row = [](int number) {
        // The name has 40 characters, the full width given for its column. Totals get longer from
        // row 500 on, so the first page and the last one ask for different room.
        return ListRow {{"31/03/2026", std::to_string(number), "Società Cooperativa Trasporti Internazio", "",
            number < 500 ? "1.364,39" : "12.345.678,90", "Da confermare"}};
    };
    const auto cut_in = [&](int width) {
        LBSize(*list, {0, 0, 500, width});
        NotedPainter painted;
        LBPaint(*list, painted, true);
        return painted.cut;
    };
    for (std::size_t sorted = 0; sorted < columns.size(); ++sorted) {
        ListSource source {.columns = columns, .row = row};
        source.columns[sorted].sorted = true;
        LBSetDisplayProc(*list, source);
        LBNewMax(*list, 1000);
        const int fair = LBFairWidth(*list);
        EXPECT_LT(fair, 760);
        EXPECT_EQ(cut_in(fair), std::vector<std::string>()) << columns[sorted].title;
        EXPECT_EQ(press(Key::right), ListAnswer::unused);
        press(Key::end);
        // On the last page the longer totals may take room from the name, but from no other
        // column.
        for (const std::string& text : cut_in(fair))
            EXPECT_TRUE(text.starts_with("Società")) << text << " is cut, and no name";
        press(Key::home);
    }
    // In a narrow list something must be cut; otherwise the empty results above would prove
    // nothing.
    EXPECT_FALSE(cut_in(400).empty());
}

TEST_F(ListTest, keys_reach_every_one_of_a_hundred_thousand_rows)
{
    LBNewMax(*list, 100'000);
    // A page is nine steps, so that one row stays in sight: 1 goes to 10, and 99,999 back to
    // 99,990. The view moves only when the chosen row would leave it, as 11 does, which brings 2
    // to 11.
    const struct {
        Key key;
        int selected;
        Rows seen;
    } steps[] = {
        {Key::down, 1, {1, 10}},
        {Key::page_down, 10, {1, 10}},
        {Key::down, 11, {2, 11}},
        {Key::end, 100'000, {99'991, 100'000}},
        {Key::up, 99'999, {99'991, 100'000}},
        {Key::page_up, 99'990, {99'990, 99'999}},
        {Key::home, 1, {1, 10}},
    };
    for (const auto& step : steps) {
        EXPECT_EQ(press(step.key), ListAnswer::moved);
        EXPECT_EQ(LBWhich(*list), step.selected);
        EXPECT_EQ(rows_seen(), step.seen);
    }
    EXPECT_EQ(press(Key::up), ListAnswer::unused);
    EXPECT_TRUE(LBScroll(*list, 500));
    // Row 1 is chosen already, yet the key counts as moved because the view comes back to it.
    EXPECT_EQ(press(Key::home), ListAnswer::moved);
    EXPECT_EQ(rows_seen(), Rows(1, 10)) << "the chosen row had been scrolled away";
    EXPECT_EQ(press(Key::enter), ListAnswer::chosen);
    EXPECT_EQ(press(Key::down, "", platform::modifier::shift), ListAnswer::moved);
    EXPECT_EQ(LBWhich(*list), 100'000);
    // The eight calls of rows_seen show ten rows each, 80 in all, which leaves little room for
    // other reads.
    EXPECT_LT(read, 100) << "only rows that are seen are read";
}

TEST_F(ListTest, who_has_scrolled_stays_wherever_others_send_the_chosen_row)
{
    LBNewMax(*list, 1000);
    LBSelect(*list, 5);
    // This goes 500 rows on from row 1, to 501. The first change adds a row and sends the chosen
    // one from 5 to 6, so the view follows by one, to 502. The other two add no row, and the view
    // stays.
    LBScroll(*list, 500);
    const struct {
        int rows, chosen, first;
    } changes[] = {{1001, 6, 502}, {1001, 800, 502}, {1001, 505, 502}};
    for (const auto& change : changes) {
        LBStay(*list, [&] {
            LBNewMax(*list, change.rows);
            LBSelect(*list, change.chosen);
        });
        EXPECT_EQ(rows_seen().first, change.first) << change.chosen;
    }
}

TEST_F(ListTest, clicks_choose_rows_and_titles)
{
    LBNewMax(*list, 12);
    // A height of 57 is 29 below the titles, more than one row of 24, so it hits row 2. Point
    // begins with the distance from the left, Rect with the top.
    EXPECT_EQ(click({50, 28 + 24 + 5}), ListAnswer::moved);
    EXPECT_EQ(click({50, 28 + 24 + 5}, 2), ListAnswer::chosen);
    EXPECT_EQ(LBWhich(*list), 2);
    click({20, 10});
    EXPECT_EQ(clicked, 0);
    // Three rows on from 1 would be 4, but with twelve rows the view stops at 3, where the last
    // one is in sight.
    EXPECT_TRUE(LBScroll(*list, 3));
    EXPECT_EQ(rows_seen(), Rows(3, 12));
    LBNewMax(*list, 1);
    // Row 2 was chosen and is gone, so no row is chosen, and the same spot now lies below the only
    // row.
    EXPECT_EQ(LBWhich(*list), 0);
    EXPECT_EQ(click({50, 28 + 24 + 5}), ListAnswer::unused);
}

TEST_F(ListTest, letters_typed_without_a_pause_belong_together)
{
    press(Key::character, "r");
    press(Key::character, "o");
    EXPECT_EQ(typed, "ro");
    // The pause ends the word, so the next letter starts a new one instead of giving "rob".
    platform::advance_clock(120);
    press(Key::character, "b");
    EXPECT_EQ(typed, "b");
}

TEST_F(ListTest, records_of_a_buffer_are_rows)
{
    DDS records;
    ASSERT_GE(DDSCreate(records), 0);
    // Twenty bytes make two rows of ten. The first text ends at its zero, so "xx" is not shown,
    // and the second loses its trailing blanks.
    ASSERT_GE(DDSStuff(records, "Listino\0xxArticoli  ", 20), 0);
    ASSERT_GE(LBSetDDS(*list, records, 10), 0);
    EXPECT_EQ(rows_seen(), Rows(1, 2));
    EXPECT_EQ(LBString(*list, 1), "Listino");
    EXPECT_EQ(LBString(*list, 2), "Articoli");
    EXPECT_LT(LBSetDDS(*list, records, 6), 0) << "not a whole number of rows";
    DDSDispose(records);
    LBHaschanged(*list);
    EXPECT_EQ(LBString(*list, 2), "");
}
