/*
 * Converts between day numbers, calendar dates, clock readings, file seconds and texts. day_number
 * and calendar_date hold the calendar arithmetic that the other conversions build on. Several
 * functions share the record dtr: Kt2TimeNow, FromJulian and the readers of date texts fill it,
 * while ToJulian, Kt2TimeFromTimeNow and KtdDateToString use what was left there last. today and
 * full_year ask the installed clock directly and leave the record alone.
 */
#include "kt4/base/date.h"

#include "kt4/base/locale.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <atomic>
#include <limits>

DateRecord dtr;

namespace {

constexpr std::int64_t seconds_a_day = 86'400;
// 1 January 1904: three years from March to February have 1095 days, and January begins 306 days
// into the fourth.
constexpr DayNumber disk_epoch = 1401;

DateRecord split(std::time_t system)
{
    std::tm local {};
    localtime_r(&system, &local);
    const auto narrow = [](int value) { return static_cast<std::int16_t>(value); };
    // The system may report second 60 in a leap second; 59 keeps the time within its minute.
    return {narrow(local.tm_year + 1900), narrow(local.tm_mon + 1), narrow(local.tm_mday),
        narrow(local.tm_hour), narrow(local.tm_min), narrow(std::min(local.tm_sec, 59)),
        narrow(local.tm_wday)};
}

DateRecord system_clock()
{
    return split(std::time(nullptr));
}

std::atomic<Clock> clock_in_use {system_clock};

DayNumber day_of(const DateRecord& date)
{
    return static_cast<DayNumber>(day_number(date.year, date.month, date.day));
}

Milliseconds time_of(const DateRecord& date)
{
    return Kt2ToTime(date.hour, date.minute, date.second);
}

// Leaves hour, minute, second and weekday as they were, so the weekday may belong to an earlier
// date.
void put_in_record(const CalendarDate& date)
{
    dtr.year = static_cast<std::int16_t>(date.year);
    dtr.month = static_cast<std::int16_t>(date.month);
    dtr.day = static_cast<std::int16_t>(date.day);
}

// Blanks count as zeros; a negative answer is a character that is neither.
int read_number(std::string_view digits)
{
    int value = 0;
    for (const char c : digits) {
        if (!is_digit(c) && c != ' ')
            return -1;
        // A blank keeps its place as a digit: a blank and 5 make 5, but 5 and a blank make 50.
        value = value * 10 + (c == ' ' ? 0 : c - '0');
    }
    return value;
}

}

void install_clock(Clock clock)
{
    clock_in_use = clock ? clock : system_clock;
}

DayNumber today()
{
    return day_of(clock_in_use.load()());
}

std::int32_t day_number(int year, int month, int day)
{
    // January and February count as the end of the year before, so that the leap day comes last.
    // Four such years have 1461 days, and five months from March on have 153. For 1 January 1901
    // the year part is 0 and the month part (1836 + 153 - 457) / 5 = 306.
    const int early = month <= 2;
    return ((year - 1900 - early) * 1461) / 4 + (early * 1836 + month * 153 - 457) / 5 + day - 1;
}

CalendarDate calendar_date(DayNumber day)
{
    // Undoes day_number in quarter days. Day 306 gives 1227 quarters, year 0 and in_year 1535;
    // 1532 / 153 is month 10 counted from March as 0, which is January of the next year, and 1532
    // % 153 / 5 + 1 is day 1.
    const int quarters = 4 * day + 3;
    const int year = quarters / 1461;
    const int in_year = (quarters - 1461 * year) / 4 * 5 + 5;
    const int month = (in_year - 3) / 153;
    const bool next_year = month > 9;
    return {1900 + year + next_year, next_year ? month - 9 : month + 3, (in_year - 3) % 153 / 5 + 1};
}

