/*
 * Answers whether a clock time or an interval has come since a moment that the caller keeps and
 * passes in again. Both checks read their settings through time_of, where 0 means malformed as
 * well as midnight. The question about two times moves that moment on at each call, the cyclic one
 * only when it answers true.
 */
#include "norvo/exchange/scheduled_times.h"

#include "kt4/base/text.h"
#include "norvo/session/clock.h"

#include <algorithm>
#include <utility>

namespace norvo {

Milliseconds time_of(std::string_view hhmm)
{
    if (hhmm.size() != 4 || !std::ranges::all_of(hhmm, is_digit))
        return 0;
    const auto number = [&](std::size_t at) { return (hhmm[at] - '0') * 10 + hhmm[at + 1] - '0'; };
    return number(0) < 24 && number(2) < 60 ? Kt2ToTime(number(0), number(2), 0) : 0;
}

// The moment itself belongs to the later question.
static bool has_passed(Milliseconds time, const Kt2DateTime& from, const Kt2DateTime& to)
{
    if (from.day == to.day)
        return from.time < time && time <= to.time;
    // Over one midnight, asked at 23:00 and again at 01:00, 2330 passes by the first test and 0030
    // by the second.
    return to.day > from.day && (from.time < time || time <= to.time || to.day - from.day > 1);
}

bool check_ftp_ora(std::string_view first, std::string_view second, Kt2DateTime& last_question)
{
    const Kt2DateTime from = std::exchange(last_question, moment_now());
    const Milliseconds times[] = {time_of(first), time_of(second)};
    if (times[0] == 0 || times[1] == 0)
        return from.day != last_question.day;
    return std::ranges::any_of(
        times, [&](Milliseconds time) { return has_passed(time, from, last_question); });
}

bool check_ftp_ora_cyclic(std::string_view interval, Kt2DateTime& last_run)
{
    constexpr Milliseconds whole_day = 24 * 60 * 60 * 1000;
    const Milliseconds pause = time_of(interval);
    const Kt2DateTime moment = moment_now();
    if (pause == 0)
        return false;
    Kt2DateTime next {last_run.day, last_run.time + pause};
    // What runs over midnight is dropped: 0100 after a run at 23:30 falls due at 01:00, not at
    // 00:30.
    if (next.time >= whole_day)
        next = {static_cast<DayNumber>(last_run.day + 1), pause};
    const bool is_due = moment.day != next.day ? moment.day > next.day : moment.time >= next.time;
    if (is_due)
        last_run = moment;
    return is_due;
}

}
