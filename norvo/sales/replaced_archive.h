// Who takes back an older copy loses what was issued since, and the customers have its numbers. The archive
// whose place the copy has taken lies beside it, and still knows them.
#pragma once

#include "norvo/sales/document.h"

#include <string>
#include <vector>

namespace norvo {

inline constexpr const char* replaced_mark = "-sostituito";  // behind the name of the archive

// What it has issued and the copy hasn't, in words, in the order in which it was written. Neither may be
// open.
std::vector<std::string> issued_since_copy(const std::string& copy, const std::string& replaced);

// Those of the open company with this number.
std::vector<Record<DBDF::Stored>> issued_in_replaced(std::int32_t number);

}
