// Pop-up buttons and combo boxes: one of a few texts is chosen, from a menu or with the arrows.
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/windows/record.h"

#include <algorithm>

namespace windows {

namespace {

using platform::Event;
using platform::Key;

struct ChoiceData {
    forms::LayoutRect place;
    std::string title;
    std::vector<std::string> items;
    int value = 1;  // from 1
    int user_data = forms::no_user_data;
    int stored_bytes = 1;
    forms::Action action = forms::Action::none;
};

class Choice final : public Object {
public:
    Choice(WMRecord& record, const forms::WindowObject& definition, ChoiceData data)
        : Object(record, definition)
        , data(std::move(data))
    {
    }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override;
    void set_items(const std::vector<std::string>& items)
    {
        data.items = items;
        redraw();
    }

private:
    int count() const { return static_cast<int>(data.items.size()); }
    Rect inside() const { return forms::resolve(data.place, place); }
    int stored(int missing) const;
    void set_value(int value);
    void choose(int value);
    WMResult pop_up();
    WMResult key(const Event& event);
    WMResult find_letter(const Event& event);

    ChoiceData data;
    std::uint32_t able = ~0u;  // a bit for each of the first 32
};

int Choice::stored(int missing) const
{
    return data.stored_bytes == 1
        ? read_value<std::uint8_t>(record, data.user_data, static_cast<std::uint8_t>(missing))
        : read_value<std::int32_t>(record, data.user_data, missing);
}

void Choice::set_value(int value)
{
    data.value = value;
    if (data.stored_bytes == 1)
        write_value(record, data.user_data, static_cast<std::uint8_t>(value));
    else
        write_value<std::int32_t>(record, data.user_data, value);
    redraw();
}

// By the person: the program hears of it.
void Choice::choose(int value)
{
    if (value < 1 || value > count() || (value <= 32 && !(able & 1u << (value - 1))))
        return;
    set_value(value);
    if (!has(forms::object_flag::not_modifying))
        record.modified |= 4;
    act(data.action, 0, value, 0);
}

WMResult Choice::pop_up()
{
    std::vector<platform::MenuItem> menu;
    for (int i = 0; i < count(); ++i) {
        platform::MenuItem& item = menu.emplace_back();
        item.title = data.items[static_cast<std::size_t>(i)];
        item.command = i + 1;
        item.enabled = i >= 32 || able & 1u << i;
        item.checked = i + 1 == data.value;
    }
    if (const int chosen = platform::popup_menu(*record.window, {inside().left, inside().bottom}, menu))
        choose(chosen);
    return used;
}

WMResult Choice::find_letter(const Event& event)
{
    for (int step = 1; step <= count(); ++step) {
        const int value = (data.value - 1 + step + count()) % count() + 1;
        const std::string& item = data.items[static_cast<std::size_t>(value - 1)];
        const char32_t first = item.empty() ? 0 : static_cast<unsigned char>(item.front());
        if (first == event.letter || (first >= U'a' && first <= U'z' && first - 32 == event.letter)) {
            choose(value);
            return used;
        }
    }
    return unused;
}

WMResult Choice::key(const Event& event)
{
    if (!has_focus() || event.modifiers & platform::modifier::command)
        return unused;
    switch (event.key) {
    case Key::tab:
        return to_next_object;
    case Key::back_tab:
        return to_previous_object;
    case Key::up:
        choose(data.value - 1);
        return used;
    case Key::down:
        if (event.modifiers & platform::modifier::option)
            return pop_up();
        choose(data.value + 1);
        return used;
    case Key::character:
        return event.text == " " ? pop_up() : find_letter(event);
    default:
        return unused;
    }
}

WMResult Choice::receive(const Message& message)
{
    const int value = static_cast<int>(message.data);
    switch (message.kind) {
    case WMMessage::open:
        if (const int value = stored(0))  // fresh data say nothing yet
            data.value = value;
        set_value(data.value);
        return unused;
    case WMMessage::click:
        if (message.event().kind != platform::EventKind::mouse_down || !inside().holds(message.event().at))
            return unused;
        if (has(forms::object_flag::takes_keys) && !has_focus() && !WM_Focus(nullptr, &record, id))
            return used;
        return pop_up();
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(message.event());
    case WMMessage::accept:
        return takes_focus;
    case WMMessage::hilite:
        able = static_cast<std::uint32_t>(message.data);
        return unused;
    case WMMessage::set:
    case WMMessage::select:
        set_value(message.flagged ? stored(value) : value);
        return unused;
    default:
        return unused;
    }
}

void Choice::paint(platform::Painter& painter)
{
    forms::FieldLook field;
    field.place = inside().inset(forms::measure::field_margin, 0);
    if (data.value >= 1 && data.value <= count())
        field.text = data.items[static_cast<std::size_t>(data.value - 1)];
    field.button = forms::FieldButton::choose;
    field.focused = has_focus();
    field.locked = !enabled();
    field.label = data.title;
    const int room = inside().left - place.left;
    if (room > 0)
        forms::paint_label(
            painter, place.left, field.place, data.title, room, forms::LabelState::plain, false);
    forms::paint_field(painter, field);
}

}

std::unique_ptr<Object> make_popup(
    WMRecord& record, const forms::WindowObject& definition, const forms::PopupData& data)
{
    ChoiceData choice {data.place, data.title, {}, data.value, data.user_data, 1, data.action};
    if (data.menu) {
        forms::StoredMenu menu;
        if (const Result loaded = forms::load(::id("MENU"), data.menu, forms::read_menu, menu); loaded < 0)
            Kt2Err(loaded, definition.id, "menu " + std::to_string(data.menu), 0);
        for (const auto& item : menu.items)
            choice.items.push_back(item.title);
    }
    return std::make_unique<Choice>(record, definition, std::move(choice));
}

std::unique_ptr<Object> make_combo(
    WMRecord& record, const forms::WindowObject& definition, const forms::ComboData& data)
{
    ChoiceData choice {data.place, {}, {}, 0, data.user_data, 4, forms::Action::none};
    if (data.list)
        choice.items = forms::common_list(data.list);
    return std::make_unique<Choice>(record, definition, std::move(choice));
}

}

void WMSetPopup(WMRecord* record, Code object, const std::vector<std::string>& items)
{
    if (auto* choice = windows::find_object<windows::Choice>(record, object))
        choice->set_items(items);
}
