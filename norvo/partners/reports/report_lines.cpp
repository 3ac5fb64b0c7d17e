/*
 * Gathers a report's records in memory, each closed by CR and LF, and hands them to the file in
 * one piece; month_before, as_counted and VatRates are small helpers that the reports share.
 */
#include "norvo/partners/reports/report_lines.h"

#include "common/partners.h"
#include "database/records.h"
#include "kt4/files/path.h"
#include "norvo/session/session.h"
#include "records/TBAI.h"
#include "rules/settings.h"

namespace norvo {

void ReportLines::add(std::string_view record)
{
    all += record;
    all += "\r\n";
    ++records;
}

void ReportLines::add(const fixed::Line& line, std::string_view about)
{
    if (line.is_sound())
        add(line.text());
    else
        leave_out(std::string(about));
}

void ReportLines::put_into(OutFile& file, SentFile& sent) const
{
    file.write(all);
    sent.path = file.path();
    sent.said = MGetString(text_id::EDGE, {FAGetFileName(file.path())});
    sent.left_out = without;
}

Range<DayNumber> month_before(DayNumber day)
{
    const CalendarDate date = calendar_date(day);
    // January goes back to December of the year before; the range ends with that month's last day.
    const DayNumber first
        = date.month == 1 ? Kt2ToDate(date.year - 1, 12, 1) : Kt2ToDate(date.year, date.month - 1, 1);
    return {first, EndOfMonth(first)};
}

rules::Dec as_counted(const rules::Dec& quantity)
{
    return quantity.at(rules::settings().quantity_decimals);
}

rules::Dec VatRates::operator[](const std::string& code)
{
    // try_emplace tells whether the code is new, so the table is read only at its first use.
    const auto [rate, is_new] = rates.try_emplace(code);
    if (is_new)
        rate->second = find_record(TBAI::by_code(code))[TBAI::rate];
    return rate->second;
}

}
