#include "kt4/forms/form_fit.h"

#include "kt4/forms/form_layout.h"
#include "kt4/forms/form_table.h"
#include "kt4/forms/look.h"

#include <algorithm>
#include <set>

namespace forms {

int full_width(const Form& form)
{
    int right = 0;
    for (std::size_t i = 0; i < form.fields.size(); ++i)
        right = std::max(right, field_box(text_place(form, i, 0)).right);
    return right;
}

// ---- Cells that give way

namespace {

// What the lines have there, in the order in which it gives way.
enum class Use : char { free, end_of_text, end_of_label, needed };

}

static int cells(int pixels)
{
    return (pixels + measure::cell - 1) / measure::cell;
}

static std::vector<Use> cells_of(const Form& form)
{
    constexpr int fair_text = 20;
    constexpr int fair_label = 9;
    constexpr int around = 2;      // a field's box passes its letters
    constexpr int name_room = 10;  // beside a code
    std::vector<Use> found(static_cast<std::size_t>(cells(full_width(form))), Use::free);
    const auto mark = [&found](int from, int to, Use use) {
        for (int i = std::max(0, from); i < std::min<int>(to, static_cast<int>(found.size())); ++i)
            found[static_cast<std::size_t>(i)] = std::max(found[static_cast<std::size_t>(i)], use);
    };
    for (const FormField& field : form.fields) {
        const int label = cells(text_width(field.label, TextRole::label) + 14 + measure::field_margin);
        const int end = field.column + field.width + around;
        const bool holds_title = field.label_column == field.column;
        if (holds_title)
            mark(field.column, end, Use::needed);
        mark(field.label_column, std::min(field.column, field.label_column + label), Use::end_of_label);
        mark(field.label_column, std::min(field.column, field.label_column + fair_label), Use::needed);
        mark(field.column, std::min(end, field.column + fair_text), Use::needed);
        mark(field.column + field.width, end, Use::needed);
        mark(field.column, end + (field.lookup ? name_room : 0), Use::end_of_text);
    }
    for (std::size_t i = 2; i < found.size(); ++i)  // columns stay apart
        if (found[i] == Use::needed && found[i - 1] == Use::free && found[i - 2] == Use::free)
            found[i - 1] = Use::needed;
    return found;
}

// Takes so many of these cells away, evenly from all over the form. Answers how many are still missing.
static int take(const std::vector<Use>& cells, Use use, int missing, std::vector<bool>& kept)
{
    const auto all = static_cast<int>(std::ranges::count(cells, use));
    const int wanted = std::min(missing, all);
    int met = 0;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        if (cells[i] != use)
            continue;
        kept[i] = (met + 1) * wanted / all == met * wanted / all;
        ++met;
    }
    return missing - wanted;
}

static void narrow(Form& form, int width)
{
    const std::vector<Use> found = cells_of(form);
    int missing = static_cast<int>(found.size()) - width / measure::cell;
    if (missing <= 0)
        return;
    std::vector<bool> kept(found.size(), true);
    for (const Use use : {Use::free, Use::end_of_text, Use::end_of_label})
        missing = take(found, use, missing, kept);
    const auto moved = [&kept](int column) {
        const int inside = std::clamp(column, 0, static_cast<int>(kept.size()));
        return static_cast<int>(std::count(kept.begin(), kept.begin() + inside, true));
    };
    for (FormField& field : form.fields) {
        field.width = moved(field.column + field.width) - moved(field.column);
        field.label_column = moved(field.label_column);
        field.column = moved(field.column);
    }
    for (FormGroup& group : form.groups) {
        group.columns = moved(group.column + group.columns) - moved(group.column);
        group.column = moved(group.column);
    }
}

// ---- Two columns become one

