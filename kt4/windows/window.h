// Windows made of objects: how the program opens them, talks to them and hears of what people do.
//
// Four sets of numbered messages meet here; each is a type of its own, since equal numbers mean different
// things.
#pragma once

#include "kt4/base/timer_list.h"
#include "kt4/forms/definitions.h"
#include "kt4/forms/form.h"
#include "kt4/forms/list.h"
#include "kt4/forms/pane.h"
#include "kt4/platform/desktop.h"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <string_view>

using platform::Window;

// ---- The main loop

enum class ProgramMessage {
    initialise = 1,
    close = 2,
    name = 3,
    menu = 5,
    idle = 6,
    event = 8,
    open = 9,
    open_file = 10
};
// The program's own hook, `Prog_Manager`, is installed before the loop runs. `close` answers 0 to refuse the
// end; the data are the address of a MenuChoice, of a platform::Event, or of the path of a file to open.
using ProgramHook = std::int32_t (*)(ProgramMessage message, std::intptr_t data);
void install_program(ProgramHook hook);

// Turns until the program quits or, given a condition, until that holds: so modal windows wait.
void WProcMainLoop(const std::function<bool()>& until = {});
// Asks the program (ProgramMessage::close), then ends every loop. Refused while a modal window waits for its
// answer: that one comes forward.
void Prog_QuitApplication();

// Ends the process, once the program has closed what it could (ProgramMessage::close).
[[noreturn]] void Prog_AbortApplication(int code);

// Long work calls this now and then: what has changed is drawn, and the waiting events of these kinds are
// served; without kinds one event of any. What would start other work waits for the main loop: menus, files
// to open, the program's end. Work without a modal window in front asks for `updates` alone.
namespace flush_kind {
inline constexpr unsigned mouse = 1;
inline constexpr unsigned keys = 2;
inline constexpr unsigned updates = 4;
inline constexpr unsigned activates = 8;
}
void MDFlushMessages(unsigned kinds = 0);

// The window's procedure hears WMMessage::timer with this parameter after so many ticks, 60 a second. Answers
// the timer's number. A timer ends with its window.
int MDStartTimer(Window* window, std::intptr_t parameter, int ticks, TimerRuns runs);
void MDKillTimer(int timer);

// ---- Messages to whole windows

enum class WProcMessage : std::int32_t {
    update = 0,
    click = 1,
    key = 2,
    auto_key = 3,
    activate = 4,
    close_box = 5,
    idle = 6,
    resize = 12,
    moved = 14,
    timer = 15,
    wheel = 17,
    undo = 100,
    cut = 101,
    copy = 102,
    paste = 103,
    clear = 104,
    duplicate = 105,
    registered = 200
};
// None = the front window. Clicks, keys and wheel turns carry the address of their platform::Event.
std::int32_t WProcCall(Window* window, WProcMessage message, std::intptr_t parameter, std::intptr_t data);
Window* TopDocument();  // the front window that is neither palette nor modal; none when there is none

// ---- Messages to members: the program's functions, each with at most one window

enum class MBMessage : std::int32_t {
    init = ' ',
    open = '#',
    close = '$',
    select = '\'',
    move = '>',  // data: the address of the content's new Rect
    may_close = 'F',
    show_new = 1024,  // of card windows
    show_row = 1025,
    show_record = 1026,
    show_template = 1027
};

using MBProc = std::int32_t (*)(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data);

enum class WMMessage : std::int32_t;
struct WMRecord;
// Every window's procedure. `object` is 0 for the window as a whole.
using WMExecProc = std::int32_t (*)(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data);

// The program's procedures: stored members and windows name them by their place, members' first.
struct ProcedureTable {
    std::span<const MBProc> members;
    std::span<const WMExecProc> windows;
};
Result MBInit(const ProcedureTable& table);
Result MBLoadMembers(std::int32_t number);
// With `open`: parameter 0 and data a 'WCDA' number, or parameter 1 and data the address of a
// forms::WindowData. `init` reaches the sons after their father, `close` and `may_close` before him; the
// first answer other than 0 ends the way and is returned.
std::int32_t MBExec(int member, MBMessage message, std::intptr_t parameter = 0, std::intptr_t data = 0);
std::int32_t MBExecSons(int member, MBMessage message, std::intptr_t parameter = 0, std::intptr_t data = 0);
// Adds a member as his father's last son and answers his number. An id whose last characters are 0 is made
// unique. Without a procedure the class answers for him.
Result MBNewMember(int father, Code id, int basic_class, std::uint32_t flags = 0, MBProc procedure = nullptr);
bool MBRemoveMember(int member);  // and all below it
std::int32_t MBDefaultClassProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data);

