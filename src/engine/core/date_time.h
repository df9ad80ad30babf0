#pragma once

namespace core {

// A span of time in the ticks of DateTime, 100 ns each.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

// A date and time of day from year 1 to 9999. `kind` says whose clock it shows; comparisons ignore that.
struct DateTime {
  enum class Kind : uint8_t { Unspecified, Utc, Local };

  int64_t ticks = 0;  // since 0001-01-01 00:00:00
  Kind kind = Kind::Unspecified;

  static const DateTime Min, Max, UnixEpoch;

  static DateTime Now();       // UTC
  static DateTime LocalNow();  // for showing to the player only
  static constexpr DateTime FromUnixSeconds(int64_t seconds);
  static constexpr DateTime FromUnixMilliseconds(int64_t milliseconds);
  static std::optional<DateTime> FromDate(int year, int month, int day, int hour = 0, int minute = 0,
                                          int second = 0);

  // Reads any common form: ISO 8601, month/day/year, dates of HTTP headers. A text that names a zone gives
  // that instant in UTC; without one the time is taken as written, with kind Unspecified. The machine's time
  // zone plays no part.
  static std::optional<DateTime> Parse(std::string_view text);
  // Reads only texts that Format(format) could have written; "K" stands for an optional zone.
  static std::optional<DateTime> ParseExact(std::string_view text, std::string_view format);

  // `format` may contain yyyy yy MMMM MMM MM M dddd ddd dd d HH H hh h mm m ss s f… tt K, 'quoted' and \x.
  // "O" round-trips every tick.
  std::string Format(std::string_view format = "MM/dd/yyyy HH:mm:ss") const;

  // Whole seconds since 1970, cut toward zero. The kind is ignored.
  constexpr int64_t UnixSeconds() const;
  constexpr int64_t UnixMilliseconds() const;

  int Year() const;
  int Month() const;
  int Day() const;
  int DayOfWeek() const;  // 0 is Sunday
  constexpr TimeSpan TimeOfDay() const { return TimeSpan(ticks % 864'000'000'000); }
  constexpr DateTime Date() const { return {ticks - ticks % 864'000'000'000, kind}; }
  DateTime ToLocal() const;  // anything but Local counts as UTC
  DateTime ToUtc() const;

  constexpr DateTime operator+(TimeSpan span) const { return {ticks + span.count(), kind}; }
  constexpr DateTime operator-(TimeSpan span) const { return {ticks - span.count(), kind}; }
  constexpr TimeSpan operator-(DateTime other) const { return TimeSpan(ticks - other.ticks); }
  constexpr bool operator==(const DateTime& other) const { return ticks == other.ticks; }
  constexpr auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
};

inline constexpr DateTime DateTime::Min{}, DateTime::Max{3'155'378'975'999'999'999},
    DateTime::UnixEpoch{621'355'968'000'000'000, Kind::Utc};

namespace detail {
// Stamps beyond the calendar's range become its first or last moment instead of overflowing.
constexpr DateTime FromUnix(int64_t count, int64_t ticksEach) {
  const int64_t low = (DateTime::Min - DateTime::UnixEpoch).count() / ticksEach;
  const int64_t high = (DateTime::Max - DateTime::UnixEpoch).count() / ticksEach;
  return {DateTime::UnixEpoch.ticks + std::clamp(count, low, high) * ticksEach, DateTime::Kind::Utc};
}
}  // namespace detail

constexpr DateTime DateTime::FromUnixSeconds(int64_t seconds) {
  return detail::FromUnix(seconds, 10'000'000);
}
constexpr DateTime DateTime::FromUnixMilliseconds(int64_t count) { return detail::FromUnix(count, 10'000); }
constexpr int64_t DateTime::UnixSeconds() const { return (*this - UnixEpoch).count() / 10'000'000; }
constexpr int64_t DateTime::UnixMilliseconds() const { return (*this - UnixEpoch).count() / 10'000; }

}  // namespace core
