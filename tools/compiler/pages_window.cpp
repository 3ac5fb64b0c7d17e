/*
 * Builds the window that shows one record through several forms, one at a time. Each form of the
 * archive becomes a page: its title goes into the pop-up's menu and the form into the window, both
 * in the order of the source. The first form is the one shown at the start, and the tallest sets
 * the height for all. Tools stand above the form, with the pop-up at their left, and the four
 * buttons of the foot below it.
 */
#include "tools/compiler/pages_window.h"

#include "kt4/forms/form_layout.h"
#include "kt4/forms/look.h"
#include "tools/compiler/layout.h"
#include "tools/compiler/measure.h"

#include <algorithm>

namespace compiler {

namespace measure = forms::measure;
using forms::object_flag::not_modifying;
using forms::object_flag::takes_keys;

static constexpr int width = 900;
static constexpr int tallest = 640;
static constexpr int tool_top = (measure::tools - measure::button) / 2;

// The pop-up's menu has the window's own number.
static forms::WindowObject choice_of_pages(const Archive& archive, const std::string& title)
{
    // The title lies inside the pop-up object, so the choices begin after it and 12 free pixels.
    const int label = text_width(title, 12) + 12;
    constexpr int room = 260;
    forms::WindowObject object = make_object(id("TIPO"),
        {tool_top + 2, measure::margin, tool_top + 2 + measure::line, measure::margin + label + room});
    object.type = forms::ObjectType::popup;
    object.flags = takes_keys | not_modifying;
    forms::PopupData popup;
    popup.title = title;
    popup.place.left = label;
    popup.menu = archive.card_window;
    popup.user_data = 0;
    popup.action = forms::Action::tell;
    object.data = std::move(popup);
    return object;
}

static forms::WindowObject tools_at_right(const Node& titles)
{
    forms::ButtonsData data = read_buttons(titles);
    place_at_right(data);
    return make_buttons(
        id("xbut"), {tool_top, 0, tool_top + measure::button, -measure::margin}, std::move(data));
}

// Save and cancel at the right, as every card has them.
static forms::WindowObject foot_buttons(const Node& titles)
{
    forms::ButtonsData data = read_buttons(titles);
    // Checked first, because the places below go by number.
    if (data.buttons.size() != 4)
        titles.refuse("a window of pages has four buttons, in this order: save, cancel, modify, print");
    // The inner call is done first and answers where the next button goes on: save stands
    // outermost at the right with cancel beside it, modify outermost at the left with print after
    // it.
    place_from_right(data.buttons[1], place_from_right(data.buttons[0], 0));
    place_from_left(data.buttons[3], place_from_left(data.buttons[2], 0));
    constexpr int above = (measure::button_foot - measure::button) / 2;
    return make_buttons(id("buts"),
        {-measure::button_foot + above, measure::margin, -above, -measure::margin}, std::move(data));
}

BuiltWindow pages_window(const Archive& archive, const SharedWords& words, const Procedures& procedures)
{
    BuiltWindow window;
    window.at = archive.at;
    window.number = archive.card_window;
    forms::StoredMenu pages;
    int height = 0;
    for (const FormSource& source : archive.forms) {
        if (source.page.empty())
            source.at.refuse("this window shows one page at a time; name this one with 'page:'");
        pages.items.push_back({.code = 0, .title = source.page});
        PlacedForm placed = place_form(source, Columns::two);
        placed.form.flags |= forms::form_flag::ends_at_last;  // Tab goes on to the choice of pages
        // One height serves all pages, so that a change of page leaves the window as it is.
        height = std::max(height, placed.page_height + forms::head_height(placed.form));
        window.forms.emplace_back(source.number, std::move(placed.form));
    }
    window.menus.emplace_back(window.number, std::move(pages));

    auto& objects = window.descriptor.objects;
    forms::WindowObject form = make_object(id("FM01"),
        {measure::tools, measure::margin, -measure::button_foot - 8,
            measure::scroll_bar + 2 - measure::margin});
    form.type = forms::ObjectType::form;
    form.flags = takes_keys;
    // The archive must have at least one form, as front() of an empty list is undefined.
    form.data = forms::FormData {
        .form = archive.forms.front().number, .flags = forms::form_object_flag::own_bounds};
    objects.push_back(std::move(form));
    objects.push_back(choice_of_pages(archive, words.pages["TIPO"].text()));
    // A record without a card, or whose card has no 'xbut', gets no tools.
    if (archive.card)
        if (const Node tools = archive.card.find("xbut"))
            objects.push_back(tools_at_right(tools));
    objects.push_back(make_foot(measure::button_foot));
    objects.push_back(foot_buttons(words.pages["buts"]));

    // The window opens as high as its tallest page needs, up to 640, and can be made smaller down
    // to 320. One that needs only 280 opens at 280, which is then its smallest height too.
    const int tall = std::min(measure::tools + height + 14 + measure::button_foot, tallest);
    window.descriptor.smallest = {width, std::min(tall, 320)};
    window.descriptor.user_data_length = 16;
    window.data.place = {0, 0, tall, width};
    window.data.flags = 3;
    window.data.descriptor = window.number;
    window.data.procedure = procedure_place(procedures, "RecordWProc", archive.at);
    window.data.title = archive.name;
    window.members.push_back({archive.card_member, 2, archive.related("FM"), 1, 2});
    // Comes after the last object, so that the check sees them all.
    check_objects(window);
    return window;
}

}
