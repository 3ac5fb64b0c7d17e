// An order that is fully evaded can go. Its movements and documents stay, and name it no longer.
#pragma once

#include "kt4/base/error.h"
#include "norvo/sales/goods_to_fetch.h"
#include "norvo/session/fingerprint.h"

#include <cstdint>

namespace norvo {

struct PrintedOrder {
    std::int32_t internal_number;
    Fingerprint content;
};

// All of it or nothing; refused while somebody changes it, once it is no longer what was printed, and while a
// draft delivers it, which may still be thrown away. A run has one `owing` for all its orders.
template <class Side> Result purge_order(const PrintedOrder& printed, DocumentsOwing& owing);

}