int full_year(int two_digits)
{
    const int now = clock_in_use.load()().year;
    // The last of the hundred years that two digits can mean. With 2031, 31 is 2031 and 32 is
    // 1932; once the clock says 2031, the last is 2041.
    const int last = now <= 2030 ? 2031 : now + 10;
    return last - (last - two_digits) % 100;
}

int DaysInMonth(int month, int year)
{
    constexpr int days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    if (month < 1 || month > 12)
        return 0;
    // Every fourth year is a leap year from March 1900 up to the last day number in 2079, 2000
    // included.
    return days[month - 1] + (month == 2 && year % 4 == 0);
}

DayNumber EndOfMonth(DayNumber day)
{
    const CalendarDate date = calendar_date(day);
    return static_cast<DayNumber>(day + DaysInMonth(date.month, date.year) - date.day);
}

int DateToYear(DayNumber day)
{
    const int year = calendar_date(day).year;
    return year <= 2000 ? year - 1900 : year - 2000;
}

int Kt2DayOfWeek(DayNumber day)
{
    // Day 0, 1 March 1900, was a Thursday.
    return (day + 4) % 7;
}

// The answer has no sign, so a must not be the earlier day: 10 and 12 give 65534.
std::uint16_t Kt2DaysElapsed(DayNumber a, DayNumber b)
{
    return static_cast<std::uint16_t>(a - b);
}

DayNumber Kt2DMYToDate(int day, int month, int year, ShortYears years)
{
    // Only the last two digits count; 85 and 1985 are the same year here.
    const int digits = year % 100;
    const int full = years == ShortYears::around_now ? full_year(digits) : 1900 + digits;
    return static_cast<DayNumber>(day_number(full, month, day));
}

static int year_meant(int year, ShortYears years)
{
    if (years == ShortYears::around_now && year >= 1900)
        return year;
    // Years counted from 1900, such as 103 for 2003, whatever short years mean.
    if (year >= 100 && year <= 199)
        return 1900 + year;
    return years == ShortYears::around_now ? full_year(year % 100) : 1900 + year % 100;
}

static DayNumber to_day(int year, int month, int day, ShortYears years)
{
    // Without this, an empty date with years around now would become 30 November 1999.
    if (year == 0 && month == 0 && day == 0)
        return 0;
    return static_cast<DayNumber>(day_number(year_meant(year, years), month, day));
}

DayNumber Kt2ToDate(int year, int month, int day)
{
    return to_day(year, month, day, ShortYears::around_now);
}

Milliseconds Kt2ToTime(int hours, int minutes, int seconds)
{
    return (hours * 3600 + minutes * 60 + seconds) * 1000;
}

std::uint32_t Kt2SecondsInDay(Milliseconds time)
{
    return time / 1000;
}

std::int32_t Kt2SecondsElapsed(const Kt2DateTime& a, const Kt2DateTime& b)
{
    const std::int64_t days = a.day - b.day;
    // Needs 64 bits, as the whole range of days has more than five thousand million seconds. They
    // also keep the unsigned times from wrapping when a has the smaller one. The answer itself has
    // room for about 68 years either way.
    return static_cast<std::int32_t>(days * seconds_a_day + a.time / 1000 - b.time / 1000);
}

Result Kt2DateTimeToDiskFormat(const Kt2DateTime& value, std::uint32_t& seconds)
{
    constexpr std::int64_t last = std::numeric_limits<std::uint32_t>::max();
    const std::int64_t exact = (value.day - disk_epoch) * seconds_a_day + value.time / 1000;
    // The nearest value is stored even when the answer is outside_range: day 1400 gives 0, and a
    // time too late, from 6 February 2040 on, gives the largest number.
    seconds = static_cast<std::uint32_t>(std::clamp<std::int64_t>(exact, 0, last));
    return seconds == exact ? 0 : outside_range;
}

Result Kt2DateTimeFromDiskFormat(std::uint32_t seconds, Kt2DateTime& value)
{
    value.day = static_cast<DayNumber>(seconds / seconds_a_day + disk_epoch);
    value.time = seconds % seconds_a_day * 1000;
    return 0;
}

