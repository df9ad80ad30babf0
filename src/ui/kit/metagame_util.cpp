/*
 * Formats times, large numbers, file sizes, ordinals and dates for display. Times are split by
 * Span and joined from short localized units, and the public functions differ in which units they
 * show. FormatBigNumber picks the base and the suffixes by language, and the scaled amount ends up
 * in WithUnit, which decides on the decimals. Nothing is kept between calls, so results follow the
 * language selected at that moment.
 */
#include "ui/kit/metagame_util.h"

#include <unicode/udat.h>

#include "engine/core/utf8.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace ui {
namespace {

using core::FormatPositional;

// Splits seconds into hours, minutes and seconds. Hours aren't limited to a day: 90061 gives 25, 1
// and 1, and callers divide by 24 where they want days.
struct Span {
  explicit Span(int64_t total)
      : hours(static_cast<int32_t>(total / 3600)),
        minutes(static_cast<int32_t>(total / 60 % 60)),
        seconds(static_cast<int32_t>(total % 60)) {}
  int32_t hours, minutes, seconds;
};

// Joins two units of time, such as hours and minutes. Leaves out the second one if it is 0.
std::string Pair(const LocalizedString& first, int32_t second, LocalizedString (*unit)(int32_t)) {
  return second < 1 ? first.Text : FormatPositional("{0} {1}", {first, unit(second)});
}

// Formats a time of less than a day.
std::string ShortSpan(const Span& span) {
  // From one hour on, the seconds are dropped: 3725 shows 1 hour and 2 minutes.
  if (span.hours > 0) return Pair(MetagameUtil::Hours(span.hours), span.minutes, MetagameUtil::Minutes);
  const LocalizedString seconds = MetagameUtil::Seconds(span.seconds);
  // Unlike Pair, this keeps a second unit of 0: 120 shows 2 minutes and 0 seconds.
  return span.minutes < 1 ? seconds.Text
                          : FormatPositional("{0} {1}", {MetagameUtil::Minutes(span.minutes), seconds});
}

// Shows decimals only if there are any.
std::string WithUnit(double amount, int32_t decimalPlaces, std::string_view unit) {
  const double fraction = amount - std::floor(amount);
  // Rounds the fraction to the wanted places first. With one place, 1.04 gives 0.4, rounded to 0,
  // and is shown without decimals; 1.26 gives 2.6, rounded to 3, and keeps them.
  const bool showsDecimals = std::nearbyint(fraction * std::pow(10, decimalPlaces)) > 0;
  return core::FormatNumber(amount, "n" + std::to_string(showsDecimals ? decimalPlaces : 0)).append(unit);
}

// Returns the month's short name in capitals, such as "MAR", in the player's language.
std::string MonthName(core::DateTime date) {
  const LanguageInfo* language = Localization::GetSelectedLanguageInfo();
  UErrorCode error = U_ZERO_ERROR;
  const std::unique_ptr<void*, decltype(&udat_close)> names(
      udat_open(UDAT_NONE, UDAT_MEDIUM, language ? language->CultureInfo.c_str() : "en", nullptr, 0, nullptr,
                0, &error),
      udat_close);
  // A name that doesn't fit makes ICU report an overflow, which counts as a failure and leads to
  // the plain date format below. So does a failed udat_open, since `error` is passed on.
  char16_t name[32];
  const int32_t length =
      udat_getSymbols(names.get(), UDAT_SHORT_MONTHS, date.Month() - 1, name, std::size(name), &error);
  if (U_FAILURE(error)) return date.Format("MMM");
  std::string text;
  // Takes each UTF-16 unit for a whole character, which holds for letters up to U+FFFF.
  for (const char16_t letter : std::u16string_view(name, length)) core::utf8::Append(text, letter);
  return ToUpper(LocalizedString(text)).Text;
}

}  // namespace

LocalizedString MetagameUtil::Days(int32_t days) { return Localizer::Localize("day_abbreviation", {days}); }
LocalizedString MetagameUtil::Hours(int32_t hours) {
  return Localizer::Localize("hour_abbreviation", {hours});
}
LocalizedString MetagameUtil::Minutes(int32_t minutes) {
  return Localizer::Localize("min_abbreviation", {minutes});
}
LocalizedString MetagameUtil::Seconds(int32_t seconds) {
  return Localizer::Localize("second_abbreviation", {seconds});
}

std::string MetagameUtil::PrettyStringFromSeconds(int64_t totalSeconds) {
  const Span span(totalSeconds);
  // From 24 hours on, shows days and the hours left over: 90061 seconds are 1 day and 1 hour,
  // while 86400 are just 1 day, as Pair leaves out the 0.
  return span.hours < 24 ? ShortSpan(span) : Pair(Days(span.hours / 24), span.hours % 24, Hours);
}