// Where the second column begins: its fields are typed after all those of the first. 0 = there is only one.
static int second_column(const Form& form)
{
    const auto sections = sections_of(form);
    const auto parts = [&](int column) {
        bool any_left = false;
        bool any_right = false;
        std::vector<bool> passed(sections.size());
        for (const FormField& field : form.fields) {
            const bool right = field.label_column >= column;
            const std::size_t section = section_at(sections, field.line);
            if (!right && (field.column + field.width >= column || passed[section]))
                return false;
            passed[section] = passed[section] || right;
            any_right |= right && field.line > sections[section].first + 1;
            any_left |= !right && field.line > sections[section].first + 1;
        }
        return any_left && any_right;
    };
    int found = 0;
    for (const FormField& field : form.fields)
        if (field.label_column > 0 && (!found || field.label_column < found) && parts(field.label_column))
            found = field.label_column;
    return found;
}

static void stack_columns(Form& form, int column)
{
    const std::vector<Section> sections = sections_of(form);
    struct Lines {
        int left_end = 0;
        int right_first = 32000;
        int right_end = 0;
        bool titled = false;
    };
    std::vector<Lines> lines(sections.size());
    const auto meet = [&](int at, int line, bool is_title) {
        Lines& its = lines[section_at(sections, line)];
        if (at < column) {
            its.left_end = std::max(its.left_end, line + 1);
            return;
        }
        its.titled = line < its.right_first ? is_title : its.titled;
        its.right_first = std::min(its.right_first, line);
        its.right_end = std::max(its.right_end, line + 1);
    };
    for (const FormGroup& group : form.groups)
        meet(group.column, group.line, true);
    for (const FormField& field : form.fields)
        meet(field.label_column, field.line, false);

    std::vector<int> left_down(sections.size());
    std::vector<int> right_down(sections.size());
    int down = 0;
    for (std::size_t i = 0; i < sections.size(); ++i) {
        const Lines& its = lines[i];
        left_down[i] = down;
        right_down[i] = down + its.left_end - its.right_first + its.titled;
        if (its.right_end)
            down = std::max(down, right_down[i] + its.right_end - sections[i].end);
    }
    const auto move = [&](int& at, int& line) {
        const std::size_t section = section_at(sections, line);
        line += at < column ? left_down[section] : right_down[section];
        at -= at < column ? 0 : column;
    };
    for (FormGroup& group : form.groups)
        move(group.column, group.line);
    for (FormField& field : form.fields) {
        const int before = field.label_column;
        move(field.label_column, field.line);
        field.column += field.label_column - before;
    }
}

// ---- A strip of fields typed line by line gets fewer columns

// 0 = it isn't such a strip
static std::size_t columns_of_strip(const Form& form)
{
    std::set<int> starts;
    for (const FormField& field : form.fields) {
        if (field.label.empty() || field.label_column == field.column)
            return 0;
        starts.insert(field.label_column);
    }
    return form.groups.empty() ? starts.size() : 0;
}

static Form in_columns(Form form, std::size_t count, int apart)
{
    std::vector<int> labels(count);
    std::vector<int> texts(count);
    for (std::size_t i = 0; i < form.fields.size(); ++i) {
        const FormField& field = form.fields[i];
        labels[i % count] = std::max(labels[i % count], field.column - field.label_column);
        texts[i % count] = std::max(texts[i % count], field.width + apart);
    }
    int start = 0;
    for (std::size_t i = 0; i < form.fields.size(); ++i) {
        FormField& field = form.fields[i];
        start = i % count ? start : 0;
        field.line = static_cast<int>(i / count);
        field.label_column = start;
        field.column = start + labels[i % count];
        start = field.column + texts[i % count];
    }
    return form;
}

// ---- Lines of other fields are taken apart

// Only what is typed line by line
static Form one_to_a_line(Form form)
{
    const Form before = form;
    const auto further_in_lines = [&before](int end) {  // fields beside others, in the lines above this one
        int count = 0;
        for (std::size_t i = 1; i < before.fields.size(); ++i)
            count += before.fields[i].line < end && before.fields[i].line == before.fields[i - 1].line;
        return count;
    };
    std::size_t first = 0;  // of the line
    for (std::size_t i = 0; i < form.fields.size(); ++i) {
        const FormField& as_was = before.fields[i];
        if (i && as_was.line < before.fields[i - 1].line)
            return before;
        first = as_was.line == before.fields[first].line ? first : i;
        FormField& field = form.fields[i];
        const int left = std::min(as_was.column - before.fields[first].column, as_was.label_column);
        field.column -= left;
        field.label_column -= left;
        field.line += further_in_lines(as_was.line) + static_cast<int>(i - first);
    }
    for (FormGroup& group : form.groups)
        group.line += further_in_lines(group.line);
    return form;
}

