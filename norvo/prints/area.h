// What all prints share in the menus.
#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area prints_area();

}
