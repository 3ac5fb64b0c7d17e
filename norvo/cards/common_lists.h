// The lists that forms offer of the company's own tables: companies, warehouses, registers, document types.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace norvo {

// An entry of any list, also of a fixed one, by its place from 1; empty where there is none.
std::string list_entry(Code list, std::int32_t place);

void update_cmmn_lists();
// After a card was saved or deleted: forms offer some tables as lists, and the session keeps the company's
// record.
void table_changed(Code table);
// Forms keep a document type as its place in such a list, from 1. Below 0: the list has no such code.
std::int32_t from_code2tdref(Code list, std::string_view code);
std::string from_tdref2code(Code list, std::int32_t place);  // two blanks where there is none

}
