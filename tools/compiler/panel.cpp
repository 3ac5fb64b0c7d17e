/*
 * Turns the description of a panel into a window, and into the C++ header with its numbers and
 * fields. Panel::read settles the width, lets a Page put the objects one under the other, then
 * adds the foot, whose height completes the window's. Each Page writes straight into the shared
 * window and moves one cursor down, so the order of the source is the order on the screen. Instead
 * of one content a panel can have pages that take turns in the same place; a command list hides
 * and shows them by id. Mistakes found on the way are refused at the node where they stand.
 */
#include "tools/compiler/panel.h"

#include "kt4/forms/look.h"
#include "tools/compiler/declarations.h"
#include "tools/compiler/layout.h"
#include "tools/compiler/measure.h"
#include "tools/compiler/sheet_layout.h"

#include <algorithm>

namespace compiler {

namespace measure = forms::measure;
using forms::TextRole;

static constexpr int value_size = 13;
static constexpr int value_line = 20;
static constexpr int heading_line = 26;
static constexpr int tick_line = 30;
static constexpr int popup_room = 240;
static constexpr int bar_line = 16;
static constexpr int picture_left = 24;
static constexpr int picture_side = 32;

// The key 'table' alone decides how a form is read. Page and own_forms() both come here, so the
// window and the header made for it agree on the fields.
static FormSource read_own_form(const Node& source, const std::string& name)
{
    return source.find("table") ? read_table(source, name, FormRole::table, {}) : read_form(source, name, {});
}

static constexpr int help_line = 18;
static constexpr int buttons_room = 330;       // of a window with rows, at the right of its foot
static constexpr int two_columns_width = 940;  // as a card's, whose groups stand side by side

namespace {

// Puts the objects of a page one under the other.
class Page {
public:
    // Panes are named by their place in the list of objects, which starts at 0, so -1 cannot be a
    // real one.
    static constexpr int no_pane = -1;

    // Inside a pane the margin is 0, because the pane itself already stands in from the edge of
    // the page around it.
    Page(BuiltWindow& window, int width, int top, bool hidden, int pane = no_pane)
        : window(window)
        , width(width)
        , at(top)
        , hidden(hidden)
        , pane(pane)
        , margin(pane == no_pane ? measure::wide_margin : 0)
    {
    }

    void read(const Node& source)
    {
        // The source is gone through three times, since what comes late acts on what comes before:
        // a table changes how each form is placed, a list lays ticks side by side, and the titles
        // of pop-ups and combos widen the label column of the forms above them.
        for (const auto& [name, value] : source.pairs()) {
            has_table = has_table || (name.text().starts_with("form ") && value.find("table"));
            has_list = has_list || name.text().starts_with("list ");
        }
        for (const auto& [name, value] : source.pairs())
            if (name.text().starts_with("popup ") || name.text().starts_with("combo "))
                labels = std::max(labels, label_cells(value["title"].text()));
        for (const auto& [name, value] : source.pairs()) {
            const auto words = name.words();
            const std::string& kind = words.at(0);
            // 0 stands for no id. A heading can do without one; 'popup' alone passes here but
            // matches no kind that needs an id, and is refused at the end. 'form FM1' is refused
            // at once, its id being three characters long.
            const Code id = words.size() == 2 && words[1].size() == 4 ? to_code(words[1]) : 0;
            if (words.size() == 2 && !id)
                name.refuse("an object needs an id of exactly four characters, as in 'form FM01'");
            if (kind == "heading")
                add_text(id, value.text(), TextRole::heading, 18, heading_line, 8);
            else if (kind == "text")
                add_text(id, value.text(), TextRole::value, value_size, value_line, 18);
            else if (kind == "label")
                add_text(id, value.text(), TextRole::title, 12, 18, 6);
            else if (kind == "variants")
                add_variants(value);
            else if (kind == "message" && id)
                add_message(id);
            else if (kind == "area" && id)
                add_area(id, value);
            else if (kind == "form" && id)
                add_form(value, words[1]);
            else if (kind == "choice" && id)
                add_ticks(id, value, forms::ButtonKind::radio);
            else if (kind == "checks" && id)
                add_ticks(id, value, forms::ButtonKind::check);
            else if (kind == "popup" && id)
                add_popup(id, value);
            else if (kind == "combo" && id)
                add_combo(id, value);
            else if (kind == "bar" && id)
                add_bar(id, value);
            else if (kind == "palette" && id)
                add_palette(id, value);
            else if (kind == "pane" && id)
                add_pane(id, value);
            else if (kind == "drawing" && id)
                add_drawing(id, value);
            else if (kind == "list" && id)
                add_list(id, value);
            else if (kind == "progress" && id)
                add_progress(id);
            else if (kind == "button" && id)
                add_button(id, value.text());
            else
                name.refuse("'" + name.text()
                    + "' means nothing here; known are heading, text, label, variants, and with an id form, "
                      "choice, checks, popup, combo, list, bar, palette, pane, drawing, button, progress, "
                      "message, area");
        }
    }

