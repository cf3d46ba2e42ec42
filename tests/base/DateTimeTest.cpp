/*
 * Pins down how dates, times and spans are parsed, written, compared, stored and added to.
 * DateTime is a plain pair of date and time whose fields may hold impossible values; the tests
 * show which operations accept those, which give false and which throw. DateTimeSpan turns a
 * DateTime into ticks, so differences between two moments are taken there.
 */
#include "base/DateTime.h"
#include "base/serializer/BinaryStream.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk {

using Unit = DateTime::Unit;

// Reads the fields directly, because ToString leaves out milliseconds and impossible parts, which
// the tests need to see.
static std::wstring Show(const DateTime& value) {
    const auto& [date, time] = value;
    return Format(
        L"%d-%d-%d %d:%d:%d.%d", date.Year, date.Month, date.Day, time.Hour, time.Minute, time.Second, time.MilliSec);
}

TEST(DateTime, ParsesItsTextForms) {
    // Six digits before the time are a date with a short year: 99 becomes 1999 and 08 becomes
    // 2008. Missing parts of the time are 0, and a lone last digit is dropped, so 07235 is
    // 7:23:00. Ranges aren't checked here: month 13 and hour 25 come through.
    struct {
        const wchar_t *text, *parsed;
    } cases[] = {
        {L"9999-01-01 00:00:00", L"9999-1-1 0:0:0.0"},
        {L"20080218072356", L"2008-2-18 7:23:56.0"},
        {L"080218 072356", L"2008-2-18 7:23:56.0"},
        {L"080218072356", L"2008-2-18 7:23:56.0"},
        {L"991231 0723", L"1999-12-31 7:23:0.0"},
        {L"20080218 07235", L"2008-2-18 7:23:0.0"},
        {L"20080218 072356789", L"2008-2-18 7:23:56.789"},
        {L"2008/13/40 25:1", L"2008-13-40 25:1:0.0"},
    };
    for (const auto& [text, parsed] : cases) EXPECT_EQ(Show(DateTime(text)), parsed) << StringUtil::ToUtf8(text);

    DateTime::Date date;
    EXPECT_TRUE(date.Parse(L"99/12/31"));
    EXPECT_EQ(date, (DateTime::Date{1999, 12, 31}));
    DateTime::Time time;
    EXPECT_TRUE(time.Parse(L"1:2"));
    EXPECT_EQ(time.ToString(DateTime::Format::Readable), L"01:02:00");

    // A failed Parse leaves the old value alone, and a date without a time is a failure. The
    // constructor throws instead.
    DateTime value = DateTime::Infinite;
    for (const wchar_t* text : {L"", L"2008-02", L"2008-02-18", L"20080218"}) EXPECT_FALSE(value.Parse(text));
    EXPECT_EQ(value, DateTime::Infinite);
    EXPECT_THROW(DateTime(L"soon"), DateTimeException);
}

TEST(DateTime, WritesTexts) {
    DateTime value({2008, 2, 18}, {7, 23, 56, 999});
    EXPECT_EQ(value.ToString(DateTime::Format::Readable), L"2008-02-18 07:23:56");
    EXPECT_EQ(value.ToString(DateTime::Format::Compact), L"20080218072356");
    // An impossible date is left out of the text, while the time is still written.
    value.date.Month = 13;
    EXPECT_EQ(value.ToString(DateTime::Format::Compact), L"072356");
}

TEST(DateTime, KnowsTheCalendar) {
    for (auto [year, days] : {std::pair(2000, 29), {2008, 29}, {1900, 28}, {2007, 28}})
        EXPECT_EQ(DateTime::Date::GetLastDayOfMonth(year, 2), days) << year;
    EXPECT_THROW(DateTime::Date::GetLastDayOfMonth(2008, 13), DateTimeException);
    EXPECT_FALSE(DateTime().IsValid());
    EXPECT_FALSE(DateTime({2008, 2, 18}, {24}).IsValid());
}

