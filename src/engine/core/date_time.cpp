#include "engine/core/date_time.h"

#include <ctime>

#include "engine/core/text.h"

namespace core {
namespace {

using std::chrono::days;
using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr int64_t kSecond = 10'000'000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr std::string_view kMonths[] = {"January",   "February", "March",    "April",
                                        "May",       "June",     "July",     "August",
                                        "September", "October",  "November", "December"};
constexpr std::string_view kWeekdays[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                          "Thursday", "Friday", "Saturday"};

year_month_day CalendarDay(const DateTime& time) {
  return sys_days(days(time.ticks / kDay - DateTime::UnixEpoch.ticks / kDay));
}

// The parts of a date as a text names them.
struct Parts {
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  int64_t fraction = 0;           // ticks
  std::optional<bool> afternoon;  // from AM and PM
  std::optional<int64_t> offset;  // ticks east of UTC

  std::optional<DateTime> Time() const {
    int hours = hour;
    if (afternoon) {
      if (hours < 1 || hours > 12) return std::nullopt;
      hours = hours % 12 + (*afternoon ? 12 : 0);
    }
    auto time = DateTime::FromDate(year, month, day, hours, minute, second);
    if (!time) return std::nullopt;
    time->ticks += fraction;
    if (offset) {
      time->ticks -= *offset;
      time->kind = DateTime::Kind::Utc;
      if (*time < DateTime::Min || *time > DateTime::Max) return std::nullopt;
    }
    return time;
  }
};

class Scanner {
 public:
  explicit Scanner(std::string_view text) : _rest(text) {}

  bool AtEnd() const { return _rest.empty(); }
  char Peek() const { return _rest.empty() ? '\0' : _rest[0]; }
  bool Take(char c) {
    if (Peek() != c || AtEnd()) return false;
    _rest.remove_prefix(1);
    return true;
  }
  bool TakeAnyOf(std::string_view characters) {
    return !AtEnd() && characters.find(Peek()) != std::string_view::npos && Take(Peek());
  }
  void SkipBlanks() {
    while (TakeAnyOf(" \t")) {
    }
  }
  // Reads a number of `least` to `most` digits.
  bool Number(int& value, int least, int most) {
    int count = 0;
    for (value = 0; count < most && IsDigit(); ++count) value = value * 10 + TakeDigit();
    _digits = count;
    return count >= least;
  }
  int Digits() const { return _digits; }
  // Reads decimals of a second. Digits beyond the ticks are dropped.
  bool Fraction(int64_t& ticks, int least, int most) {
    int count = 0;
    int64_t unit = kSecond;
    for (ticks = 0; count < most && IsDigit(); ++count) ticks += TakeDigit() * (unit /= 10);
    return count >= least;
  }
  std::string_view Word() {
    size_t length = 0;
    while (length < _rest.size() && IsLetter(_rest[length])) ++length;
    const std::string_view word = _rest.substr(0, length);
    _rest.remove_prefix(length);
    return word;
  }
  // Reads a time zone: "Z", "GMT", "UTC", "+hh", "+hhmm" or "+hh:mm". If there is none, returns true and
  // leaves `offset` alone.
  bool Zone(std::optional<int64_t>& offset) {
    if (IsLetter(Peek())) {
      const std::string_view word = Word();
      offset = 0;
      return word == "Z" || word == "z" || word == "GMT" || word == "UTC";
    }
    if (Peek() != '+' && Peek() != '-') return true;
    const int64_t sign = Take('-') ? -1 : (Take('+'), 1);
    int hours = 0, minutes = 0;
    if (!Number(hours, 1, 2)) return false;
    if ((Take(':') || IsDigit()) && !Number(minutes, 2, 2)) return false;
    if (hours > 14 || minutes > 59) return false;
    offset = sign * (hours * kHour + minutes * kMinute);
    return true;
  }

 private:
  bool IsDigit() const { return Peek() >= '0' && Peek() <= '9'; }
  static bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
  int TakeDigit() {
    const int digit = _rest[0] - '0';
    _rest.remove_prefix(1);
    return digit;
  }

