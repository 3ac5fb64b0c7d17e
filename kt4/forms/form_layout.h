// Where the fields, titles and sections of a form lie, counted from the form's own corner.
//
// The column of a label or field is that of its first letter; the field's box begins measure::field_margin
// before it. A form of rows has a header: there each label stands over its field, and the rows follow below.
#pragma once

#include "kt4/forms/definitions.h"

#include <string>
#include <vector>

namespace forms {

// The room that shows the whole form, or its highest section when that is less: jump bar and header included.
Size form_size(const Form& form);

bool has_tabs(const Form& form);
int head_height(const Form& form);   // the jump bar or the header of rows; it stays when the form scrolls
int lines_height(const Form& form);  // everything below the head
int lines_of_row(const Form& form);

// Below the head; `row` counts the visible rows from 0.
Rect text_place(const Form& form, std::size_t field, int row);
Rect group_place(const FormGroup& group);
int line_top(int line);

const FormGroup* group_over(const Form& form, const FormField& field);  // a title or a section; none: null

// The sections of the jump bar, each from its first line to the one after its last; without a bar the whole
// form is one.
struct Section {
    std::string title;
    int first = 0;
    int end = 0;
};
std::vector<Section> sections_of(const Form& form);
std::size_t section_at(const std::vector<Section>& sections, int line);

}