TEST(DateTime, Adds) {
    // Months and years keep the day even where the month is too short, so January 31 plus a month
    // is February 31. Hours carry into the date: 5:00 less 30 hours is 23:00 two days earlier.
    // Minutes and seconds only wrap within the day, and milliseconds change nothing.
    struct {
        const wchar_t* from;
        Unit unit;
        int count;
        const wchar_t* result;
    } cases[] = {
        {L"2008-02-28 5:00", Unit::Day, 1, L"2008-2-29 5:0:0.0"},
        {L"2007-12-31 5:00", Unit::Day, 1, L"2008-1-1 5:0:0.0"},
        {L"2008-03-01 5:00", Unit::Day, -1, L"2008-2-29 5:0:0.0"},
        {L"2008-01-15 5:00", Unit::Month, -1, L"2007-12-15 5:0:0.0"},
        {L"2008-12-05 5:00", Unit::Month, 13, L"2010-1-5 5:0:0.0"},
        {L"2008-01-31 5:00", Unit::Month, 1, L"2008-2-31 5:0:0.0"},
        {L"2008-02-29 5:00", Unit::Year, -1, L"2007-2-29 5:0:0.0"},
        {L"2008-03-02 5:00", Unit::Hour, -30, L"2008-2-29 23:0:0.0"},
        {L"2008-03-02 5:00", Unit::Hour, 20, L"2008-3-3 1:0:0.0"},
        {L"2008-03-02 23:00", Unit::Minute, 90, L"2008-3-2 0:30:0.0"},
        {L"2008-03-02 0:00", Unit::Second, -1, L"2008-3-2 23:59:59.0"},
        {L"2008-03-02 5:00", Unit::MilliSecond, 5, L"2008-3-2 5:0:0.0"},
    };
    for (const auto& [from, unit, count, result] : cases) {
        DateTime value(from);
        value.Add(unit, count);
        EXPECT_EQ(Show(value), result) << StringUtil::ToUtf8(from);
    }
    DateTime value({2008, 12, 31}, {23, 30});
    // Unlike Add with seconds, AddSeconds carries into the date: 90000 seconds are 25 hours, from
    // 23:30 on December 31 to 0:30 on January 2.
    value.AddSeconds(90000);
    EXPECT_EQ(Show(value), L"2009-1-2 0:30:0.0");
    EXPECT_THROW(value.date.Add(Unit::Hour, 1), DateTimeException);
    EXPECT_THROW(value.time.Add(Unit::Day, 1), DateTimeException);
}

TEST(DateTime, Compares) {
    DateTime early({2008, 2, 18}, {7, 23, 56}), late = early, invalid({2008, 13, 1});
    late.time.MilliSec = 5;
    EXPECT_TRUE(early == late && !(late > early)) << "milliseconds don't count";
    late.time.Second = 57;
    EXPECT_TRUE(late > early && early < late && late != early && !(early > late));
    EXPECT_TRUE(DateTime::Infinite > late);
    // An impossible value compares false even with itself. The default value isn't valid either,
    // yet it sorts before real dates.
    EXPECT_FALSE(invalid == invalid || invalid > early);
    EXPECT_TRUE(DateTime() < early);
}

TEST(DateTime, IsStoredAsSevenNumbers) {
    DateTime value({2008, 2, 18}, {7, 23, 56, 789});
    Serializer::BinaryStreamWriter writer;
    writer.Write(L"", value);
    // Seven numbers of two bytes each.
    EXPECT_EQ(writer.GetPosition(), 14u);
    EXPECT_EQ(Show(Serializer::BinaryStreamReader(writer.Bytes()).Read<DateTime>(L"")), Show(value));

    value.time.Hour = 24;
    Tests::LogLines log;
    EXPECT_THROW(writer.Write(L"", value), DateTimeException);
    EXPECT_EQ(log.Count(L"Invalid Hour. (24:23:56:789)"), 1);
}

TEST(DateTimeSpan, MeasuresTime) {
    DateTimeSpan span(1, 2, 3, 0), null = span;
    null.status = DateTimeSpan::Status::Null;
    EXPECT_EQ(span.GetTotalHours(), 26);
    EXPECT_EQ(span.GetHours(), 2);
    EXPECT_EQ(span.GetMinutes(), 3);
    EXPECT_EQ((span + null).status, DateTimeSpan::Status::Null);
    EXPECT_FALSE(span > null || span <= null);

    // Day 1 of year 1 counts as one whole day, which leaves 0 ticks for the default DateTime;
    // other impossible values throw.
    EXPECT_EQ(DateTimeSpan(DateTime({1, 1, 1})).GetTotalDays(), 1);
    EXPECT_EQ(DateTimeSpan(DateTime()).ticks, 0);
    // From 23:00 on December 30 to 0:30 on January 1 are 25 and a half hours, or 1530 minutes.
    DateTimeSpan left = DateTimeSpan(DateTime(L"2009-01-01 00:30")) - DateTimeSpan(DateTime(L"2008-12-30 23:00"));
    EXPECT_EQ(left.GetTotalMinutes(), 25 * 60 + 30);
    EXPECT_TRUE(left > DateTimeSpan(1, 0, 0, 0));
    EXPECT_THROW(DateTimeSpan(DateTime({2008, 2, 18}, {25})), DateTimeException);
    EXPECT_EQ(DateTimeSpan(0, 0, 0, 0, 0, 0, -150).ticks, -2);
}

TEST(DateTime, HasLateYearsAndOnlyTwoFormats) {
    DateTime::Date date{40000, 2, 28};
    // The year 40000 is a leap year, so two days after February 28 is March 1, and three months
    // before that is December 1, 39999.
    date.Add(DateTime::Unit::Day, 2);
    date.Add(DateTime::Unit::Month, -3);
    EXPECT_EQ(date.ToString(DateTime::Format::Readable), L"39999-12-01");
    // 32768 no longer fits a signed 16-bit number, so a year kept in one would break the day count
    // here.
    EXPECT_EQ((DateTime::Date{32768, 1, 1}.GetDayNumber() - DateTime::Date{32767, 12, 31}.GetDayNumber()), 1);
    EXPECT_EQ(DateTime(L"2008-02-18 07:23:56").ToString(DateTime::Format(2)), L"");
}

}
