// The desktop: one main window with a menu bar and a desk on which the program's windows lie as frames; its
// events, fonts, clock, clipboard, dialogs and printers. Text is UTF-8, places are logical pixels.
//
// The rule that everything rests on: the toolkit only puts events into a queue. Program code runs after
// next_event() has returned, so loops may nest, windows may close anywhere, and no exception meets the
// toolkit.
#pragma once

#include "kt4/base/error.h"
#include "kt4/base/geometry.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

class Window;

// ---- Start and end

// Opens the desktop; a negative answer when there is no display or the fonts are missing, with the reason for
// the user in `why`. `place` is what desk_place() gave last time, or empty.
Result start(int& argc, char** argv, std::string_view title, std::string_view place, std::string& why);
void end();
std::string desk_place();               // size, place and state of the main window, as one text to store
Size desk_size();                       // room for windows
void hand_over_file(std::string path);  // comes back as EventKind::open_file, with the main window in front
void set_desk_title(std::string_view title);
// At the right end of the menu bar. Where there is no room for all, the firm's name gives way first.
void set_desk_status(std::string_view firm, std::string_view facts);
void set_desk_greeting(std::string_view heading, std::string_view line);  // in the middle, behind all windows

// ---- Keys

enum class Key : int {
    none,
    character,  // see Event::text, and Event::letter for shortcuts
    tab,
    back_tab,
    enter,  // Return
    keypad_enter,
    escape,
    backspace,
    remove,  // Delete
    insert,
    left,
    right,
    up,
    down,
    home,
    end,
    page_up,
    page_down,
    f1,
    f2,
    f3,
    f4,
    f5,
    f6,
    f7,
    f8,
    f9,
    f10,
    f11,
    f12
};

namespace modifier {
inline constexpr unsigned shift = 1;
inline constexpr unsigned command = 2;  // Ctrl
inline constexpr unsigned option = 4;   // Alt
}

unsigned held_modifiers();

// ---- Events

enum class EventKind : unsigned {
    key = 1,
    mouse_down = 2,
    mouse_up = 4,
    mouse_move = 8,     // only the last of a run stays queued
    wheel = 16,         // value: lines, positive away from the user
    close_window = 32,  // the window's close box, or Ctrl+W: the program decides
    activate = 64,      // the main window came to the front (value 1) or left it (0)
    menu = 128,         // value: the command's number
    quit = 256,         // the main window's close box, or the session's end: the program decides
    task = 512,         // posted work; next_event() has not run it
    desk_resized = 1024,
    window_resized = 2048,  // the user dragged the window's edge: content() is new
    window_moved = 4096,
    access_key = 8192,        // Alt and a letter that the front window declared: letter
    open_file = 16384,        // the session, or a second start, hands over a file: text
    window_to_front = 32768,  // a click brought the window to the front; it has the keyboard already
};

inline constexpr unsigned all_events = ~0u;

struct Event {
    EventKind kind = EventKind::task;
    Window* window = nullptr;  // none for events of the whole program
    Key key = Key::none;
    std::string text;     // what a key types, accents composed; or a path
    char32_t letter = 0;  // the key's letter in capitals, also with Ctrl or Alt held
    unsigned modifiers = 0;
    bool repeated = false;  // a held key
    Point at;               // in the window's content
    int clicks = 0;         // 2 for a double click
    int value = 0;
    std::function<void()> task;
};

// Waits at most `ticks` (60 a second) for an event of these kinds; others stay queued. False: nothing came.
bool next_event(Event& event, int ticks, unsigned kinds = all_events);
bool peek_event(Event& event, unsigned kinds = all_events);
void post(std::function<void()> task);  // from any thread; arrives as EventKind::task
void set_idle(
    std::function<void()> work, int every_ms);  // while waiting; 0 = once a wait; none switches it off

// ---- Clock. Tests and stories move it; nothing else in the program reads the system's.

std::uint32_t ticks();  // 60 a second, from the program's start
std::chrono::sys_seconds now();
std::chrono::year_month_day today();  // in the user's time zone
void pause(int ticks);                // without serving events; with a player only the clock moves
void set_today(std::chrono::year_month_day day);  // it is noon
void advance_clock(int ticks);
// A timer that falls due makes next_event() return in time. Whoever waits for a moment declares it here, so
// that a story knows when the program is idle. 0 = none.
void set_next_deadline(std::uint32_t tick);

// ---- Colours, fonts, painting. Only kt4/forms/look.h names colours and fonts.

using Colour = std::uint32_t;  // 0xAARRGGBB

namespace font_style {
inline constexpr unsigned bold = 1;
inline constexpr unsigned italic = 2;
inline constexpr unsigned underline = 4;
}

struct Font {
    double size = 13;
    bool medium = false;
    int family = 0;  // of font_family(); 0 = the program's own
    unsigned style = 0;
    double letter_space = 0;  // added to every character
    bool operator==(const Font&) const = default;
};

// A font of the machine by its name, as prints ask for it. One that is missing is drawn with its nearest
// like.
int font_family(std::string_view name);
std::string font_family_name(int family);
bool font_is_installed(std::string_view name);

struct TextMetrics {
    static double width(std::string_view text, Font font);
    static double ascent(Font font);
    static double descent(Font font);
    static double leading(Font font);  // between the lines of a text
};

Size picture_size(std::span<const std::byte> picture);  // nothing for one that can't be read

enum class Icon {
    close,
    search,
    arrow_down,
    arrow_up,
    arrow_left,
    arrow_right,
    check,
    calendar,
    warning,
    question,
    info,
    logo
};
enum class Align { left, centre, right };

