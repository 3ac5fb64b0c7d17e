/*
 * Checks day numbers, times in milliseconds, and the texts and system formats made from them. Day
 * 0 is 1 March 1900, but it is written as an empty date. Short years are read against a clock that
 * the tests install and remove again, and FromJulian and ToJulian hand a date on through the
 * shared dtr.
 */
#include "kt4/base/date.h"

#include <gtest/gtest.h>

#include <cstdlib>

static constexpr auto around_now = ShortYears::around_now;
static constexpr auto in_1900s = ShortYears::in_1900s;

TEST(Date, a_day_number_is_a_calendar_day)
{
    // weekday counts from Sunday as 0: 1 January 2017, a Sunday, is day 42675.
    const struct {
        CalendarDate date;
        int day;
        int weekday;
    } cases[] = {
        {{1900, 3, 1}, 0, 4},
        {{1904, 1, 1}, 1401, 5},
        {{2000, 1, 1}, 36465, 6},
        {{2000, 2, 29}, 36524, 2},
        {{2016, 12, 31}, 42674, 6},
        {{2017, 1, 1}, 42675, 0},
        {{2032, 2, 29}, 48212, 0},
        {{2079, 8, 4}, 65535, 5},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(day_number(c.date.year, c.date.month, c.date.day), c.day);
        EXPECT_EQ(calendar_date(static_cast<DayNumber>(c.day)), c.date) << c.day;
        EXPECT_EQ(Kt2DayOfWeek(static_cast<DayNumber>(c.day)), c.weekday) << c.day;
    }
    // The counter is an int because a 16-bit one would go from 65535 back to 0 and the loop would
    // not end.
    for (int day = 0; day <= 65535; ++day) {
        const CalendarDate date = calendar_date(static_cast<DayNumber>(day));
        ASSERT_EQ(day_number(date.year, date.month, date.day), day);
    }
    EXPECT_EQ(EndOfMonth(36500), 36524);
    EXPECT_EQ(DateToYear(36465), 100);
    EXPECT_EQ(DateToYear(42674), 16);
}

TEST(Date, full_years_count_as_written_and_short_ones_move_on_with_the_clock)
{
    // With a clock in 2026 the short years up to 31 belong to the 2000s, and with one in 2032
    // those up to 42, so the limit does not keep a fixed distance from the clock.
    install_clock([] { return DateRecord {2026, 12, 26}; });
    EXPECT_EQ(full_year(31), 2031);
    EXPECT_EQ(full_year(32), 1932);
    install_clock([] { return DateRecord {2032, 1, 1}; });
    EXPECT_EQ(full_year(42), 2042);
    EXPECT_EQ(full_year(43), 1943);
    EXPECT_EQ(calendar_date(today()), (CalendarDate {2032, 1, 1}));
    EXPECT_EQ(KtdGetSysDate(), today());
    install_clock(nullptr);

    // FromJulian fills dtr and ToJulian reads it, so the year changed in between counts. The same
    // dtr gives 2036 or 1936, depending on how short years are taken.
    FromJulian(42674);
    dtr.year = static_cast<std::int16_t>(dtr.year + 20);
    EXPECT_EQ(calendar_date(ToJulian()), (CalendarDate {2036, 12, 31}));
    EXPECT_EQ(calendar_date(Kt2ToDate(116, 12, 31)), (CalendarDate {2016, 12, 31}));
    EXPECT_EQ(calendar_date(ToJulian(in_1900s)), (CalendarDate {1936, 12, 31}));
    EXPECT_EQ(Kt2ToDate(0, 0, 0), 0);
}

TEST(Date, reads_typed_dates_and_refuses_the_others)
{
    // A month 13 or a day 0 is refused, but 31 February 2016 runs on to 2 March, two days after
    // the 29th. Seven digits leave three for the year, and 916 is taken as 1916.
    const struct {
        const char* text;
        ShortYears years;
        std::int32_t day;
    } cases[] = {
        {"311216", around_now, 42674},
        {"311216", in_1900s, 42674 - 36525},
        {"31122016", in_1900s, 42674},
        {"01011925", around_now, day_number(1925, 1, 1)},
        {"3112916", around_now, day_number(1916, 12, 31)},
        {"310216", around_now, day_number(2016, 3, 2)},
        {"000000", around_now, 0},
        {"        ", around_now, 0},
        {"31121899", around_now, bad_argument},
        {"31122099", around_now, bad_argument},
        {"31121", around_now, bad_argument},
        {"31.12.16", around_now, bad_argument},
        {"311316", around_now, bad_argument},
        {"001216", around_now, bad_argument},
    };
    for (const auto& c : cases) {
        DayNumber day = 7;
        const Result result = Kt2StringToDate(c.text, c.years, &day);
        EXPECT_EQ(result.ok() ? day : result.code, c.day) << c.text;
        // A refused text must leave the 7 in day alone.
        EXPECT_TRUE(result.ok() || day == 7);
    }
}