    int bottom() const { return at; }
    const std::vector<Code>& own_objects() const { return ids; }

private:
    // The page's own objects pass through here to get what they have in common. The reference
    // answered holds only until the next object is added, as the vector may then move.
    forms::WindowObject& add(forms::WindowObject object)
    {
        if (hidden)
            object.flags |= forms::object_flag::hidden;
        // The command list of read_pages() speaks of objects by id, so one without an id could not
        // be listed.
        if (object.id)
            ids.push_back(object.id);
        object.father = pane;
        window.descriptor.objects.push_back(std::move(object));
        return window.descriptor.objects.back();
    }

    // Texts of a page that takes turns with others need a name to be shown by.
    Code name_of(Code id)
    {
        if (id || !hidden)
            return id;
        // The count is that of the whole window, so texts of different pages get different names:
        // with seven objects before it a text becomes t107. The name keeps its four characters as
        // long as fewer than 900 objects stand before it.
        const auto number = static_cast<int>(window.descriptor.objects.size());
        return to_code("t" + std::to_string(100 + number));
    }

    void add_text(Code id, const std::string& text, TextRole role, int size, int line, int after)
    {
        const int room = width - 2 * margin;
        // The height follows from how the text breaks in the room between the margins. A 'text' of
        // three lines is 60 high and, with 18 free pixels, moves the cursor by 78.
        const int height = line * line_count(text, size, room);
        add(make_text(name_of(id), {at, margin, at + height, margin + room}, text, role));
        at += height + after;
    }

    // Headings that take turns: the program shows the one that it needs.
    void add_variants(const Node& source)
    {
        for (const auto& [name, text] : source.pairs()) {
            // The key is the id itself here, with no word for the kind before it.
            forms::WindowObject heading = make_text(
                name.code(), {at, margin, at + heading_line, width - margin}, text.text(), TextRole::heading);
            // Hidden even on a page that is shown. All variants share one place, so the cursor
            // moves once, after the loop.
            heading.flags |= forms::object_flag::hidden;
            add(std::move(heading));
        }
        at += heading_line + 8;
    }

    // A text of any length; the program makes the window as high as it needs.
    void add_message(Code id)
    {
        // Begins at 72, to the right of the picture that can come with a set of buttons. The
        // bottom is tied to the window's lower edge, so the text grows with the window.
        add(make_text(id, {at, picture_left + picture_side + 16, -measure::button_foot - 8, -margin}, {},
            TextRole::value));
        // Two lines, 48 pixels in all, are what the window reserves at the start.
        at += 2 * value_line + 8;
    }

    // A text of many lines to write in.
    void add_area(Code id, const Node& source)
    {
        source.allow({"title", "lines", "letters"});
        const int height = source["lines"].number() * measure::figure_row + 8;
        forms::WindowObject area = make_text(
            id, {at, margin, at + height, width - margin}, source["title"].text(), TextRole::value);
        // Replaces whatever flags make_text() set; add() can still hide the area afterwards.
        area.flags = forms::object_flag::takes_keys;
        std::get<forms::TextData>(area.data).user_length = source["letters"].number();
        add(std::move(area));
        at += height + 16;
    }

    void add_button(Code id, const std::string& title)
    {
        add(make_button(id, {at, margin, at + measure::button, margin + button_width(title)}, title));
        at += measure::button + 14;
    }

    // As on a card: the other forms are strips, and an emptied field changes totals too.
    PlacedForm place_with_table(const FormSource& form) const
    {
        PlacedForm placed
            = form.role == FormRole::table ? place_table(form) : place_strip(form, width - 2 * margin);
        for (forms::FormField& field : placed.form.fields)
            field.flags |= forms::field_flag::always_call;
        return placed;
    }

