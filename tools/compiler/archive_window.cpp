#include "tools/compiler/archive_window.h"

#include "kt4/forms/look.h"
#include "tools/compiler/layout.h"
#include "tools/compiler/measure.h"

#include <algorithm>

namespace compiler {

namespace measure = forms::measure;
using forms::object_flag::hidden;
using forms::object_flag::not_modifying;
using forms::object_flag::takes_keys;

static constexpr int list_margin = 12;
static constexpr int tool_top = (measure::tools - measure::button) / 2;

// ---- Lists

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
constexpr ListPlaces archive_places {0, 16, 9, 32, 34, 42};
constexpr ListPlaces table_places {0, -1, 5, 10, 12, 20};

}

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
    const int sort_right = list_margin + text_width(sort, 12) + 200;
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
    const int narrowest
        = tools.buttons.back().place.right - tools.buttons[2].place.left + 2 * (list_margin + measure::gap);
    objects.push_back(make_buttons(
        id("_IDX"), {tool_top, list_margin, tool_top + measure::button, -list_margin}, std::move(tools)));

    objects.push_back(make_foot(measure::foot));
    int left = list_margin;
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
    objects.push_back(make_buttons(id("xbut"), {-measure::foot + 4, left, -3, -list_margin}, {}));
    objects.back().flags |= hidden;
    std::get<forms::ButtonsData>(objects.back().data).action = forms::Action::tell;
    window.descriptor.user_data_length = places.length;
    window.descriptor.smallest = {narrowest, 260};
    check_objects(window);
    return window;
}

// Documents leave the letters of the menus alone where they can: Alt+A opens Archivi over a list too.
static BuiltWindow with_letters(BuiltWindow window, const SharedWords& words)
{
    give_access_letters(window, words.menu_letters);
    return window;
}

BuiltWindow shared_list(const SharedWords& words)
{
    return with_letters(make_list_window(words.list, list_descriptor, archive_places), words);
}

BuiltWindow shared_table_list(const SharedWords& words)
{
    return with_letters(make_list_window(words.table, table_descriptor, table_places), words);
}

BuiltWindow list_window(const Archive& archive, const Procedures& procedures)
{
    BuiltWindow window;
    window.at = archive.at;
    window.number = archive.list_window;
    int width = 2 * list_margin + measure::scroll_bar;
    for (const Code column : archive.columns)
        width += (column_width(*archive.field(column)) + 2) * 8;
    window.data.place = {0, 0, archive.is_table() ? 460 : 600, std::clamp(width, 780, 1120)};
    window.data.flags = 3;  // closable, resizable
    window.data.descriptor = archive.is_table() ? table_descriptor : list_descriptor;
    window.data.procedure
        = procedure_place(procedures, archive.is_table() ? "TabixWProc" : "IndexWProc", archive.at);
    window.data.title = archive.name;
    window.members.push_back({archive.list_member, 2, archive.related("KO"), 1, 2});
    return window;
}

// ---- Cards

namespace {

class CardBuilder {
public:
    CardBuilder(const Archive& archive, const SharedWords& words, const Procedures& procedures)
        : archive(archive)
        , words(words.card)
        , procedures(procedures)
    {
    }

    BuiltWindow build()
    {
        window.at = archive.at;
        window.number = archive.card_window;
        place_forms();
        const bool tools = archive.card && archive.card.find("xbut");
        // The notes have a row of their own where a second column lies below them.
        const int top = tools || (wide && !has_tabs()) ? measure::tools : 14;
        add_form_objects(top);
        if (tools)
            add_tools();
        add_notes(tools ? tool_top : 14);
        if (const Node credit = archive.card ? archive.card.find("FIDO") : Node())
            add_warning(id("FIDO"), credit.text(), top);
        add_help();
        add_foot();
        const int height = std::min(top + forms_height + 6 + help_line + measure::button_foot, tallest);
        window.descriptor.smallest = {width, std::min(height, 320)};
        window.descriptor.user_data_length = 16;
        window.data.place = {0, 0, height, width};
        window.data.flags = 3;
        window.data.descriptor = archive.card_window;
        window.data.procedure = procedure_place(procedures, "VisXXWProc", archive.at);
        window.data.title = archive.name;
        window.members.push_back({archive.card_member, 2, archive.related("FM"), 9, 2});
        check_objects(window);
        return std::move(window);
    }

private:
    bool has_tabs() const
    {
        return std::ranges::any_of(archive.forms,
            [](const FormSource& form) { return std::ranges::any_of(form.sections, &Section::tab); });
    }

