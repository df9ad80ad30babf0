#include "foundation/client/device_quality.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "engine/render/device.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/modules/module_data.h"

namespace foundation {
namespace {

struct TierMap {
  std::string model, tier;
};
struct PlatformTierConfig {
  device::Platform platform = device::Platform::Android;
  std::vector<TierMap> devices;
};
struct DeviceTierData {
  std::vector<PlatformTierConfig> platforms;
};

}  // namespace
}  // namespace foundation

FIELDS(foundation::TierMap, {"model", &R::model}, {"tier", &R::tier})
FIELDS(foundation::PlatformTierConfig, {"platform", &R::platform}, {"devices", &R::devices})
FIELDS(foundation::DeviceTierData, {"platforms", &R::platforms})
FIELDS(foundation::QualitySettingsData::Platform, {"platform", &R::platform}, {"config", &R::config})
FIELDS(foundation::QualitySettingsData, {"customQualityLevelVersion", &R::customQualityLevelVersion},
       {"persistAutomaticClassification", &R::persistAutomaticClassification}, {"platforms", &R::platforms})

namespace foundation {

using configuration::QualityConfig;
using configuration::QualityIdMap;

constexpr std::string_view kFirstClassification = "QualitySettings.FirstClassificationQualityLevel";

DeviceSpecs DeviceSpecs::Get() {
  const device::Information device = device::Information::Read();
  const render::Device* graphics = render::Device::Current();
  DeviceSpecs specs{.platform = device.platform,
                    .model = device.model,
                    .graphicCardName = graphics ? graphics->GetCard().name : ""};
  const auto data = json::Read<DeviceTierData>(LoadModuleData("DeviceTierData"));
  const auto platform = std::ranges::find(data.platforms, specs.platform, &PlatformTierConfig::platform);
  if (platform == data.platforms.end()) return specs;
  const auto known = std::ranges::find(platform->devices, specs.model, &TierMap::model);
  if (known != platform->devices.end()) specs.tier = known->tier;
  return specs;
}

std::string DeviceSpecs::ToString() const {
  return "platform: " + std::string(core::Name(platform)) + ", tier: " + tier + ", model: " + model +
         ", graphicCardName: " + graphicCardName;
}

static std::optional<int32_t> Find(const std::vector<QualityIdMap>& mapping, const std::string& value) {
  const auto found = std::ranges::find(mapping, value, &QualityIdMap::id);
  if (value.empty() || found == mapping.end()) return std::nullopt;
  return found->quality;
}

ClassificationStrategy ClassificationStrategy::Named(std::string_view name) {
  const Rule byModel = [](const QualityConfig& config, const DeviceSpecs& specs) {
    return Find(config.deviceModelMapping, specs.model);
  };
  const Rule byGraphicCard = [](const QualityConfig& config, const DeviceSpecs& specs) {
    return Find(config.graphicCardNameMapping, specs.graphicCardName);
  };
  if (name == "IgnoreDeviceTierStrategy") return {{byModel, byGraphicCard}};
  return {{byModel, byGraphicCard, [](const QualityConfig& config, const DeviceSpecs& specs) {
             return Find(config.deviceTierMapping, specs.tier);
           }}};
}

std::optional<int32_t> ClassificationStrategy::Classify(const QualityConfig& config,
                                                        const DeviceSpecs& specs) const {
  for (const Rule rule : Rules)
    if (const auto level = rule(config, specs)) return level;
  return std::nullopt;
}

const QualitySettingsData& QualitySettingsData::Get() {
  static const auto data = json::Read<QualitySettingsData>(LoadModuleData("QualitySettingsData"));
  return data;
}

const QualityConfig& QualitySettingsData::Config() {
  static const QualityConfig none;
  const auto& platforms = Get().platforms;
  const auto own = std::ranges::find(platforms, device::Information().platform, &Platform::platform);
  return own == platforms.end() ? none : own->config;
}

void QualitySettings::Initialize(ClassificationStrategy strategy) {
  if (Strategy) return;
  Strategy = std::move(strategy);
  UpdateQuality(QualitySettingsData::Get(), QualitySettingsData::Config(), DeviceSpecs::Get());
}

void QualitySettings::UpdateQuality(const QualitySettingsData& data, const QualityConfig& config,
                                    const DeviceSpecs& specs) {
  using core::Preferences;
  const std::string key = GetCustomQualityLevelKey();
  if (Preferences::Has(key)) {
    logging::Information("<QualitySettings> Found user-defined quality level: {level}",
                         {Preferences::GetInt(key)});
    return;
  }
  const std::optional<int32_t> level = Strategy ? Strategy->Classify(config, specs) : std::nullopt;
  if (!level) {
    logging::Information("<QualitySettings> No mapping found for specs: {specs}", {specs.ToString()});
    return;
  }
  logging::Information("<QualitySettings> Map found for specs: {specs}. Using quality level: {level}",
                       {specs.ToString(), *level});
  QualityWrapper::Give(*level);
  if (data.persistAutomaticClassification) Preferences::SetInt(key, *level);
  if (!GetFirstClassificationQualityLevel()) Preferences::SetInt(kFirstClassification, *level);
}

std::optional<int32_t> QualitySettings::GetFirstClassificationQualityLevel() {
  if (!core::Preferences::Has(kFirstClassification)) return std::nullopt;
  return core::Preferences::GetInt(kFirstClassification);
}

const std::string& QualitySettings::GetCustomQualityLevelKey() {
  static const std::string key = [] {
    const int32_t version = QualitySettingsData::Get().customQualityLevelVersion;
    return "QualitySettings.Level" + (version < 1 ? "" : std::to_string(version));
  }();
  return key;
}

}  // namespace foundation
