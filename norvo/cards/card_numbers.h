// The number that a new card shows before the database gives it one.
#pragma once

#include "database/client.h"
#include "norvo/session/company_records.h"

namespace norvo {

// Nothing is locked or written: another user may take it first.
inline std::int32_t next_card_number(const TypedField<SYST::Stored, std::int32_t>& counter)
{
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the last copy serves for a proposal");
    return company_status()[counter] + 1;
}

}
