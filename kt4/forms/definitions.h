// What windows, forms, members and menus are made of, as typed records. One source reads and writes their
// stored form; all other code sees these. Texts are UTF-8 here and the program's one-byte characters in the
// file.
#pragma once

#include "kt4/base/geometry.h"
#include "kt4/base/record.h"
#include "kt4/files/store.h"

#include <array>
#include <cstdint>
#include <string>
#include <variant>
#include <vector>

namespace forms {

// Edges that stick to a container: top and left from 0 count from its top and left, below 0 from the other
// side; right and bottom count from the right and bottom when they are 0 or less. See AdjustRect in layout.h.
using LayoutRect = Rect;

// ---- Windows

// 'WCDA': where a member's window lies and what it is made of.
struct WindowData {
    Rect place;
    std::uint32_t flags = 0;      // of platform::Window
    std::int32_t descriptor = 0;  // 'WMDE'; 0 = a plain window
    int procedure = -1;           // of the program's procedure table; -1 = none
    std::string title;
};

enum class ObjectType : std::int32_t {
    frame,
    text,
    buttons,
    edits,
    popup,
    list,
    palette,
    form,
    control,
    progress,
    subpane,
    combo
};

namespace object_flag {
inline constexpr std::uint16_t hidden = 0x8000;
inline constexpr std::uint16_t disabled = 0x4000;
inline constexpr std::uint16_t takes_keys = 0x2000;  // has its place in the tab order
inline constexpr std::uint16_t opens_later = 0x1000;
inline constexpr std::uint16_t not_modifying = 0x0200;
inline constexpr std::uint16_t transparent = 0x0080;
inline constexpr std::uint16_t ignores_clicks = 0x0020;
inline constexpr std::uint16_t ignores_keys = 0x0010;
}

// What an object does when it is used.
enum class Action : std::int32_t { none = 0, close = 1, commands = 2, tell = -16 };

inline constexpr int no_user_data = -1;

enum class TextRole { value, label, heading, title, muted, error, picture };  // its text names it: question

struct TextData {
    std::string text;
    TextRole role = TextRole::label;
    int justification = 0;         // 0 left, 1 centre, 2 right
    int user_data = no_user_data;  // where the text lives in the window's data instead
    int user_length = 0;           // room there
};

enum class ButtonKind { push, check, tab, radio };

// A key that presses a button: a character, capitals for letters, plus these.
namespace button_key {
inline constexpr std::uint16_t command = 0x100;
inline constexpr std::uint16_t option = 0x200;
inline constexpr std::uint16_t enter = 13;  // of the default button
inline constexpr std::uint16_t escape = 27;
}

enum class ButtonLook { plain, primary, danger, icon };

struct Button {
    LayoutRect place;
    std::string title;  // '&' before the access letter
    std::uint16_t key = 0;
    bool on = false;
    ButtonLook look = ButtonLook::plain;
};

struct ButtonsData {
    ButtonKind kind = ButtonKind::push;
    std::vector<Button> buttons;
    Action action = Action::none;
    std::int32_t commands = 0;  // 'WMCL' for Action::commands
    int base = 0;               // added to the number that the window's procedure gets
    int values = no_user_data;  // 4 bytes, a bit for each button
    int enabled = no_user_data;
};

struct PopupData {
    LayoutRect place;
    std::string title;
    std::int32_t menu = 0;
    int value = 1;
    int user_data = no_user_data;  // one byte
    Action action = Action::none;
};

struct ListData {
    LayoutRect place;
    int row_height = 24;
    int header_height = 28;
    std::uint32_t flags = 0;
    int user_data = no_user_data;  // row count and selected row, 4 bytes each
    Action action = Action::none;
    std::int32_t commands = 0;
};

namespace form_object_flag {
inline constexpr std::uint16_t own_bounds = 0x0002;  // scrolls when the object is shorter
inline constexpr std::uint16_t blanked = 0x0040;
}

struct FormData {
    std::int32_t form = 0;  // 'FORM'
    std::uint16_t flags = 0;
};

struct ProgressData {
    std::int32_t maximum = 100;
};

// A scroll bar with a value of its own.
struct ControlData {
    LayoutRect place;
    std::string title;  // told, not painted
    int value = 0;
    int minimum = 0;
    int maximum = 100;
    bool active = true;
    int user_data = no_user_data;  // 4 bytes
    Action action = Action::none;
    std::int32_t commands = 0;
};

struct Tool {
    LayoutRect place;
    std::string title;
    std::array<std::uint16_t, 2> keys {};  // as of buttons; 0 = none
    bool repeats = false;                  // while it is held
};

struct PaletteData {
    std::vector<Tool> tools;
    Action action = Action::none;
    std::int32_t commands = 0;
};

namespace pane_flag {
inline constexpr std::uint32_t ruler_left = 0x4;  // rulers measure the plane
inline constexpr std::uint32_t ruler_top = 0x8;
inline constexpr std::uint32_t needles = 0x300;  // that show the mouse on them
inline constexpr std::uint32_t aim = 0x60000;    // lines that cross under the mouse
}

// Its sons lie on a plane of this size.
struct PaneData {
    Size extent;
    std::uint32_t flags = 0;
};

struct ComboData {
    LayoutRect place;
    std::string title;
    Code list = 0;                 // a common list
    int user_data = no_user_data;  // 4 bytes: the choice
    int edit_length = 0;           // most characters that can be typed; 0 = it only offers choices
};

struct FrameData {
    std::string title;    // a group's, with a thin line to its right
    bool filled = false;  // the ground of a foot or tool row
};

// Objects stand in the order that keys visit them: forms before buttons.
struct WindowObject {
    Code id = 0;
    ObjectType type = ObjectType::frame;
    std::uint16_t flags = 0;
    int father = -1;  // place in the descriptor from 0; -1 = the window
    LayoutRect place;
    std::variant<FrameData, TextData, ButtonsData, PopupData, ListData, FormData, ProgressData, ComboData,
        ControlData, PaletteData, PaneData>
        data;
};

// 'WMDE'
struct WindowDescriptor {
    std::vector<WindowObject> objects;
    int user_data_length = 0;
    Size smallest;  // of a window whose size can change
};

// 'WMCL': messages sent one after the other.
struct CommandList {
    struct Step {
        std::uint16_t message = 0;
        std::int32_t data = 0;
        std::vector<Code> objects;
    };
    bool selective = false;  // only the group that is asked for
    std::vector<std::vector<Step>> groups;
};

// ---- Forms

namespace field_flag {
inline constexpr std::uint16_t not_editable = 1;
inline constexpr std::uint16_t hidden = 2;
inline constexpr std::uint16_t capitals = 4;
inline constexpr std::uint16_t selects_all = 0x20;
inline constexpr std::uint16_t always_check = 0x40;
inline constexpr std::uint16_t always_call = 0x80;  // the form's procedure, also when emptied
inline constexpr std::uint16_t mark = 0x100;        // toggles
inline constexpr std::uint16_t masked = 0x400;
inline constexpr std::uint16_t passed = 0x800;    // by Return; Tab stops in it
inline constexpr std::uint16_t follows = 0x1000;  // makes a row count, but isn't typed first
inline constexpr std::uint16_t combo = 0x4000;
}

// Places are in cells: column from 0, line from 0. In a table `column` is the width in pixels, and the
// `required` columns are those that make a row count.
struct FormField {
    std::string label;
    int label_column = 0;
    int column = 0;
    int line = 0;
    int edit_length = 0;
    int width = 0;  // visible characters
    std::uint16_t flags = 0;
    std::uint16_t check = 0;  // low byte by character, high byte the whole text
    Code lookup = 0;          // the archive whose codes it holds
    Code list = 0;            // the common list whose places it holds
    bool required = false;
};

struct FormGroup {  // a title over a column of fields
    std::string title;
    int column = 0;
    int line = 0;
    int columns = 0;   // the line runs this far; without any it isn't shown
    bool tab = false;  // stands in the bar that jumps to it
};

namespace form_flag {
inline constexpr std::uint16_t table = 0x1;    // see form_rows.h
inline constexpr std::uint16_t figures = 0x2;  // what can't be edited has no box
inline constexpr std::uint16_t totals = 0x4;   // and its last field is large
inline constexpr std::uint16_t rows = 0x100;
inline constexpr std::uint16_t ends_at_last = 0x200;
inline constexpr std::uint16_t enter_presses = 0x800;  // Return goes to the default button
inline constexpr std::uint16_t selects_all = 0x1000;
inline constexpr std::uint16_t chooses_at_once
    = 0x2000;  // a list's choice is stored before its field is left
}

// 'FORM'. Field n shows item n; items without field come last. In a form of rows items and fields are those
// of one row: lines count in the row, and the labels of its first line stand over their fields in a header.
struct Form {
    std::vector<Kt2DataItem> items;
    std::vector<Kt2DisplayItem> display;
    std::vector<FormField> fields;
    std::vector<FormGroup> groups;
    std::uint16_t flags = 0;
    int record_length = 0;
    int rows = 1;
    int visible_rows = 1;
    int row_step = 0;  // bytes from row to row
};

// ---- Members and menus

struct Member {
    int number = 0;  // 1 is the program
    int father = 0;
    Code id = 0;
    int procedure = -1;   // of the program's procedure table
    int basic_class = 0;  // 2 = opens a window
};

struct StoredMenu {
    struct Item {
        Code code = 0;
        std::string title;  // empty = a line
        std::string shortcut;
        std::int32_t submenu = 0;  // 'MENU'
    };
    Code code = 0;
    std::string title;
    std::vector<Item> items;
};

// ---- The stored form. Reading checks every offset and length once: damaged data give an error, never half a
// record.

Result read_window_data(std::span<const std::byte> stored, WindowData& out);
Result read_descriptor(std::span<const std::byte> stored, WindowDescriptor& out);
Result read_command_list(std::span<const std::byte> stored, CommandList& out);
Result read_form(std::span<const std::byte> stored, Form& out);
Result read_members(std::span<const std::byte> stored, std::vector<Member>& out);
Result read_menu(std::span<const std::byte> stored, StoredMenu& out);

std::vector<std::byte> stored(const WindowData& data);
std::vector<std::byte> stored(const WindowDescriptor& descriptor);
std::vector<std::byte> stored(const CommandList& list);
std::vector<std::byte> stored(const Form& form);
std::vector<std::byte> stored(std::span<const Member> members);
std::vector<std::byte> stored(const StoredMenu& menu);

// The program's resource file, opened once at start; all of the above is loaded from it.
void install_resources(const SRResFile* file);
std::span<const std::byte> resource(Code type, std::int32_t id);  // empty when it isn't there

// load(id("FORM"), 2501, read_form, form)
template <class Record>
Result load(Code type, std::int32_t number, Result (*read)(std::span<const std::byte>, Record&), Record& out)
{
    const auto bytes = resource(type, number);
    return bytes.empty() ? Result(not_found) : read(bytes, out);
}

}
