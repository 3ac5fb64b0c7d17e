// The settings of the program and of the company, and the new year.
#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area upkeep_area();

}
