// The files that leave the firm: electronic invoices and bank files.
#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area exchange_area();

}