// ---- What a width asks for

static int width_without(const Form& form, std::initializer_list<Use> given)
{
    const std::vector<Use> found = cells_of(form);
    auto kept = std::ssize(found);
    for (const Use use : given)
        kept -= std::ranges::count(found, use);
    return static_cast<int>(kept) * measure::cell;
}

static int narrowest(const Form& form)
{
    return width_without(form, {Use::free, Use::end_of_text, Use::end_of_label});
}

// With whole labels
static int fair_width(const Form& form)
{
    return width_without(form, {Use::free, Use::end_of_text});
}

static Form stacked_for(Form form, int width)
{
    if (fair_width(form) <= width)
        return form;
    if (const int column = second_column(form)) {
        stack_columns(form, column);
        return form;
    }
    for (std::size_t count = columns_of_strip(form); count > 2;) {
        constexpr int least_apart = 3;
        const Form close = in_columns(form, --count, least_apart);
        const int spare = std::max(0, width - full_width(close)) / measure::cell / static_cast<int>(count);
        if (fair_width(close) <= width)
            return in_columns(form, count, least_apart + spare);
    }
    Form apart = one_to_a_line(form);
    return fair_width(apart) < fair_width(form) ? apart : form;
}

// Without the free lines before its titles
static Form closed_up(Form form)
{
    std::vector<bool> used;
    const auto mark = [&used](int line) {
        used.resize(std::max(used.size(), static_cast<std::size_t>(line) + 1));
        used[static_cast<std::size_t>(line)] = true;
    };
    for (const FormField& field : form.fields)
        mark(field.line);
    for (const FormGroup& group : form.groups)
        mark(group.line);
    const auto moved
        = [&used](int line) { return static_cast<int>(std::count(used.begin(), used.begin() + line, true)); };
    for (FormField& field : form.fields)
        field.line = moved(field.line);
    for (FormGroup& group : form.groups)
        group.line = moved(group.line);
    return form;
}

static Form narrowed(Form form, int width)
{
    if (full_width(form) <= width)
        return form;
    form = stacked_for(std::move(form), width);
    narrow(form, width);
    return form;
}

Form fitted(const Form& form, Size room)
{
    const Form narrow = narrowed(form, room.width);
    if (form_size(narrow).height <= room.height)
        return narrow;
    const Form low = closed_up(narrow);
    return form_size(low).height <= room.height ? low : narrow;
}

// ---- Tables

// Their air gives way, and texts as far as their titles and a few words stay; codes keep more letters.
int least_column(const Form& table, std::size_t column)
{
    constexpr int least_text = 52;
    const FormField& field = table.fields[column];
    const int width = field.column - 2 * (measure::cell_margin - measure::least_cell_margin);
    if (table.items[column].type != item_type::text)
        return width;
    return std::min(width, std::max(least_text, width * (field.lookup ? 3 : 2) / 5));
}

// With the hidden columns, which may come back while somebody types.
static int least_table_width(const Form& form)
{
    int sum = measure::row_number + measure::scroll_bar;
    for (std::size_t i = 0; i < form.fields.size(); ++i)
        sum += least_column(form, i);
    return sum;
}

// ---- Open forms

static const Form& as_laid_out(const FMDesc& form)
{
    return form.laid_out ? *form.laid_out : form.definition;
}

int width_in(const FMDesc& form, int room)
{
    if (is_table(form))
        return least_table_width(form.definition);
    const Form stacked = stacked_for(as_laid_out(form), room);
    const int least = narrowest(stacked);
    return least <= room ? least : fair_width(stacked);
}

int height_in(const FMDesc& form, int width)
{
    constexpr int least_rows = 4;
    return is_table(form) ? measure::header + least_rows * measure::table_row
                          : form_size(closed_up(narrowed(as_laid_out(form), width))).height;
}

}
