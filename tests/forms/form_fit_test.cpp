/*
 * Checks how forms adapt to the room they get. Most tests pass a small hand-made form to fitted
 * and look at the lines, columns and widths that come back. Others open the form on a window, and
 * some of these paint it and measure what the window reports as shown. The tables at the end are
 * about sharing out width: figures must stay readable while their neighbours give way.
 */
#include "kt4/forms/form_fit.h"

#include "kt4/base/fixed.h"
#include "kt4/forms/form.h"
#include "kt4/forms/form_rows.h"
#include "kt4/forms/form_state.h"
#include "kt4/forms/look.h"
#include "tests/platform/desk_fixture.h"

using namespace forms;

namespace {

// Columns and widths are counted in cells, not pixels. Where label_column equals column, as with
// the check boxes below, the label has no room of its own before the field.
FormField field(const char* label, int label_column, int column, int line, int width)
{
    FormField made;
    made.label = label;
    made.label_column = label_column;
    made.column = column;
    made.line = line;
    made.width = width;
    return made;
}

// Two titled columns of three lines
Form card()
{
    Form form;
    form.groups = {{"Anagrafica", 0, 0, 46}, {"Dati fiscali", 49, 0, 46}};
    // The first three fields are the left column and the last three the right one, line by line,
    // so field i faces field i + 3. The tests count on this order.
    form.fields = {field("Codice", 0, 13, 1, 6), field("Ragione sociale", 0, 13, 2, 30),
        field("CAP", 0, 13, 3, 5), field("Partita IVA", 49, 62, 1, 11),
        field("Codice fiscale", 49, 62, 2, 16), field("Contatto", 49, 62, 3, 30)};
    // A form needs an item for each field.
    form.items.resize(form.fields.size());
    return form;
}

}

using FormFitTest = DeskTest;
// High enough that just the width limits the forms here.
constexpr int high = 1000;

TEST_F(FormFitTest, fields_draw_together_then_stand_in_one_column)
{
    const struct {
        int width;
        int line_of_sixth;  // in the second column, or below the first
    } cases[] = {{1000, 3}, {780, 3}, {560, 8}, {330, 8}};
    for (const auto& c : cases) {
        const Form form = fitted(card(), {c.width, high});
        EXPECT_LE(full_width(form), c.width);
        EXPECT_EQ(form.fields[5].line, c.line_of_sixth) << c.width;
        EXPECT_GE(form.fields[1].width, 20) << c.width;
        EXPECT_EQ(form.fields[0].width, 6) << "short fields stay whole";
        for (int i = 0; i < 3; ++i) {
            const FormField& left = form.fields[static_cast<std::size_t>(i)];
            const FormField& right = form.fields[static_cast<std::size_t>(i) + 3];
            // Fields that face each other are either on different lines by now, or at least one
            // cell stays free between them. As laid out, the second line has 13 + 30 = 43, before
            // the label at 49.
            EXPECT_TRUE(left.line != right.line || left.column + left.width < right.label_column) << c.width;
        }
    }
}

TEST_F(FormFitTest, a_form_that_just_has_its_room_stays_as_it_was_laid_out)
{
    // The exact width is the limit case: one that counted the room too tightly would start to
    // shrink the form here.
    const int width = full_width(card());
    EXPECT_EQ(full_width(fitted(card(), {width, high})), width);
}

// Its rules are longer than its fields.
TEST_F(FormFitTest, what_just_fits_a_window_leaves_the_margin_free)
{
    Form form = card();
    form.display.resize(form.fields.size());
    const int width = full_width(form);
    const auto window = open({0, 0, 400, width});
    const FormHandle opened = FMOpen(*window, form, {0, 0, 400, width}, {});
    window->draw({0, 0, 400, width}, [&](platform::Painter& painter) { FMPaint(*opened, painter); });
    // Counted because a loop that finds no title would pass without checking anything.
    int titles = 0;
    for (const platform::Shown& thing : window->shown())
        if (thing.kind == platform::Shown::Kind::title) {
            EXPECT_LE(thing.place.right, width - 8) << thing.value;
            ++titles;
        }
    EXPECT_EQ(titles, 2);
}

