#pragma once

#include "base/serializer/Stream.h"

namespace Kesk {

class DateTimeException : public Exception {
    using Exception::Exception;
};

// A local date and time of day. Any values can be stored and parsed; who needs sound ones asks IsValid.
struct DateTime {
    enum class Unit { Year, Month, Day, Hour, Minute, Second, MilliSecond };
    enum class Format { Readable, Compact }; // "2008-02-18 07:23:56", "20080218072356"
    enum class Week { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

    // All zero stands for no date.
    struct Date {
        static constexpr auto TypeName = L"Kesk::Date";
        uint16_t Year = 0, Month = 0, Day = 0;

        void Fields(auto& f) {
            f(L"Year", Year);
            f(L"Month", Month);
            f(L"Day", Day);
        }

        auto operator<=>(const Date&) const = default;

        int operator-(const Date& other) const { return GetDayNumber() - other.GetDayNumber(); }

        // 0001-01-01 is day 1, no date is day 0.
        int GetDayNumber() const;
        static int GetLastDayOfMonth(int year, int month);

        bool IsValid() const;
        bool Parse(const std::wstring& text);

        // Empty when the date is invalid.
        std::wstring ToString(Format format) const;

        // Months and years leave the day as it is, even behind the end of its month.
        void Add(Unit unit, int count);
    };

    struct Time {
        static constexpr auto TypeName = L"Kesk::Time";
        uint16_t Hour = 0, Minute = 0, Second = 0, MilliSec = 0;

        void Fields(auto& f) {
            f(L"Hour", Hour);
            f(L"Minute", Minute);
            f(L"Second", Second);
            f(L"MilliSec", MilliSec);
        }

        bool IsValid() const;
        bool Parse(const std::wstring& text);
        std::wstring ToString(Format format) const;

        // Goes round the clock.
        void Add(Unit unit, int count);
    };

    static constexpr auto TypeName = L"Kesk::DateTime";
    Date date;
    Time time;

    DateTime() = default;
    constexpr DateTime(Date date) : date(date) {}
    constexpr DateTime(Date date, Time time) : date(date), time(time) {}

    // Throws when the text holds no date.
    explicit DateTime(std::wstring_view text);

    // Refuses to write an invalid value.
    void Fields(Stream& f);

    static DateTime Now();

    // The expiry date of what never expires.
    static const DateTime Infinite;

    // Milliseconds don't count, and an invalid value neither equals another nor is later.
    bool operator==(const DateTime& other) const;
    bool operator>(const DateTime& other) const;
    bool operator<(const DateTime& other) const { return other > *this; }

    // Throws, when asked to validate, if the date or the time that the unit belongs to is invalid.
    int Get(Unit unit, bool validate) const;

    bool IsValid() const;
    bool Parse(const std::wstring& text);
    std::wstring ToString(Format format) const;

    // Only hours carry into the date; minutes and seconds go round the clock.
    void Add(Unit unit, int count);

    // Carries into everything.
    void AddSeconds(uint32_t count);
};

// A length of time. One that is null or invalid is neither longer nor shorter than another. Unused by the game.
struct DateTimeSpan {
    enum class Status { Valid, Invalid, Null };

    Status status = Status::Valid;
    int64_t ticks = 0; // of 100 nanoseconds

    DateTimeSpan(
        int days, int hours, int minutes, int seconds, int milliseconds = 0, int microseconds = 0, int nanoseconds = 0);

    // Since day 0.
    explicit DateTimeSpan(const DateTime& until);

    DateTimeSpan operator+(const DateTimeSpan& other) const { return Join(other, ticks + other.ticks); }
    DateTimeSpan operator-(const DateTimeSpan& other) const { return Join(other, ticks - other.ticks); }
    bool operator<=(const DateTimeSpan& other) const { return BothValid(other) && ticks <= other.ticks; }
    bool operator>(const DateTimeSpan& other) const { return BothValid(other) && ticks > other.ticks; }

    int64_t GetTotalDays() const { return GetTotalSeconds() / 86400; }
    int64_t GetTotalHours() const { return GetTotalSeconds() / 3600; }
    int64_t GetTotalMinutes() const { return GetTotalSeconds() / 60; }

    // The hours beside the whole days, and the minutes beside the whole hours.
    int GetHours() const { return int(GetTotalSeconds() % 86400 / 3600); }
    int GetMinutes() const { return int(GetTotalSeconds() % 3600 / 60); }

private:
    int64_t GetTotalSeconds() const { return ticks / 10'000'000; }
    bool BothValid(const DateTimeSpan& other) const { return status == Status::Valid && other.status == Status::Valid; }
    DateTimeSpan Join(const DateTimeSpan& other, int64_t sum) const;
};

}
