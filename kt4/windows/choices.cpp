// Pop-up buttons and combo boxes: one of a few texts is chosen, from a list that opens over the window.
#include "kt4/forms/combo.h"
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/windows/record.h"

namespace windows {

namespace {

using platform::Event;
using platform::EventKind;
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
    Choice(WMRecord& record, const forms::WindowObject& definition, const ChoiceData& data)
        : Object(record, definition)
        , data(data)
        , combo([this](const Rect& changed) { repaint(this->record, changed); })
    {
        combo.set_texts(data.items);
        combo.set_choice(data.value);
    }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override;
    CMBState* open_list() override { return combo.is_open() ? &combo : nullptr; }
    void set_items(const std::vector<std::string>& items)
    {
        combo.set_texts(items);
        redraw();
    }

private:
    Rect inside() const { return AdjustRect(data.place, place); }
    int stored(int missing) const;
    void set_value(int value);
    WMResult follow(int before);
    WMResult show_list();
    WMResult click(const Event& event);
    WMResult key(const Event& event);

    const ChoiceData data;
    CMBState combo;
};

int Choice::stored(int missing) const
{
    return data.stored_bytes == 1
        ? read_value<std::uint8_t>(record, data.user_data, static_cast<std::uint8_t>(missing))
        : read_value<std::int32_t>(record, data.user_data, missing);
}

void Choice::set_value(int value)
{
    combo.set_choice(value);
    if (data.stored_bytes == 1)
        write_value(record, data.user_data, static_cast<std::uint8_t>(value));
    else
        write_value<std::int32_t>(record, data.user_data, value);
    redraw();
}

// The program hears of what the person has chosen.
WMResult Choice::follow(int before)
{
    if (combo.choice() == before)
        return used;
    set_value(combo.choice());
    if (!has(forms::object_flag::not_modifying))
        record.modified |= 4;
    act(data.action, 0, combo.choice(), 0);
    return used;
}

WMResult Choice::show_list()
{
    combo.open(inside(), whole_content(record));
    return used;
}

WMResult Choice::click(const Event& event)
{
    if (combo.is_open()) {
        const int before = combo.choice();
        return combo.click(event) == CMBState::Answer::unused ? unused : follow(before);
    }
    if (event.kind != EventKind::mouse_down || !inside().holds(event.at))
        return unused;
    if (has(forms::object_flag::takes_keys) && !has_focus() && !WM_Focus(nullptr, &record, id))
        return used;
    return show_list();
}

WMResult Choice::key(const Event& event)
{
    if (!has_focus() && !combo.is_open())
        return unused;
    if (event.key == Key::character && event.modifiers & platform::modifier::command)
        return unused;
    const int before = combo.choice();
    const bool steps = !combo.is_open() && (event.key == Key::down || event.key == Key::up);
    const CMBState::Answer answer = combo.key(event);
    if (answer == CMBState::Answer::unused
        && (event.text == " " || (steps && event.modifiers & platform::modifier::option)))
        return show_list();
    if (steps)
        combo.step(event.key == Key::down ? 1 : -1);
    const bool taken = steps || answer != CMBState::Answer::unused;
    if (taken)
        follow(before);
    if (event.key == Key::tab)
        return to_next_object;
    if (event.key == Key::back_tab)
        return to_previous_object;
    return taken ? used : unused;
}

WMResult Choice::receive(const Message& message)
{
    const int value = static_cast<int>(message.data);
    switch (message.kind) {
    case WMMessage::open: {
        const int kept = stored(0);  // fresh data say nothing yet
        set_value(kept ? kept : data.value);
        return unused;
    }
    case WMMessage::click:
        return click(message.event());
    case WMMessage::wheel:
        return combo.turn_wheel(message.event()) ? used : unused;
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(message.event());
    case WMMessage::idle:
        combo.idle();
        return unused;
    case WMMessage::accept:
        return takes_focus;
    case WMMessage::end_accept:
    case WMMessage::activate:
    case WMMessage::resize:
    case WMMessage::hide:
    case WMMessage::enable:
    case WMMessage::close:
        combo.close();
        return unused;
    case WMMessage::hilite:
        combo.enable(static_cast<std::uint32_t>(message.data));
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
    field.text = combo.text();
    field.button = forms::FieldButton::choose;
    field.focused = shows_focus();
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
    return std::make_unique<Choice>(record, definition, choice);
}

std::unique_ptr<Object> make_combo(
    WMRecord& record, const forms::WindowObject& definition, const forms::ComboData& data)
{
    ChoiceData choice {data.place, data.title, {}, 0, data.user_data, 4, forms::Action::none};
    if (data.list)
        choice.items = forms::common_list(data.list);
    return std::make_unique<Choice>(record, definition, choice);
}

}

void WMSetPopup(WMRecord* record, Code object, const std::vector<std::string>& items)
{
    if (auto* choice = windows::find_object<windows::Choice>(record, object))
        choice->set_items(items);
}