TEST_F(FormFitTest, a_strip_gets_fewer_fields_in_a_line_in_the_order_of_typing)
{
    Form strip;
    for (int i = 0; i < 8; ++i)
        strip.fields.push_back(field("Pagamento", i % 4 * 30, i % 4 * 30 + 11, i / 4, 10));
    strip.items.resize(strip.fields.size());
    const struct {
        int width;
        std::size_t columns;
    } cases[] = {{1100, 4}, {700, 3}, {480, 2}};
    for (const auto& c : cases) {
        const Form form = fitted(strip, {c.width, high});
        EXPECT_LE(full_width(form), c.width);
        for (std::size_t i = 0; i < form.fields.size(); ++i) {
            EXPECT_EQ(form.fields[i].line, static_cast<int>(i / c.columns)) << c.width;
            EXPECT_EQ(form.fields[i].label_column, form.fields[i % c.columns].label_column) << c.width;
        }
    }
}

TEST_F(FormFitTest, check_boxes_side_by_side_go_below_each_other)
{
    Form options;
    const char* title = "Incassa sul conto della banca del documento";
    options.fields = {field(title, 14, 14, 0, 31), field(title, 48, 48, 0, 31), field(title, 14, 14, 1, 31)};
    options.items.resize(3);
    for (const auto& [width, line_of_last] : {std::pair {900, 1}, std::pair {500, 2}}) {
        const Form form = fitted(options, {width, high});
        EXPECT_EQ(form.fields[1].column == form.fields[0].column, width == 500);
        EXPECT_EQ(form.fields[2].line, line_of_last);
    }
}

TEST_F(FormFitTest, free_lines_go_where_the_place_is_too_low_for_them)
{
    Form form = card();
    form.groups.push_back({"Contatti", 0, 5, 46});
    form.fields.push_back(field("Telefono", 0, 13, 6, 20));
    form.items.resize(form.fields.size());
    const int lines_in_sight[] = {7, 6};
    for (const int lines : lines_in_sight)
        EXPECT_EQ(fitted(form, {1000, lines * measure::step}).fields.back().line, lines - 1);
}

TEST_F(FormFitTest, what_has_to_scroll_keeps_its_labels_whole)
{
    Form strip;
    strip.fields = {field("Cliente o fornitore", 0, 20, 0, 10), field("Data del documento", 32, 52, 0, 10),
        field("Totale di controllo", 64, 84, 0, 14)};
    strip.items.resize(3);
    const auto window = open({0, 0, 400, 900});
    const FormHandle opened = FMOpen(*window, strip, {0, 0, 400, 900}, {});
    for (const int room : {300, 560, 800}) {
        // The form is fitted to the room, or to the width it says it needs if that is more; then
        // it has to scroll.
        const int width = std::max(room, width_in(*opened, room));
        const Form form = fitted(strip, {width, high});
        EXPECT_LE(full_width(form), width) << room;
        for (const FormField& field : form.fields) {
            const int label = (field.column - field.label_column) * measure::cell;
            // Labels may be cut as long as everything fits the room. Once the form scrolls there
            // is no reason to cut them, so the cells between label and field must hold the whole
            // text.
            EXPECT_TRUE(width <= room || label >= text_width(field.label, TextRole::label)) << field.label;
        }
    }
}

