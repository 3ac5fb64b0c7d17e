// Articles, stock movements and lots, with their jobs and prints.
#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area warehouse_area();

}
