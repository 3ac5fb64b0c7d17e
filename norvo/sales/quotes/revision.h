// The revisions of a quote: 01, 02, 02.01, 02.02 …
#pragma once

#include <string>
#include <string_view>

namespace norvo {

inline constexpr std::string_view first_revision = "01";

enum class RevisionStep { sub_level, next };

// Dashes alone where the new one would be longer than `length`.
std::string set_next_revision(std::string_view revision, RevisionStep step, std::size_t length);

}
