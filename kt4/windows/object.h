// The objects of a window: each kind is a class, and hears of everything as numbered messages.
#pragma once

#include "kt4/windows/window.h"

#include <memory>

namespace windows {

struct Message {
    WMMessage kind;
    std::intptr_t parameter = 0;
    std::intptr_t data = 0;
    bool flagged = false;  // it came with message_flag

    template <class Value> Value& data_as() const { return *reinterpret_cast<Value*>(data); }
    const platform::Event& event() const { return data_as<const platform::Event>(); }
};

inline constexpr WMResult unused {};
inline constexpr WMResult used {0x80000000u};
inline constexpr WMResult takes_focus {0x90000000u};
inline constexpr WMResult to_next_object {0xA0000000u};
inline constexpr WMResult to_previous_object {0xA0000001u};

// The parameter of `accept` for whoever comes from behind.
inline constexpr std::intptr_t last_field = -1;

class Object {
public:
    Object(WMRecord& record, const forms::WindowObject& definition)
        : id(definition.id)
        , type(definition.type)
        , flags(definition.flags)
        , father(definition.father)
        , layout(definition.place)
        , record(record)
    {
    }
    virtual ~Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    virtual WMResult receive(const Message&) { return unused; }
    virtual void paint(platform::Painter&) { }
    // What it has opened over the window: painted last, and first to get keys and clicks. Null while closed.
    virtual CMBState* open_list() { return nullptr; }
    virtual bool takes_text_at(Point) const { return false; }  // the mouse shows it
    virtual void hover(const platform::Event&) { }             // the mouse has moved over it
    virtual void end_letters() { }                             // no more come: something is clicked
    virtual SCSubPane* pane() { return nullptr; }              // in which its sons lie
    virtual Rect focused_part() const { return place; }        // what a pane around it must show
    virtual bool has_rows() const { return false; }            // that are typed, with totals under them
    // On a desk too small for its window
    virtual int width_in(int /*room*/) const { return 0; }    // more than the room when it can't do with it
    virtual int height_in(int /*width*/) const { return 0; }  // 0 = as it was laid out

    bool has(std::uint16_t flag) const { return flags & flag; }
    void set(std::uint16_t flag, bool on)
    {
        flags = static_cast<std::uint16_t>(on ? flags | flag : flags & ~flag);
    }

    const Code id;
    const forms::ObjectType type;
    std::uint16_t flags;
    const int father;  // -1 = the window
    forms::LayoutRect layout;
    bool in_body = false;  // above the window's foot, and lies in no other
    Rect spot;             // of one that lies in no other: before the body scrolls
    Rect place;            // in the window's content
    bool open = false;

protected:
    void redraw() const;
    bool has_focus() const;
    bool shows_focus() const;  // only the active window does
    bool enabled() const;      // with all that it lies in
    std::int32_t tell(WMMessage message, std::intptr_t parameter, std::intptr_t data) const;
    // What the definition asks for when the object is used.
    void act(
        forms::Action action, std::int32_t commands, int number, std::intptr_t parameter, int base = 0) const;

    WMRecord& record;
};

std::uint16_t key_equivalent(const platform::Event& event);  // as buttons name keys; 0 = none can have it

std::unique_ptr<Object> make_object(WMRecord& record, const forms::WindowObject& definition);

std::unique_ptr<Object> make_frame(WMRecord&, const forms::WindowObject&, const forms::FrameData&);
std::unique_ptr<Object> make_text(WMRecord&, const forms::WindowObject&, const forms::TextData&);
std::unique_ptr<Object> make_progress(WMRecord&, const forms::WindowObject&, const forms::ProgressData&);
std::unique_ptr<Object> make_buttons(WMRecord&, const forms::WindowObject&, const forms::ButtonsData&);
std::unique_ptr<Object> make_popup(WMRecord&, const forms::WindowObject&, const forms::PopupData&);
std::unique_ptr<Object> make_combo(WMRecord&, const forms::WindowObject&, const forms::ComboData&);
std::unique_ptr<Object> make_list(WMRecord&, const forms::WindowObject&, const forms::ListData&);
std::unique_ptr<Object> make_control(WMRecord&, const forms::WindowObject&, const forms::ControlData&);
std::unique_ptr<Object> make_palette(WMRecord&, const forms::WindowObject&, const forms::PaletteData&);
std::unique_ptr<Object> make_pane(WMRecord&, const forms::WindowObject&, const forms::PaneData&);
std::unique_ptr<Object> make_form(WMRecord&, const forms::WindowObject&, const forms::FormData&);

}
