/*
 * Translates between the ads library's texts and the game's structs. Ads and strategies are parsed
 * from text, with fallbacks in place of errors. Player metadata goes the other way, as lines of
 * fields separated by "|", and Escaped keeps keys and values from breaking that format.
 */
#include "liveops/deviceads/ad_data.h"

#include "engine/core/json.h"
#include "engine/core/text.h"

namespace liveops {

template <class T>
static T NumberOf(std::string_view text) {
  return core::ParseNumber<T>(core::Trim(text)).value_or(T());
}

std::vector<OrvAdInfo> ParseAdInfoList(std::string_view text) {
  std::vector<OrvAdInfo> ads;
  for (const std::string_view line : core::Split(text, '\n')) {
    const std::vector<std::string_view> fields = core::Split(line, '|');
    // Eight fields are required, which also skips blank lines. The ninth and tenth are optional.
    if (fields.size() < 8) continue;
    OrvAdInfo& ad = ads.emplace_back();
    ad.MediationId = MediationId(NumberOf<int32_t>(fields[0]));
    ad.BidFloor = NumberOf<double>(fields[1]);
    ad.AdNetworkName = fields[2];
    ad.AdNetwork = AdNetwork(NumberOf<int32_t>(fields[3]));
    ad.Revenue = NumberOf<double>(fields[4]);
    ad.Precision = fields[5];
    ad.AdUnitId = fields[6];
    ad.AdType = AdType(NumberOf<int32_t>(fields[7]));
    if (fields.size() < 9) continue;
    const auto served = core::ParseNumber<int32_t>(core::Trim(fields[8]));
    // NumberOf won't do here: its 0 for a bad text would mean Rewarded. Bad or negative numbers
    // leave the type unset.
    if (served && *served >= 0) ad.ServedAdType = AdType(*served);
    if (fields.size() > 9) ad.CreativeId = fields[9];
  }
  return ads;
}

AdStrategy ParseStrategy(std::string_view text) {
  static const std::map<std::string_view, AdStrategy> strategies{
      {"BACK_TO_BACK_ADS", AdStrategy::BackToBackAds},
      {"SWAP_AD", AdStrategy::SwapAd},
      {"BANNER_ADJUSTED", AdStrategy::BannerAdjusted},
      {"DURATION_ADJUSTED", AdStrategy::DurationAdjusted}};
  const auto known = strategies.find(text);
  return known == strategies.end() ? AdStrategy::Default : known->second;
}

// Backslashes must be doubled first, or those added for "|" and line breaks would be doubled too:
// a|b becomes a\|b, not a\\|b.
static std::string Escaped(std::string_view text) {
  return core::Replace(core::Replace(core::Replace(text, "\\", "\\\\"), "|", "\\|"), "\n", "\\n");
}

std::string OrvAdsMetadata::CreationDateText() const {
  return PlayerCreationDate ? PlayerCreationDate->ToUtc().Format("yyyy-MM-dd'T'HH:mm:ss'Z'") : "";
}

std::string OrvAdsMetadata::PlayerSegmentText() const {
  std::vector<std::string> lines;
  for (const auto& [key, value] : PlayerSegment)
    if (!key.empty()) lines.push_back(Escaped(key) + "|" + Escaped(value));
  return core::Join(lines, "\n");
}

std::string OrvAdsMetadata::CustomValuesText() const {
  std::vector<std::string> lines;
  for (const auto& [key, value] : CustomValues) {
    // The letter depends on the order of types in Value: bool, int64_t, double, string. The
    // integer 5 under "level" becomes i|level|5.
    const char kind = "bids"[value.index()];
    const auto* const text = std::get_if<std::string>(&value);
    // Strings bypass the JSON writer, which would put them in quotes.
    const std::string written =
        text ? *text : std::visit([](const auto& known) { return json::Write(json::Value(known)); }, value);
    lines.push_back(std::string(1, kind) + "|" + Escaped(key) + "|" + Escaped(written));
  }
  return core::Join(lines, "\n");
}

}  // namespace liveops
