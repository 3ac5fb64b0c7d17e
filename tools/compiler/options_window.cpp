/*
 * Builds the window in which a panel's options are filled in and its verb is pressed. The fields
 * first go through the common form placing, one to a row; Arranger then walks groups and options
 * in the same order and overwrites the line and the columns of each field. The widest line decides
 * the width of the window and the lines decide its height, so the form is arranged before anything
 * is measured. A text can stand above the form, a line of help stands below it, and the foot holds
 * the buttons.
 */
#include "tools/compiler/options_window.h"

#include "kt4/forms/form_layout.h"
#include "kt4/forms/look.h"
#include "tools/compiler/layout.h"
#include "tools/compiler/measure.h"

#include <algorithm>

namespace compiler {

namespace measure = forms::measure;
using forms::FormField;
using Shape = Option::Shape;

static constexpr int value_size = 13;
static constexpr int text_line = 20;
static constexpr int help_line = 26;
static constexpr int margin = measure::wide_margin;
static constexpr int fewest_cells = 54;
static constexpr int most_cells = 104;
static constexpr int name_cells = 17;  // beside a code
static constexpr int tallest = 660;

// Rounds up, so that a cell only partly covered counts as a whole one.
static int cells(int pixels)
{
    return (pixels + measure::cell - 1) / measure::cell;
}

// Ticks have their label in the field's own column, so place() leaves them out when it measures
// the label columns.
static bool is_tick(const Option& option)
{
    return option.shape == Shape::check || option.shape == Shape::checks;
}

// The form's record, its checks and conversions are those of any form; only the places are a panel's own.
static forms::Form plain_form(const PanelOptions& panel)
{
    FormSource source;
    source.at = panel.at;
    source.enter_presses = true;
    // One section with a row for each field keeps the order of panel.fields(), which Arranger
    // counts on when it takes the fields one after another.
    Section& section = source.sections.emplace_back();
    for (const Field& field : panel.fields())
        section.rows.push_back({field.at, {field}});
    forms::Form form = place_form(source, Columns::one).form;
    form.flags |= forms::form_flag::ends_at_last;
    // The flag below is set unless the panel says 'typed: yes'; leaving the word out counts as no.
    const Node typed = panel.at.find("typed");
    if (!typed.exists() || !typed.yes())
        form.flags |= forms::form_flag::chooses_at_once;
    for (FormField& field : form.fields)
        field.flags |= forms::field_flag::always_call;
    return form;
}

namespace {

// A line holds one thing or two. Throughout a page the first ones begin in one column, the second ones in
// another.
class Arranger {
public:
    Arranger(const PanelOptions& panel, forms::Form& form)
        : panel(panel)
        , form(form)
    {
    }

    // Answers the cells that the widest line takes.
    int arrange()
    {
        std::vector<Thing> page;
        for (const OptionGroup& group : panel.groups) {
            // A tab closes the page gathered so far, which is placed with columns of its own. When
            // the first group is a tab the page is still empty, and place() has nothing to do.
            if (group.tab)
                place(std::exchange(page, {}));
            std::ranges::move(take_lines(group), std::back_inserter(page));
        }
        place(page);
        // Only now is the widest line of all pages known; each title gets that same width.
        for (forms::FormGroup& group : form.groups)
            group.columns = width;
        return width;
    }

private:
    struct Thing {
        const Option* option;
        // Points into form.fields, so no field may be added or removed while Things are alive.
        FormField* field;
        bool second;
        int line;
    };

    // Ticks and lists of choices get a width from their words, a tick's label included; any other
    // field, and a choice whose source has 'show', keeps the width from place_form().
    static void size(const Option& option, const Field& source, FormField& field)
    {
        if (is_tick(option)) {
            field.flags |= forms::field_flag::mark;
            field.width = cells(text_width(field.label, value_size) + measure::check + measure::gap) - 1;
        } else if (!option.items.empty() && !source.show) {
            int widest = 0;
            for (const auto& [name, words] : option.items)
                widest = std::max(widest, text_width(words.text(), value_size));
            field.width = cells(widest + measure::line);
        }
    }

