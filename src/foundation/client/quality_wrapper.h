#pragma once

#include "configuration/quality_settings.h"
#include "engine/core/event.h"

namespace foundation {

// The graphics quality that the player chose, and what it allows.
class QualityWrapper {
 public:
  static constexpr std::array<std::string_view, 3> QualityNames{"low", "medium", "high"};
  static int32_t NumberOfQualities() { return int32_t(QualityNames.size()); }
  static std::string_view QualityName(int32_t level);  // the name of the nearest valid level

  static int32_t Level();  // the player's choice, else the device's automatic level, else "high"
  static std::string_view LevelName() { return QualityName(Level()); }
  static void SetQuality(int32_t level);
  static void Give(int32_t level);  // sets the automatic level; a player's own choice stays
  static inline core::Event<int32_t, int32_t> QualityChanged;  // the old and the new level

  static inline int32_t DefaultLevel = -1;  // what this device gets by default; −1: unknown
  static inline configuration::QualityConfiguration QualitySettingsConfig;

  static bool EnableCloth() { return Level() >= QualitySettingsConfig.EnableClothQualityRequirement; }
  static bool EnableVideo() { return Level() >= QualitySettingsConfig.EnableArenaVideoQualityRequirement; }
  static bool EnableDualCharacterGyro() {
    return Level() >= QualitySettingsConfig.EnableDualCharacterGyroQualityRequirement;
  }
  static bool ShouldDisableObject(int32_t id);

 private:
  static inline int32_t _given = int32_t(QualityNames.size()) - 1;
};

// The quality levels from which each kind of blur is enabled.
class BlurSettings {
 public:
  static constexpr std::string_view kTiltShiftEnabled = "TiltShiftEnabled";
  static constexpr std::string_view kUiDynamicBlurEnabled = "UiDynamicBlurEnabled";
  static constexpr std::string_view kUiStaticBlurEnabled = "UiStaticBlurEnabled";

  static void SetBlurSettings(int32_t tiltShift, int32_t uiDynamicBlur, int32_t uiStaticBlur);
  static bool IsTiltShiftEnabled() { return QualityWrapper::Level() >= _tiltShift; }
  // Enabled at lower levels than the tilt shift, because a sharp crowd distracts from the champion in front
  // of it.
  static bool IsDepthOfFieldEnabled() { return QualityWrapper::Level() >= std::min(1, _tiltShift); }
  static bool IsUiDynamicBlurEnabled() { return QualityWrapper::Level() >= _uiDynamicBlur; }
  static bool IsUiStaticBlurEnabled() { return QualityWrapper::Level() >= _uiStaticBlur; }

 private:
  static inline int32_t _tiltShift = 0, _uiDynamicBlur = 0, _uiStaticBlur = 0;
};

}  // namespace foundation