    void add_form(const Node& source, const std::string& name)
    {
        // Without a table in the page a form is placed like any other; with one, each form of the
        // page goes through place_with_table().
        const FormSource form = read_own_form(source, name);
        check_expectations(form);
        // The comparison is exact: 'table' and 'lookup' are wider, yet their forms keep one
        // column.
        const Columns columns = width == two_columns_width ? Columns::two : Columns::one;
        // labels goes in with the widest title of the pop-ups and combos; the answer is kept
        // below, for the forms and choosers that follow.
        PlacedForm placed = has_table ? place_with_table(form) : place_form(form, columns, labels);
        placed.form.flags |= forms::form_flag::ends_at_last;  // Tab goes on to the other objects
        // A long refusal stands in the line above or below its field.
        if (placed.size.height == measure::step && placed.form.fields.front().required)
            placed.size.height += measure::step;
        const int free_line = has_table ? measure::gap : measure::step;  // where a refused field says why
        // A form wider than the page keeps its whole width and goes past the right margin.
        forms::WindowObject object = make_object(to_code(name),
            {at, margin, at + placed.size.height + free_line,
                std::max(width - margin, margin + placed.size.width)});
        object.type = forms::ObjectType::form;
        object.flags |= forms::object_flag::takes_keys;
        object.data = forms::FormData {.form = form.number};
        labels = placed.labels;
        // Moves only the form away; placed.size is still read below.
        window.forms.emplace_back(form.number, std::move(placed.form));
        add(std::move(object));
        at += placed.size.height + free_line;
    }

    // One under the other, or side by side to leave a list its height.
    void add_ticks(Code id, const Node& source, forms::ButtonKind kind)
    {
        forms::ButtonsData data;
        data.kind = kind;
        data.action = forms::Action::tell;
        // The places of the buttons are inside the object and so start at 0. Three ticks take 90
        // pixels one under the other, but 30 in a row when the page has a list.
        int top = 0;
        int left = 0;
        for (const Node& title : source.list()) {
            forms::Button button;
            button.title = title.text();
            button.place = {top, left, top + 24, left + text_width(button.title, value_size) + 40};
            left = has_list ? button.place.right + measure::gap : 0;
            top += has_list ? 0 : tick_line;
            data.buttons.push_back(button);
        }
        top += has_list ? tick_line : 0;
        // So that a choice has an answer from the start. An empty list has no front, hence the
        // test.
        if (kind == forms::ButtonKind::radio && !data.buttons.empty())
            data.buttons.front().on = true;
        forms::WindowObject object = make_object(id, {at, margin, at + top, width - margin});
        object.type = forms::ObjectType::buttons;
        object.flags |= forms::object_flag::takes_keys;
        object.data = std::move(data);
        add(std::move(object));
        at += top + 8;
    }

    // An object as wide as the page, which the keyboard can go to.
    template <class Data> void add_control(Code id, forms::ObjectType type, int height, Data data)
    {
        forms::WindowObject object = make_object(id, {at, margin, at + height, width - margin});
        object.type = type;
        object.flags |= forms::object_flag::takes_keys;
        object.data = std::move(data);
        add(std::move(object));
        at += height + 14;
    }

    // Beside its title, in line with the fields of the forms.
    template <class Data> void add_chooser(Code id, forms::ObjectType type, const Node& source, Data data)
    {
        data.title = source["title"].text();
        // Counted in cells as the columns of a form are, which is what puts the pop-up in line
        // with the fields.
        data.place.left = labels * measure::cell - measure::field_margin;
        data.place.right = data.place.left + popup_room;
        add_control(id, type, measure::line, std::move(data));
    }

    // The program gives its texts and hears of each choice.
    void add_popup(Code id, const Node& source)
    {
        source.allow({"title"});
        add_chooser(id, forms::ObjectType::popup, source, forms::PopupData {.action = forms::Action::tell});
    }

    // Of a common list. The choices stand in the window's data, 4 bytes each, in the order of the source.
    // With a length other texts can be typed too.
    void add_combo(Code id, const Node& source)
    {
        source.allow({"title", "list", "length"});
        const Node length = source.find("length");
        // The length so far is the place of this choice: 0 for the first combo, 4 for the second,
        // 8 for the third. It belongs to the window, so combos on later pages or in a pane go on
        // from there. The data has to take it before the 4 bytes are added.
        const forms::ComboData data {.list = source["list"].code(),
            .user_data = window.descriptor.user_data_length,
            .edit_length = length ? length.number() : 0};
        window.descriptor.user_data_length += 4;
        add_chooser(id, forms::ObjectType::combo, source, data);
    }

