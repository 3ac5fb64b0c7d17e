// The dialog that asks where a file shall go, for a person who isn't waited for without end.
#pragma once

#include "kt4/platform/desktop.h"

#include <functional>

namespace platform {

// As soon as it `is_over` the dialog closes by itself, and counts as cancelled.
std::optional<std::string> ask_save_file(std::string_view title, const FileFilter& filter,
    std::string_view start, const std::function<bool()>& is_over);

}
