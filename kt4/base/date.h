// Dates are day numbers from 1 March 1900 on (0 also says that there is none), times are milliseconds since
// midnight.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <ctime>
#include <string>
#include <string_view>

using DayNumber = std::uint16_t;
using Milliseconds = std::uint32_t;

inline constexpr Milliseconds no_time = 0xFFFFFFFF;

// ---- Today. Programs ask the installed clock, so that a test can choose the day.

struct DateRecord {
    std::int16_t year = 0;
    std::int16_t month = 0;
    std::int16_t day = 0;
    std::int16_t hour = 0;
    std::int16_t minute = 0;
    std::int16_t second = 0;
    std::int16_t weekday = 0;  // 0 is Sunday
};

using Clock = DateRecord (*)();
// Null brings the system's clock back.
void install_clock(Clock clock);
DayNumber today();

// ---- Plain calculations, for any thread

struct CalendarDate {
    int year = 0;
    int month = 0;
    int day = 0;
    bool operator==(const CalendarDate&) const = default;
};

// Takes the year as written; 31 February runs on into March. Dates before March 1900 are negative.
std::int32_t day_number(int year, int month, int day);
CalendarDate calendar_date(DayNumber day);

// What the years 0 to 99 mean. Around now: up to 31 they are 20xx, from 2031 on up to ten years ahead.
enum class ShortYears { in_1900s, around_now };
int full_year(int two_digits);

int DaysInMonth(int month, int year);
DayNumber EndOfMonth(DayNumber day);
// The year as the program counts fiscal years: 99, 100 for 2000, then 1 for 2001.
int DateToYear(DayNumber day);
int Kt2DayOfWeek(DayNumber day);  // 0 is Sunday
std::uint16_t Kt2DaysElapsed(DayNumber a, DayNumber b);
DayNumber Kt2DMYToDate(int day, int month, int year, ShortYears years);
DayNumber Kt2ToDate(int year, int month, int day);
Milliseconds Kt2ToTime(int hours, int minutes, int seconds);
std::uint32_t Kt2SecondsInDay(Milliseconds time);

struct Kt2DateTime {
    DayNumber day = 0;
    Milliseconds time = 0;
};

// From b to a.
std::int32_t Kt2SecondsElapsed(const Kt2DateTime& a, const Kt2DateTime& b);
// Seconds since 1904, as files keep them. A day they can't hold gives the nearest one and outside_range.
Result Kt2DateTimeToDiskFormat(const Kt2DateTime& value, std::uint32_t& seconds);
Result Kt2DateTimeFromDiskFormat(std::uint32_t seconds, Kt2DateTime& value);
// Between the system's universal time and the calendar of its time zone.
Kt2DateTime Kt2LocalOSToDateTime(std::time_t system);
std::time_t Kt2DateTimeToLocalOS(const Kt2DateTime& value);

// ---- The date record: the last date read, split or parsed. Main thread only.

extern DateRecord dtr;

// The day number of the record's date. Years from 1900 on count as written when short years are around now.
DayNumber ToJulian(ShortYears years = ShortYears::around_now);
DateRecord& FromJulian(DayNumber day);
void FromKt2Time(Milliseconds time);
DayNumber KtdGetSysDate();
// Reads the clock into the record, and into `now` unless that is null.
void Kt2TimeNow(Kt2DateTime* now);
DayNumber Kt2DateFromTimeNow();
Milliseconds Kt2TimeFromTimeNow();

// ---- Texts

namespace date_form {
inline constexpr int seconds = 1;
inline constexpr int separators = 4;
inline constexpr int closing_zero = 8;
inline constexpr int full_year = 0x10;
}

// Writes two digits and answers the place after them.
char* TwoDigits(int n, char* out);
// ddmmyy or hhmm, with what the flags add; they answer the length.
int Kt2DateToString(DayNumber day, char* out, int flags);
int Kt2TimeToString(Milliseconds time, char* out, int flags);
std::string date_text(DayNumber day, int flags);
std::string time_text(Milliseconds time, int flags);
// The record's date as ddmmyy, without closing zero, and back.
void KtdDateToString(char* out);
void KtdStringToDate(const char* text);

// Reads ddmmyy, ddmmyyy (the year from 900) or ddmmyyyy into the date record, and into `day` unless that is
// null. All zeros are no date. A bad_argument leaves both as they were.
Result Kt2StringToDate(std::string_view text, ShortYears years, DayNumber* day);
// Reads hhmm or hhmmss; the second also with separators.
Result Kt2StringToTime(std::string_view text, Milliseconds* time);
Result ConvString2Time(std::string_view text, Milliseconds* time);