Kt2DateTime Kt2LocalOSToDateTime(std::time_t system)
{
    const DateRecord date = split(system);
    return {day_of(date), time_of(date)};
}

std::time_t Kt2DateTimeToLocalOS(const Kt2DateTime& value)
{
    const CalendarDate date = calendar_date(value.day);
    const auto seconds = static_cast<int>(value.time / 1000);
    std::tm local {};
    local.tm_year = date.year - 1900;
    local.tm_mon = date.month - 1;
    local.tm_mday = date.day;
    // So many seconds after midnight would be another hour on the days when the clocks change.
    local.tm_hour = seconds / 3600;
    local.tm_min = seconds / 60 % 60;
    local.tm_sec = seconds % 60;
    // Leaves it to mktime to find out whether summer time holds then.
    local.tm_isdst = -1;
    return std::mktime(&local);
}

DayNumber ToJulian(ShortYears years)
{
    return to_day(dtr.year, dtr.month, dtr.day, years);
}

// Answers the shared record itself, so the next call that fills it also changes what the caller
// refers to.
DateRecord& FromJulian(DayNumber day)
{
    put_in_record(calendar_date(day));
    return dtr;
}

void FromKt2Time(Milliseconds time)
{
    const Milliseconds seconds = time / 1000;
    dtr.hour = static_cast<std::int16_t>(seconds / 3600);
    dtr.minute = static_cast<std::int16_t>(seconds / 60 % 60);
    dtr.second = static_cast<std::int16_t>(seconds % 60);
}

DayNumber KtdGetSysDate()
{
    Kt2TimeNow(nullptr);
    return Kt2DateFromTimeNow();
}

void Kt2TimeNow(Kt2DateTime* now)
{
    dtr = clock_in_use.load()();
    if (now)
        *now = {day_of(dtr), time_of(dtr)};
}

// Like Kt2TimeFromTimeNow, uses the reading that Kt2TimeNow left, so that date and time belong to
// one moment even around midnight. Whatever fills the record in between changes the answer.
DayNumber Kt2DateFromTimeNow()
{
    return ToJulian();
}
Milliseconds Kt2TimeFromTimeNow()
{
    return time_of(dtr);
}

// Shows the last two digits of a longer number, 85 for 1985, and writes no closing zero.
char* TwoDigits(int n, char* out)
{
    *out++ = static_cast<char>('0' + n / 10 % 10);
    *out++ = static_cast<char>('0' + n % 10);
    return out;
}

static void append_two_digits(std::string& text, int n)
{
    char digits[2];
    text.append(digits, TwoDigits(n, digits));
}

static std::string shown(const CalendarDate& date, int flags)
{
    const std::string separator(flags & date_form::separators ? 1 : 0, date_separator());
    std::string text;
    append_two_digits(text, date.day);
    text += separator;
    append_two_digits(text, date.month);
    text += separator;
    if (flags & date_form::full_year)
        append_two_digits(text, date.year / 100);
    append_two_digits(text, date.year);
    return text;
}

// A full date with separators takes 10 bytes, and 11 with the closing zero, which the answer
// doesn't count.
static int write_text(std::string_view text, char* out, int flags)
{
    text.copy(out, text.size());
    if (flags & date_form::closing_zero)
        out[text.size()] = 0;
    return static_cast<int>(text.size());
}

// Writes day 0 as 1 March 1900, where date_text gives an empty text.
int Kt2DateToString(DayNumber day, char* out, int flags)
{
    return write_text(shown(calendar_date(day), flags), out, flags);
}

int Kt2TimeToString(Milliseconds time, char* out, int flags)
{
    return write_text(time_text(time, flags), out, flags);
}

// Empty where there is none.
std::string date_text(DayNumber day, int flags)
{
    return day == 0 ? std::string() : shown(calendar_date(day), flags);
}

