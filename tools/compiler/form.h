// A form's record: which fields lie where, and what code expects of that.
#pragma once

#include "tools/compiler/archive.h"

#include <vector>

namespace compiler {

std::vector<Field> form_fields(const FormSource& form);  // in the order of the record
std::vector<Kt2DataItem> form_items(const FormSource& form);
void check_expectations(const FormSource& form);

}
