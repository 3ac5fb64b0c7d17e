// What all objects share, and the choice of the class for each kind.
#include "kt4/windows/edit_group.h"
#include "kt4/windows/record.h"
#include "kt4/windows/text_area.h"

using namespace windows;

static int place_in(const WMRecord& record, const Object* object)
{
    for (std::size_t i = 0; i < record.objects.size(); ++i) {
        if (record.objects[i].get() == object)
            return static_cast<int>(i);
    }
    return -1;
}

void Object::redraw() const
{
    repaint(record, *this);
}

bool Object::has_focus() const
{
    return record.focus >= 0 && record.objects[static_cast<std::size_t>(record.focus)].get() == this;
}

bool Object::shows_focus() const
{
    return has_focus() && record.active;
}

bool Object::enabled() const
{
    return can_be_used(record, place_in(record, this));
}

std::int32_t Object::tell(WMMessage message, std::intptr_t parameter, std::intptr_t data) const
{
    return windows::tell(record, id, message, parameter, data);
}

void Object::act(
    forms::Action action, std::int32_t commands, int number, std::intptr_t parameter, int base) const
{
    constexpr int cancel = 2;
    switch (action) {
    case forms::Action::none:
        break;
    case forms::Action::close:
        set_close_request(&record, number == cancel ? -1 : number);
        break;
    case forms::Action::commands:
        WMXCmdHandle(record.window.get(), &record, commands, number);
        break;
    case forms::Action::tell:
        tell(WMMessage::action, parameter, base + number);
        break;
    }
}

std::uint16_t windows::key_equivalent(const platform::Event& event)
{
    using platform::Key;
    std::uint16_t key = 0;
    if (event.key == Key::enter || event.key == Key::keypad_enter)
        key = forms::button_key::enter;
    else if (event.key == Key::escape)
        key = forms::button_key::escape;
    else if (event.key == Key::character && event.letter < 0x100)
        key = static_cast<std::uint16_t>(event.letter);
    if (!key)
        return 0;
    if (event.modifiers & platform::modifier::command)
        key |= forms::button_key::command;
    if (event.modifiers & platform::modifier::option)
        key |= forms::button_key::option;
    return key;
}

std::unique_ptr<Object> windows::make_object(WMRecord& record, const forms::WindowObject& definition)
{
    struct Maker {
        WMRecord& record;
        const forms::WindowObject& definition;
        auto operator()(const forms::FrameData& data) const
        {
            return definition.type == forms::ObjectType::edits ? make_edit_group(record, definition)
                                                               : make_frame(record, definition, data);
        }
        auto operator()(const forms::TextData& data) const
        {
            const bool is_written = data.user_length > 0 && data.user_data == forms::no_user_data;
            return is_written ? make_text_area(record, definition, data)
                              : make_text(record, definition, data);
        }
        auto operator()(const forms::ButtonsData& data) const
        {
            return make_buttons(record, definition, data);
        }
        auto operator()(const forms::PopupData& data) const { return make_popup(record, definition, data); }
        auto operator()(const forms::ListData& data) const { return make_list(record, definition, data); }
        auto operator()(const forms::FormData& data) const { return make_form(record, definition, data); }
        auto operator()(const forms::ProgressData& data) const
        {
            return make_progress(record, definition, data);
        }
        auto operator()(const forms::ComboData& data) const { return make_combo(record, definition, data); }
        auto operator()(const forms::ControlData& data) const
        {
            return make_control(record, definition, data);
        }
        auto operator()(const forms::PaletteData& data) const
        {
            return make_palette(record, definition, data);
        }
        auto operator()(const forms::PaneData& data) const { return make_pane(record, definition, data); }
    };
    return std::visit(Maker {record, definition}, definition.data);
}
