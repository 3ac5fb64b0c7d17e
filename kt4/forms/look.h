// The look of everything painted: colours, fonts, distances, and every control in its states. Nobody else
// names a colour, a font or a pixel.
//
// What is painted here is also told: screen readers and stories read it. Texts are UTF-8; in titles of
// buttons and tabs '&' stands before the access letter.
#pragma once

#include "kt4/forms/definitions.h"
#include "kt4/forms/edit_field.h"
#include "kt4/platform/colours.h"
#include "kt4/platform/desktop.h"

#include <string>
#include <string_view>
#include <vector>

namespace forms {

struct Colours {
    platform::Colour window = platform::colours.window;
    platform::Colour foot = platform::colours.back_title;  // and list headers
    platform::Colour line = platform::colours.line;
    platform::Colour border = 0xFFA3B0BD;
    platform::Colour text = platform::colours.text;
    platform::Colour label = platform::colours.label;
    platform::Colour muted = platform::colours.muted;
    platform::Colour accent = platform::colours.accent;
    platform::Colour accent_soft = platform::colours.accent_soft;
    platform::Colour accent_pressed = 0xFF184FA3;
    platform::Colour selected_text = platform::colours.selected_text;
    platform::Colour focus_ring = 0x521F62C9;
    platform::Colour error = 0xFFC92A2A;
    platform::Colour good = 0xFF1E7D4C;
    platform::Colour good_ground = 0xFFE3F4EA;
    platform::Colour warning = 0xFFB26A00;
    platform::Colour error_ground = 0xFFFDF1F0;
    platform::Colour error_ring = 0x52C92A2A;
    platform::Colour locked_ground = 0xFFECF0F3;
    platform::Colour locked_border = 0xFFDBE2E8;
    platform::Colour zebra = 0xFFF6F8FB;
    platform::Colour thumb = 0xFFBCC7D2;
    platform::Colour on_accent = 0xFFFFFFFF;
};
inline constexpr Colours colours;

namespace measure {
inline constexpr int cell = 9;          // forms are laid out in cells
inline constexpr int line = 23;         // a field's height
inline constexpr int step = 26;         // from line to line
inline constexpr int field_margin = 5;  // a field's box passes its text at both sides
inline constexpr int ring = 2;          // the focus ring passes the box
inline constexpr int margin = 22;       // of a card
inline constexpr int wide_margin = 28;  // of a dialog
inline constexpr int gap = 8;           // between buttons
inline constexpr int button = 28;
inline constexpr int check = 16;
inline constexpr int tabs = 34;
inline constexpr int row = 24;
inline constexpr int header = 28;
inline constexpr int table_row = 25;
inline constexpr int figure_row = 22;
inline constexpr int row_number = 38;  // the column before a table's own
inline constexpr int cell_margin = 8;  // from a column's edge to its text
inline constexpr int least_cell_margin = 4;
inline constexpr int tools = 48;
inline constexpr int foot = 30;
inline constexpr int button_foot = 56;
inline constexpr int scroll_bar = 12;
inline constexpr int menu_sign = 18;  // the room of a check or arrow before a text
inline constexpr int ruler = 20;
}

// ---- Texts

struct Caption {
    std::string text;     // without the '&'
    char32_t access = 0;  // in capitals
    std::size_t access_at = 0;
};
Caption caption(std::string_view title);

// Texts of a role, broken into lines where they pass the place's width. A place one line high shows one line,
// cut with dots. In a heading, what follows a tab stands beside it as a chip; after a second one, as good
// news.
void paint_text(platform::Painter& painter, const Rect& place, std::string_view text, TextRole role,
    platform::Align align = platform::Align::left);
int text_width(std::string_view text, TextRole role);
int text_height(std::string_view text, TextRole role, int width);

// The title of a group, with a thin line to the end of the place.
void paint_group_title(platform::Painter& painter, const Rect& place, std::string_view title);

// ---- Grounds

void paint_window_ground(platform::Painter& painter, const Rect& place);
void paint_foot_ground(platform::Painter& painter, const Rect& place);  // with a line above

// ---- Fields

enum class LabelState { plain, refused };
// Beside a field's text, on its baseline; `required` sets a dot after it.
void paint_label(platform::Painter& painter, int left, const Rect& field, std::string_view label, int room,
    LabelState state, bool required);

enum class FieldButton { none, choose, look_up };

enum class FieldFrame { box, none, faint, total };  // all but the first are the text alone

struct FieldLook {
    Rect place;  // of the text
    std::string text;
    platform::Align align = platform::Align::left;
    FieldButton button = FieldButton::none;
    FieldFrame frame = FieldFrame::box;
    int row = 0;  // of a table; told, not painted
    bool focused = false;
    bool locked = false;
    bool viewed = false;  // locked only as long as its card is
    bool refused = false;
    // While it is edited: bytes of `text`. The text has moved `scrolled` pixels to the left.
    bool edited = false;
    std::size_t caret = 0;
    std::size_t selected_from = 0;
    std::size_t selected_to = 0;
    double scrolled = 0;
    std::string label;  // told, not painted here
    std::string section;
};
void paint_field(platform::Painter& painter, const FieldLook& field);
// What the value means, cut to the room beside the field.
void paint_note(platform::Painter& painter, const FieldLook& field, std::string_view note, int room);
int note_room(int beside_field);
// Why the text is refused: beside the field, or on a note below or above it when the room there is too small.
// Painted after all fields, inside `bounds`.
void paint_refusal(platform::Painter& painter, const FieldLook& field, std::string_view reason, int room,
    const Rect& bounds);
Rect field_box(const Rect& text_place);                      // with its margin
Rect field_reach(const Rect& text_place);                    // and the focus ring: what must be painted anew
Rect field_button(const Rect& text_place);                   // where its arrow or glass takes clicks
void show_editor(FieldLook& field, const EDFField& editor);  // its text, caret and selection
// How far the text must move so that the caret is seen; and the letter nearest to a point.
double scroll_to_caret(const FieldLook& field);
std::size_t letter_at(const FieldLook& field, int x);
Rect caret_place(const FieldLook& field);

struct TickLook {
    Rect place;  // box and title
    std::string title;
    ButtonKind kind = ButtonKind::check;
    bool on = false;
    bool focused = false;
    bool enabled = true;
    bool locked = false;
    bool viewed = false;
    std::string label;
    std::string section;
};
void paint_tick(platform::Painter& painter, const TickLook& tick);

// ---- Buttons

struct ButtonState {
    bool enabled = true;
    bool focused = false;
    bool pressed = false;
    bool is_default = false;
};
void paint_button(platform::Painter& painter, const Rect& place, std::string_view title, ButtonLook look,
    const ButtonState& state);
int button_width(std::string_view title);

// The bar of sections. Places and titles go together.
struct Tab {
    std::string title;
    Rect place;
};
std::vector<Tab> place_tabs(const Rect& bar, const std::vector<std::string>& titles);
void paint_tabs(
    platform::Painter& painter, const Rect& bar, const std::vector<Tab>& tabs, std::size_t active);

// ---- Lists

enum class SortMark { none, possible, up, down };
void paint_header_ground(platform::Painter& painter, const Rect& place);
void paint_header_cell(platform::Painter& painter, const Rect& place, std::string_view title,
    platform::Align align, SortMark sort);
void paint_header_divider(platform::Painter& painter, const Rect& header, int x);

enum class RowState { plain, zebra, selected, selected_behind };  // behind: another object has the keyboard
void paint_row_ground(platform::Painter& painter, const Rect& place, RowState state);
enum class CellTone { plain, strong, muted, alarming, good };
void paint_cell(platform::Painter& painter, const Rect& place, std::string_view text, platform::Align align,
    CellTone tone, RowState row);

void paint_cell_tick(platform::Painter& painter, const Rect& place, bool on);
// What is being typed to find a row, in a corner of the rows.
void paint_typed_letters(platform::Painter& painter, const Rect& rows, std::string_view letters);
// Of a table that is typed in: first the row with its number (0 = none), then its cells, then their fields.
void paint_table_row(platform::Painter& painter, const Rect& place, int number, bool current);
void paint_table_cell(platform::Painter& painter, const Rect& place, bool computed);

void paint_scroll_bar(platform::Painter& painter, const Rect& thumb);
// One that stands alone, with an arrow at each end.
struct BarLook {
    std::string label;  // told, not painted
    std::string value;
    bool focused = false;
    bool enabled = true;
};
void paint_bar(platform::Painter& painter, const Rect& place, const Rect& thumb, const Rect& back,
    const Rect& on, const BarLook& look);

// A tick for every 10 pixels from `origin` on, with the number of every tenth.
void paint_ruler(platform::Painter& painter, const Rect& place, int origin);
void paint_aim(platform::Painter& painter, const Rect& place, Point at);  // lines that cross there

void paint_menu_ground(
    platform::Painter& painter, const Rect& place);  // of a list that opens over the window
enum class MenuSign { check, folded, unfolded };
void paint_menu_sign(platform::Painter& painter, const Rect& line, MenuSign sign);

// ---- Progress

void paint_progress(platform::Painter& painter, const Rect& place, int value, int maximum);

}
