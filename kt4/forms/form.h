// Forms: a record edited field by field, with its labels, checks, locks and rows.
//
// A field is named by its id or by its number from 1. The engine keeps the record; whoever opened the form
// reads and writes it through FMKt2Image and the calls below.
#pragma once

#include "kt4/forms/combo.h"
#include "kt4/forms/definitions.h"
#include "kt4/platform/desktop.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What a form asks its user procedure (the archive's rules): 0 accepts, a form error code refuses or warns.
// The value is that of the field in the record; when the whole form is asked, it is a 32-bit item number from
// 0, which the rules may change to send the caret there.
namespace form_phase {
inline constexpr int shown = 0;         // the display was prepared from the record
inline constexpr int accept_ends = -1;  // the whole form, being edited
inline constexpr int whole = -2;        // the whole form, not being edited
inline constexpr int entered = -3;      // a field was entered
// above 0: the field of that number was left changed
}

// Answers of the user procedure with a meaning of their own.
namespace form_answer {
inline constexpr std::int32_t enter_again = -32767;  // the old value comes back, the caret stays
inline constexpr std::int32_t old_value = -32768;    // the old value comes back, the caret goes on
inline constexpr std::int32_t show_again = -32766;   // the procedure changed the value itself
}

struct FMDesc;

using FMUserProc
    = std::function<std::int32_t(FMDesc& form, Code field, int phase, std::span<std::byte> value)>;

// What forms need of the program, installed once at start.
struct FormCallbacks {
    // Shows a refusal or a warning: answers above 0 to stay in the field, 0 or less to go on.
    std::function<std::int32_t(FMDesc& form, std::int32_t code)> alert;
    // The words for a refusal that has one answer only: shown beside the field instead of an alert. Empty =
    // alert.
    std::function<std::string(std::int32_t code)> reason;
    std::function<bool(FMDesc& form, const platform::Event& event)>
        command;                                              // a key with Ctrl, or F4 to look up
    std::function<std::vector<std::string>(Code list)> list;  // the texts of a common list, place 1 first
    std::function<std::string(std::int32_t form, std::string label)>
        label;  // as this program calls the field
};
void FMInit(FormCallbacks callbacks);
namespace forms {
std::vector<std::string> common_list(Code list);    // its texts, as the program gives them
void name_fields(std::int32_t number, Form& form);  // as the program calls them
}

using FormHandle = std::shared_ptr<FMDesc>;

FormHandle FMOpen(platform::Window& window, const forms::Form& form, Rect place, FMUserProc procedure);
void FMClose(FMDesc& form);
// Who draws what has changed: a form never draws by itself.
void FMSetRedraw(FMDesc& form, std::function<void(const Rect& place)> redraw);
void FMPaint(FMDesc& form, platform::Painter& painter);
void FMMove(FMDesc& form, Rect place);
void FMIdle(FMDesc& form);
void FMActivate(FMDesc& form, bool active);        // with its window: only then the caret is seen
Rect FMFieldRect(const FMDesc& form, Code field);  // in the window's content; empty when it isn't seen
CMBState* FMOpenList(FMDesc& form);  // that lies over the window, to be painted last; null when none does

// The answer to a key: what the window does next.
struct FormKeyAnswer {
    bool used = false;
    bool next_object = false;      // left past the last field
    bool previous_object = false;  // past the first, backwards
    bool changed = false;
};
FormKeyAnswer FMKey(FMDesc& form, const platform::Event& event);
// Presses, drags and turns of the wheel. False: nothing there takes a click, or the old field kept the caret.
bool FMClick(FMDesc& form, const platform::Event& event);
// The field there, or whose label is there, from 1; 0: none. Below 0 it can't be edited, nor says why.
int FMWhoClick(const FMDesc& form, Point at);
bool FMTakesTextAt(const FMDesc& form, Point at);  // something can be typed into the field there
bool FMEdit(FMDesc& form, int command);            // 100 undo, 101 cut, 102 copy, 103 paste, 104 clear

// Accepting: the caret stands in a field. 0 or more when it could be entered.
std::int32_t FMAccept(FMDesc& form, int field);  // from 0; -1 = the first that can be edited, -2 = the last
std::int32_t FMEndaccept(
    FMDesc& form, int how);  // 0 with checks, -1 without; above 0: refused, the caret stays
std::int32_t FMCheck(FMDesc& form, int* field);
std::int32_t FMGoToField(FMDesc& form, Code field, bool force);
int FMActiveField(const FMDesc& form);  // from 1; 0 = none

Kt2Image FMKt2Image(FMDesc& form);
Result FMKt2SingleRowImage(FMDesc& form, int row, Kt2Image& image);
void FMPrepareDisplay(FMDesc& form);  // after the record changed: phase 0, then everything drawn anew
void FMBlank(FMDesc& form);

Result FMFieldGet(FMDesc& form, Code field, std::span<std::byte> value);
Result FMFieldSet(FMDesc& form, Code field, std::span<const std::byte> value);
Result FMFieldUpdate(FMDesc& form, Code field);  // 0 = all
// What the value means, in muted letters beside the field, as far as there is room.
void FMSetNote(FMDesc& form, Code field, std::string note);
std::string FMTypedText(const FMDesc& form);  // of the field with the caret, in the program's characters
Result FMStringToField(FMDesc& form, std::string_view text);
Result FMSetOpt(FMDesc& form, Code field, std::uint16_t options, bool set);
// The check's number in both bytes, as in the definition. Answers the old one.
std::int32_t FMSetCheck(FMDesc& form, Code field, std::uint16_t check);
std::int32_t FMGetDisplayLen(const FMDesc& form, Code field);
std::int32_t FMKt2DataItem(const FMDesc& form, Code field, Kt2DataItem& item);  // field 0 = the active one
// From inside the user procedure: how many fields the caret moves on, instead of one.
void FMUserProcSetSkip(int fields);
// The form's object in its window.
void FMSetExtra(FMDesc& form, Code object);
Code FMGetExtra(const FMDesc& form);
std::int32_t FMFieldNumber(const FMDesc& form, Code field, int row = 1);
void FMLock(FMDesc& form, std::int32_t code);       // 0 unlocks; else the reason that a touch shows
void FMFieldLock(FMDesc& form, std::int32_t code);  // the same, for keys only
std::int32_t FMLocked(const FMDesc& form);
bool FMModified(const FMDesc& form);
void FMClearModified(FMDesc& form);
const forms::Form& form_definition(const FMDesc& form);
