// Places a form's fields: labels stand aligned at the left, fields beside them, groups fill two columns.
#pragma once

#include "kt4/forms/definitions.h"
#include "tools/compiler/form.h"

namespace compiler {

enum class Columns { one, two };

struct PlacedForm {
    forms::Form form;
    int labels = 0;       // cells before the fields of the first column
    Size size;            // in pixels, of all its fields
    int page_height = 0;  // of the tallest page, or of the whole when it has none
};

// In one column the labels take the room of the widest, and `labels` cells at least.
PlacedForm place_form(const FormSource& source, Columns columns, int labels = 0);
// Two columns share a wider window evenly.
void spread_columns(PlacedForm& placed, int width);
int label_cells(std::string_view title);

forms::FormField form_field(const Field& field);                // all but its place
void fill_record(const FormSource& source, forms::Form& form);  // once its fields are placed

}