namespace member_flag {
inline constexpr std::uint32_t leaves_with_window = 0x10000000;
inline constexpr std::uint32_t window_open = 0x20000000;
inline constexpr std::uint32_t modified = 0x80000000;  // something was changed in the window
}
struct MBMember {
    int father = 0;
    Code id = 0;
    int basic_class = 0;
    MBProc procedure = nullptr;
    std::uint32_t flags = 0;   // ask MBGetFlags
    Window* window = nullptr;  // none while closed
    WMRecord* wm = nullptr;
};
// Good until the member is removed; of a number that nobody has, a member without id or window.
const MBMember* MBMemberPtr(int member);
std::uint32_t MBGetFlags(int member, std::uint32_t mask);

// ---- Messages to the objects of a window

enum class WMMessage : std::int32_t {
    update = 0,  // to the window's procedure: draw in this frame, on the current port; data: its Rect
    click = 1,   // to the window's procedure: in this frame; data: the address of the platform::Event
    key = 2,
    auto_key = 3,
    activate = 4,
    close_box = 5,
    idle = 6,
    resize = 12,
    moved = 14,
    timer = 15,
    wheel = 17,
    open_layout = 33,  // to the window's procedure: install rules and sources now
    closed = 34,
    open = 35,
    close = 36,
    hilite = 38,  // data: a bit for each button that can be pressed
    select = 39,
    set = 40,  // to the window's procedure: the window is open
    get = 41,
    hide = 42,
    show = 43,
    preset = 44,
    accept = 45,
    end_accept = 46,
    enable = 48,
    extra_set = 49,
    redraw = 57,
    changed = 60,
    size_limits = 61,  // to the window's procedure; data: the address of WMSizeLimits, to be changed
    new_place = 62,
    clear_modified = 63,
    minimum = 64,  // of scroll bars, as `maximum` and `value`; with parameter 1 the program hears of a change
    maximum = 65,
    value = 66,
    plane_size = 67,  // of scroll panes; data: the address of the new Size
    step_across = 68,
    step_down = 69,
    may_close = 70,
    tracking_starts = 71,  // the mouse holds a scroll bar; `changed` tells its values
    tracking_ends = 72,
    scroll_to = 73,
    focus_gained = 80,
    focus_lost = 81,
    undo = 100,
    cut = 101,
    copy = 102,
    paste = 103,
    clear = 104,
    duplicate = 105,
    action = 201,  // an object was used: parameter and data as its type says
    // To forms (`WMFORM_MSG`)
    form_descriptor = 1024,
    form_image = 1025,
    form_scroll_rows = 1026,
    form_set_field = 1029,
    form_update_field = 1030,
    form_field_option = 1031,
    form_get_field = 1032,
    form_go_to_field = 1033,
    form_lock = 1034,
    form_string_to_field = 1035,
    form_bring_to_view = 1036,
    form_try_field = 1037,
    // To buttons: the data hold a bit for each; with `button_title` the parameter is the button, from 1, and
    // the data the address of its text
    buttons_enable = 1024,
    buttons_disable = 1025,
    button_title = 1026
};

// Added to a message: the value lives in the window's data, or the field is drawn at once.
inline constexpr std::int32_t message_flag = 0x8000;
constexpr WMMessage flagged(WMMessage message)
{
    return static_cast<WMMessage>(static_cast<std::int32_t>(message) | message_flag);
}

// What an object answers. A refused `end_accept` has a value above 0, whatever the other bits say.
struct WMResult {
    std::uint32_t bits = 0;
    bool used() const { return bits & 0x80000000u; }
    bool leaves() const { return bits & 0x40000000u; }
    bool next() const { return bits & 0x20000000u; }
    bool takes() const { return bits & 0x10000000u; }
    std::int32_t value() const { return static_cast<std::int32_t>(bits & 0x0FFFFFFFu); }
};

struct WMSizeLimits {
    Size smallest;
    Size largest;  // nothing = any size
};

// Object 0 is the whole window; an object that isn't there answers nothing.
WMResult WMSendMsg(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter = 0, std::intptr_t data = 0);
inline void WM_Hide(WMRecord* record, Code object)
{
    WMSendMsg(nullptr, record, object, WMMessage::hide);
}
inline void WM_Show(WMRecord* record, Code object)
{
    WMSendMsg(nullptr, record, object, WMMessage::show);
}
// The object's place among all, from 1; 0 = there is none.
int WMSearchID(const WMRecord* record, Code object);
// Keeps the object's corner; -1 leaves a side as it is. Answers as WMSearchID.
int WMNewFrameRectSize(WMRecord* record, Code object, int width, int height);

