/*
 * Merges the remote configuration into the one shared HapticConfig, section by section. Each
 * pattern passes through Resolve, which has ParseAhap translate it or fall back on the default,
 * and then adapts its strength to Android. Code that holds the reference from Current sees the
 * changes at once.
 */
#include "foundation/client/haptic_config.h"

#include "configuration/haptics_settings.h"
#include "engine/core/numbers.h"

namespace foundation {

HapticConfig& HapticConfig::Current() {
  static HapticConfig config;
  return config;
}

void HapticConfig::ApplyFrom(const configuration::HapticsConfiguration& remote, bool isAndroid) {
  // A fresh object supplies the defaults. Falling back on the current values instead would keep
  // patterns from an earlier remote configuration.
  const HapticConfig byDefault;
  // Member pointers let one function name both the pattern to set and its default.
  const auto take = [&](HapticPattern HapticConfig::*pattern,
                        const std::optional<configuration::AhapPattern>& from, float androidScale) {
    this->*pattern = Resolve(from, byDefault.*pattern, isAndroid, androidScale);
  };
  // A missing section leaves its switch and patterns as they are, whereas a pattern missing from a
  // present section returns to its default.
  if (const auto& section = remote.HapticsGameplay) {
    GameplayEnabled = section->Enabled;
    ErrorMax = section->ErrorMax;
    GoodStrokeMaxError = section->GoodStrokeMaxError;
    take(&HapticConfig::GoodStroke, section->GoodStroke, section->GoodStrokeAndroidScale);
    take(&HapticConfig::BadStroke, section->BadStroke, section->BadStrokeAndroidScale);
    take(&HapticConfig::CriticalStroke, section->CriticalStroke, section->CriticalStrokeAndroidScale);
  }
  if (const auto& section = remote.HapticsUi) {
    UiEnabled = section->Enabled;
    take(&HapticConfig::UiButtonClick, section->ButtonClick, section->ButtonClickAndroidScale);
  }
  if (const auto& section = remote.HapticsRewards) {
    RewardsEnabled = section->Enabled;
    take(&HapticConfig::Coins, section->Coins, section->CoinsAndroidScale);
  }
  if (const auto& section = remote.HapticsGacha) {
    GachaEnabled = section->Enabled;
    take(&HapticConfig::GachaReveal, section->Reveal, section->RevealAndroidScale);
    take(&HapticConfig::GachaScroll, section->Scroll, section->ScrollAndroidScale);
  }
  if (const auto& section = remote.HapticsTrophyRoad) {
    TrophyRoadEnabled = section->Enabled;
    take(&HapticConfig::TrophyMilestone, section->Milestone, section->MilestoneAndroidScale);
  }
  if (const auto& section = remote.HapticsPopABarrel) PopABarrelEnabled = section->Enabled;
  if (const auto& section = remote.HapticsBullseye) {
    BullseyeEnabled = section->Enabled;
    take(&HapticConfig::BullseyeHit, section->Hit, section->HitAndroidScale);
  }
  if (const auto& section = remote.HapticsBossMode) {
    BossModeEnabled = section->Enabled;
    take(&HapticConfig::GiantGrow, section->GiantGrow, section->GiantGrowAndroidScale);
    take(&HapticConfig::GiantShrink, section->GiantShrink, section->GiantShrinkAndroidScale);
  }
  // These two belong to no section, so each call overwrites them.
  MaxDisabledAndroidApi = remote.HapticsMaxDisabledAndroidApi;
  UsePackageHaptics = remote.HapticsUsePackageHaptics;
}

HapticPattern HapticConfig::Resolve(const std::optional<configuration::AhapPattern>& remote,
                                    const HapticPattern& byDefault, bool isAndroid, float androidScale) {
  HapticPattern pattern = ParseAhap(remote, byDefault);
  // The scale also applies to a default pattern. With a scale of 2, the default BadStroke goes
  // from 0.7 to 1.4 and is cut to 1; with 0.5 it becomes 0.35. Other platforms keep the
  // intensities unscaled.
  if (isAndroid && !core::Approximately(androidScale, 1))
    for (HapticStep& step : pattern) step.Intensity = core::Clamp01(step.Intensity * androidScale);
  return pattern;
}

HapticPattern HapticConfig::ParseAhap(const std::optional<configuration::AhapPattern>& remote,
                                      const HapticPattern& fallback) {
  HapticPattern pattern;
  if (!remote) return fallback;
  for (const configuration::AhapPatternEntry& entry : remote->Pattern) {
    // Entries without an event add no step.
    if (!entry.Event) continue;
    const configuration::AhapEvent& event = *entry.Event;
    // Looks a parameter up by its name; the first match counts, and a missing one takes the given
    // value.
    const auto parameter = [&](std::string_view name, float otherwise) {
      const auto found =
          std::ranges::find(event.EventParameters, name, &configuration::AhapEventParameter::ParameterID);
      return found == event.EventParameters.end() ? otherwise : found->ParameterValue;
    };
    // Any type but "HapticContinuous" makes the step transient. Such an event at 0.05 s without
    // parameters gets intensity 1 and sharpness 0.5.
    pattern.push_back({event.EventType == "HapticContinuous", parameter("HapticIntensity", 1),
                       parameter("HapticSharpness", 0.5f), event.EventDuration, event.Time});
  }
  // A pattern that yields no steps counts as missing, so an empty one can't silence a vibration;
  // the section's Enabled switch is there for that.
  return pattern.empty() ? fallback : pattern;
}

}  // namespace foundation
