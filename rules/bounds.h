// Amounts and quantities that stop at a bound.
#pragma once

#include "rules/decimal.h"

namespace rules {

inline Dec lesser(const Dec& one, const Dec& other)
{
    return one.compare(other) < 0 ? one : other;
}

inline Dec not_negative(const Dec& value)
{
    return value.sign() < 0 ? Dec() : value;
}

}
