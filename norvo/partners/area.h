#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area partners_area();

}
