// A purchase order for a supplier whose program reads EDI segments divided by semicolons.
#pragma once

#include "norvo/cards/card_files.h"

namespace norvo {
bool takes_csv_orders(stored::ConstPlace head);
Result check_csv_order(std::int32_t order, SentFile& sent);
}

// By the order's own number.
Result brek_esportazione_dbaq(std::int32_t order, norvo::SentFile& sent);
