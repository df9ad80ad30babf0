/*
 * Settings for racket strings, boosters and other card features, with the defaults that hold where
 * nothing is configured. Each Enabled flag starts as false, so these features stay off until they
 * are switched on. The types are plain data; the few methods only interpret fields and don't check
 * Enabled, which is left to the caller.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace configuration {

// The trade of surplus racket strings for other ones.
struct StringTradeConfiguration {
  bool Enabled = false;
  int32_t ExceedingQuantity = 10, LoseQuantity = 6, ReceiveQuantity = 3, OptionsQuantity = 3;
  // Durations as text in Go's notation; the methods below convert them, so "24h" is 86400 seconds.
  std::string RefreshTime = "48h", PremiumRefreshTime = "24h", RefreshTimeTolerance = "5m";
  int32_t WaitCacheSeconds = 1;
  std::vector<std::string> SpecialStringsNotAllowedToTrade;
  std::vector<int32_t> ClaimCostProgression;

  // In seconds.
  int32_t RefreshTimeInt() const;
  int32_t PremiumRefreshTimeInt() const;
  int32_t RefreshTimeToleranceInt() const;
};

struct StringsToBoosters {
  bool Enabled = false;
};
struct UnlimitedNylonStringsConfiguration {
  bool Enabled = false;
};

struct StringRecommendationV2Config {
  float StaminaDiffPercent = 0.2f, AgilityDiffPercent = 0.3f, StaminaBuffWeight = 1,
        ScoreBuffForehandWeight = 0.8f, ScoreBuffBackhandWeight = 0.8f, ScoreBuffVolleyWeight = 0.8f,
        ScoreBuffServeWeight = 0.7f, QuickCatchWeight = 0.6f, LongCatchWeight = 0.5f,
        CriticalBuffWeight = 0.3f, QuickCatchCharWeight = 0, LongCatchCharWeight = 0;
  std::vector<std::string> QuickCatchCharacters, LongCatchCharacters;
};
struct StringRecommendationRemoteConfig {
  int32_t Version = 0;
  // Held by value, so its defaults are present whatever Version says.
  StringRecommendationV2Config V2Config;
};

struct FeaturedStringsConfiguration {
  bool Enabled = false;
};

struct BoostersConfiguration {
  bool Enabled = false, PurchaseWithGemsEnabled = false, StringsToLeft = false, TutorialEnabled = false,
       TutorialVideoDisabled = false;
};

// Whether the characters' own moves are shown.
struct SignatureMovesConfiguration {
  bool Enabled = false;
};

struct DeckRecommendationConfiguration {
  bool Enabled = false;
};

// EffectMode casts configured numbers straight to this enum, so a new order would change the
// meaning of numbers already in use.
ENUM(DualCharacterEffectMode, int32_t, Off, Automatic, Gyroscope)
struct DualCharacterEffectConfiguration {
  // Text instead of the enum, because a configuration may hold a name or a number.
  std::string Mode = "gyroscope";

  DualCharacterEffectMode EffectMode() const;
};

struct Wildcards {
  bool Enabled = false;
  std::vector<std::string> AllowedStrings;
  std::map<std::string, int32_t> Caps;  // by rarity, in lower case

  // Matches the exact id including its case, unlike GetCap, and returns false for an empty list.
  bool IsAllowedString(std::string_view stringId) const {
    return std::ranges::find(AllowedStrings, stringId) != AllowedStrings.end();
  }
  int32_t GetCap(std::string_view rarity) const;  // 0 if there is none
};

struct PurchaseWithGemsBadgeConfiguration {
  bool Enabled = false;
  // These keys are in upper case, unlike those of Wildcards::Caps, and the map distinguishes case:
  // "COMMON" finds 10, "common" finds nothing.
  std::map<std::string, int32_t> CopiesThresholdPerRarity{
      {"COMMON", 10}, {"RARE", 3}, {"EPIC", 1}, {"UNIQUE", 1}};
};
struct PurchaseAnyCardWithGemsConfiguration {
  bool Enabled = false;
  // Has its own Enabled flag, which is independent of the one above.
  PurchaseWithGemsBadgeConfiguration Badge;
};

}  // namespace configuration