TEST(Date, reads_times_with_and_without_separators)
{
    // 09:30 is 9.5 hours of 3'600'000 ms, which makes 34'200'000. Two separators must be the same,
    // and the hour needs two digits.
    const struct {
        const char* text;
        std::int32_t time;
    } cases[] = {
        {"0930", 34'200'000},
        {"093015", 34'215'000},
        {"09:30", 34'200'000},
        {"09.30.15", 34'215'000},
        {"09:30.15", bad_argument},
        {"9:30", bad_argument},
        {"93000", bad_argument},
        {"", bad_argument},
    };
    for (const auto& c : cases) {
        Milliseconds time = 0;
        const Result result = ConvString2Time(c.text, &time);
        EXPECT_EQ(result.ok() ? static_cast<std::int32_t>(time) : result.code, c.time) << c.text;
    }
    EXPECT_EQ(Kt2StringToTime("09:30", nullptr), bad_argument);
}

TEST(Date, writes_dates_and_times)
{
    using namespace date_form;
    EXPECT_EQ(date_text(42674, 0), "311216");
    EXPECT_EQ(date_text(0, 0), "");
    EXPECT_EQ(date_text(42674, separators), "31/12/16");
    EXPECT_EQ(date_text(42674, separators | date_form::full_year), "31/12/2016");
    EXPECT_EQ(time_text(34'215'000, separators), "09:30");
    EXPECT_EQ(time_text(34'215'000, separators | seconds), "09:30:15");
    EXPECT_EQ(time_text(no_time, separators), "");
    // Eight characters and a closing zero: the ninth # must be overwritten, or the text compared
    // below would be longer.
    char text[] = "#########";
    EXPECT_EQ(Kt2DateToString(42674, text, separators | closing_zero), 8);
    EXPECT_STREQ(text, "31/12/16");
}

TEST(Date, goes_to_files_and_to_the_system_and_back)
{
    std::uint32_t seconds = 1;
    // Disk seconds begin at day 1401, 1 January 1904, and day 0 lies before that.
    EXPECT_TRUE(Kt2DateTimeToDiskFormat({1401, 0}, seconds).ok());
    EXPECT_EQ(seconds, 0u);
    EXPECT_EQ(Kt2DateTimeToDiskFormat({0, 0}, seconds), outside_range);

    const Kt2DateTime noon {42674, 43'200'000};
    Kt2DateTime back;
    EXPECT_TRUE(Kt2DateTimeToDiskFormat(noon, seconds).ok());
    EXPECT_TRUE(Kt2DateTimeFromDiskFormat(seconds, back).ok());
    EXPECT_EQ(Kt2SecondsElapsed(back, noon), 0);
    EXPECT_EQ(Kt2SecondsElapsed(Kt2LocalOSToDateTime(Kt2DateTimeToLocalOS(noon)), {42673, 0}), 129'600);
}

TEST(Date, keeps_its_hour_on_the_days_when_the_clocks_change)
{
    // Both days are the last Sunday of their month, when this zone changes its clocks at night. At
    // ten the new offset holds, so one taken from midnight would be an hour off.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    for (const DayNumber day : {Kt2ToDate(2026, 3, 29), Kt2ToDate(2026, 10, 25)}) {
        const Kt2DateTime morning {day, Kt2ToTime(10, 0, 0)};
        EXPECT_EQ(Kt2SecondsElapsed(Kt2LocalOSToDateTime(Kt2DateTimeToLocalOS(morning)), morning), 0);
    }
    unsetenv("TZ");
    // The C library keeps the zone it has read, so it must read again for later tests.
    tzset();
}
