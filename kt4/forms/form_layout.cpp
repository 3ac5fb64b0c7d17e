/*
 * Turns the lines and columns of a form's definition into rectangles and sizes. Nothing is kept
 * between calls, so a changed definition counts at once. Places are counted from below the head,
 * and only form_size adds head_height to them. sections_of splits the lines at the groups that are
 * tabs, and form_size takes the highest section, since the sections' heights don't add up.
 */
#include "kt4/forms/form_layout.h"

#include "kt4/forms/look.h"

#include <algorithm>

namespace forms {

static constexpr int below_tabs = 12;

bool has_tabs(const Form& form)
{
    return std::ranges::any_of(form.groups, &FormGroup::tab);
}

static bool has_header(const Form& form)
{
    return form.flags & form_flag::rows
        && std::ranges::any_of(form.fields, [](const FormField& field) { return !field.label.empty(); });
}

int head_height(const Form& form)
{
    if (has_tabs(form))
        return measure::tabs + below_tabs;
    return has_header(form) ? measure::header + 4 : 0;
}

int lines_of_row(const Form& form)
{
    int lines = 1;
    for (const FormField& field : form.fields)
        lines = std::max(lines, field.line + 1);
    return lines;
}

int lines_height(const Form& form)
{
    int lines = lines_of_row(form) * form.visible_rows;
    for (const FormGroup& group : form.groups)
        lines = std::max(lines, group.line + 1);
    return line_top(lines);
}

int line_top(int line)
{
    return line * measure::step;
}

Rect text_place(const Form& form, std::size_t field, int row)
{
    const FormField& f = form.fields[field];
    const int top = line_top(f.line + (row ? row * lines_of_row(form) : 0)) + 1;
    const int left = f.column * measure::cell;
    return {top, left, top + measure::line, left + measure::cell * (f.width + 1) - 3};
}

Rect group_place(const FormGroup& group)
{
    const int left = group.column * measure::cell;
    return {line_top(group.line), left, line_top(group.line + 1), left + group.columns * measure::cell};
}

std::vector<Section> sections_of(const Form& form)
{
    std::vector<Section> sections;
    for (const FormGroup& group : form.groups)
        if (group.tab)
            sections.push_back({group.title, sections.empty() ? 0 : group.line, group.line + 1});
    if (sections.empty())
        return {{"", 0, lines_height(form) / measure::step}};
    const auto reach = [&](int line) {
        int& end = sections[section_at(sections, line)].end;
        end = std::max(end, line + 1);
    };
    for (const FormField& field : form.fields)
        reach(field.line);
    for (const FormGroup& group : form.groups)
        reach(group.line);
    return sections;
}

std::size_t section_at(const std::vector<Section>& sections, int line)
{
    // The last match wins, so the sections must ascend by first line. Without a match the answer
    // is 0, which is no valid index into an empty list.
    std::size_t found = 0;
    for (std::size_t i = 0; i < sections.size(); ++i)
        if (sections[i].first <= line)
            found = i;
    return found;
}

const FormGroup* group_over(const Form& form, const FormField& field)
{
    const FormGroup* nearest = nullptr;
    for (const FormGroup& group : form.groups) {
        const bool above = group.line <= field.line && group.column <= field.column
            && field.column < group.column + group.columns;
        // On the same line the later group wins.
        if (above && (!nearest || group.line >= nearest->line))
            nearest = &group;
    }
    return nearest;
}

Size form_size(const Form& form)
{
    // Row 0 is enough for the width, as further rows only move down.
    int right = 0;
    for (std::size_t i = 0; i < form.fields.size(); ++i)
        right = std::max(right, field_reach(text_place(form, i, 0)).right);
    for (const FormGroup& group : form.groups)
        right = std::max(right, group_place(group).right);
    int lines = 0;
    for (const Section& section : sections_of(form))
        lines = std::max(lines, section.end - section.first);
    if (form.rows > form.visible_rows)
        right += measure::scroll_bar;
    return {right, head_height(form) + line_top(lines)};
}

}
