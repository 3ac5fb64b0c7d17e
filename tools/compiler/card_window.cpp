// The card window: a heading with the card's own buttons, the forms of all its types, and the common foot.
// The program shows the forms of one type and one page at a time.
#include "tools/compiler/archive_window.h"

#include "kt4/forms/look.h"
#include "tools/compiler/measure.h"
#include "tools/compiler/sheet_layout.h"

#include <algorithm>
#include <optional>

namespace compiler {

namespace measure = forms::measure;
using forms::object_flag::hidden;
using forms::object_flag::not_modifying;
using forms::object_flag::takes_keys;

static constexpr int widest = 1230;
static constexpr int tallest = 650;
static constexpr int heading_height = 56;
// The tools share a row with the heading only if its text keeps at least this much room.
static constexpr int least_heading_width = 380;
static constexpr int help_line = 26;
static constexpr int between = 10;  // forms, from one down to the next
static constexpr int beside = 40;   // and those of the foot
static constexpr int row_line_width = 380;
static constexpr Code row_tools_object = id("rbut");
static constexpr Code sending_object = id("send");

// The parameter takes three letters and their closing zero, so that one digit makes a code of
// four: "PAG" and type 0 give "PAG1". The limit of nine types keeps the number to that one digit.
static Code numbered(const char (&name)[4], std::size_t type)
{
    return to_code(name + std::to_string(type + 1));
}

namespace {

// Builds one window and is then used up, as its parts are moved into the answer. The steps share
// width, height, placed and tools, each growing until a later step reads it.
class CardBuilder {
public:
    CardBuilder(const Archive& archive, const SharedWords& words)
        : archive(archive)
        , words(words.card)
    {
    }

    BuiltWindow build(const Procedures& procedures)
    {
        // The order matters: the width follows from the forms and the tools, and the heading can
        // only decide whether the tools stand beside it when the width is final.
        place_forms();
        make_tools();
        choose_width();
        const int top = add_heading();
        for (std::size_t type = 0; type < archive.types.size(); ++type)
            add_type(type, top);
        // Kept as a count, not an iterator, because the objects added later may move the vector's
        // storage.
        const auto forms_end = std::ssize(objects());
        add_row_tools();
        add_tools();
        if (const Node credit = archive.card ? archive.card.find("FIDO") : Node())
            add_warning(id("FIDO"), credit.text(), top);
        add_help();
        // Taken before the foot is added, for the rotation below: forms, tools and help, foot
        // becomes forms, foot, tools and help.
        const auto foot_begin = std::ssize(objects());
        add_foot();
        // Each form goes into the window once, even when several types show it, since their
        // objects refer to it by number. Its columns must have been spread before it is moved
        // away.
        for (std::size_t i = 0; i < placed.size(); ++i)
            window.forms.emplace_back(archive.forms[i].number, std::move(placed[i].form));
        describe(procedures);
        // Who has typed his last row comes to Salva.
        if (archive.has_several_forms())
            std::rotate(objects().begin() + forms_end, objects().begin() + foot_begin, objects().end());
        check_objects(window);
        return std::move(window);
    }

private:
    std::vector<forms::WindowObject>& objects() { return window.descriptor.objects; }

    void describe(const Procedures& procedures)
    {
        // Runs after all types have raised the height. With several forms a height of 700 becomes
        // 650 with 520 as the smallest, while a height of 300 is itself the smallest.
        height = std::min(height, tallest);
        window.at = archive.at;
        window.number = archive.card_window;
        window.descriptor.smallest = {width, std::min(height, archive.has_several_forms() ? 520 : 320)};
        window.descriptor.user_data_length = 16;
        window.data.place = {0, 0, height, width};
        window.data.flags = 3;
        window.data.descriptor = archive.card_window;
        window.data.procedure = procedure_place(procedures, "VisXXWProc", archive.at);
        window.data.title = archive.name;
        window.members.push_back({archive.card_member, 2, archive.related("FM"), 9, 2});
    }

    // ---- Sizes

    bool stands_over_table(std::size_t form) const
    {
        // True when, in some type, this form or a later one on the same page is no form of values.
        // The form itself counts too, so the question makes sense only for a form of values, which
        // place has made sure of.
        return std::ranges::any_of(archive.types, [&](const CardType& type) {
            const auto member = std::ranges::find(type.forms, form, &CardType::Member::form);
            return member != type.forms.end()
                && std::any_of(member, type.forms.end(), [&](const auto& later) {
                       return later.page == member->page
                           && archive.forms[later.form].role != FormRole::values;
                   });
        });
    }

