// A person may have chosen another archive than the one that his file lists.
#pragma once

#include "norvo/session/session.h"

#include <string_view>

namespace norvo {

// The one that he may import whose fields the titles of the first line fit, and much better than those of the
// chosen one. Null: there is none, or nobody can tell.
const archinfo* listed_archive(const archinfo& chosen, std::string_view titles);

// No list with a line a card can bring its cards.
bool comes_with_rows_alone(const archinfo& archive);

}
