// What calculations know of the open company, from the session's copies of its records.
#include "database/company_settings.h"
#include "norvo/session/session.h"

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

void set_calculation_settings()
{
    rules::Settings settings = database::company_settings(read_record);
    settings.works_on_previous_year = zrt_udp.previous_year;
    xx_do_local_set(std::move(settings));
}

}
