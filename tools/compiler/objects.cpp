/*
 * Builds the objects that windows share, reads buttons from their short notation and lays them out
 * in rows. Buttons come without places from read_buttons; a caller then places them one by one
 * from either side, or as a whole row with place_at_right. Widths are estimated from the titles by
 * text_width. When a window is complete, check_objects compares its objects with its command
 * lists.
 */
#include "tools/compiler/objects.h"

#include "kt4/base/text.h"
#include "kt4/forms/look.h"
#include "tools/compiler/measure.h"

#include <algorithm>
#include <cctype>
#include <ranges>
#include <set>

namespace compiler {

namespace measure = forms::measure;
using forms::ButtonLook;

forms::WindowObject make_object(Code id, forms::LayoutRect place)
{
    forms::WindowObject object;
    object.id = id;
    object.place = place;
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

// Places are top, left, bottom, right; a negative top counts up from the lower edge, and zeros
// reach the edges themselves.
forms::WindowObject make_foot(int height)
{
    forms::WindowObject object = make_object(0, {-height, 0, 0, 0});
    object.type = forms::ObjectType::frame;
    object.data = forms::FrameData {.title = {}, .filled = true};
    return object;
}

// Words with a meaning may stand anywhere; the others are joined by blanks into the title, so
// 'Nuova ctrl+N' is titled 'Nuova'. Look and key each hold one value, and a later word replaces an
// earlier one.
static forms::Button read_button(const Node& at)
{
    forms::Button button;
    for (const std::string& word : at.words()) {
        if (word == "default") {
            button.look = ButtonLook::primary;
            button.key = forms::button_key::enter;
        } else if (word == "primary") {
            button.look = ButtonLook::primary;
        } else if (word == "danger") {
            button.look = ButtonLook::danger;
        } else if (word == "cancel") {
            // This sets the key and leaves the look alone; place_at_right() later knows the button
            // by that key.
            button.key = forms::button_key::escape;
        } else if (word.starts_with("ctrl+") && word.size() == 6) {
            // The size of 6 admits exactly one character after 'ctrl+'; anything longer becomes
            // part of the title.
            button.key = static_cast<std::uint16_t>(forms::button_key::command | std::toupper(word[5]));
        } else {
            add_to_list(button.title, word, " ");
        }
    }
    if (button.title.empty())
        at.refuse("a button needs a title");
    return button;
}

forms::ButtonsData read_buttons(const Node& at)
{
    forms::ButtonsData data;
    data.action = forms::Action::tell;
    for (const Node& button : at.list())
        data.buttons.push_back(read_button(button));
    return data;
}

forms::WindowObject make_buttons(Code id, forms::LayoutRect place, forms::ButtonsData data)
{
    forms::WindowObject object = make_object(id, place);
    object.type = forms::ObjectType::buttons;
    object.flags = forms::object_flag::takes_keys | forms::object_flag::not_modifying;
    object.data = std::move(data);
    return object;
}

forms::WindowObject make_button(Code id, forms::LayoutRect place, const std::string& title)
{
    forms::ButtonsData data;
    data.action = forms::Action::tell;
    data.buttons.push_back({.place = {0, 0, measure::button, 0}, .title = title});
    return make_buttons(id, place, std::move(data));
}

// 'OK' would need 18 + 38 = 56 and gets the smallest width, 80; 'Elimina' needs 43 + 38 = 81 and
// gets that.
int button_width(const std::string& title)
{
    static constexpr int smallest = 80;
    return std::max(smallest, text_width(title, 13) + 38);
}

int place_from_left(forms::Button& button, int left)
{
    const int right = left + button_width(button.title);
    button.place = {0, left, measure::button, right};
    return right + measure::gap;
}

int place_from_right(forms::Button& button, int right)
{
    const int left = right - button_width(button.title);
    button.place = {0, left, measure::button, right};
    return left - measure::gap;
}

void place_at_right(forms::ButtonsData& buttons)
{
    // Escape comes before the look in this test, so a primary button with that key still goes to
    // the left end.
    const auto rank = [](const forms::Button* button) {
        return button->key == forms::button_key::escape ? 0 : button->look == ButtonLook::primary ? 2 : 1;
    };
    // Sorts pointers, not the buttons: their positions in the list are the numbers told to the
    // window and must not change.
    std::vector<forms::Button*> order;
    for (forms::Button& button : buttons.buttons)
        order.push_back(&button);
    std::ranges::stable_sort(order, {}, rank);
    // Starts at the right edge and works backwards, so the left sides are negative. 'Salva
    // default', 'Elimina danger', 'Annulla cancel' stand as Annulla, Elimina, Salva. Equal ranks
    // keep the order of the source.
    int right = 0;
    for (forms::Button* button : order | std::views::reverse)
        right = place_from_right(*button, right);
}

void check_objects(const BuiltWindow& window)
{
    std::set<Code> ids;
    // Objects with id 0, such as the foot, have no name and may repeat. They don't enter the set,
    // so a command list can't speak to them.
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

// Cuts at the first '…' character. Where there is none, find() answers npos and the whole line
// stays.
std::string window_title(const std::string& menu_line)
{
    return menu_line.substr(0, menu_line.find("…"));
}

}
