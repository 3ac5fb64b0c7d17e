// What the stock is worth, by article and by category.
#pragma once

#include "panels/LIMG.h"

namespace norvo {

void list_valued_stock(const LIMG::Options& wanted);  // of the session's warehouse, at average and last cost
// Of all warehouses together: goods that move between them keep their cost.
void list_mag_lifo_fifo(const LIMG::Options& wanted);

}
