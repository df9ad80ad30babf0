#pragma once

#include "engine/core/date_time.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {

// Times, numbers, sizes and dates as screens show them, in the player's language.
struct MetagameUtil {
  static LocalizedString Days(int32_t days);
  static LocalizedString Hours(int32_t hours);
  static LocalizedString Minutes(int32_t minutes);
  static LocalizedString Seconds(int32_t seconds);

  static std::string PrettyStringFromSeconds(int64_t totalSeconds);       // the two largest units: "1d 1h"
  static std::string PrettyStringFromSecondToDays(int64_t totalSeconds);  // only days, if any: "2 days"
  static std::string PrettyStringFromSecondsFull(int64_t totalSeconds);   // all units down to seconds
  static LocalizedString SimplePrettyStringFromSeconds(
      int64_t totalSeconds);  // the largest unit, but never days
  static LocalizedString PrettyStringFromSecondsChatMessage(int64_t totalSeconds);  // "3h 5m ago"

  static LocalizedString GetBagLabelByAssetName(std::string_view nameKey);
  static LocalizedString GetTourLabel(int32_t tourNumber);
  // "2nd"; "#2" in languages other than English.
  static std::string FormatOrdinal(int32_t value);

  // "9,999", "12.3K", "5.7万".
  static std::string FormatBigNumber(int64_t number, int32_t decimalPlaces);
  // `suffixes` has one entry for each power of `numeralBase`, starting at 1.
  static std::string FormatBigNumberWithSuffix(int64_t number, int32_t decimalPlaces, int64_t numeralBase,
                                               std::span<const std::string_view> suffixes);
  // Both show one decimal at most. Western units are thousands; CJK units are ten thousands, used from 1,000
  // ("0.1万") on.
  static std::string FormatBigNumberWestern(int64_t number, std::span<const std::string_view> suffixes);
  static std::string FormatBigNumberCJK(int64_t number, std::span<const std::string_view> suffixes);

  enum class SizeFormat : int32_t { Bytes, KBytes, MBytes, GBytes };
  static std::pair<std::string, SizeFormat> FormatBytesWithSuffix(uint64_t sizeInBytes,
                                                                  std::string_view decimals);
  static std::string FormatBytes(uint64_t sizeInBytes, SizeFormat format, std::string_view decimals);

  static std::string TournamentDateFormat(core::DateTime startTime, core::DateTime finalTime,
                                          bool displayYear);
};

}  // namespace ui
