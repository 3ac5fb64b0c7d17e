/*
 * Checks that painting a window in parts leaves the same picture, and the same list of shown
 * things, as painting it whole. paint_fields is the sample content: it paints the fields that
 * touch the clip and tells the painter of them, and Window::shown() hands them back, with what is
 * cut off or covered marked as hidden. Rects read top, left, bottom, right, so whole is 420 wide
 * and 260 high.
 */
#include "desk_fixture.h"

#include <QAccessible>
#include <QApplication>
#include <QWidget>

#include <random>

using namespace platform;

static constexpr Rect whole {0, 0, 260, 420};

// Twelve fields; like the program's own windows it paints those that touch the clip, and tells of them.
static void paint_fields(Painter& painter, const std::string& value)
{
    painter.fill(painter.clip(), 0xFFFFFFFF);
    for (int i = 0; i < 12; ++i) {
        // Three columns 131 apart and four rows 26 apart: field 4 is column 1, row 1, at {36, 141,
        // 59, 241}.
        const Rect box = Rect {10, 10, 33, 110}.moved(i % 3 * 131, i / 3 * 26);
        // Reaches two pixels beyond the box because the ring around field 4 does; otherwise a clip
        // that touches only the ring would leave it unpainted.
        if (!box.inset(-2, -2).touches(painter.clip()))
            continue;
        painter.fill(box, 0xFFFDF1F0, 3);
        painter.frame(box, 0xFFA3B0BD, 1, 3);
        if (i == 4)
            painter.frame(box.inset(-2, -2), 0x521F62C9, 2, 5);
        painter.push_clip(box.inset(5, 1));
        painter.text(box.left + 6, box.top + 16, value, {}, 0xFF1B2631);
        painter.pop_clip();
        painter.icon(Icon::search, {box.top + 4, box.right - 20, box.top + 20, box.right - 4}, 0xFF52606D);
        Shown field;
        field.kind = Shown::Kind::field;
        field.label = "Campo " + std::to_string(i);
        field.value = value;
        field.place = box;
        painter.tell(field);
    }
    painter.line({10, 200}, {400, 200}, 0xFFD9E0E7);
}

static std::string labels(const Window& window)
{
    std::string result;
    // Drops the six characters of "Campo ", so field 2 reads 2, or 2- when hidden. A shorter label
    // would make substr throw.
    for (const Shown& thing : window.shown())
        result += thing.label.substr(6) + (thing.hidden ? "- " : " ");
    return result;
}

class ScaledDesk : public DeskTest, public testing::WithParamInterface<const char*> {
protected:
    void SetUp() override { open_desk(GetParam()); }
};

TEST_P(ScaledDesk, painting_parts_gives_the_picture_and_the_list_of_painting_all)
{
    const auto window = open(Rect(whole).moved(53, 61));
    const auto paint = [](Painter& painter) { paint_fields(painter, "Ferramenta"); };
    // Another value first, so that ASSERT_NE proves that picture() follows what is drawn.
    window->draw(whole, [](Painter& painter) { paint_fields(painter, "Prima"); });
    const std::string before = picture();
    window->draw(whole, paint);
    const std::string all = picture();
    const std::string list = labels(*window);
    ASSERT_GT(all.size(), 1000u);
    ASSERT_NE(all, before);
    // The fixed seed repeats the same 300 clips in each run. They may reach past the window's
    // edge, as left goes up to 389 and the width up to 150.
    std::minstd_rand random(7);
    const auto below
        = [&random](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
    for (int i = 0; i < 300; ++i) {
        const int top = below(230), left = below(390);
        window->draw({top, left, top + 1 + below(60), left + 1 + below(150)}, paint);
    }
    EXPECT_TRUE(picture() == all);
    EXPECT_EQ(labels(*window), list);
}

// At 1.25 an edge at 10 falls at 12.5, between device pixels, which is where painted parts could
// fail to join.
INSTANTIATE_TEST_SUITE_P(Scales, ScaledDesk, testing::Values("1", "1.25", "1.5", "2"));

TEST_F(DeskTest, the_list_of_shown_things_follows_what_is_painted)
{
    const auto window = open(whole.moved(100, 100));
    window->draw(whole, [](Painter& painter) { paint_fields(painter, "uno"); });
    // This clip lies inside field 4, so only that entry is replaced, in its old position.
    window->draw({40, 145, 50, 160}, [](Painter& painter) { paint_fields(painter, "due"); });
    ASSERT_EQ(window->shown().size(), 12u);
    EXPECT_EQ(window->shown()[3].value, "uno");
    EXPECT_EQ(window->shown()[4].value, "due");
    // Covers the first row, which ends at 33, and tells of nothing, so 0, 1 and 2 leave the list;
    // the next row starts at 36.
    window->draw({0, 0, 35, 420}, [](Painter& painter) { painter.fill(whole, 0xFFFFFFFF); });
    EXPECT_EQ(labels(*window), "3 4 5 6 7 8 9 10 11 ");
}

TEST_F(DeskTest, what_is_cut_off_or_covered_is_hidden)
{
    const auto window = open(whole.moved(100, 100));
    window->draw(whole, [](Painter& painter) { paint_fields(painter, "uno"); });
    window->set_content({100, 100, 360, 400});  // the last column sticks out
    EXPECT_EQ(labels(*window), "0 1 2- 3 4 5- 6 7 8- 9 10 11- ");
    {
        // Covers part of the first column. Field 3 ends at 159 on the desk, above the alert's
        // content at 180, so what the alert has above its content must hide it too.
        const auto alert = open({180, 50, 400, 180}, Layer::modal);
        EXPECT_EQ(labels(*window), "0 1 2- 3- 4 5- 6- 7 8- 9- 10 11- ");
    }
    EXPECT_EQ(labels(*window), "0 1 2- 3 4 5- 6 7 8- 9 10 11- ");
}

TEST_F(DeskTest, screen_readers_find_every_field)
{
    const auto window = open(whole.moved(100, 100));
    window->draw(whole, [](Painter& painter) { paint_fields(painter, "uno"); });
    const QAccessibleInterface* reader = QAccessible::queryAccessibleInterface(QApplication::focusWidget());
    ASSERT_EQ(reader->childCount(), 12);
    const QAccessibleInterface* field = reader->child(4);
    EXPECT_EQ(field->text(QAccessible::Name), "Campo 4");
    EXPECT_EQ(field->text(QAccessible::Value), "uno");
    EXPECT_EQ(field->role(), QAccessible::EditableText);
    EXPECT_EQ(field->rect().size(), QSize(100, 23));
}
