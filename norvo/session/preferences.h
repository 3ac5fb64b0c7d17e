// The one file in which Norvo remembers things between runs.
#pragma once

#include "kt4/files/store.h"

#include <functional>
#include <string>
#include <vector>

namespace norvo {

inline constexpr const char* preferences_name = "Norvo_Sa.vprf";

std::string
preferences_path();  // of the one in use: beside the companies for everybody, else the person's own
Result open_preferences(SRResFile& file);
Result change_preferences(const std::function<Result(SRResFile&)>& change);  // opens it for one change

std::vector<std::byte> read_preference(Code type, std::int32_t number);  // empty when there is none
Result write_preference(Code type, std::int32_t number, std::span<const std::byte> bytes);

std::string get_ctring_from_prefs(Code key);  // empty when there is none
Result keep_text_in_prefs(Code key, std::string_view text);

}