    void place_forms()
    {
        int lines = 0;
        for (const FormSource& form : archive.forms)
            for (const Section& section : form.sections)
                lines += static_cast<int>(section.rows.size()) + (section.tab ? 8 : 0);
        wide = lines > 9;
        width = wide ? 900 : 840;
        for (const FormSource& source : archive.forms)
            forms.push_back(place_form(source, wide ? Columns::two : Columns::one));
    }

    // Forms stand one under the other; the first one takes what room is left.
    void add_form_objects(int top)
    {
        for (std::size_t i = 0; i < forms.size(); ++i) {
            const FormSource& source = archive.forms[i];
            if (!source.in_card())
                continue;
            const bool tabs = std::ranges::any_of(source.sections, &Section::tab);
            const int height = forms[i].page_height + (tabs ? measure::tabs + measure::step / 2 : 0);
            const bool last = i + 1 == forms.size();
            forms::WindowObject object = make_object(to_code(source.object),
                {top + forms_height, measure::margin,
                    last ? -measure::button_foot - help_line : top + forms_height + height,
                    measure::scroll_bar + 2 - measure::margin});
            object.type = forms::ObjectType::form;
            object.flags = takes_keys;
            object.data
                = forms::FormData {.form = source.number, .flags = forms::form_object_flag::own_bounds};
            window.descriptor.objects.push_back(std::move(object));
            forms_height += height + (last ? 0 : 10);
        }
        for (std::size_t i = 0; i < forms.size(); ++i)
            window.forms.emplace_back(archive.forms[i].number, std::move(forms[i].form));
    }

    void add_notes(int top)
    {
        const std::string title = words["NOTE"].text();
        window.descriptor.objects.push_back(make_button(id("NOTE"),
            {top, -measure::margin - button_width(title), top + measure::button, -measure::margin}, title));
    }

    // At the right end of the form's jump bar, shown when there is reason to
    void add_warning(Code id, const std::string& text, int top)
    {
        const int room = text_width(text, 12) + 8;
        forms::WindowObject warning = make_text(
            id, {top + 8, -measure::margin - room, top + 26, -measure::margin}, text, forms::TextRole::error);
        warning.flags |= hidden;
        window.descriptor.objects.push_back(std::move(warning));
    }

    // The archive's own buttons; the notes follow at their end.
    void add_tools()
    {
        forms::ButtonsData data = read_buttons(archive.card["xbut"]);
        int left = 0;
        for (forms::Button& button : data.buttons)
            left = place_from_left(button, left);
        const int notes = button_width(words["NOTE"].text());
        constexpr int smallest_desk = 800;
        if (left + notes > smallest_desk - 2 * measure::margin)
            archive.card["xbut"].refuse("these buttons don't fit into one row; shorten their titles");
        window.descriptor.objects.push_back(make_buttons(id("xbut"),
            {tool_top, measure::margin, tool_top + measure::button, -measure::margin - notes - measure::gap},
            std::move(data)));
    }

    // What can be done in the field with the caret
    void add_help()
    {
        window.descriptor.objects.push_back(make_text(id("HELP"),
            {-measure::button_foot - help_line + 4, measure::margin, -measure::button_foot - 2,
                -measure::margin},
            {}, forms::TextRole::muted));
    }

    // Save and cancel at the right, the way through the archive at the left.
    void add_foot()
    {
        window.descriptor.objects.push_back(make_foot(measure::button_foot));
        forms::ButtonsData data = read_buttons(words["buts"]);
        if (data.buttons.size() != 7)
            words["buts"].refuse(
                "a card has seven buttons, in this order: save, cancel, previous, next, modify, find, new");
        int right = 0;
        for (const std::size_t i : {0, 1})
            right = place_from_right(data.buttons[i], right);
        int left = 0;
        for (const std::size_t i : {6, 4, 5, 2, 3})
            left = place_from_left(data.buttons[i], left);
        static constexpr int above = (measure::button_foot - measure::button) / 2;
        window.descriptor.objects.push_back(make_buttons(id("buts"),
            {-measure::button_foot + above, measure::margin, -above, -measure::margin}, std::move(data)));
        window.descriptor.objects.push_back(make_text(id("STAT"),
            {-measure::button_foot + above + 5, measure::margin + left + measure::gap, -above,
                right - measure::margin},
            {}, forms::TextRole::muted));
    }

    static constexpr int tallest = 640;
    static constexpr int help_line = 26;
    const Archive& archive;
    const Node& words;
    const Procedures& procedures;
    BuiltWindow window;
    std::vector<PlacedForm> forms;
    int forms_height = 0;
    int width = 0;
    bool wide = false;
};

}

BuiltWindow card_window(const Archive& archive, const SharedWords& words, const Procedures& procedures)
{
    return with_letters(CardBuilder(archive, words, procedures).build(), words);
}

}