    // In cells from the field's own column: a width of 10 reaches 12, or 29 when a lookup puts a
    // name beside the code.
    static int reach(const FormField& field) { return field.width + 2 + (field.lookup ? name_cells : 0); }

    // A free line goes before it, except under another title. A page is named by the bar alone.
    void add_title(const std::string& title, bool tab)
    {
        line += line > 0 && (form.groups.empty() || form.groups.back().line < line - !form.groups.back().tab);
        form.groups.push_back({title, 0, line, 0, tab});
        line += !tab;
    }

    std::vector<Thing> take_lines(const OptionGroup& group)
    {
        std::vector<Thing> things;
        if (!group.title.empty())
            add_title(group.title, group.tab);
        for (const Option& option : group.options) {
            // The list holds this group only, so an option cannot lean on one of the group before.
            if ((option.beside || option.instead) && things.empty())
                option.at.refuse("no option of this group stands before it");
            if (option.shape == Shape::checks && !option.title.empty())
                add_title(option.title, false);
            for (std::size_t i = 0; i < option.fields.size(); ++i) {
                // placed runs on through all groups: the nth field met here has to be the nth of
                // panel.fields().
                FormField& field = form.fields[placed++];
                size(option, option.fields[i], field);
                // Fields of one option go two by two: of three, 0 and 1 share a line and 2 begins
                // the next. An option 'beside' goes to the second column of the current line; the
                // first field of one 'instead' stays on that line, in the first column.
                const bool second = option.beside || i % 2;
                if (!second && !(option.instead && i == 0))
                    ++line;
                // line is already the next free one, so the current one is one less.
                things.push_back({&option, &field, second, line - 1});
            }
        }
        return things;
    }

    void place(const std::vector<Thing>& things)
    {
        int labels = 1, second_labels = 1;
        for (const Thing& thing : things)
            if (int& widest = thing.second ? second_labels : labels; !is_tick(*thing.option))
                widest = std::max(widest, label_cells(thing.field->label));
        // The second column begins one cell past the farthest first thing that has a second one
        // after it; a long field alone on its line does not push it. With labels of 12 cells and a
        // field of 10 it begins at 25.
        int half = 0;
        for (std::size_t i = 1; i < things.size(); ++i)
            if (things[i].second && !things[i - 1].second)
                half = std::max(half, labels + reach(*things[i - 1].field) + 1);
        for (const Thing& thing : things) {
            FormField& field = *thing.field;
            const bool tick = is_tick(*thing.option);
            field.line = thing.line;
            // A second tick stands at half itself, while another second field leaves room there
            // for its label. First ticks line up with the fields, not with the labels.
            field.column = !thing.second ? labels : tick ? half : half + second_labels - 1;
            field.label_column = tick ? field.column : thing.second ? half : 0;
            width = std::max(width, field.column + reach(field));
            if (width > most_cells)
                thing.option->at.refuse("this line is wider than a window; shorten its words");
        }
    }

