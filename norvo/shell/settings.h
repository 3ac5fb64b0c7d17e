// What Norvo remembers between runs: its configuration, the lists' columns, the places of windows, and a few
// texts like the archive opened last. All lie in one file.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/error.h"

#include "norvo/session/preferences.h"

#include <string>
#include <string_view>

namespace norvo {

void restore_settings();  // once, at the start; what is missing or damaged begins anew
void save_settings();
Result keep_configuration();
void use_fixed_font();  // that the person chose for his own layouts
void keep_columns();    // as the lists of the open company show them

// Texts by their keys; a missing one is empty. They are kept at once.
namespace kept_text {
inline constexpr Code desk_place = id("desk");  // of the main window
inline constexpr Code last_archive = id("last");
inline constexpr Code last_user = id("user");
inline constexpr Code late_backup = id("late");  // the archive and the day on which it was told
inline constexpr Code office = id("offi");       // anything: the archive is a colleague's, on another machine
}
void put_ctring_from_prefs(Code key, std::string_view text);

}
