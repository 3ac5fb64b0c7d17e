// What an open form consists of: the record, the field being edited, and what is seen of it.
// The calls of form.h change it; form_view.cpp draws it.
#pragma once

#include "kt4/forms/combo.h"
#include "kt4/forms/edit_field.h"
#include "kt4/forms/form.h"
#include "kt4/forms/form_layout.h"
#include "kt4/forms/form_rows.h"

#include <map>
#include <optional>

struct FMDesc {
    FMDesc(platform::Window& window, const forms::Form& form, const Rect& place, FMUserProc procedure);

    platform::Window* window;
    forms::Form definition;
    std::optional<forms::Form> laid_out;  // as it was, while its place is narrower
    FMUserProc rules;                     // asked through ask_rules
    Code object = 0;                      // of its window
    std::function<void(const Rect&)> redraw;
    bool closed = false;  // by the program, while one of the calls was running

    // The record. Items count from 0 through all rows.
    std::vector<Kt2DataItem> items;
    std::vector<std::byte> own_record;
    std::span<std::byte> record;         // its own, or the program's
    forms::RowSource* source = nullptr;  // of a table: its current row is the record
    std::map<int, std::string> notes;    // beside fields, by item
    std::int32_t lock = 0;
    std::int32_t key_lock = 0;
    std::function<std::int32_t(Code)> field_locks;
    bool modified = false;

    // The field with the caret.
    int active = -1;
    EDFField editor;
    CMBState combo;  // of a field with a list
    bool choice_modified = false;
    std::optional<std::size_t> pressed;  // the letter under the click that has brought the caret
    int skip = 1;
    bool leaving = false;                         // its checks are running
    const platform::Event* leaving_by = nullptr;  // the key, if it was one
    bool reads_meaning = false;                   // a code stands for the typed text already
    std::vector<Code> free_codes;                 // fields that take any text in place of a code
    std::map<Code, Kt2DisplayItem> counted;       // how what is counted by a field is rounded
    std::map<Code, std::vector<Code>> looked_up;  // that have a glass, though they hold no code
    int next = -1;                                // where the rules sent the caret meanwhile
    int next_row = 0;                             // of a table: that of the field which is entered next
    bool left_for_want_of_fields = false;

    struct Refusal {
        int item = -1;
        std::string reason;       // empty: the frame alone says it
        std::uint32_t until = 0;  // ticks, of a key that flashed; 0 = until something else happens
        bool cuts = false;        // what was typed last had no room
        // Of a notice, which refuses nothing: the caret goes on, and it can still be read for a while.
        std::uint32_t stands_until = 0;  // ticks
        int row = 0;                     // of a table
        bool by_rules = false;           // they take it back
    } refusal;

    // That a row's code was refused. Who types from paper goes on.
    struct Unread {
        std::uint32_t until = 0;  // ticks: nobody has read it before
        bool typed_on = false;
    } unread;

    // What is seen.
    Rect place;
    bool in_front = true;  // its window is active
    forms::Scroll scroll;  // through the rows of a form that has them, else through the lines of the section
    // The section that is seen, in a form that is higher than its place; otherwise everything is.
    forms::Section section;
    double text_scrolled = 0;
    std::vector<int> edges;  // of a table's columns, from its left
    int cell_margin = 0;     // from each to its text
};

namespace forms {

const FormCallbacks& callbacks();
// 0 without rules. They may close the form.
std::int32_t ask_rules(FMDesc& form, Code field, int phase, std::span<std::byte> value);

// ---- Items and fields

int fields_of_row(const FMDesc& form);                    // items, more exactly: those without field too
int find_item(const FMDesc& form, Code field);            // -1 = there is none
const FormField* field_at(const FMDesc& form, int item);  // null when the item isn't shown
Kt2DisplayItem display_of(const FMDesc& form, int item);
bool can_be_edited(const FMDesc& form, int item);
std::span<std::byte> value_at(FMDesc& form, int item);
int read_choice(std::span<const std::byte> value);
std::string choice_text(const FormField& field, int choice);                    // from 1; others have none
std::string text_of(FMDesc& form, int item, std::span<const std::byte> value);  // UTF-8
std::string shown_text(FMDesc& form, int item);
std::int32_t key_lock_of(const FMDesc& form, int item);  // 0, or why nothing can be typed into it
inline constexpr std::byte bullet {0xA5};                // a mark is stored as bullets
bool is_marked(std::span<const std::byte> value);        // or, with a list of no and yes, as its second place

// ---- Editing

enum class Stops { all, usual };  // Return passes the fields that are seldom changed

void read_editor(FMDesc& form);  // the text of the active field, from the record
bool enter_field(FMDesc& form, int item, EDFField::Caret caret);
// With a command: of a key that changes the stored value. 0 = left; above 0 the caret stays.
std::int32_t leave_field(FMDesc& form, int command = 0);
bool go_to_item(FMDesc& form, int item, EDFField::Caret caret);  // false: not there
int next_editable(const FMDesc& form, int from, int step);       // -1 = none
bool toggle_mark(FMDesc& form, int item);
// Above 0 the caret stays. A refusal with one answer only stands in words beside its field.
std::int32_t refuse(FMDesc& form, std::int32_t code, int item);
void show_reason(FMDesc& form, int item, std::string reason);
void tell_reading(FMDesc& form);  // of what is being typed
void flash(FMDesc& form);         // the frame of the active field, for a refused key
void forget_refusal(FMDesc& form);
void end_accept(FMDesc& form);
bool show_lock(FMDesc& form, int item);      // true: the form is locked, and says why
bool show_key_lock(FMDesc& form, int item);  // the same for this field alone
bool call_command(FMDesc& form, const platform::Event& event);

// ---- View

void turn_to_line(FMDesc& form, int line);      // to its section
bool turn_section(FMDesc& form, int step);      // from that of the caret; false: the form has none
Rect item_place(const FMDesc& form, int item);  // of its text, in the window
bool is_seen(const FMDesc& form, int item);
int item_at(const FMDesc& form, Point at);           // -1 = none
int labelled_item_at(const FMDesc& form, Point at);  // the same, by its label
void bring_to_view(FMDesc& form, int item);
void scroll_text(FMDesc& form);  // so that the caret is seen
std::size_t letter_at(FMDesc& form, Point at);
void redraw_item(FMDesc& form, int item);
void redraw_all(FMDesc& form);
bool click_view(FMDesc& form, const platform::Event& event);  // jump bar and scroll bar
void redraw_place(FMDesc& form, const Rect& place);
void open_list(FMDesc& form);  // of the active field
bool is_on_button(const FMDesc& form, Point at);

}