// Collects all values: 0 or less when they are valid; else the first refusal, with the caret in its field.
struct WMRefusal {
    std::int32_t code = 0;
    Code object = 0;
    int field = 0;
};
std::int32_t WMGetWindow(Window* window, WMRecord* record, WMRefusal* refusal = nullptr);

namespace window_data_flag {  // beside those of platform::window_flag
inline constexpr std::uint32_t palette = 0x100;
inline constexpr std::uint32_t modal = 0x200;
}

// Windows without a member: alerts, log-in, the wizard. A place that begins at 0, 0 is only a size: the
// window stands in the middle of the desk; an empty one is as large as its objects need. None when the
// program has closed it again, or its descriptor can't be read.
WMRecord* WPU_NewWindow(const forms::WindowData& window, WMExecProc procedure, std::intptr_t owner);
inline WMRecord* open_modal(forms::WindowData window, WMExecProc procedure, std::intptr_t owner)
{
    window.flags |= window_data_flag::modal;
    return WPU_NewWindow(window, procedure, owner);
}
// The same in two steps, for objects that the program makes or changes. The person hears why a stored
// descriptor ('WMDE') can't be loaded.
std::optional<forms::WindowDescriptor> WMLoad(std::int32_t number);
WMRecord* WMNew(const forms::WindowDescriptor& objects, const forms::WindowData& window, WMExecProc procedure,
    std::intptr_t owner);
// Waits until its procedure, a button, Escape or the close box asks for the end, and closes it: what the
// person typed is taken before, by the procedure. Answers the close request, -1 for Escape and the close box.
std::int32_t run_modal(WMRecord* record);
void WMDisposeWindow(Window* window, WMRecord* record);

std::span<std::byte> user_data(WMRecord* record);
std::intptr_t record_owner(const WMRecord* record);  // the member, or what the opener gave
void set_close_request(WMRecord* record, std::int32_t request);
std::uint32_t WMGetModified(const WMRecord* record);
std::uint32_t WMSetModified(WMRecord* record, std::uint32_t value);
// False: the old one kept the caret. Object 0 = nobody; the field counts from 1, 0 is the first.
bool WM_Focus(Window* window, WMRecord* record, Code object, int field = 0);

// Set while the window opens (WMMessage::open_layout), or later.
void WMSetField(WMRecord* record, Code object, const FMUserProc& rules);
void WMSetField(WMRecord* record, Code object, const ListSource& source);
struct WMFormId {
    std::int32_t number = 0;  // 'FORM'
};
void WMSetField(WMRecord* record, Code object, WMFormId form);
void WMSetText(WMRecord* record, Code object, std::string_view text);
// Other buttons in place of a group's own, as high as the group and ending at its right edge.
void WMSetButtons(WMRecord* record, Code object, const std::vector<std::string>& titles);
// Another title, which must fit its place, and another look; from 1.
void WMSetButton(WMRecord* record, Code object, int number, std::string_view title, forms::ButtonLook look);
void WMSetPopup(WMRecord* record, Code object, const std::vector<std::string>& items);
CMBState* object_choices(WMRecord* record, Code object);  // of a pop-up or combo, while the window lives
FormHandle object_form(WMRecord* record, Code object);    // none while closed
ListHandle object_list(WMRecord* record, Code object);
SCSubPane* WMGetSubPane(WMRecord* record, Code object);  // none for other objects
// From inside the window's procedure: the pane around the object that it hears of. None = there is none.
SCSubPane* WMGetActiveSubPane(const WMRecord* record);

void WMXCmdHandle(Window* window, WMRecord* record, std::int32_t list, int group);

// ---- Menus. With ProgramMessage::menu the data is the address of a MenuChoice.

struct MenuChoice {
    Code menu = 0;
    Code item = 0;
};
Result DMNewMBar(std::span<const std::int32_t> menus);  // 'MENU' numbers, in order
// The code of a menu stands for all its items.
void DMItemEnable(bool enabled, std::initializer_list<Code> items);
void DMItemCheck(bool checked, std::initializer_list<Code> items);
void DMSetItemString(Code item, std::string_view title);
void DMDisplayMenuBar();