    // A section with a tab counts eight lines more than its rows. Nine rows without a tab stay in
    // one column; four rows with a tab make twelve and go into two.
    static Columns columns_of(const FormSource& form)
    {
        int lines = 0;
        for (const Section& section : form.sections)
            lines += static_cast<int>(section.rows.size()) + (section.tab ? 8 : 0);
        return lines > 9 ? Columns::two : Columns::one;
    }

    PlacedForm place(std::size_t form)
    {
        const FormSource& source = archive.forms[form];
        if (source.role != FormRole::values)
            return place_table(source);
        // A form off the page, or one of a single section above a table, is laid out flat to leave
        // height to what is below it. It may use the widest window's inner width, as the real
        // width isn't known yet.
        if (source.zone != Zone::page || (stands_over_table(form) && source.sections.size() == 1))
            return place_strip(source, widest - 2 * measure::margin);
        // Two columns ask for at least 900. How far apart they end up is settled in choose_width,
        // which goes through in_two_columns.
        width = std::max(width, columns_of(source) == Columns::two ? 900 : 0);
        PlacedForm result = place_form(source, columns_of(source));
        if (columns_of(source) == Columns::two)
            in_two_columns.push_back(form);
        result.size.width = 0;  // the usual widths have room for it
        // The row of tabs is added once, however many sections have one.
        if (std::ranges::any_of(source.sections, &Section::tab))
            result.page_height += measure::tabs + measure::step / 2;
        return result;
    }

    // An emptied field is a change as any other. Among several forms Tab goes on to the next.
    void place_forms()
    {
        // placed must keep the order of archive.forms, because the same index is used for both.
        // The reference to the new form holds only until the next one is added.
        for (std::size_t form = 0; form < archive.forms.size(); ++form) {
            forms::Form& made = placed.emplace_back(place(form)).form;
            if (archive.has_several_forms())
                made.flags |= forms::form_flag::ends_at_last;
            for (forms::FormField& field : made.fields)
                field.flags |= forms::field_flag::always_call;
        }
    }

    void choose_width()
    {
        for (const PlacedForm& form : placed)
            width = std::max(width, form.size.width + 2 * measure::margin);
        for (const CardType& type : archive.types) {
            // Each form of the foot adds its width and one space before it, so without a row line
            // the sum begins one space short. Forms of 200 and 300 give 200 + 40 + 300 and the two
            // margins. The form of the current row isn't added, since row_line_of has already
            // counted it.
            int foot = 2 * measure::margin + (has_role(type, FormRole::rows) ? row_line_of(type) : -beside);
            for (const CardType::Member& member : type.forms)
                if (member.page == 0 && archive.forms[member.form].role != FormRole::current_row)
                    foot += beside + placed[member.form].size.width;
            if (foot > widest)
                archive.at.refuse("the forms of the foot are wider than the window; lower their 'show:'");
            width = std::max(width, foot);
        }
        // The window is widened to bring heading and tools into one row, but only if the widest
        // window allows it; otherwise the tools get a row of their own.
        if (const int one_row = tools_width + least_heading_width + 2 * measure::margin; one_row <= widest)
            width = std::max(width, one_row);
        width = std::min(width, widest);
        // Has to wait for the final width, as the columns are spread over all of it.
        for (const std::size_t form : in_two_columns)
            spread_columns(placed[form], width - 2 * measure::margin);
    }

    bool has_role(const CardType& type, FormRole role) const
    {
        return std::ranges::any_of(type.forms,
            [&](const CardType::Member& member) { return archive.forms[member.form].role == role; });
    }

    // The line about the current row is as wide as the figures of that row below it.
    int row_line_of(const CardType& type) const
    {
        int line = row_line_width;
        for (const CardType::Member& member : type.forms)
            if (archive.forms[member.form].role == FormRole::current_row)
                line = std::max(line, placed[member.form].size.width);
        return line;
    }

    // ---- The heading and its tools

    void add_tool(forms::WindowObject tool, int tool_width)
    {
        // Tools stand at left 0 for now, so the right edge is the width. Their real place comes in
        // add_tools, when the sum of all widths is known.
        tool.place.right = tool_width;
        tools_width += tool_width + measure::gap;
        tools.push_back(std::move(tool));
    }