std::string time_text(Milliseconds time, int flags)
{
    if (time == no_time)
        return {};
    const int seconds = static_cast<int>(time / 1000);
    const std::string separator(flags & date_form::separators ? 1 : 0, time_separator());
    std::string text;
    append_two_digits(text, seconds / 3600);
    text += separator;
    append_two_digits(text, seconds / 60 % 60);
    if (flags & date_form::seconds) {
        text += separator;
        append_two_digits(text, seconds % 60);
    }
    return text;
}

void KtdDateToString(char* out)
{
    // The innermost call runs first and each hands on the place after its digits: day, month,
    // year.
    TwoDigits(dtr.year, TwoDigits(dtr.month, TwoDigits(dtr.day, out)));
}

// Needs six characters to read. A pair with anything but digits and blanks counts as 0 instead of
// failing.
void KtdStringToDate(const char* text)
{
    const auto two = [&](int place) { return std::max(0, read_number({text + place, 2})); };
    dtr.day = static_cast<std::int16_t>(two(0));
    dtr.month = static_cast<std::int16_t>(two(2));
    dtr.year = static_cast<std::int16_t>(full_year(two(4)));
}

// The full year of the digits after day and month, or a negative number.
static int read_year(std::string_view digits, ShortYears years)
{
    const int typed = read_number(digits);
    if (typed < 0)
        return -1;
    switch (digits.size()) {
    case 2:
        return years == ShortYears::around_now ? full_year(typed) : 1900 + typed;
    case 3:
        // Three digits lack the leading 1: 985 is 1985.
        return typed < 900 ? -1 : 1000 + typed;
    default:
        return typed < 1900 ? -1 : typed;
    }
}

Result Kt2StringToDate(std::string_view text, ShortYears years, DayNumber* day)
{
    if (text.size() < 6 || text.size() > 8)
        return bad_argument;
    DayNumber number = 0;
    CalendarDate date;
    // A text of zeros and blanks keeps the empty date, which puts zeros into the record and gives
    // day number 0.
    if (text.find_first_not_of("0 ") != text.npos) {
        date = {
            read_year(text.substr(4), years), read_number(text.substr(2, 2)), read_number(text.substr(0, 2))};
        // The day is only held to 31. 31 February 2023 passes and gives the number of 3 March,
        // while the record keeps day 31 and month 2.
        if (date.year < 0 || date.month < 1 || date.month > 12 || date.day < 1 || date.day > 31)
            return bad_argument;
        const std::int32_t exact = day_number(date.year, date.month, date.day);
        // A number after 65535, which is 4 August 2079, would wrap into a wrong date.
        if (exact < 0 || exact > std::numeric_limits<DayNumber>::max())
            return bad_argument;
        number = static_cast<DayNumber>(exact);
    }
    put_in_record(date);
    if (day)
        *day = number;
    return 0;
}

Result Kt2StringToTime(std::string_view text, Milliseconds* time)
{
    // Blanks are refused here, unlike in dates.
    if ((text.size() != 4 && text.size() != 6) || !std::all_of(text.begin(), text.end(), is_digit))
        return bad_argument;
    const int seconds = text.size() == 6 ? read_number(text.substr(4)) : 0;
    if (time)
        *time = Kt2ToTime(read_number(text.substr(0, 2)), read_number(text.substr(2, 2)), seconds);
    return 0;
}

Result ConvString2Time(std::string_view text, Milliseconds* time)
{
    std::string digits(text);
    // The later separator goes first, so that the earlier one is still at place 2: 12:34:56
    // becomes 12:3456, then 123456.
    if (text.size() == 8 && text[2] == text[5])
        digits.erase(5, 1).erase(2, 1);
    else if (text.size() == 5 && !is_digit(text[2]))
        digits.erase(2, 1);
    return Kt2StringToTime(digits, time);
}
