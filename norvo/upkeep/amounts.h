// Amounts of a list, in euro.
#pragma once

#include "records/DBMG.h"
#include "rules/money.h"

namespace norvo {

// Goes by type and length alone, so any field stored like the sale price counts.
inline bool is_price(const Field& field)
{
    return field.type == DBMG::sale_price.type && field.length == DBMG::sale_price.length;
}

inline bool is_zero(const rules::LireEuro& amount)
{
    return amount.euro.sign() == 0;
}

// Compares the euro only; other parts of the amounts may differ.
inline bool is_same(const rules::LireEuro& one, const rules::LireEuro& other)
{
    return one.euro.compare(other.euro) == 0;
}

}
