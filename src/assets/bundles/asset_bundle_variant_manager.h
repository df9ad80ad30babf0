#pragma once

#include "configuration/download_settings.h"

namespace assets {

class IAssetBundleLibrary;

// Which variants of bundles the player gets: by his progress, as operators set it. Remembered for the next start,
// when nothing is known of him yet.
class AssetBundleVariantManager {
 public:
  // Beside the library, which gets the remembered variants at once.
  explicit AssetBundleVariantManager(std::shared_ptr<IAssetBundleLibrary> assetBundleLibrary);

  void RefreshRemoteConfiguration(configuration::CustomizationAssetsConfiguration customizationConfiguration);
  // At the login and whenever the player's data has changed.
  void ApplySegmentationRules(int32_t highestUnlockedTour, bool isShopUnlocked);

 private:
  void LoadVariantsFromPersistentCache();

  const std::shared_ptr<IAssetBundleLibrary> _assetBundleLibrary;
  configuration::CustomizationAssetsConfiguration _customizationConfiguration;
};

}  // namespace assets
