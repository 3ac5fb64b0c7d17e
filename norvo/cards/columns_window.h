// The choice of the columns that an archive's list shows.
#pragma once

#include "norvo/session/session.h"

namespace norvo {

bool choose_columns(archinfo& archive);  // true: they were changed, and the open list shows them

}
