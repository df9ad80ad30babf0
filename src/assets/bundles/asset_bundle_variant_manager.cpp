#include "assets/bundles/asset_bundle_variant_manager.h"

#include "assets/bundles/asset_bundle_library.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"

namespace assets {

constexpr const char* kVariants = "asset_bundle_variants";

AssetBundleVariantManager::AssetBundleVariantManager(std::shared_ptr<IAssetBundleLibrary> assetBundleLibrary)
    : _assetBundleLibrary(std::move(assetBundleLibrary)) {
  LoadVariantsFromPersistentCache();
}

void AssetBundleVariantManager::RefreshRemoteConfiguration(
    configuration::CustomizationAssetsConfiguration customizationConfiguration) {
  _customizationConfiguration = std::move(customizationConfiguration);
}

void AssetBundleVariantManager::ApplySegmentationRules(int32_t highestUnlockedTour, bool isShopUnlocked) {
  std::map<int32_t, std::string> variants;  // by priority; the first of equal ones counts
  for (const auto& [name, rule] : _customizationConfiguration.SegmentationMap) {
    if (highestUnlockedTour < rule.MinTour || highestUnlockedTour > rule.MaxTour ||
        (rule.RequiresShopUnlocked && !isShopUnlocked))
      continue;
    for (const auto& variant : rule.Variants) variants.emplace(variant.Priority, variant.Name);
    break;
  }
  std::string text;
  for (const auto& [priority, name] : variants) text += name + ",";
  if (text == core::Preferences::GetText(kVariants)) return;
  core::Preferences::SetText(kVariants, text);
  core::Preferences::Save();
  LoadVariantsFromPersistentCache();
}

void AssetBundleVariantManager::LoadVariantsFromPersistentCache() {
  const std::string text = core::Preferences::GetText(kVariants);
  std::vector<BundleVariant> variants;
  int32_t position = 0;
  for (const std::string_view name : core::Split(text, ',')) {
    if (!core::Trim(name).empty()) variants.push_back({std::string(name), position});
    ++position;
  }
  variants.push_back(kPlainVariant);
  _assetBundleLibrary->SetActiveVariants(std::move(variants));
}

}  // namespace assets