    const PanelOptions& panel;
    forms::Form& form;
    std::size_t placed = 0;
    // The next free line. It is not set back at a tab, so the pages share one count.
    int line = 0;
    int width = fewest_cells;
};

}

static constexpr int above_buttons = (measure::button_foot - measure::button) / 2;
// Negative places count from the bottom and right edges, so the strip stays in the foot whatever
// the height of the window.
static constexpr forms::LayoutRect in_foot {
    above_buttons - measure::button_foot, margin, -above_buttons, -margin};

// 1 leaves, 2 runs, 3 is the second verb. What the menus open is closed; a question is cancelled, and a job
// with nothing to choose is one: beside "Chiudi l'esercizio" nobody knows what "Chiudi" does.
static forms::WindowObject verb_buttons(const PanelOptions& panel, const Node& words)
{
    const Node verbs = panel.at["verb"];
    const std::vector<Node> titles = verbs.is_list() ? verbs.list() : std::vector {verbs};
    // Checked before titles[0] and buttons[1] are used below.
    if (titles.empty() || titles.size() > 2)
        verbs.refuse("a panel has one verb or two, as in [Stampa, Aggiorna]");
    forms::ButtonsData data {.action = forms::Action::tell};
    const bool stays_open
        = panel.at.find("menu") && !panel.fields().empty() && titles[0].text() != words["save"].text();
    data.buttons.push_back(
        {.title = words[stays_open ? "close" : "cancel"].text(), .key = forms::button_key::escape});
    for (const Node& title : titles)
        data.buttons.push_back({.title = title.text()});
    // The escape button is at 0, so 1 is the first verb.
    data.buttons[1].key = forms::button_key::enter;
    data.buttons[1].look = forms::ButtonLook::primary;
    place_at_right(data);
    return make_buttons(id("buts"), in_foot, std::move(data));
}

static void add_conditions(std::vector<forms::WindowObject>& objects, const Node& words)
{
    const std::string title = words["otbt"].text();
    forms::LayoutRect place = in_foot;
    // A positive right counts from the left edge: this button stands at the left of the foot, away
    // from the verbs.
    place.right = margin + button_width(title);
    objects.push_back(make_button(id("otbt"), place, title));
    const std::string active = words["ACTI"].text();
    const int left = place.right + measure::gap;
    objects.push_back(
        make_text(id("ACTI"), {place.top + 5, left, place.bottom, left + text_width(active, 12) + 8}, active,
            forms::TextRole::title));
    objects.back().flags |= forms::object_flag::hidden;
}

BuiltWindow options_window(
    const PanelOptions& panel, int form_number, const Procedures& procedures, const Node& words)
{
    BuiltWindow window {.at = panel.at, .number = static_cast<int>(panel.code)};
    auto& objects = window.descriptor.objects;
    forms::Form form = plain_form(panel);
    // Has to come before form_size(), which measures the form as arranged here.
    const int width = Arranger(panel, form).arrange() * measure::cell + 2 * margin;
    int top = margin - 6;
    if (const Node text = panel.at.find("text")) {
        const int height = text_line * line_count(text.text(), value_size, width - 2 * margin);
        objects.push_back(
            make_text(id("TEXT"), {top, margin, top + height, -margin}, text.text(), forms::TextRole::value));
        top += height + 14;
    }
    // What the form must leave free. Since its bottom stops at tallest less this, a window with a
    // form is at most 660 high.
    constexpr int below = help_line + measure::button_foot;
    // Without fields there is neither form nor line of help, only the text and the foot.
    if (!form.fields.empty()) {
        // A free line below: there a refusal finds room.
        const int bottom = std::min(top + forms::form_size(form).height + measure::step, tallest - below);
        forms::WindowObject object
            = make_object(id("FM01"), {top, margin, bottom, measure::scroll_bar + 2 - margin});
        object.type = forms::ObjectType::form;
        object.flags = forms::object_flag::takes_keys;
        object.data = forms::FormData {.form = form_number, .flags = forms::form_object_flag::own_bounds};
        objects.push_back(std::move(object));
        // Of the 26 pixels of the help line, 4 stay free above and 2 below, which leaves 20 for
        // the words.
        objects.push_back(make_text(
            id("HELP"), {4 - below, margin, -measure::button_foot - 2, -margin}, {}, forms::TextRole::muted));
        window.forms.emplace_back(form_number, std::move(form));
        top = bottom + help_line;
    }
    objects.push_back(make_foot(measure::button_foot));
    objects.push_back(verb_buttons(panel, words));
    if (!panel.conditions.empty())
        add_conditions(objects, words);
    // Width comes first here, while a place is top, left, bottom, right. Both give the same size,
    // so the window opens at its smallest.
    window.descriptor.smallest = {width, top + measure::button_foot};
    window.data = {.place = {0, 0, top + measure::button_foot, width},
        .flags = 1,  // closable
        .descriptor = window.number,
        .procedure = procedure_place(procedures, "PanelWProc", panel.at),
        .title = window_title(panel.name)};
    return window;
}

}
