// The price tags for the shop window: one for each article that names a format for them.
#pragma once

#include "records/DBRM.h"

#include <span>

namespace norvo {

void print_shop_window_labels(std::span<const Record<DBRM::Stored>> rows);

}