TEST_F(FormFitTest, a_narrow_table_keeps_its_figures_whole_and_in_sight)
{
    const struct {
        const char* title;
        std::uint16_t type;
        std::uint16_t length;
        int width;
    } columns[] = {{"Articolo", item_type::text, 16, 153}, {"Descrizione", item_type::text, 40, 184},
        {"Quantità", item_type::fixed, 8, 86}, {"Importo", item_type::fixed, 8, 107}};
    Form table;
    table.flags = form_flag::table | form_flag::rows;
    std::uint16_t offset = 0;
    for (const auto& column : columns) {
        // In a table the column stands for the width of the column, so the third argument isn't a
        // place here.
        FormField made = field(column.title, 0, column.width, 0, 10);
        made.edit_length = column.length;
        table.fields.push_back(made);
        table.items.push_back({.type = column.type, .length = column.length, .offset = offset});
        // Added after the item has taken its offset: the items start at 0, 16, 56 and 64, and the
        // row step becomes 72.
        offset += column.length;
    }
    table.display.resize(table.fields.size());
    table.rows = table.visible_rows = 3;
    table.row_step = offset;
    table.record_length = 3 * offset;
    // The four columns ask for 153 + 184 + 86 + 107 = 530. At 700 they fit; at 500 and 420 the two
    // texts must give way, since the two figures keep their 193.
    for (const int width : {700, 500, 420}) {
        const auto window = open({0, 0, 200, width});
        const FormHandle opened = FMOpen(*window, table, {0, 0, 200, width}, {});
        ASSERT_LE(width_in(*opened, width), width);
        EXPECT_LE(opened->edges.back(), width);
        for (std::size_t i = 2; i < table.fields.size(); ++i) {
            // The margins of a cell may get narrower, but what lies between them may not fall
            // below what the full column would leave.
            const int room = opened->edges[i + 1] - opened->edges[i] - 2 * opened->cell_margin;
            EXPECT_GE(room, columns[i].width - 2 * measure::cell_margin) << columns[i].title << ' ' << width;
        }
    }
}

namespace {

// One row that is only looked at
class Figures : public RowSource {
public:
    // Keeps a view of the bytes and no copy, so the row must outlive this object. Every number
    // asked for gives the same row.
    explicit Figures(std::span<std::byte> row)
        : row(row)
    {
    }
    int count() const override { return 1; }
    bool can_grow() const override { return false; }
    std::span<std::byte> record(int) override { return row; }
    bool counts(int) const override { return true; }
    int current_number() const override { return 1; }
    void enter(int) override { }
    bool takes_caret(int, Code) const override { return false; }
    std::int32_t lock_of(int, Code) const override { return 0; }
    std::int32_t insert_before(int) override { return 0; }
    std::int32_t take_out(int) override { return 0; }

private:
    std::span<std::byte> row;
};

}

TEST_F(FormFitTest, long_figures_take_the_room_of_short_ones)
{
    constexpr int figures = 4;
    constexpr int length = 8;
    Form table;
    table.flags = form_flag::table | form_flag::figures;
    for (std::uint16_t i = 0; i < figures; ++i) {
        FormField made = field("Evaso", 0, 72, 0, 12);
        made.flags = field_flag::not_editable;
        table.fields.push_back(made);
        table.items.push_back(
            {.type = item_type::fixed, .length = length, .offset = static_cast<std::uint16_t>(i * length)});
        table.display.push_back(12 | display::right | display::separators | 2u << display::decimals_shift);
    }
    table.record_length = figures * length;
    // Exactly four columns of 72, so a long figure can't find free room at the end and has to take
    // it from its neighbours.
    const Rect place {0, 20, 100, 20 + figures * 72};
    const auto window = open({0, 0, 100, 400});
    // The long figure stands in each column in turn, first and last included, where there is a
    // neighbour on one side only.
    for (std::size_t long_one = 0; long_one < figures; ++long_one) {
        std::array<std::byte, figures * length> row {};
        for (std::size_t i = 0; i < figures; ++i)
            BufToFixed(length, 2, Rounding::cut, i == long_one ? "12345678901,25" : "2,5", &row[i * length]);
        Figures source(row);
        const FormHandle opened = FMOpen(*window, table, place, {});
        FMUseRows(*opened, &source);
        window->draw({0, 0, 100, 400}, [&](platform::Painter& painter) { FMPaint(*opened, painter); });
        // Carries the right end of the text before. Each text must start at or after it and be as
        // wide as its figure, so none overlaps and none is cut.
        int end = place.left - measure::ring;
        for (const platform::Shown& thing : window->shown()) {
            if (thing.kind != platform::Shown::Kind::field)
                continue;
            const Rect text = thing.place.inset(measure::field_margin, 0);
            EXPECT_GE(text.left, end) << thing.value;
            EXPECT_LE(text_width(thing.value, TextRole::value), text.width()) << thing.value;
            end = text.right;
        }
        // The row and its source last for one round, so the form lets go of them before they end.
        FMUseRows(*opened, nullptr);
    }
}