  std::string_view _rest;
  int _digits = 0;
};

// Finds a full name or its first three letters. Returns its number, counted from 1, or 0 if it is unknown.
int FindName(std::span<const std::string_view> names, std::string_view word) {
  for (size_t i = 0; i < names.size(); ++i) {
    if (EqualsIgnoringCase(word, names[i]) || EqualsIgnoringCase(word, names[i].substr(0, 3))) {
      return static_cast<int>(i) + 1;
    }
  }
  return 0;
}

bool ReadMonthName(Scanner& in, int& month) { return (month = FindName(kMonths, in.Word())) > 0; }

// 2024-03-01, 2024/3/1, 3/1/2024, 1 Mar 2024, 01-Mar-2024, March 1, 2024; a weekday may come first.
bool ReadDate(Scanner& in, Parts& out) {
  std::string_view word = in.Word();
  if (FindName(kWeekdays, word)) {
    in.Take(',');
    in.SkipBlanks();
    word = in.Word();
  }
  if (!word.empty()) {
    if (out.month = FindName(kMonths, word); out.month == 0) return false;
    in.SkipBlanks();
    if (!in.Number(out.day, 1, 2)) return false;
    in.Take(',');
    in.SkipBlanks();
    return in.Number(out.year, 4, 4);
  }
  int first = 0;
  if (!in.Number(first, 1, 4)) return false;
  const bool yearFirst = in.Digits() == 4;
  const char separator = in.Peek();
  if (!in.TakeAnyOf("-/. ")) return false;
  int second = 0;
  if (!in.Number(second, 1, 2)) {  // a month's name
    out.day = first;
    return !yearFirst && ReadMonthName(in, out.month) && in.TakeAnyOf("- ") && in.Number(out.year, 4, 4);
  }
  int third = 0;
  if (separator == ' ' || !in.Take(separator)) return false;
  if (yearFirst) {
    std::tie(out.year, out.month) = std::pair(first, second);
    return in.Number(out.day, 1, 2);
  }
  std::tie(out.month, out.day) = std::pair(first, second);
  if (!in.Number(third, 4, 4)) return false;
  out.year = third;
  return true;
}

bool ReadTime(Scanner& in, Parts& out) {
  if (!in.Number(out.hour, 1, 2) || !in.Take(':') || !in.Number(out.minute, 2, 2)) return false;
  if (in.Take(':')) {
    if (!in.Number(out.second, 2, 2)) return false;
    if (in.TakeAnyOf(".,") && !in.Fraction(out.fraction, 1, 1000)) return false;
  }
  in.SkipBlanks();
  if (in.Peek() == 'A' || in.Peek() == 'P' || in.Peek() == 'a' || in.Peek() == 'p') {
    const std::string_view word = in.Word();
    if (!EqualsIgnoringCase(word, "AM") && !EqualsIgnoringCase(word, "PM")) return false;
    out.afternoon = EqualsIgnoringCase(word, "PM");
    in.SkipBlanks();
  }
  return in.Zone(out.offset);
}

// One piece of a format: a letter and how often it is repeated, or plain text.
struct FormatPart {
  char letter = '\0';
  int count = 0;
  std::string_view literal;
};

std::optional<FormatPart> NextPart(std::string_view& format) {
  if (format.empty()) return std::nullopt;
  const char c = format[0];
  if (c == '\'' || c == '"') {
    const size_t end = std::min(format.find(c, 1), format.size());
    const std::string_view literal = format.substr(1, end - 1);
    format.remove_prefix(std::min(end + 1, format.size()));
    return FormatPart{'\0', 0, literal};
  }
  if (c == '\\' && format.size() > 1) format.remove_prefix(1);
  const bool letter = c != '\\' && std::string_view("yMdHhmsftK").find(c) != std::string_view::npos;
  const size_t count = letter ? std::min(format.find_first_not_of(c), format.size()) : 1;
  const FormatPart part{letter ? c : '\0', static_cast<int>(count), format.substr(0, count)};
  format.remove_prefix(count);
  return part;
}

constexpr std::string_view kRoundTrip = "yyyy-MM-ddTHH:mm:ss.fffffffK";

void AppendNumber(std::string& text, int64_t value, int width) {
  const std::string digits = std::to_string(value);
  text.append(static_cast<size_t>(std::max<int>(0, width - static_cast<int>(digits.size()))), '0');
  text += digits;
}

int64_t LocalOffset(const DateTime& utc) {
  const std::time_t seconds = utc.UnixSeconds();
  std::tm local{};
  return localtime_r(&seconds, &local) ? local.tm_gmtoff * kSecond : 0;
}

}  // namespace

DateTime DateTime::Now() {
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  return UnixEpoch + std::chrono::duration_cast<TimeSpan>(now);
}

DateTime DateTime::LocalNow() { return Now().ToLocal(); }

DateTime DateTime::ToLocal() const {
  if (kind == Kind::Local) return *this;
  return {std::clamp(ticks + LocalOffset(*this), Min.ticks, Max.ticks), Kind::Local};
}

DateTime DateTime::ToUtc() const {
  if (kind != Kind::Local) return {ticks, Kind::Utc};
  // The offset depends on the result: near a change to or from summer time, the first guess may be wrong.
  const DateTime guess{ticks - LocalOffset(*this), Kind::Utc};
  return {std::clamp(ticks - LocalOffset(guess), Min.ticks, Max.ticks), Kind::Utc};
}

std::optional<DateTime> DateTime::FromDate(int year, int month, int day, int hour, int minute, int second) {
  const year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                            std::chrono::day(static_cast<unsigned>(day))};
  const auto within = [](int value, int end) { return value >= 0 && value < end; };
  if (year < 1 || year > 9999 || !date.ok() || !within(hour, 24) || !within(minute, 60) ||
      !within(second, 60)) {
    return std::nullopt;
  }
  const int64_t day0 = sys_days(date).time_since_epoch().count();
  return DateTime{UnixEpoch.ticks + day0 * kDay + hour * kHour + minute * kMinute + second * kSecond,
                  Kind::Unspecified};
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  Scanner in(Trim(text));
  Parts parts;
  if (!ReadDate(in, parts)) return std::nullopt;
  if (!in.AtEnd()) {
    if (!in.TakeAnyOf("Tt ,")) return std::nullopt;
    in.SkipBlanks();
    if (!ReadTime(in, parts) || !in.AtEnd()) return std::nullopt;
  }
  return parts.Time();
}

