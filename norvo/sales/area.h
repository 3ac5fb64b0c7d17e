// Sales documents, quotes and price lists, with their jobs and prints.
#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area sales_area();

}
