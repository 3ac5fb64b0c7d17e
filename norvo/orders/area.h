// Customer and purchase orders, with their jobs and prints.
#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area orders_area();

}