std::optional<DateTime> DateTime::ParseExact(std::string_view text, std::string_view format) {
  if (format == "O") format = kRoundTrip;
  Scanner in(text);
  Parts parts;
  while (const auto part = NextPart(format)) {
    const int least = std::min(part->count, 2);
    bool read = false;
    switch (part->letter) {
      case 'y': read = part->count == 4 && in.Number(parts.year, 4, 4); break;
      case 'M':
        read = part->count > 2 ? ReadMonthName(in, parts.month) : in.Number(parts.month, least, 2);
        break;
      case 'd':
        read = part->count > 2 ? FindName(kWeekdays, in.Word()) > 0 : in.Number(parts.day, least, 2);
        break;
      case 'H':
      case 'h': read = in.Number(parts.hour, least, 2); break;
      case 'm': read = in.Number(parts.minute, least, 2); break;
      case 's': read = in.Number(parts.second, least, 2); break;
      case 'f': read = in.Fraction(parts.fraction, part->count, part->count); break;
      case 't': {
        const std::string_view word = in.Word();
        parts.afternoon = word == "PM";
        read = word == "PM" || word == "AM";
        break;
      }
      case 'K': read = in.Zone(parts.offset); break;
      default: read = std::ranges::all_of(part->literal, [&](char c) { return in.Take(c); });
    }
    if (!read) return std::nullopt;
  }
  return in.AtEnd() ? parts.Time() : std::nullopt;
}

std::string DateTime::Format(std::string_view format) const {
  if (format == "O") format = kRoundTrip;
  const int hour = static_cast<int>(ticks / kHour % 24), weekday = DayOfWeek();
  const auto name = [](std::string_view full, int count) {
    return full.substr(0, count == 3 ? 3 : full.size());
  };
  std::string text;
  while (const auto part = NextPart(format)) {
    const int count = part->count;
    switch (part->letter) {
      case 'y': AppendNumber(text, count > 2 ? Year() : Year() % 100, count); break;
      case 'M':
        if (count > 2)
          text += name(kMonths[Month() - 1], count);
        else
          AppendNumber(text, Month(), count);
        break;
      case 'd':
        if (count > 2)
          text += name(kWeekdays[weekday], count);
        else
          AppendNumber(text, Day(), count);
        break;
      case 'H': AppendNumber(text, hour, count); break;
      case 'h': AppendNumber(text, (hour + 11) % 12 + 1, count); break;
      case 'm': AppendNumber(text, ticks / kMinute % 60, count); break;
      case 's': AppendNumber(text, ticks / kSecond % 60, count); break;
      case 'f': {
        std::string digits;
        AppendNumber(digits, ticks % kSecond, 7);
        digits.resize(static_cast<size_t>(count), '0');
        text += digits;
        break;
      }
      case 't':
        text += std::string_view(hour < 12 ? "AM" : "PM").substr(0, static_cast<size_t>(count));
        break;
      case 'K':
        if (kind == Kind::Utc) {
          text += 'Z';
        } else if (kind == Kind::Local) {
          const int64_t offset = (*this - ToUtc()).count();
          text += offset < 0 ? '-' : '+';
          AppendNumber(text, std::abs(offset) / kHour, 2);
          text += ':';
          AppendNumber(text, std::abs(offset) / kMinute % 60, 2);
        }
        break;
      default: text += part->literal;
    }
  }
  return text;
}

int DateTime::Year() const { return static_cast<int>(CalendarDay(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarDay(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarDay(*this).day())); }
int DateTime::DayOfWeek() const { return static_cast<int>((ticks / kDay + 1) % 7); }

}  // namespace core
