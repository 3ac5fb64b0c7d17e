// The number that a new card shows before the database gives it one.
#pragma once

#include "norvo/session/fresh_status.h"

namespace norvo {

// Nothing is locked or written: another user may take it first.
inline std::int32_t next_card_number(const TypedField<SYST::Stored, std::int32_t>& counter)
{
    return fresh_status()[counter] + 1;
}

}
