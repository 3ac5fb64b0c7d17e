// Rows that were ordered below zero: goods that are to come back, or a rebate.
#pragma once

#include "rules/evasion.h"

namespace rules {

// What an order's row has evaded by so much of a movement or a document. Beside goods that leave, what comes
// back stands below zero; where a credit note or a load of its own brings it, above.
template <class Orders, class Quantity>
Quantity evading(RecordView<typename Orders::Row> ordered, const Quantity& taken)
{
    return ordered[Orders::ordered].sign() < 0 && taken.sign() > 0 ? -taken : taken;
}

}
