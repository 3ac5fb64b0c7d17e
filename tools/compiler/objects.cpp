#include "tools/compiler/objects.h"

#include "tools/compiler/measure.h"

#include <algorithm>
#include <cctype>
#include <ranges>
#include <set>

namespace compiler {

using forms::ButtonLook;

forms::WindowObject make_object(Code id, forms::LayoutRect place, int father)
{
    forms::WindowObject object;
    object.id = id;
    object.place = place;
    object.father = father;
    return object;
}

forms::WindowObject make_text(Code id, forms::LayoutRect place, std::string text, forms::TextRole role)
{
    forms::WindowObject object = make_object(id, place);
    object.type = forms::ObjectType::text;
    object.flags = forms::object_flag::ignores_clicks | forms::object_flag::ignores_keys;
    object.data = forms::TextData {.text = std::move(text), .role = role};
    return object;
}

static ButtonSource read_button(const Node& at)
{
    ButtonSource button;
    for (const std::string& word : at.words()) {
        if (word == "default") {
            button.look = ButtonLook::primary;
            button.key = forms::button_key::enter;
        } else if (word == "primary") {
            button.look = ButtonLook::primary;
        } else if (word == "danger") {
            button.look = ButtonLook::danger;
        } else if (word == "cancel") {
            button.key = forms::button_key::escape;
            button.is_cancel = true;
        } else if (word.starts_with("ctrl+") && word.size() == 6) {
            button.key = static_cast<std::uint16_t>(forms::button_key::command | std::toupper(word[5]));
        } else {
            button.title += (button.title.empty() ? "" : " ") + word;
        }
    }
    if (button.title.empty())
        at.refuse("a button needs a title");
    return button;
}

std::vector<ButtonSource> read_buttons(const Node& at)
{
    std::vector<ButtonSource> buttons;
    for (const Node& button : at.list())
        buttons.push_back(read_button(button));
    return buttons;
}

int button_width(const std::string& title)
{
    static constexpr int smallest = 80;
    return std::max(smallest, text_width(title, 13) + 38);
}

forms::ButtonsData make_buttons(const std::vector<ButtonSource>& sources)
{
    forms::ButtonsData data;
    data.action = forms::Action::tell;
    for (const ButtonSource& source : sources) {
        forms::Button button;
        button.title = source.title;
        button.key = source.key;
        button.look = source.look;
        data.buttons.push_back(button);
    }
    return data;
}

void place_at_right(forms::ButtonsData& buttons, const std::vector<ButtonSource>& sources)
{
    const auto rank = [&](std::size_t i) {
        return sources[i].is_cancel ? 0 : sources[i].look == ButtonLook::primary ? 2 : 1;
    };
    std::vector<std::size_t> order;
    for (std::size_t i = 0; i < sources.size(); ++i)
        order.push_back(i);
    std::ranges::stable_sort(order, {}, rank);
    int right = 0;
    for (std::size_t i = order.size(); i-- > 0;) {
        const int width = button_width(sources[order[i]].title);
        buttons.buttons[order[i]].place = {0, right - width, metric::button, right};
        right -= width + metric::gap;
    }
}

static bool mark_letter(std::string& title, std::set<char>& taken, const std::set<char>& left_alone)
{
    for (std::size_t i = 0; i < title.size(); ++i) {
        const auto letter = static_cast<char>(std::toupper(static_cast<unsigned char>(title[i])));
        if (letter >= 'A' && letter <= 'Z' && !left_alone.contains(letter) && taken.insert(letter).second) {
            title.insert(i, "&");
            return true;
        }
    }
    return false;
}

void give_access_letter(std::string& title, std::set<char>& taken)
{
    mark_letter(title, taken, {});
}

void give_access_letters(BuiltWindow& window, const std::set<char>& of_menus)
{
    std::set<char> taken;
    const auto give = [&](std::string& title) {
        if (!mark_letter(title, taken, of_menus))
            mark_letter(title, taken, {});
    };
    // The foot comes first: what it does is pressed most.
    for (forms::WindowObject& object : window.descriptor.objects | std::views::reverse) {
        auto* buttons = std::get_if<forms::ButtonsData>(&object.data);
        // Sets that take turns in one place may share their letters.
        if (buttons && object.flags & forms::object_flag::hidden) {
            const auto before = taken;
            for (forms::Button& button : buttons->buttons)
                give(button.title);
            taken = before;
        } else if (buttons) {
            for (forms::Button& button : buttons->buttons)
                give(button.title);
        }
    }
    for (auto& [number, form] : window.forms)
        for (forms::FormGroup& group : form.groups)
            if (group.tab)
                give(group.title);
}

void check_objects(const BuiltWindow& window)
{
    std::set<Code> ids;
    for (const forms::WindowObject& object : window.descriptor.objects)
        if (object.id && !ids.insert(object.id).second)
            window.at.refuse("the window has two objects named " + code_text(object.id) + "; rename one");
    for (const auto& [number, list] : window.commands)
        for (const auto& group : list.groups)
            for (const auto& step : group)
                for (const Code id : step.objects)
                    if (!ids.contains(id))
                        window.at.refuse(
                            "a command list speaks to " + code_text(id) + ", which the window lacks");
}

}