std::string MetagameUtil::PrettyStringFromSecondToDays(int64_t totalSeconds) {
  const Span span(totalSeconds);
  if (span.hours < 24) return ShortSpan(span);
  // The singular text covers 24 to 47 hours, where the division gives 1. At 48 hours the plural
  // starts with 2.
  return Localizer::Localize(span.hours < 48 ? "day_text" : "days_text", {span.hours / 24}).Text;
}

std::string MetagameUtil::PrettyStringFromSecondsFull(int64_t totalSeconds) {
  const Span span(totalSeconds);
  // Under an hour, ShortSpan already shows all there is. From then on units of 0 are shown too:
  // 3600 gives 1 hour, 0 minutes and 0 seconds.
  if (span.hours < 1) return ShortSpan(span);
  if (span.hours < 24)
    return FormatPositional("{0} {1} {2}", {Hours(span.hours), Minutes(span.minutes), Seconds(span.seconds)});
  return FormatPositional("{0} {1} {2} {3}", {Days(span.hours / 24), Hours(span.hours % 24),
                                              Minutes(span.minutes), Seconds(span.seconds)});
}

LocalizedString MetagameUtil::SimplePrettyStringFromSeconds(int64_t totalSeconds) {
  const Span span(totalSeconds);
  // Shows a single unit, rounded down, and never days: 90000 seconds are 25 hours.
  if (span.hours > 0) return Hours(span.hours);
  return span.minutes > 0 ? Minutes(span.minutes) : Seconds(span.seconds);
}

LocalizedString MetagameUtil::PrettyStringFromSecondsChatMessage(int64_t totalSeconds) {
  const Span span(totalSeconds);
  // Negative times end here as well, for instance when a message's time is slightly ahead of the
  // clock.
  if (span.hours < 1 && span.minutes < 1) return Localizer::Localize("just_now_label");
  const LocalizedString minutes = Minutes(span.minutes);
  std::string time = minutes.Text;
  // Seconds are left out, but 0 minutes are not: 7200 seconds show 2 hours and 0 minutes.
  if (span.hours >= 24)
    time = FormatPositional("{0} {1} {2}", {Days(span.hours / 24), Hours(span.hours % 24), minutes});
  else if (span.hours >= 1)
    time = FormatPositional("{0} {1}", {Hours(span.hours), minutes});
  return Localizer::Localize("time_ago_label", {time});
}

LocalizedString MetagameUtil::GetBagLabelByAssetName(std::string_view nameKey) {
  // The name is a key itself, so it is localized first and then fills the placeholder of the
  // title.
  return Localizer::Localize("bag_shop_cell_title", {Localizer::Localize(nameKey)});
}

LocalizedString MetagameUtil::GetTourLabel(int32_t tourNumber) {
  return Localizer::Localize("matchlog_tour_label", {tourNumber});
}

std::string MetagameUtil::FormatOrdinal(int32_t value) {
  if (Localization::GetSelectedLanguageEnum() != LanguageEnum::English)
    return FormatPositional("#{0}", {value});
  constexpr std::string_view Endings[] = {"th", "st", "nd", "rd"};
  // 11 to 13 take "th" in spite of their last digit, also in 111 or 212. 21 isn't one of them and
  // gets "st".
  const bool isTeen = value % 100 >= 11 && value % 100 <= 13;
  const int32_t last = value % 10;
  // The remainder of a negative number is negative or 0 in C++, so -1 gives -1 and takes "th"
  // instead of an index outside the array.
  return FormatPositional("{0}{1}", {value, Endings[isTeen || last < 0 || last > 3 ? 0 : last]});
}

