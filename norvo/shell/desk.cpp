#include "norvo/shell/desk.h"

#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "kt4/platform/desktop.h"
#include "norvo/session/session.h"
#include "records/TBPU.h"
#include "records/TBUT.h"

namespace norvo {

static std::string field_text(const Field& field, std::span<const std::byte> record)
{
    const auto bytes = field.in(record);
    return to_utf8(trim({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
}

void show_company_on_desk()
{
    if (!company_is_open()) {
        platform::set_desk_status({});
        return;
    }
    const std::span<const std::byte> company = zrt_udp.company_record;
    std::string name = field_text(TBUT::UTDE, company);
    if (name.empty())
        name = zrt_udp.archive_name;
    const auto year_end
        = load_little<DayNumber>((zrt_udp.previous_year ? TBUT::UTFP : TBUT::UTFC).in(company).data());
    const std::string year
        = year_end ? "  ·  Esercizio " + std::to_string(calendar_date(year_end).year) : std::string();
    platform::set_desk_status(name + year + "  ·  " + field_text(TBPU::PUUT, zrt_udp.user));
}

}
