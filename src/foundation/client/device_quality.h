#pragma once

#include "configuration/quality_config.h"
#include "engine/device/information.h"

namespace foundation {

// The device, by what tables know devices by.
struct DeviceSpecs {
  device::Platform platform = device::Platform::Android;
  std::string tier;  // from content/resources/DeviceTierData.json; empty: not listed there
  std::string model, graphicCardName;

  static DeviceSpecs Get();
  std::string ToString() const;
};

// Decides on a device's quality level. The first rule that finds it listed wins.
struct ClassificationStrategy {
  using Rule = std::optional<int32_t> (*)(const configuration::QualityConfig&, const DeviceSpecs&);
  std::vector<Rule> Rules;

  // By the name that operators use; for any other name model, graphics card and tier count, in this order.
  static ClassificationStrategy Named(std::string_view name);

  std::optional<int32_t> Classify(const configuration::QualityConfig& config, const DeviceSpecs& specs) const;
};

// What comes with the program: content/resources/QualitySettingsData.json.
struct QualitySettingsData {
  struct Platform {
    device::Platform platform = device::Platform::Android;
    configuration::QualityConfig config;
  };
  int32_t customQualityLevelVersion = 0;       // a higher one forgets what players chose
  bool persistAutomaticClassification = true;  // as if the player had chosen it
  std::vector<Platform> platforms;

  static const QualitySettingsData& Get();
  static const configuration::QualityConfig& Config();  // this platform's
};

// Gives the device its quality level, unless the player chose one.
struct QualitySettings {
  static void Initialize(ClassificationStrategy strategy);  // the first strategy stays
  static void UpdateQuality(const QualitySettingsData& data, const configuration::QualityConfig& config,
                            const DeviceSpecs& specs);
  static const std::string& GetCustomQualityLevelKey();
  static std::optional<int32_t> GetFirstClassificationQualityLevel();  // what the device was given at first

  static inline std::optional<ClassificationStrategy> Strategy;
};

}  // namespace foundation