    void add_bar(Code id, const Node& source)
    {
        source.allow({"title", "from", "to"});
        // The bar starts at its lower end.
        add_control(id, forms::ObjectType::control, bar_line,
            forms::ControlData {.title = source["title"].text(),
                .value = source["from"].number(),
                .minimum = source["from"].number(),
                .maximum = source["to"].number(),
                .action = forms::Action::tell});
    }

    // Tools are written as buttons are: "Ruota ctrl+R".
    void add_palette(Code id, const Node& source)
    {
        forms::PaletteData data {.action = forms::Action::tell};
        int left = 0;
        for (forms::Button& button : read_buttons(source).buttons) {
            left = place_from_left(button, left);
            // Only place, title and key are carried over from the button; the rest of it is
            // dropped.
            data.tools.push_back({.place = button.place, .title = button.title, .keys = {button.key}});
        }
        add_control(id, forms::ObjectType::palette, measure::button, std::move(data));
    }

    // So much of its content is seen at once.
    void add_pane(Code id, const Node& source)
    {
        source.allow({"height", "content"});
        const int height = source["height"].number();
        forms::WindowObject object = make_object(id, {at, margin, at + height, width - margin});
        object.type = forms::ObjectType::subpane;
        object.data = forms::PaneData {};
        // The pane goes in before its content, which names it as father by its place in the list.
        add(std::move(object));
        const std::size_t place = window.descriptor.objects.size() - 1;
        // The content has to fit beside the scroll bar, which lies inside the pane's own width.
        const int room = width - 2 * margin - measure::scroll_bar;
        // The content is not marked hidden, and its ids stay in its own Page. Where pages take
        // turns, the command list therefore names the pane alone. Its label column starts anew as
        // well, apart from that of the page around it.
        Page content(window, room, 0, false, static_cast<int>(place));
        content.read(source["content"]);
        // Looked up again by its place: reading the content has added objects, and a reference
        // kept from add() could point into memory that the vector has left.
        std::get<forms::PaneData>(window.descriptor.objects[place].data).extent = {room, content.bottom()};
        at += height + 14;
    }

    // The window's procedure paints it, and hears of clicks.
    void add_drawing(Code id, const Node& source)
    {
        source.allow({"height"});
        const int height = source["height"].number();
        add(make_object(id, {at, margin, at + height, width - margin}));
        at += height + 14;
    }

    void add_list(Code id, const Node& source)
    {
        source.allow({"rows"});
        // The rows asked for are those that fit below the header, so they set the height of the
        // object and nothing else.
        const int height = measure::header + source["rows"].number() * measure::row;
        add_control(id, forms::ObjectType::list, height, forms::ListData {.action = forms::Action::tell});
    }

    void add_progress(Code id)
    {
        forms::WindowObject object = make_object(id, {at, margin, at + 8, width - margin});
        object.type = forms::ObjectType::progress;
        object.data = forms::ProgressData {};
        add(std::move(object));
        at += 8 + 18;
    }

    BuiltWindow& window;
    const int width;
    // The cursor: the top of the next object, and at the end the bottom of the page.
    int at;
    const bool hidden;
    const int pane;  // in which all of it lies: its place among the objects
    const int margin;
    int labels = 1;  // cells before the fields and pop-ups, so that they stand in one line
    bool has_table = false;
    bool has_list = false;
    // In the order of the source, without the objects inside panes.
    std::vector<Code> ids;
};

class Panel {
public:
    Panel(const Node& source, const Procedures& procedures)
        : source(source)
        , procedures(procedures)
    {
    }