std::string MetagameUtil::FormatBigNumber(int64_t number, int32_t decimalPlaces) {
  static constexpr std::string_view Western[] = {"", "K", "M", "B", "T", "Qa", "Qi", "Sx"};
  static constexpr std::string_view Simplified[] = {"", "万", "亿", "兆", "京", "垓", "秭", "穣", "沟", "澗"};
  static constexpr std::string_view Traditional[] = {"",   "萬", "億", "兆", "京",
                                                     "垓", "秭", "穰", "溝", "澗"};
  static constexpr std::string_view Japanese[] = {"", "万", "億", "兆", "京", "垓", "秭", "穣", "溝", "澗"};
  static constexpr std::string_view Korean[] = {"", "만", "억", "조", "경", "해", "자", "양", "구", "간"};
  if (number < 0) {
    // The smallest number has no positive counterpart.
    return "-" + FormatBigNumber(-std::max(number, -std::numeric_limits<int64_t>::max()), decimalPlaces);
  }
  // Smaller numbers are written out, so 9999 has no suffix in any language. With one decimal
  // place, 12345 is 12.3K in English and 1.2万 in Japanese.
  if (number < 10'000) return core::FormatNumber(number, "n0");
  switch (Localization::GetSelectedLanguageEnum()) {
    case LanguageEnum::ChineseSimplified:
      return FormatBigNumberWithSuffix(number, decimalPlaces, 10'000, Simplified);
    case LanguageEnum::ChineseTraditional:
      return FormatBigNumberWithSuffix(number, decimalPlaces, 10'000, Traditional);
    case LanguageEnum::Japanese: return FormatBigNumberWithSuffix(number, decimalPlaces, 10'000, Japanese);
    case LanguageEnum::Korean: return FormatBigNumberWithSuffix(number, decimalPlaces, 10'000, Korean);
    default: return FormatBigNumberWithSuffix(number, decimalPlaces, 1000, Western);
  }
}

// Uses the largest unit of which there is at least one.
std::string MetagameUtil::FormatBigNumberWithSuffix(int64_t number, int32_t decimalPlaces,
                                                    int64_t numeralBase,
                                                    std::span<const std::string_view> suffixes) {
  double amount = static_cast<double>(number);
  size_t unit = 0;
  // 2,500,000 with a base of 1000 is divided twice and becomes 2.5 with the third suffix. The loop
  // stops at the last suffix, where the amount may stay above the base. `suffixes` must not be
  // empty, as one is read in any case.
  for (; amount >= static_cast<double>(numeralBase) && unit + 1 < suffixes.size(); ++unit)
    amount /= static_cast<double>(numeralBase);
  return WithUnit(amount, decimalPlaces, suffixes[unit]);
}

std::string MetagameUtil::FormatBigNumberWestern(int64_t number, std::span<const std::string_view> suffixes) {
  return FormatBigNumberWithSuffix(number, 1, 1000, suffixes);
}

std::string MetagameUtil::FormatBigNumberCJK(int64_t number, std::span<const std::string_view> suffixes) {
  // Numbers from 1000 to 9999 are shown as a fraction of ten thousand: 3000 becomes 0.3 with the
  // second suffix. Without a second suffix, the usual way is taken.
  if (number < 1000 || number >= 10'000 || suffixes.size() < 2)
    return FormatBigNumberWithSuffix(number, 1, 10'000, suffixes);
  return WithUnit(static_cast<double>(number) / 10'000, 1, suffixes[1]);
}

std::pair<std::string, MetagameUtil::SizeFormat> MetagameUtil::FormatBytesWithSuffix(
    uint64_t sizeInBytes, std::string_view decimals) {
  constexpr std::string_view Units[] = {" B", " KB", " MB", " GB"};
  int32_t unit = 0;
  // Stops at GB, so larger sizes just get larger numbers. 1536 is divided once, to 1.5, and gives
  // KB.
  for (float size = static_cast<float>(sizeInBytes); size >= 1024 && unit < 3; size /= 1024) ++unit;
  // The index serves as the enum value too, so SizeFormat has to keep the order of Units.
  const auto format = static_cast<SizeFormat>(unit);
  return {FormatBytes(sizeInBytes, format, decimals).append(Units[unit]), format};
}

std::string MetagameUtil::FormatBytes(uint64_t sizeInBytes, SizeFormat format, std::string_view decimals) {
  if (format == SizeFormat::Bytes) return core::FormatNumber(sizeInBytes, decimals);
  // Each step of the format divides by 1024, which is 2 to the power of 10: KB scales by 2^-10, MB
  // by 2^-20.
  return core::FormatNumber(std::ldexp(static_cast<float>(sizeInBytes), -10 * static_cast<int32_t>(format)),
                            decimals);
}

std::string MetagameUtil::TournamentDateFormat(core::DateTime startTime, core::DateTime finalTime,
                                               bool displayYear) {
  // Converted before days and months are read, because the local date can differ from the one
  // passed in.
  startTime = startTime.ToLocal();
  finalTime = finalTime.ToLocal();
  const int first = startTime.Day(), last = finalTime.Day();
  const std::string year = displayYear ? " " + std::to_string(finalTime.Year()) : "";
  if (startTime.Month() == finalTime.Month()) {
    // An event within one day shows that day once. From the 3rd to the 9th of March, with the
    // year, this gives "3 - 9 MAR 2024".
    const std::string days = FormatPositional(first == last ? "{0}" : "{0} - {1}", {first, last});
    return days + " " + MonthName(startTime) + year;
  }
  std::string start = FormatPositional("{0} {1} ", {first, MonthName(startTime)});
  // The first year is shown only if it differs; otherwise the year at the end stands for both
  // dates.
  if (displayYear && startTime.Year() != finalTime.Year()) start += " " + std::to_string(startTime.Year());
  return FormatPositional("{0} - {1} {2}{3}", {start, last, MonthName(finalTime), year});
}

}  // namespace ui
