// The list windows of archives and tables.
#include "tools/compiler/archive_window.h"

#include "kt4/forms/look.h"
#include "tools/compiler/measure.h"

#include <algorithm>

namespace compiler {

namespace measure = forms::measure;
using forms::object_flag::hidden;
using forms::object_flag::not_modifying;
using forms::object_flag::takes_keys;

static constexpr int list_margin = 12;
// An odd pixel goes below the buttons, since the division rounds down.
static constexpr int tool_top = (measure::tools - measure::button) / 2;

namespace {

// Where a list window's procedure keeps its counts, its order and its row.
struct ListPlaces {
    int shown;
    int all;  // below 0: the window doesn't say it
    int count_length;
    int sort;
    int rows;
    int length;
};
// Offsets into the procedure's own data, so they must match what the procedure uses. In both sets
// the rows stand two bytes behind the order and eight before the end: 32, 34, 42 and 10, 12, 20.
// Moving one means moving all behind it.
constexpr ListPlaces archive_places {0, 16, 9, 32, 34, 42};
constexpr ListPlaces table_places {0, -1, 5, 10, 12, 20};

}

// Leaves the text empty, as it shows the part of the procedure's data that `data` and `length`
// name. Its width of 80 must stay below the 90 that `say` adds, or the next caption would touch
// it.
static forms::WindowObject count_text(Code id, int left, int data, int length)
{
    forms::WindowObject object
        = make_text(id, {-measure::foot + 6, left, -6, left + 80}, {}, forms::TextRole::muted);
    auto& text = std::get<forms::TextData>(object.data);
    text.user_data = data;
    text.user_length = length;
    return object;
}

// The numbers of '_IDX' are fixed: what makes a card stands at the right end, what deletes one apart from it.
static forms::ButtonsData list_buttons(const Node& titles, int left)
{
    // The first three titles are taken by their place, so '_IDX' needs at least that many, in this
    // order. Each call returns where the next button may begin.
    forms::ButtonsData data = read_buttons(titles);
    auto& buttons = data.buttons;
    const int beside_makers = place_from_right(buttons[1], place_from_right(buttons[0], 0));
    place_from_right(buttons[2], beside_makers - 2 * measure::gap);
    for (std::size_t i = 3; i < buttons.size(); ++i)
        left = place_from_left(buttons[i], left);
    return data;
}

static BuiltWindow make_list_window(const Node& words, int number, const ListPlaces& places)
{
    words.allow({"SORT", "_IDX", "shown", "all"});
    BuiltWindow window;
    window.at = words;
    window.number = number;
    auto& objects = window.descriptor.objects;
    forms::WindowObject rows = make_object(id("INDX"), {measure::tools, 0, -measure::foot, 0});
    rows.type = forms::ObjectType::list;
    rows.flags = takes_keys;
    forms::ListData list;
    list.row_height = measure::row;
    list.header_height = measure::header;
    list.user_data = places.rows;
    list.action = forms::Action::tell;
    rows.data = list;
    objects.push_back(std::move(rows));

    const std::string sort = words["SORT"].text();
    constexpr int order_width = 164;  // with the longest name of a key
    const int sort_right = list_margin + text_width(sort, 12) + order_width;
    forms::WindowObject order
        = make_object(id("SORT"), {tool_top + 2, list_margin, tool_top + 2 + measure::line, sort_right});
    order.type = forms::ObjectType::popup;
    order.flags = takes_keys | not_modifying;
    forms::PopupData popup;
    popup.title = sort;
    popup.place.left = text_width(sort, 12) + 12;
    popup.user_data = places.sort;
    popup.action = forms::Action::tell;
    order.data = std::move(popup);
    objects.push_back(std::move(order));
    forms::ButtonsData tools = list_buttons(words["_IDX"], sort_right + measure::gap);
    // The third button is placed from the right, so its left edge is negative and the subtraction
    // adds up both groups: a last button ending at 500 and a third beginning at -200 need 700,
    // plus margins and gaps. This must be taken before `tools` is moved away.
    const int narrowest
        = tools.buttons.back().place.right - tools.buttons[2].place.left + 2 * (list_margin + measure::gap);
    objects.push_back(make_buttons(
        id("_IDX"), {tool_top, list_margin, tool_top + measure::button, -list_margin}, std::move(tools)));

    objects.push_back(make_foot(measure::foot));
    int left = list_margin;
    // Puts a caption and its count side by side and moves `left` behind them. With a caption 60
    // wide and `left` at 12, the caption takes 12 to 80, the count 80 to 160, and the next begins
    // at 170.
    const auto say = [&](std::string_view what, Code id, int data) {
        const std::string text = words[what].text();
        const int width = text_width(text, 12) + 8;
        objects.push_back(
            make_text(0, {-measure::foot + 6, left, -6, left + width}, text, forms::TextRole::muted));
        objects.push_back(count_text(id, left + width, data, places.count_length));
        left += width + 90;
    };
    say("shown", id("NSEL"), places.shown);
    if (places.all >= 0)
        say("all", id("NTOT"), places.all);
    objects.push_back(
        make_text(id("WHAT"), {-measure::foot + 6, left, -6, -list_margin}, {}, forms::TextRole::title));
    // Shares its strip with the text above, so it starts hidden.
    objects.push_back(make_buttons(id("xbut"), {-measure::foot + 4, left, -3, -list_margin}, {}));
    objects.back().flags |= hidden;
    std::get<forms::ButtonsData>(objects.back().data).action = forms::Action::tell;
    window.descriptor.user_data_length = places.length;
    window.descriptor.smallest = {narrowest, 260};
    check_objects(window);
    return window;
}

BuiltWindow shared_list(const SharedWords& words)
{
    return make_list_window(words.list, list_descriptor, archive_places);
}

BuiltWindow shared_table_list(const SharedWords& words)
{
    return make_list_window(words.table, table_descriptor, table_places);
}

// Gives place, title and procedure but no objects; those come from the shared descriptor, named by
// number. Descriptor and procedure must be chosen by the same test, since the one reads its data
// at the places where the other keeps it.
BuiltWindow list_window(const Archive& archive, const Procedures& procedures)
{
    BuiltWindow window;
    window.at = archive.at;
    window.number = archive.list_window;
    int letters = archive.added_letters ? archive.added_letters + 2 : 0;
    // Each column counts two letters more than its width: 12, 40 and 20 make 14 + 42 + 22 = 78, at
    // 8 each 624, and 648 with the margins. Each code must name a field of the archive, as the
    // result is used at once.
    for (const Code column : archive.columns)
        letters += column_width(*archive.field(column)) + 2;
    const int width = 2 * list_margin + measure::scroll_bar + 8 * letters;
    window.data.place = {0, 0, archive.is_table() ? 460 : 600, std::clamp(width, 820, 1120)};
    window.data.flags = 3;  // closable, resizable
    window.data.descriptor = archive.is_table() ? table_descriptor : list_descriptor;
    window.data.procedure
        = procedure_place(procedures, archive.is_table() ? "TabixWProc" : "IndexWProc", archive.at);
    window.data.title = archive.name;
    // The code is 'KO' and the archive's last two letters, which check_archives keeps distinct
    // among stored archives.
    window.members.push_back({archive.list_member, 2, archive.related("KO"), 1, 2});
    return window;
}

}