    // To be called once for a Panel, as the window is moved out at the end.
    BuiltWindow read()
    {
        source.allow({"panel", "name", "member", "window", "procedure", "width", "pages", "commands",
            "content", "buttons", "pictures", "closable", "father"});
        window.at = source;
        window.number = source["window"].number();
        // Has to be settled before a Page is made, since each takes its own copy. Without the key
        // it stays 500. The 0 after refuse() only gives the last branch the type of the others.
        if (const Node wide = source.find("width"))
            width = wide.text() == "table" ? 1040
                : wide.text() == "lookup"  ? 960
                : wide.text() == "double"  ? two_columns_width
                : wide.text() == "widest"  ? 820
                : wide.text() == "wide"    ? 640
                : wide.text() == "narrow"
                ? 400
                : (wide.refuse("width is narrow, wide, widest, lookup, double or table"), 0);
        // With 'pages' the key 'content' is not read. Either way the objects come before the feet,
        // because read_feet() looks among them for FM02.
        const int bottom = source.find("pages") ? read_pages(source["pages"]) : read_content();
        const int height = bottom + read_feet();
        // The size at which the window opens is also its smallest.
        window.descriptor.smallest = {width, height};
        window.data.place = {0, 0, height, width};
        window.data.title = source.find("name") ? window_title(source["name"].text()) : "";
        window.data.descriptor = window.number;
        // A window can be closed unless the source says 'closable: no'; leaving the word out
        // counts as yes.
        window.data.flags = source.find("closable") && !source["closable"].yes() ? 0 : 1;
        if (const Node procedure = source.find("procedure"))
            window.data.procedure = procedure_place(procedures, procedure.text(), procedure);
        read_member();
        check_objects(window);
        // The move has to be written out: window is a member, not a local variable, and would be
        // copied otherwise.
        return std::move(window);
    }

private:
    int read_content()
    {
        // With no content the answer is the page's own top, so the foot still gets some room above
        // it.
        Page page(window, width, measure::wide_margin - 4, false);
        if (const Node content = source.find("content"))
            page.read(content);
        return page.bottom();
    }

    // Pages take turns in one place: the command list shows one and hides the others.
    int read_pages(const Node& pages)
    {
        std::vector<std::vector<Code>> objects;
        int bottom = 0;
        for (const Node& content : pages.list()) {
            // Each page begins at the same top and is hidden, also the first: until the command
            // list has run none of them is seen.
            Page page(window, width, measure::wide_margin - 4, true);
            page.read(content);
            // The pages share one place, so the longest of them sets its height.
            bottom = std::max(bottom, page.bottom());
            objects.push_back(page.own_objects());
        }
        forms::CommandList list;
        list.selective = true;
        // Makes one group for each page, in their order. With three pages the first group hides
        // the objects of the second and third and then shows those of the first.
        for (std::size_t shown = 0; shown < objects.size(); ++shown) {
            // 42 is the step that hides and 43, below, the one that shows.
            forms::CommandList::Step hide {42, 0, {}};
            for (std::size_t other = 0; other < objects.size(); ++other)
                if (other != shown)
                    hide.objects.insert(hide.objects.end(), objects[other].begin(), objects[other].end());
            list.groups.push_back({hide, {43, 0, objects[shown]}});
        }
        // A panel with pages has to give 'commands' too, the number under which the list is kept.
        window.commands.emplace_back(source["commands"].number(), std::move(list));
        return bottom;
    }

    // Sets of buttons in the foot; of several, the program shows the one it needs.
    int read_feet()
    {
        const Node sets = source.find("buttons");
        if (!sets)
            return 0;
        auto& objects = window.descriptor.objects;
        // A form FM02 among the objects already placed is taken as the sign of a window with rows.
        const bool has_rows = std::ranges::count(objects, id("FM02"), &forms::WindowObject::id) > 0;
        objects.push_back(make_foot(measure::button_foot));
        if (has_rows)  // beside the buttons stands what can be done in the cell with the caret
            objects.push_back(make_text(id("HELP"),
                {-(measure::button_foot + help_line) / 2, measure::wide_margin,
                    -(measure::button_foot - help_line) / 2, -buttons_room},
                {}, forms::TextRole::muted));
        const auto all = sets.pairs();
        for (const auto& [name, titles] : all) {
            forms::ButtonsData data = read_buttons(titles);
            // Has to come before span_window(), which turns these places within the set into
            // places in the window.
            place_at_right(data);
            forms::WindowObject object = make_buttons(name.code(),
                {-(measure::button_foot + measure::button) / 2, 0,
                    -(measure::button_foot - measure::button) / 2, -measure::wide_margin},
                {});
            // A single set is seen from the start; of several none is, until the program has
            // chosen.
            if (all.size() > 1)
                object.flags |= forms::object_flag::hidden;
            // A picture is found by the name of its set, so a set not named there simply has none.
            const Node pictures = source.find("pictures");
            const Node picture = pictures ? pictures.find(name.text()) : Node();
            if (picture)
                span_window(object, data);
            object.data = std::move(data);
            // The picture must follow at once, since add_picture() takes the last object of the
            // list as its father.
            window.descriptor.objects.push_back(std::move(object));
            if (picture)
                add_picture(picture);
        }
        return measure::button_foot;
    }

