/*
 * Calculates with calendar dates, times of day and lengths of time, and turns dates and times into
 * text and back. Day arithmetic goes through ToDays and ToDate, which shift years by whole
 * 400-year cycles into the range of the standard calendar. Parsing first splits a text into runs
 * of digits and takes the numbers unchecked; validity is tested by IsValid, by writing text and by
 * Get on request. DateTime joins the two halves and carries from the time into the date where its
 * methods say so.
 */
#include "base/DateTime.h"

#include "base/Saturate.h"

#include <chrono>
#include <ctime>

namespace Kesk {

// Built at compile time, so static objects of other files can use it however early they are
// initialised.
constinit const DateTime DateTime::Infinite({9999, 1, 1});

// The calendar repeats itself, which is needed since the standard one ends with the year 32767.
constexpr int CycleYears = 400;
// 400 years of 365 days and 97 leap days.
constexpr std::chrono::days CycleDays(146097);

// Year 40000 becomes year 0 of its cycle plus 100 cycles. The month has to be 1 to 12, but a day
// behind the end of its month runs on into the next: 31 February 2023 counts as 3 March.
static std::chrono::sys_days ToDays(const DateTime::Date& date) {
    std::chrono::sys_days inCycle = std::chrono::year(date.Year % CycleYears) / date.Month / date.Day;
    return inCycle + date.Year / CycleYears * CycleDays;
}

// Cycles are counted from 1970, so the rest lies less than 400 years to either side of it. Day
// 146097 is one cycle and rest 0: 1970 + 400 gives 2370-01-01.
static DateTime::Date ToDate(std::chrono::sys_days days) {
    auto cycles = days.time_since_epoch() / CycleDays;
    std::chrono::year_month_day date = days - cycles * CycleDays;
    return {uint16_t(int(date.year()) + cycles * CycleYears), uint16_t(unsigned(date.month())),
        uint16_t(unsigned(date.day()))};
}

static bool IsKnown(DateTime::Format format) {
    if (format == DateTime::Format::Readable || format == DateTime::Format::Compact) return true;
    Log(Level::Warning, L"no format. format = %d", format);
    return false;
}

// Everything but the digits 0 to 9 separates, signs included: "2008-02-18" gives "2008", "02" and
// "18", and so does "2008/02/18".
static std::vector<std::wstring> DigitRuns(const std::wstring& text) {
    std::vector<std::wstring> runs;
    bool inside = false;
    for (wchar_t unit : text) {
        bool digit = unit >= L'0' && unit <= L'9';
        if (digit && !inside) runs.emplace_back();
        if (digit) runs.back() += unit;
        inside = digit;
    }
    return runs;
}

// The numbers of the runs, 0 for those that are missing.
static uint16_t NumberAt(const std::vector<std::wstring>& runs, size_t index) {
    return index < runs.size() ? uint16_t(StringUtil::ToInt(runs[index])) : 0;
}

int DateTime::Date::GetDayNumber() const {
    // The day number of 1970-01-01, where the standard calendar has its 0. The empty date is
    // handled apart, as its month 0 is no month to convert.
    constexpr int DaysBefore1970 = 719163;
    return *this == Date() ? 0 : int(ToDays(*this).time_since_epoch().count()) + DaysBefore1970;
}

int DateTime::Date::GetLastDayOfMonth(int year, int month) {
    if (month < 1 || month > 12) throw Fail<DateTimeException>(L"invalid dateValue.Month. month = %d", month);
    // The remainder keeps leap years right: 2000 becomes 0 and has 29 days in February, 1900
    // becomes 300 and has 28.
    return int(unsigned((std::chrono::year(year % CycleYears) / month / std::chrono::last).day()));
}

bool DateTime::Date::IsValid() const {
    // The month has to be tested first, because GetLastDayOfMonth throws for one outside 1 to 12.
    // The year isn't limited.
    if (Month >= 1 && Month <= 12 && Day >= 1 && Day <= GetLastDayOfMonth(Year, Month)) return true;
    Log(Level::Warning, L"error value. Month = %d, Day = %d", Month, Day);
    return false;
}

bool DateTime::Date::Parse(const std::wstring& text) {
    std::vector<std::wstring> runs = DigitRuns(text);
    // Digits without separators: the last four are month and day, those before them the year, so
    // "20080218" and "080218" both work.
    if (runs.size() == 1 && (runs[0].size() == 8 || runs[0].size() == 6)) {
        std::wstring digits = runs[0];
        size_t year = digits.size() - 4;
        runs = {digits.substr(0, year), digits.substr(year, 2), digits.substr(year + 2)};
    }
    if (runs.size() < 3) {
        Log(Level::Warning, L"The number of numeric strings is invalid.");
        return false;
    }
    *this = {NumberAt(runs, 0), NumberAt(runs, 1), NumberAt(runs, 2)};
    // Decided by the number of digits, not by the value: "49" becomes 2049 and "50" becomes 1950,
    // while "0049" stays 49.
    if (runs[0].size() <= 2) Year = uint16_t(Year + (Year < 50 ? 2000 : 1900));
    return true;
}

std::wstring DateTime::Date::ToString(Format format) const {
    if (!IsValid() || !IsKnown(format)) return {};
    return Kesk::Format(format == Format::Readable ? L"%04d-%02d-%02d" : L"%04d%02d%02d", Year, Month, Day);
}

void DateTime::Date::Add(Unit unit, int count) {
    if (unit > Unit::Day) throw Fail<DateTimeException>(L"argument is invalid, unit = %d", unit);
    if (unit == Unit::Year) Year = SaturatedSum(Year, count);
    if (unit == Unit::Month) {
        // Counts months from year 0, with January as 0. November 2023 plus 3 is 2023 * 12 + 10 + 3
        // = 24289, which is year 2024 with rest 1: February.
        int64_t months = Year * 12ll + Month - 1 + count;
        Year = uint16_t(months / 12);
        Month = uint16_t((months % 12 + 12) % 12 + 1);
    }
    // A count of 0 must not go through the conversion, which would turn a day behind the end of
    // its month into another date.
    if (unit == Unit::Day && count) *this = ToDate(ToDays(*this) + std::chrono::days(count));
}

// Goes on after the first bad value, so each of them is logged. The fields are unsigned and need
// no lower limit.
bool DateTime::Time::IsValid() const {
    const struct {
        const wchar_t* text;
        int value, limit;
    } rows[] = {
        {L"Invalid value, Unit::Hour = %d. It can be only 0~%d", Hour, 23},
        {L"Invalid value, Unit::Minute = %d. It can be only 0~%d", Minute, 59},
        {L"Invalid value, Unit::Second = %d. It can be only 0~%d", Second, 59},
        {L"Invalid value, Unit::MilliSecond= %d. It can be only 0~%d", MilliSec, 999},
    };
    bool valid = true;
    for (const auto& [text, value, limit] : rows)
        if (value > limit) {
            Log(Level::Warning, text, value, limit);
            valid = false;
        }
    return valid;
}

bool DateTime::Time::Parse(const std::wstring& text) {
    std::vector<std::wstring> runs = DigitRuns(text);
    if (runs.empty()) {
        Log(Level::Warning, L"The number of numeric strings is invalid.");
        return false;
    }
    // One long run is split in pairs: "0723" is 07:23 and "072356" adds the seconds. From eight
    // digits on, what follows the sixth is the milliseconds. A run of up to three digits is the
    // hour alone.
    if (std::wstring digits = runs[0]; runs.size() == 1 && digits.size() > 3) {
        size_t length = digits.size();
        runs = {digits.substr(0, 2), digits.substr(2, 2), length < 6 ? L"" : digits.substr(4, 2),
            length < 8 ? L"" : digits.substr(6)};
    }
    *this = {NumberAt(runs, 0), NumberAt(runs, 1), NumberAt(runs, 2), NumberAt(runs, 3)};
    return true;
}

std::wstring DateTime::Time::ToString(Format format) const {
    if (!IsValid() || !IsKnown(format)) return {};
    return Kesk::Format(format == Format::Readable ? L"%02d:%02d:%02d" : L"%02d%02d%02d", Hour, Minute, Second);
}

void DateTime::Time::Add(Unit unit, int count) {
    // In milliseconds, in the order of Unit from Hour on, since the unit is the index.
    constexpr int64_t Lengths[] = {3'600'000, 60'000, 1000, 1}, Day = 86'400'000;
    if (unit < Unit::Hour) throw Fail<DateTimeException>(L"argument is invalid. unit = %d", unit);
    int64_t now = Hour * Lengths[0] + Minute * Lengths[1] + Second * Lengths[2] + MilliSec;
    // The second remainder lifts negative results into the day: 00:10 less 20 minutes is -600,000,
    // plus 86,400,000 gives 85,800,000, which is 23:50.
    now = ((now + count * Lengths[int(unit) - int(Unit::Hour)]) % Day + Day) % Day;
    *this = {
        uint16_t(now / Lengths[0]), uint16_t(now / Lengths[1] % 60), uint16_t(now / 1000 % 60), uint16_t(now % 1000)};
}

DateTime::DateTime(std::wstring_view text) {
    if (!Parse(std::wstring(text))) throw Fail<DateTimeException>(L"Arguments are invailid");
}

// Get is called only for its exception: one unit of the date and one of the time check both halves
// before anything is written. Values that are read are not checked.
void DateTime::Fields(Stream& f) {
    if (!f.reading) {
        Get(Unit::Year, true);
        Get(Unit::Hour, true);
    }
    date.Fields(f);
    time.Fields(f);
}

// The milliseconds stay 0, as the system time is taken in whole seconds. The result is the empty
// date when there is no local time.
DateTime DateTime::Now() {
    std::time_t seconds = std::time(nullptr);
    std::tm local;
    if (!localtime_r(&seconds, &local)) {
        Log(Level::Data, L"DateTime localtime Is NULL!!");
        return {};
    }
    return {{uint16_t(local.tm_year + 1900), uint16_t(local.tm_mon + 1), uint16_t(local.tm_mday)},
        {uint16_t(local.tm_hour), uint16_t(local.tm_min), uint16_t(local.tm_sec)}};
}

// The part of a time that comparisons look at, shared so that both operators leave out the
// milliseconds.
static auto Clock(const DateTime::Time& time) { return std::tuple(time.Hour, time.Minute, time.Second); }

// As date and clock are equal on both sides, testing this one is enough. An invalid value isn't
// equal even to itself.
bool DateTime::operator==(const DateTime& other) const {
    return date == other.date && Clock(time) == Clock(other.time) && IsValid();
}

// Only the side that would be later is tested, so a valid date is later than the empty one. The
// operator < swaps the sides and keeps this rule.
bool DateTime::operator>(const DateTime& other) const {
    if (date != other.date) return date > other.date && date.IsValid();
    return Clock(time) > Clock(other.time) && IsValid();
}

int DateTime::Get(Unit unit, bool validate) const {
    // In the order of Unit, which is the index. The texts of the date take three numbers and those
    // of the time four, as the two throws below pass them.
    const struct {
        int value;
        const wchar_t* invalid;
    } rows[] = {
        {date.Year, L"Invalid Year. (%d/%d/%d)"},
        {date.Month, L"Invalid Month. (%d/%d/%d)"},
        {date.Day, L"Invalid Day. (%d/%d/%d)"},
        {time.Hour, L"Invalid Hour. (%d:%d:%d:%d)"},
        {time.Minute, L"Invalid Minute. (%d:%d:%d:%d)"},
        {time.Second, L"Invalid Second . (%d:%d:%d:%d)"},
        {time.MilliSec, L"Invalid MilliSec. (%d:%d:%d:%d)"},
    };
    const auto& [value, invalid] = rows[int(unit)];
    // The whole date is tested, not just the unit asked for: with month 13 even the year throws.
    if (validate && unit <= Unit::Day && !date.IsValid())
        throw Fail<DateTimeException>(invalid, date.Year, date.Month, date.Day);
    if (validate && unit > Unit::Day && !time.IsValid())
        throw Fail<DateTimeException>(invalid, time.Hour, time.Minute, time.Second, time.MilliSec);
    return value;
}

bool DateTime::IsValid() const { return date.IsValid() && time.IsValid(); }

bool DateTime::Parse(const std::wstring& text) {
    std::vector<std::wstring> runs = DigitRuns(text);
    // The last six digits are the clock: "20080218072356" becomes "20080218" and "072356". Twelve
    // digits have a year of two.
    if (runs.size() == 1 && (runs[0].size() == 14 || runs[0].size() == 12)) {
        size_t clock = runs[0].size() - 6;
        runs = {runs[0].substr(0, clock), runs[0].substr(clock)};
    }
    // Two runs are a date and a time, each written without separators inside. A date run that
    // isn't six or eight digits long fails.
    if (runs.size() == 2 && date.Parse(runs[0]) && time.Parse(runs[1])) return true;
    // With separators, the hour at least has to follow the date; what is missing after it becomes
    // 0, and a seventh run gives the milliseconds. A date alone, with three runs, is refused.
    if (runs.size() >= 4) {
        date = {NumberAt(runs, 0), NumberAt(runs, 1), NumberAt(runs, 2)};
        time = {NumberAt(runs, 3), NumberAt(runs, 4), NumberAt(runs, 5), NumberAt(runs, 6)};
        return true;
    }
    Log(Level::Trace, L" The number of numeric strings is invalid.");
    return false;
}

std::wstring DateTime::ToString(Format format) const {
    return date.ToString(format) + (format == Format::Readable ? L" " : L"") + time.ToString(format);
}

// A count of 0 and the unit MilliSecond leave the value as it is.
void DateTime::Add(Unit unit, int count) {
    if (count == 0) return Log(Level::Warning, L"argument value is zero. value = 0");
    if (unit <= Unit::Day) return date.Add(unit, count);
    if (unit == Unit::MilliSecond) return;
    if (unit == Unit::Hour) {
        // Rounds down, not towards 0: 01:00 less 2 hours is hour -1, which has to be day -1, while
        // time.Add below turns the clock to 23:00. 23:00 plus 25 hours is hour 48, two days on at
        // 00:00.
        auto days = std::chrono::floor<std::chrono::days>(std::chrono::hours(int64_t(time.Hour) + count));
        date.Add(Unit::Day, int(days.count()));
    }
    time.Add(unit, count);
}

void DateTime::AddSeconds(uint32_t count) {
    if (count == 0) return;
    // The sum needs 64 bits, since a large count with the seconds of the day added no longer fits
    // into 32. 23:59:59 plus 1 is 86400: one day and 00:00:00. The milliseconds are kept.
    int64_t seconds = time.Hour * 3600 + time.Minute * 60 + time.Second + int64_t(count);
    date.Add(Unit::Day, int(seconds / 86400));
    seconds %= 86400;
    time = {uint16_t(seconds / 3600), uint16_t(seconds / 60 % 60), uint16_t(seconds % 60), time.MilliSec};
}

// Sums up in ticks of 100 nanoseconds, 10,000,000 to a second. Nanoseconds are rounded to the
// nearest tick, halves away from 0: 149 gives 1, 150 gives 2 and -150 gives -2.
DateTimeSpan::DateTimeSpan(
    int days, int hours, int minutes, int seconds, int milliseconds, int microseconds, int nanoseconds)
    : ticks((days * 86400ll + hours * 3600ll + minutes * 60ll + seconds) * 10'000'000 + milliseconds * 10'000ll +
            microseconds * 10ll + (nanoseconds + (nanoseconds < 0 ? -50ll : 50ll)) / 100) {}

// Asking for the hour with validation throws if any part of the time is invalid, so the other
// parts are then read directly. The empty date counts as day 0.
DateTimeSpan::DateTimeSpan(const DateTime& until)
    : DateTimeSpan(until.date.GetDayNumber(), until.Get(DateTime::Unit::Hour, true), until.time.Minute,
          until.time.Second, until.time.MilliSec) {}

// The caller has already added or subtracted; this decides whether the sum counts.
DateTimeSpan DateTimeSpan::Join(const DateTimeSpan& other, int64_t sum) const {
    DateTimeSpan result(0, 0, 0, 0);
    // The order of Status makes the greater one win: Null before Invalid before Valid. Unless both
    // sides are valid, the ticks stay 0.
    result.status = std::max(status, other.status);
    if (result.status == Status::Valid) result.ticks = sum;
    return result;
}

}
