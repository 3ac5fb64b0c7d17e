// A window of the program from inside, and what the files of this room ask of each other.
#pragma once

#include "kt4/windows/object.h"

#include <concepts>
#include <cstring>
#include <memory>
#include <vector>

struct WMRecord : std::enable_shared_from_this<WMRecord> {
    std::unique_ptr<Window> window;
    platform::Layer layer = platform::Layer::document;
    forms::WindowDescriptor descriptor;
    std::vector<std::unique_ptr<windows::Object>> objects;  // in the descriptor's order; fathers before sons
    std::vector<std::byte> user_data;
    WMExecProc procedure = nullptr;
    std::intptr_t owner = 0;
    int member = 0;  // 0 = none

    std::int32_t close_request = 0;
    bool close_wanted = false;  // the request waits until the last call has returned
    std::uint32_t modified = 0;
    int focus = -1;    // place of the object that has the keyboard
    int pressed = -1;  // place of the object that holds the mouse
    bool open = false;
    bool closed = false;
    bool active = false;  // its procedure has heard so
    int calls = 0;        // that are running now
    int heard = -1;       // place of the object that its procedure hears of
    Rect unpainted;
    Rect wanted_place;          // before it was fitted into the desk
    SCSubPane body;             // all above the foot: it scrolls on a desk that is too small for it
    bool keeps_size = false;    // a dialog: it stands in the middle
    bool part_of_desk = false;  // without a frame; its place follows the desk's size
};

namespace windows {

using RecordHandle = std::shared_ptr<WMRecord>;

// ---- The windows that are open

const std::vector<RecordHandle>& open_windows();  // the oldest first
RecordHandle find(const Window* window);          // none for windows that closed
RecordHandle find(const WMRecord* record);
RecordHandle find(const Window* window, const WMRecord* record);  // the record counts when both are given
RecordHandle front_modal();

RecordHandle open_window(const forms::WindowDescriptor& objects, const forms::WindowData& data,
    WMExecProc procedure, std::intptr_t owner, int member);
void tell_member(int member, WMRecord* record);  // which window is his; null when it closes
void move_window(WMRecord& record, const Rect& place);
void close_window(WMRecord& record);
void serve_close_requests();  // of windows whose calls have all returned
void fit_to_desk(WMRecord& record);

// ---- Messages. Whoever sends one holds the record: it may close meanwhile.

std::int32_t tell(
    WMRecord& record, Code object, WMMessage message, std::intptr_t parameter = 0, std::intptr_t data = 0);
WMResult send(WMRecord& record, int object, const Message& message);  // with all its sons
WMResult send_to_sons(WMRecord& record, int father, const Message& message);
WMResult send_all(WMRecord& record, const Message& message);
std::int32_t deliver(WMRecord& record, WProcMessage message, std::intptr_t parameter, std::intptr_t data);
int place_of(const WMRecord& record, Code object);  // -1 = none

// An object of this class, open or not; none when there is no such.
template <class Kind> Kind* find_object(WMRecord* record, Code object)
{
    const int at = record ? place_of(*record, object) : -1;
    return at < 0 ? nullptr : dynamic_cast<Kind*>(record->objects[static_cast<std::size_t>(at)].get());
}

// Counts a call of the window for as long as it runs.
class Running {
public:
    explicit Running(WMRecord& record)
        : record(record.shared_from_this())
    {
        if (!record.calls++ && !record.close_wanted)
            record.close_request = 0;
    }
    ~Running() { --record->calls; }
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;

private:
    RecordHandle record;
};

// ---- Focus

enum class Direction { forwards, backwards };
bool can_be_used(
    const WMRecord& record, int object);  // open, and neither it nor a father is hidden or disabled
bool is_hidden(const WMRecord& record, int object);
bool give_focus(WMRecord& record, int object, std::intptr_t field);
void move_focus(WMRecord& record, Direction direction);
void drop_focus(WMRecord& record);  // without asking
// What was chosen by letters is followed before something else is used: that may go by it.
void end_letters(WMRecord& record);

bool is_cramped(const WMRecord& record);  // by a desk smaller than the window can be
bool body_scrolls(const WMRecord& record);
bool scrolls_with_body(const WMRecord& record, int object);
void follow_body(WMRecord& record);  // after it has moved

int owner_of_open_list(const WMRecord& record);                  // -1 = no list lies over the window
bool is_under(const WMRecord& record, int object, Point mouse);  // and can be used

void follow_pane(WMRecord& record, const Object& pane);  // after its plane has moved
void show_focus(WMRecord& record);                       // in the panes around it

// ---- Painting: what changed is painted before the program waits

void arrange(WMRecord& record);        // for its size and what it shows
void arrange_again(WMRecord& record);  // after these have changed
void lay_out(WMRecord& record);        // after something has scrolled
void move_object(WMRecord& record, int object, const Rect& wanted);
Rect whole_content(const WMRecord& record);
void repaint(WMRecord& record, const Rect& place);
void repaint(WMRecord& record, const Object& object);  // with the focus ring, which passes its place
void paint_now(WMRecord& record);
void paint_windows();

// ---- Values that live in the window's data. A place outside them reads as what is missing.

template <std::integral Number> bool has_room(const WMRecord& record, int place)
{
    return place >= 0 && static_cast<std::size_t>(place) + sizeof(Number) <= record.user_data.size();
}

template <std::integral Number> Number read_value(const WMRecord& record, int place, Number missing)
{
    if (has_room<Number>(record, place))
        std::memcpy(&missing, &record.user_data[static_cast<std::size_t>(place)], sizeof missing);
    return missing;
}

template <std::integral Number> void write_value(WMRecord& record, int place, Number value)
{
    if (has_room<Number>(record, place))
        std::memcpy(&record.user_data[static_cast<std::size_t>(place)], &value, sizeof value);
}

}