    // So that what belongs to the set can stand anywhere in the window.
    static void span_window(forms::WindowObject& set, forms::ButtonsData& data)
    {
        // The set ended wide_margin before the window's right edge. A button that ended with the
        // set, at 0, has to end at -wide_margin once the places count from the window. Top and
        // bottom are taken over from the set as they are.
        for (forms::Button& button : data.buttons) {
            button.place.top = set.place.top;
            button.place.bottom = set.place.bottom;
            button.place.left -= measure::wide_margin;
            button.place.right -= measure::wide_margin;
        }
        // With all edges at 0 the set covers the whole window, and the picture inside it can use
        // the window's own places.
        set.place = {};
    }

    // Says at first sight what the set of buttons is for: it shows and hides with it.
    void add_picture(const Node& name)
    {
        const std::string text = name.text();
        if (text != "question" && text != "info" && text != "warning" && text != "error")
            name.refuse("a picture is question, info, warning or error");
        constexpr int top = measure::wide_margin - 6;
        // It needs no id of its own, as it is reached through its father.
        forms::WindowObject picture = make_text(
            0, {top, picture_left, top + picture_side, picture_left + picture_side}, text, TextRole::picture);
        picture.father = static_cast<int>(window.descriptor.objects.size()) - 1;
        window.descriptor.objects.push_back(std::move(picture));
    }

    void read_member()
    {
        const Node number = source.find("member");
        if (!number)
            return;
        forms::Member member;
        member.number = number.number();
        // Without 'father' the member is put under number 2.
        member.father = source.find("father") ? source["father"].number() : 2;
        member.id = source["panel"].code();
        member.basic_class = 2;
        window.members.push_back(member);
    }

    // Only referred to, so the source and the procedures must outlive the Panel. In read_panel()
    // it lives for a single expression.
    const Node& source;
    const Procedures& procedures;
    BuiltWindow window;
    int width = 500;
};

}

int procedure_place(const Procedures& procedures, const std::string& name, const Node& at)
{
    const auto found = procedures.find(name);
    // The lookup counts on refuse() not coming back, because found points at no entry here.
    if (found == procedures.end())
        at.refuse("the program has no procedure '" + name + "'; see 'procedures:' in windows.yaml");
    return found->second;
}

static std::vector<FormSource> own_forms(const Node& source)
{
    std::vector<FormSource> forms;
    // Takes the forms that stand directly in 'content'. A panel without it gives an empty list,
    // and with that no fields.
    if (const Node content = source.find("content"))
        for (const auto& [object, form] : content.pairs())
            if (object.text().starts_with("form "))
                forms.push_back(read_own_form(form, object.words()[1]));
    return forms;
}

std::vector<Field> window_fields(const Node& source)
{
    std::vector<Field> fields;
    for (const FormSource& form : own_forms(source))
        std::ranges::move(form_fields(form), std::back_inserter(fields));
    return fields;
}

std::string window_header(const Node& source)
{
    const std::string name = source["panel"].text();
    std::string numbers;
    // 'member' can be missing, and its constant is then left out. A window numbered 300 gives the
    // line 'inline constexpr int window = 300;'.
    for (const char* what : {"window", "member"})
        if (const Node number = source.find(what))
            numbers += "inline constexpr int " + std::string(what) + " = " + number.text() + ";\n";
    std::string fields;
    for (const FormSource& form : own_forms(source))
        fields += form_declarations(form, {});
    // Only the declarations of fields need the include, so a panel without forms does without it.
    const std::string needs = fields.empty() ? "" : "#include \"rules/record.h\"\n\n";
    // The panel's name becomes a namespace, so it has to be a valid C++ identifier.
    return "// Made from data/panels/" + name + ".yaml.\n#pragma once\n\n" + needs + "namespace " + name
        + " {\n\n" + numbers + fields + "\n}\n";
}

BuiltWindow read_panel(const Node& source, const Procedures& procedures)
{
    return Panel(source, procedures).read();
}

}