    void make_choice_of_types()
    {
        forms::StoredMenu types;
        int room = 0;
        for (const CardType& type : archive.types) {
            types.items.push_back({.code = 0, .title = type.name});
            // The widest type name decides, so the popup keeps its size whichever type is chosen.
            room = std::max(room, text_width(type.name, 13) + 48);
        }
        // The menu is stored under the number of the card window, and the popup below finds it by
        // that number.
        window.menus.emplace_back(archive.card_window, std::move(types));
        forms::PopupData popup;
        popup.title = words["TIPO"].text();
        popup.place.left = text_width(popup.title, 12) + 12;
        popup.menu = archive.card_window;
        popup.action = forms::Action::tell;
        room += popup.place.left;
        forms::WindowObject object = make_object(id("TIPO"), {2, 0, 2 + measure::line, 0});
        object.type = forms::ObjectType::popup;
        object.flags = takes_keys | not_modifying;
        object.data = std::move(popup);
        add_tool(std::move(object), room);
    }

    // Tools stand in the order they are added: the choice of types, the card's own groups of
    // buttons, then the notes.
    void make_tools()
    {
        const Rect place {0, 0, measure::button, 0};
        if (archive.types.size() > 1)
            make_choice_of_types();
        for (const auto& [name, titles] :
            archive.card ? archive.card.pairs() : decltype(archive.card.pairs())()) {
            // The card's entries also hold plain texts, such as the warning's, which make no
            // buttons.
            if (!titles.is_list())
                continue;
            forms::ButtonsData data = read_buttons(titles);
            int left = 0;
            for (forms::Button& button : data.buttons)
                left = place_from_left(button, left);
            forms::WindowObject group = make_buttons(name.code(), place, std::move(data));
            if (name.code()
                == sending_object)  // shown where the card has a partner; letters go to others first
                group.flags |= forms::object_flag::hidden;
            // These buttons go under the table and not into the heading, so they stay out of tools
            // and don't count in tools_width.
            if (name.code() == row_tools_object) {
                group.place.right = left;
                row_tools = std::move(group);
            } else {
                // The gap after the last button is taken off, because add_tool counts one after
                // each tool.
                add_tool(std::move(group), left - measure::gap);
            }
        }
        const std::string notes = words["NOTE"].text();
        add_tool(make_button(id("NOTE"), place, notes), button_width(notes));
        if (tools_width > widest - 2 * measure::margin)
            archive.card.refuse("these buttons don't fit into one row; shorten their titles");
        width = std::max(width, tools_width + 2 * measure::margin);
    }

    // The same sum as in choose_width. It must not be asked before the width is final, or heading
    // and tools could be placed by different answers.
    bool tools_beside_heading() const
    {
        return tools_width + least_heading_width + 2 * measure::margin <= width;
    }

    // The heading has that room as long as nothing is sent.
    int sending_width() const
    {
        // Only a group at the very left borders on the heading. With a choice of types before it,
        // its room lies between other tools and can't be lent.
        const bool is_first = !tools.empty() && tools.front().id == sending_object;
        return is_first ? tools.front().place.width() + measure::gap : 0;
    }

    // Answers where the forms begin.
    int add_heading()
    {
        // Negative places count from the right or bottom edge of the window. The text ends where
        // the tools begin, or at the margin when they have their own row.
        const int right = -measure::margin - (tools_beside_heading() ? tools_width - sending_width() : 0);
        objects().push_back(
            make_text(id("HEAD"), {4, measure::margin, 30, right}, {}, forms::TextRole::heading));
        objects().push_back(
            make_text(id("LINE"), {30, measure::margin, 48, right}, {}, forms::TextRole::muted));
        return heading_height + (tools_beside_heading() ? 0 : measure::button + between);
    }

    void add_tools()
    {
        // tools_width has one gap too many, after the last tool. Tools of 100 and 60 begin at 160
        // and one gap left of the margin, so the second ends exactly on it.
        int left = -measure::margin - tools_width + measure::gap;
        for (forms::WindowObject& tool : tools) {
            tool.place = tool.place.moved(left, tools_beside_heading() ? 10 : heading_height - 2);
            left = tool.place.right + measure::gap;
            // The tools are moved out here, so sending_width, which looks at the first of them,
            // has to be asked earlier.
            objects().push_back(std::move(tool));
        }
    }

