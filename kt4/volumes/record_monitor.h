// How many reads of records run at this moment, for callers that read from several threads and say so.
#pragma once

#include <atomic>
#include <cstdint>

namespace volumes {
inline std::atomic<std::int32_t> reads_of_files = 0;
inline std::atomic<std::int32_t> reads_of_store = 0;
}

inline void DSInitializeNewGetRecord_monitor()
{
    volumes::reads_of_files = volumes::reads_of_store = 0;
}

// Around DBGetRecord.
inline void DBEnterNewGetRecord_monitor()
{
    ++volumes::reads_of_files;
}
inline void DBLeaveNewGetRecord_monitor()
{
    --volumes::reads_of_files;
}
inline std::int32_t DSReadDBGetRecord_monitor()
{
    return volumes::reads_of_files;
}

// Around DSGetRecord.
inline void DSEnterNewGetRecord_monitor()
{
    ++volumes::reads_of_store;
}
inline void DSLeaveNewGetRecord_monitor()
{
    --volumes::reads_of_store;
}
inline std::int32_t DSReadDSGetRecord_monitor()
{
    return volumes::reads_of_store;
}
