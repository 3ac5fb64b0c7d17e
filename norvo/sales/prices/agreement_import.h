// The rows of framework agreements from a text file. After a first line that begins with ACQD, each line has
// an article's alternative code, a quantity, a purchase and a sale price in euro, with tabs between them.
#pragma once

#include "kt4/base/error.h"

#include <optional>
#include <string>
#include <string_view>

namespace norvo {

// Its contents; none when it was cancelled, or can't be read, or is of another kind, which has been told.
std::optional<std::string> choose_agreement_file();

// Both replace an agreement's rows by those of the file, and report what they couldn't take. They answer the
// record of the last agreement that was written, or 0. A run that is stopped writes nothing.
Result importa_accordo(std::string_view file, std::string_view agreement);
Result special_importa_accordo(std::string_view file);  // each line begins with the code of its agreement

}
