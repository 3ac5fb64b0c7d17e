// What calculations know of the open company, from the session's copies of its records.
#include "database/company_settings.h"
#include "database/network/codes.h"
#include "norvo/session/company_data.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"

namespace norvo {

static bool read_record(Code archive, std::string_view code, RecordBytes record)
{
    if (!code.empty())
        return ZRTGetRecordFromKey(archive, 1, key_bytes(code), record).ok();
    const ConstBytes copy = archive == id("SYST") ? ConstBytes(zrt_udp.status)
        : archive == id("TBUT")                   ? ConstBytes(zrt_udp.company_record)
                                                  : ConstBytes(zrt_udp.fixed_codes);
    std::ranges::copy(copy, record.begin());
    return true;
}

static rules::Settings present_settings()
{
    rules::Settings settings = database::company_settings(read_record);
    settings.works_on_previous_year = zrt_udp.previous_year;
    return settings;
}

void set_calculation_settings()
{
    xx_do_local_set(present_settings());
}

Result follow_company_records()
{
    const Result read = read_company_records();
    set_calculation_settings();
    if (read != database::code::connection_lost)  // what can't be read won't be better in a moment
        note_settings_followed();
    return read;
}

}
