// The firm's tables, its users and their rights.
#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area tables_area();

}
