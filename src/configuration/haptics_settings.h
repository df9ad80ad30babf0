/*
 * Holds the haptics settings as plain data: one section for each area of the game, and the
 * vibration patterns that the sections carry. Each section has its own Enabled switch, and each
 * pattern comes with its own scale for Android. HapticsConfiguration gathers the sections. The
 * initializers are the values that hold where nothing else is set.
 */
#pragma once

namespace configuration {

// A pattern as the online services write it, in Apple's haptic and audio format.
struct AhapEventParameter {
  std::string ParameterID;
  float ParameterValue = 0;
};
struct AhapEvent {
  std::string EventType;
  // Both are in seconds, and Time counts from the start of the pattern. The default duration of 0
  // suits events without a length, such as transients.
  float Time = 0, EventDuration = 0;
  std::vector<AhapEventParameter> EventParameters;
};
struct AhapPatternEntry {
  // Apple's format also allows entries that are not events, such as parameter curves, so this can
  // be empty and needs a check before use.
  std::optional<AhapEvent> Event;
};
struct AhapMetadata {
  std::string Project, Created, Description;
};
struct AhapPattern {
  float Version = 1;
  AhapMetadata Metadata;
  std::vector<AhapPatternEntry> Pattern;
};

// What the online services set for each area. A scale weakens its pattern on Android.
struct HapticsGameplayConfiguration {
  bool Enabled = true;
  float ErrorMax = 1, GoodStrokeMaxError = 0.65f;
  // Empty until a pattern is supplied, so a section can be enabled and still hold nothing to play.
  std::optional<AhapPattern> GoodStroke, BadStroke, CriticalStroke;
  float GoodStrokeAndroidScale = 0.55f, BadStrokeAndroidScale = 0.6f, CriticalStrokeAndroidScale = 0.9f;
};
struct HapticsUiConfiguration {
  bool Enabled = true;
  std::optional<AhapPattern> ButtonClick;
  float ButtonClickAndroidScale = 0.6f;
};
struct HapticsRewardsConfiguration {
  bool Enabled = true;
  std::optional<AhapPattern> Coins;
  float CoinsAndroidScale = 1;
};
struct HapticsGachaConfiguration {
  bool Enabled = true;
  std::optional<AhapPattern> Reveal, Scroll;
  float RevealAndroidScale = 0.85f, ScrollAndroidScale = 0.6f;
};
struct HapticsTrophyRoadConfiguration {
  bool Enabled = true;
  std::optional<AhapPattern> Milestone;
  float MilestoneAndroidScale = 0.8f;
};
struct HapticsPopABarrelConfiguration {
  bool Enabled = true;
};
struct HapticsBullseyeConfiguration {
  bool Enabled = true;
  std::optional<AhapPattern> Hit;
  float HitAndroidScale = 0.85f;
};
struct HapticsBossModeConfiguration {
  bool Enabled = true;
  std::optional<AhapPattern> GiantGrow, GiantShrink;
  float GiantGrowAndroidScale = 0.9f, GiantShrinkAndroidScale = 0.85f;
};

// The members of the remote configuration that haptics read. A missing section changes nothing.
struct HapticsConfiguration {
  // The sections start as filled optionals with their defaults, so haptics begin enabled in each
  // area. Readers must still check for a value, since an optional can be emptied.
  std::optional<HapticsGameplayConfiguration> HapticsGameplay = HapticsGameplayConfiguration{};
  std::optional<HapticsUiConfiguration> HapticsUi = HapticsUiConfiguration{};
  std::optional<HapticsRewardsConfiguration> HapticsRewards = HapticsRewardsConfiguration{};
  std::optional<HapticsGachaConfiguration> HapticsGacha = HapticsGachaConfiguration{};
  std::optional<HapticsTrophyRoadConfiguration> HapticsTrophyRoad = HapticsTrophyRoadConfiguration{};
  std::optional<HapticsPopABarrelConfiguration> HapticsPopABarrel = HapticsPopABarrelConfiguration{};
  std::optional<HapticsBullseyeConfiguration> HapticsBullseye = HapticsBullseyeConfiguration{};
  std::optional<HapticsBossModeConfiguration> HapticsBossMode = HapticsBossModeConfiguration{};
  int32_t HapticsMaxDisabledAndroidApi = 32;
  bool HapticsUsePackageHaptics = false;
};

}  // namespace configuration