    // At the right end of the form's jump bar, shown when there is reason to
    void add_warning(Code id, const std::string& text, int top)
    {
        const int room = text_width(text, 12) + 8;
        forms::WindowObject warning = make_text(
            id, {top + 8, -measure::margin - room, top + 26, -measure::margin}, text, forms::TextRole::error);
        // Hidden from the start, but the room for its text is already measured, so showing it
        // needs no new layout.
        warning.flags |= hidden;
        objects().push_back(std::move(warning));
    }

    // ---- The forms of a type

    void add_type(std::size_t number, int top)
    {
        const CardType& type = archive.types[number];
        // Marks where this type's objects begin, so that all of them, tabs and foot included, can
        // be hidden below.
        const std::size_t first = objects().size();
        if (type.pages.size() > 1)
            top = add_tabs(number, top - 4);
        const int foot = foot_height(type);
        // What lies under the pages: the buttons, the help line and the foot with half a space
        // above it. Without a foot that space falls away too.
        const int below = measure::button_foot + help_line + (foot ? foot + between / 2 : 0);
        // The window gets the height of the tallest page of any type, so changing page or type
        // doesn't need another size.
        for (int page = 1; page <= std::ssize(type.pages); ++page)
            height = std::max(height, add_page(type, page, top, -below) + 6 + below);
        add_foot_forms(
            number, {-measure::button_foot - help_line - foot, 0, -measure::button_foot - help_line, 0});
        // The first type is the one seen when the window opens.
        for (std::size_t i = first; i < objects().size() && number > 0; ++i)
            objects()[i].flags |= hidden;
    }

    int add_tabs(std::size_t type, int top)
    {
        forms::ButtonsData data;
        data.kind = forms::ButtonKind::tab;
        data.action = forms::Action::tell;
        int left = 0;
        for (const std::string& title : archive.types[type].pages) {
            // Texts 50 and 40 wide give tabs from 0 to 56 and from 80 to 126. Only the first
            // begins at 0 and so is the one that is on.
            const int right = left + text_width(title, 13) + 6;
            data.buttons.push_back({.place = {0, left, 0, right}, .title = title, .on = left == 0});
            left = right + 24;
        }
        objects().push_back(make_buttons(numbered("PAG", type),
            {top, measure::margin, top + measure::tabs, -measure::margin}, std::move(data)));
        // Assigned and not added, so this is the only flag the tabs keep.
        objects().back().flags = not_modifying;
        return top + measure::tabs + between;
    }

    void add_form(const CardType::Member& member, forms::LayoutRect place)
    {
        forms::WindowObject object = make_object(member.object, place);
        object.type = forms::ObjectType::form;
        // Page 1 and the foot, which is page 0, are shown at first; later pages wait for their
        // tab.
        object.flags = takes_keys | (member.page > 1 ? hidden : 0);
        object.data = forms::FormData {
            .form = archive.forms[member.form].number, .flags = forms::form_object_flag::own_bounds};
        objects().push_back(std::move(object));
    }

    // Forms stand one under the other, and the last takes what room is left. Answers how far they reach.
    int add_page(const CardType& type, int page, int top, int bottom)
    {
        for (const CardType::Member& member : type.forms) {
            if (member.page != page)
                continue;
            const bool is_table = archive.forms[member.form].role != FormRole::values;
            const int end = top + placed[member.form].page_height;
            // A form of values reaches past the right line of the tables by its scroll bar and 2
            // more, so that the bar doesn't take room from the fields.
            add_form(member,
                {top, measure::margin, end, (is_table ? 0 : measure::scroll_bar + 2) - measure::margin});
            top = end + between;
        }
        // The last object is this page's last form, since a page is only made for a form that
        // stands on it. A bottom counted from the window's lower edge lets it grow with the
        // window, while the answer still tells the height it needs.
        objects().back().place.bottom = bottom;
        return top - between;
    }

    // The 4 are the space left under the buttons in add_row_tools. All that reckons with the foot
    // must take this height from here.
    int row_tools_height() const { return row_tools ? measure::button + 4 : 0; }

    int foot_height(const CardType& type) const
    {
        // The foot is as high as its highest part. The current row's form stands between the line
        // about the row and the row's buttons, so both are added to its height; forms beside it
        // have the full height to themselves.
        int foot = has_role(type, FormRole::rows) ? measure::figure_row + row_tools_height() : 0;
        for (const CardType::Member& member : type.forms) {
            const bool under_line = archive.forms[member.form].role == FormRole::current_row;
            const int around = under_line ? measure::figure_row + row_tools_height() : 0;
            if (member.page == 0)
                foot = std::max(foot, placed[member.form].size.height + around);
        }
        return foot;
    }

