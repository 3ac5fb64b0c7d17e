// The typed names that code has for what the sources describe: fields, bits, keys, refusals, entries of
// lists. See rules/record.h.
#pragma once

#include "tools/compiler/archive.h"

#include <span>
#include <string>

namespace compiler {

std::string fields_header(const Archive& archive);    // records/XXXX.h
std::string names_header(const Node& common_source);  // common/FILE.h
// The fields that the form has and the archive hasn't, at their places in its record.
std::string form_declarations(const FormSource& form, const Archive& archive);

// For any other record, such as a band or a panel's options: `struct Stored` and its fields, to stand in a
// namespace of their own.
std::string record_declarations(Code code, int length, std::span<const Field> fields);

std::string code_literal(Code code);
std::string field_literal(const Field& field);  // the initialiser of a ::Field

}
