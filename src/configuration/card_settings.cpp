/*
 * Ties the card and string settings to their configuration names and converts the values that are
 * configured as text. Durations become whole seconds, the dual character effect becomes an enum
 * value, and rarities are brought to lower case before their cap is looked up. The conversions run
 * on each call and store nothing, so they follow any change of the fields.
 */
#include "configuration/card_settings.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "foundation/time/date_extensions.h"

// Badge and V2Config name fields that are structs with lists of their own, so the data nests in
// the same way as the types.
FIELDS(configuration::StringTradeConfiguration, {"Enabled", &R::Enabled},
       {"ExceedingQuantity", &R::ExceedingQuantity}, {"LoseQuantity", &R::LoseQuantity},
       {"ReceiveQuantity", &R::ReceiveQuantity}, {"OptionsQuantity", &R::OptionsQuantity},
       {"RefreshTime", &R::RefreshTime}, {"PremiumRefreshTime", &R::PremiumRefreshTime},
       {"RefreshTimeTolerance", &R::RefreshTimeTolerance}, {"WaitCacheSeconds", &R::WaitCacheSeconds},
       {"SpecialStringsNotAllowedToTrade", &R::SpecialStringsNotAllowedToTrade},
       {"ClaimCostProgression", &R::ClaimCostProgression})
FIELDS(configuration::StringsToBoosters, {"Enabled", &R::Enabled})
FIELDS(configuration::UnlimitedNylonStringsConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::StringRecommendationV2Config, {"StaminaDiffPercent", &R::StaminaDiffPercent},
       {"AgilityDiffPercent", &R::AgilityDiffPercent}, {"StaminaBuffWeight", &R::StaminaBuffWeight},
       {"ScoreBuffForehandWeight", &R::ScoreBuffForehandWeight},
       {"ScoreBuffBackhandWeight", &R::ScoreBuffBackhandWeight},
       {"ScoreBuffVolleyWeight", &R::ScoreBuffVolleyWeight},
       {"ScoreBuffServeWeight", &R::ScoreBuffServeWeight}, {"QuickCatchWeight", &R::QuickCatchWeight},
       {"LongCatchWeight", &R::LongCatchWeight}, {"CriticalBuffWeight", &R::CriticalBuffWeight},
       {"QuickCatchCharWeight", &R::QuickCatchCharWeight}, {"LongCatchCharWeight", &R::LongCatchCharWeight},
       {"QuickCatchCharacters", &R::QuickCatchCharacters}, {"LongCatchCharacters", &R::LongCatchCharacters})
FIELDS(configuration::StringRecommendationRemoteConfig, {"Version", &R::Version}, {"V2Config", &R::V2Config})
FIELDS(configuration::FeaturedStringsConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::BoostersConfiguration, {"Enabled", &R::Enabled},
       {"PurchaseWithGemsEnabled", &R::PurchaseWithGemsEnabled}, {"StringsToLeft", &R::StringsToLeft},
       {"TutorialEnabled", &R::TutorialEnabled}, {"TutorialVideoDisabled", &R::TutorialVideoDisabled})
FIELDS(configuration::SignatureMovesConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::DeckRecommendationConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::DualCharacterEffectConfiguration, {"Mode", &R::Mode})
FIELDS(configuration::Wildcards, {"Enabled", &R::Enabled}, {"AllowedStrings", &R::AllowedStrings},
       {"Caps", &R::Caps})
FIELDS(configuration::PurchaseWithGemsBadgeConfiguration, {"Enabled", &R::Enabled},
       {"CopiesThresholdPerRarity", &R::CopiesThresholdPerRarity})
FIELDS(configuration::PurchaseAnyCardWithGemsConfiguration, {"Enabled", &R::Enabled}, {"Badge", &R::Badge})

namespace configuration {

// Dividing by one second gives a plain number: "48h" becomes 172800 and "5m" becomes 300. Parts of
// a second are dropped. The result has to fit 32 bits, which is enough for about 68 years.
static int32_t Seconds(std::string_view duration) {
  return static_cast<int32_t>(foundation::ParseStringGoDuration(duration) / std::chrono::seconds(1));
}

int32_t StringTradeConfiguration::RefreshTimeInt() const { return Seconds(RefreshTime); }
int32_t StringTradeConfiguration::PremiumRefreshTimeInt() const { return Seconds(PremiumRefreshTime); }
int32_t StringTradeConfiguration::RefreshTimeToleranceInt() const { return Seconds(RefreshTimeTolerance); }

// Accepts a name in any case or a number, and tries the name first. The default "gyroscope"
// matches Gyroscope, while "1" matches no name and becomes the enumerator with that value. Text
// that is neither, such as a misspelled name, turns the effect off.
DualCharacterEffectMode DualCharacterEffectConfiguration::EffectMode() const {
  if (const auto mode = core::ParseIgnoringCase<DualCharacterEffectMode>(Mode)) return *mode;
  const auto number = core::ParseNumber<int32_t>(Mode);
  return number ? static_cast<DualCharacterEffectMode>(*number) : DualCharacterEffectMode::Off;
}

// Callers may pass the rarity in any case: "EPIC" and "Epic" both look up "epic". That works only
// if the keys of Caps are in lower case, since they are compared as they stand.
int32_t Wildcards::GetCap(std::string_view rarity) const {
  std::string key(rarity);
  // Taking the character as uint8_t matters, because tolower is undefined for negative values
  // other than EOF, and a plain char can be negative.
  std::ranges::transform(key, key.begin(), [](uint8_t c) { return std::tolower(c); });
  // Uses find because the method is const and a lookup must not add an entry for an unknown
  // rarity.
  const auto cap = Caps.find(key);
  return cap == Caps.end() ? 0 : cap->second;
}

}  // namespace configuration
