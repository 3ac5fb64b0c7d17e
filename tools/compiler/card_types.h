// Cards of several forms: tables over the rows, pages, a foot, and types that each have their own forms.
#pragma once

#include "tools/compiler/archive.h"

#include <string>

namespace compiler {

// A form of an archive's card. It may name other records, and the table before it.
FormSource read_card_form(
    const Node& at, std::string object, const Archive& archive, const std::string& sources);
// Without 'types:' all forms make one type.
void read_types(const Node& types, Archive& archive);

// The C++ tables of an archive's types, the last one named XXXX_types.
std::string types_source(const Archive& archive);

}
