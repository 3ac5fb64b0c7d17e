// What can be read of an archive's file whose pages no longer lead to each other.
#pragma once

#include "kt4/base/error.h"
#include "kt4/files/file.h"

#include <string>

namespace database {

// Reads the damaged file, which is closed, page by page, and makes another one of the rows for take_apart
// alone: one whose sum is wrong stands there for each that is known to be lost. A table is missing when
// nothing says which of its rows are. Answers not_an_archive when there are no records.
Result save_rows(const std::string& damaged, const std::string& path, const CopyProgress& progress);

}
