#pragma once

#include "configuration/quality_config.h"
#include "engine/device/information.h"

namespace foundation {

// What identifies a device in the quality tables.
struct DeviceSpecs {
  device::Platform platform = device::Platform::Android;
  std::string tier;  // from content/resources/DeviceTierData.json; empty: not listed there
  std::string model, graphicCardName;

  static DeviceSpecs Get();
  std::string ToString() const;
};

// Decides on a device's quality level: the first rule that knows the device wins.
struct ClassificationStrategy {
  using Rule = std::optional<int32_t> (*)(const configuration::QualityConfig&, const DeviceSpecs&);
  std::vector<Rule> Rules;

  // Returns the strategy that operators call `name`. Any other name gives the default: by model, then by
  // graphics card, then by tier.
  static ClassificationStrategy Named(std::string_view name);

  std::optional<int32_t> Classify(const configuration::QualityConfig& config, const DeviceSpecs& specs) const;
};

// The quality settings that ship with the program: content/resources/QualitySettingsData.json.
struct QualitySettingsData {
  struct Platform {
    device::Platform platform = device::Platform::Android;
    configuration::QualityConfig config;
  };
  int32_t customQualityLevelVersion = 0;       // raising it drops the players' choices
  bool persistAutomaticClassification = true;  // stored as if the player had chosen the level
  std::vector<Platform> platforms;

  static const QualitySettingsData& Get();
  static const configuration::QualityConfig& Config();  // returns this platform's settings
};

// Gives the device its quality level, unless the player chose one.
struct QualitySettings {
  static void Initialize(ClassificationStrategy strategy);  // later calls do nothing
  static void UpdateQuality(const QualitySettingsData& data, const configuration::QualityConfig& config,
                            const DeviceSpecs& specs);
  static const std::string& GetCustomQualityLevelKey();
  static std::optional<int32_t> GetFirstClassificationQualityLevel();  // the device's first automatic level

  static inline std::optional<ClassificationStrategy> Strategy;
};

}  // namespace foundation
