// The session's copies of the records that a company has once. Others may have changed the originals since:
// the ZRTUpdate_Local_ calls read them anew.
#pragma once

#include "norvo/session/session.h"
#include "records/CMMN.h"
#include "records/SYST.h"
#include "records/TBUT.h"
#include "records/TBXF.h"

namespace norvo {

inline RecordRef<CMMN::Stored> common_data()
{
    return RecordRef<CMMN::Stored>(zrt_udp.common);
}

inline RecordRef<SYST::Stored> company_status()
{
    return RecordRef<SYST::Stored>(zrt_udp.status);
}

inline RecordRef<TBXF::Stored> fixed_codes()
{
    return RecordRef<TBXF::Stored>(zrt_udp.fixed_codes);
}

inline RecordRef<TBUT::Stored> company_record()
{
    return RecordRef<TBUT::Stored>(zrt_udp.company_record);
}

}