// One thing that a window shows, for screen readers and stories. The code that paints it says so.
struct Shown {
    enum class Kind { field, button, check, radio, list, row, text, title, tab, menu };
    Kind kind = Kind::text;
    std::string group;  // the section it stands in: "Contabilità"
    std::string label;
    std::string value;
    Rect place;
    char32_t access = 0;  // the letter that Alt reaches it by
    int row = 0;          // of a list: its number from 1, and the count in `rows`
    int rows = 0;
    bool focused = false;
    bool enabled = true;
    bool locked = false;
    bool refused = false;
    bool pressed = false;     // a tick, a chosen radio button, a selected row
    bool is_default = false;  // Return presses it
    bool hidden = false;      // cut off or covered: the painter of the window sets it
};

class Painter {
public:
    virtual ~Painter() = default;
    virtual void fill(Rect place, Colour colour, int corner = 0) = 0;
    virtual void frame(Rect place, Colour colour, double width = 1, int corner = 0) = 0;
    virtual void line(Point from, Point to, Colour colour, double width = 1) = 0;
    // Text on its baseline; what passes `room` (0 = no limit) ends in an ellipsis. Answers the width drawn.
    virtual double text(
        double x, double baseline, std::string_view text, Font font, Colour colour, double room = 0)
        = 0;
    virtual void text(Rect place, std::string_view text, Font font, Colour colour, Align align)
        = 0;  // one line, centred in height
    virtual void icon(Icon icon, Rect place, Colour colour) = 0;
    virtual void image(Rect place, std::span<const std::byte> png) = 0;
    virtual void push_clip(Rect place) = 0;
    virtual void pop_clip() = 0;
    virtual Rect clip() const = 0;
    // Enters what was just painted into the window's list.
    virtual void tell(Shown shown) = 0;
};

// ---- Windows

enum class Layer { document, palette, modal };

namespace window_flag {
inline constexpr unsigned closable = 1;
inline constexpr unsigned resizable = 2;
inline constexpr unsigned no_title = 4;  // part of the desk: no frame, no shadow
}

class Window {
public:
    // `content` is where the window's own area lies on the desk. Hidden until show().
    static std::unique_ptr<Window> open(std::string title, Rect content, Layer layer, unsigned flags);
    virtual ~Window() = default;  // its queued events vanish with it

    virtual Rect content() const = 0;
    virtual void set_content(Rect place) = 0;  // kept on the desk
    virtual void set_title(std::string title) = 0;
    virtual std::string title() const = 0;
    virtual void set_size_limits(Size smallest, Size largest) = 0;
    virtual void show(bool visible) = 0;
    virtual bool visible() const = 0;
    virtual void to_front() = 0;  // within its layer, with the keyboard
    virtual bool active() const = 0;

    // Paints into the kept picture, at any moment. Everything that touches `clip` must be painted: the list
    // of shown things is renewed for the same area. On screen with the next event, or at once with flush().
    virtual void draw(Rect clip, const std::function<void(Painter&)>& paint) = 0;
    // Paints over what stands there; that stays in the list.
    virtual void draw_over(Rect clip, const std::function<void(Painter&)>& paint) = 0;
    virtual void flush() = 0;
    virtual void set_caret(Rect place) = 0;  // for input methods; empty = nothing is typed here
    virtual void set_cursor(bool text) = 0;
    virtual const std::vector<Shown>& shown() const = 0;

    std::intptr_t user = 0;
};

std::vector<Window*> windows();  // the visible ones, from front to back
Window* front_window();          // of all layers
enum class Cursor { arrow, text, cross, busy, hand };
void set_cursor(Cursor cursor);  // at once and everywhere; with `arrow` each window has its own again
Cursor shown_cursor();
inline void set_busy(bool busy)
{
    set_cursor(busy ? Cursor::busy : Cursor::arrow);
}
void beep();

// ---- Menus

struct MenuItem {
    std::string title;  // '&' before the access letter; empty = a line
    int command = 0;
    std::string shortcut;         // "Ctrl+S"
    std::vector<MenuItem> items;  // a submenu
    bool enabled = true;
    bool checked = false;
};

void build_menus(const std::vector<MenuItem>& bar);
void enable_menu(int command, bool enabled);
void check_menu(int command, bool checked);
void set_menu_title(int command, std::string_view title);
const std::vector<MenuItem>& menus();                                          // as they stand now
int popup_menu(Window& window, Point at, const std::vector<MenuItem>& items);  // waits; 0 = nothing chosen

// ---- Clipboard and dialogs

std::string clipboard_text();
void set_clipboard_text(std::string_view text);

struct FileFilter {
    std::string title;                 // "Archivi di Norvo"
    std::vector<std::string> endings;  // ".SOLV"
};

std::optional<std::string> ask_open_file(
    std::string_view title, const FileFilter& filter, std::string_view start);
std::optional<std::string> ask_save_file(
    std::string_view title, const FileFilter& filter, std::string_view start);
std::optional<std::string> ask_folder(std::string_view title, std::string_view start);
bool open_address(std::string_view address);  // http, https, mailto
bool open_document(std::string_view path);    // one of the program's own

// ---- Stories: a player in the user's place

// When the program waits and nothing is queued or due within a second, the player is asked instead of the
// screen. It answers false to end the program at once.
class Player {
public:
    virtual ~Player() = default;
    virtual bool idle() = 0;
    // Answers the open file dialog; none = cancel.
    virtual std::optional<std::string> file(std::string_view title) = 0;
    virtual void opened(std::string_view /* address */) { }  // in the person's browser or mail program
};

void install_player(Player* player);
void play_key(
    Key key, std::string_view text, unsigned modifiers);  // takes the way of a real key, menus included
void play_click(Window& window, Point at, int clicks);
void save_picture(const std::string& png);  // the whole desk

}
