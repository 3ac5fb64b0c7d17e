// The company's status as others have left it.
#pragma once

#include "database/client.h"
#include "norvo/session/company_records.h"

namespace norvo {

// For proposals and what is shown: where it can't be read the last copy serves. Who writes reads it again.
inline RecordRef<SYST::Stored> fresh_status()
{
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the last copy serves");
    return company_status();
}

}