    // The current row at the left, the totals at the right, the others between them.
    void add_foot_forms(std::size_t number, const Rect& foot)
    {
        const CardType& type = archive.types[number];
        int left = measure::margin;
        const int under_line = foot.top + measure::figure_row;
        if (has_role(type, FormRole::rows)) {
            objects().push_back(make_text(numbered("RIG", number),
                {foot.top, left, under_line - 2, left + row_line_of(type)}, {}, forms::TextRole::title));
            // Line and space are the same sum as in choose_width, which is why the forms that
            // follow fit.
            left += row_line_of(type) + beside;
        }
        for (const CardType::Member& member : type.forms) {
            const FormSource& source = archive.forms[member.form];
            const int across = placed[member.form].size.width;
            if (member.page != 0)
                continue;
            // Stands under the line, within the width already passed over, so left doesn't move
            // on.
            if (source.role == FormRole::current_row) {
                add_form(member,
                    {under_line, measure::margin, foot.bottom - row_tools_height(),
                        measure::margin + across});
            } else if (source.zone == Zone::totals) {
                // Hangs on the right edge and so stays there when the window gets wider; left
                // isn't touched.
                add_form(member, {foot.top, -measure::margin - across, foot.bottom, -measure::margin});
            } else {
                add_form(member, {foot.top, left, foot.bottom, left + across});
                left += across + beside;
            }
        }
    }

    // After the forms of all types, whose ground would cover their edge.
    void add_row_tools()
    {
        if (!row_tools)
            return;
        constexpr int bottom = -measure::button_foot - help_line;
        objects().push_back(*row_tools);
        // The group was made at left 0, so its right edge is its width. It is read from row_tools,
        // which is copied and not moved for this.
        objects().back().place = {bottom - row_tools_height(), measure::margin, bottom - 4,
            measure::margin + row_tools->place.right};
    }

    // ---- What all cards end with

    // What can be done in the field with the caret
    void add_help()
    {
        objects().push_back(make_text(id("HELP"),
            {-measure::button_foot - help_line + 4, measure::margin, -measure::button_foot - 2,
                -measure::margin},
            {}, forms::TextRole::muted));
    }

    // Save and cancel at the right, the way through the archive at the left.
    void add_foot()
    {
        objects().push_back(make_foot(measure::button_foot));
        forms::ButtonsData data = read_buttons(words["buts"]);
        // The indices used below run up to 6, and each position has a fixed meaning.
        if (data.buttons.size() != 7)
            words["buts"].refuse(
                "a card has seven buttons, in this order: save, cancel, previous, next, modify, find, new");
        int right = 0;
        // Save is placed first and so stands outermost, with cancel to its left.
        for (const std::size_t i : {0, 1})
            right = place_from_right(data.buttons[i], right);
        int left = 0;
        // The order on the screen from the left: new, modify, find, previous, next. The list
        // itself keeps its own order.
        for (const std::size_t i : {6, 4, 5, 2, 3})
            left = place_from_left(data.buttons[i], left);
        // Half of what the foot is higher than a button, which centres the buttons.
        static constexpr int above = (measure::button_foot - measure::button) / 2;
        objects().push_back(make_buttons(id("buts"),
            {-measure::button_foot + above, measure::margin, -above, -measure::margin}, std::move(data)));
        // Fills what the two groups of buttons leave between them. left and right are counted
        // within the buttons' object, so the margin is added at one end and taken off at the
        // other.
        objects().push_back(make_text(id("STAT"),
            {-measure::button_foot + above + 5, measure::margin + left + measure::gap, -above,
                right - measure::margin},
            {}, forms::TextRole::muted));
    }

    // Both are references, so the archive and the words must outlive the builder.
    const Archive& archive;
    const Node& words;
    BuiltWindow window;
    std::vector<PlacedForm> placed;  // as the archive has its forms
    // Indices into placed.
    std::vector<std::size_t> in_two_columns;
    std::vector<forms::WindowObject> tools;
    std::optional<forms::WindowObject> row_tools;  // under the table, with what is known of the row
    // With a gap after each tool, the last one too.
    int tools_width = 0;
    // The least width of a card. It only grows until choose_width holds it to the widest.
    int width = 840;
    int height = 0;
};

}

BuiltWindow card_window(const Archive& archive, const SharedWords& words, const Procedures& procedures)
{
    return CardBuilder(archive, words).build(procedures);
}

}
