#pragma once

#include "configuration/download_settings.h"

namespace assets {

class IAssetBundleLibrary;

// Chooses the variants of bundles by the player's progress, with rules from operators. The choice is stored
// for the next start, because nothing is known about the player then.
class AssetBundleVariantManager {
 public:
  // Sets the stored variants in the library.
  explicit AssetBundleVariantManager(std::shared_ptr<IAssetBundleLibrary> assetBundleLibrary);

  void RefreshRemoteConfiguration(configuration::CustomizationAssetsConfiguration customizationConfiguration);
  // Call at the login and whenever the player's data has changed.
  void ApplySegmentationRules(int32_t highestUnlockedTour, bool isShopUnlocked);

 private:
  void LoadVariantsFromPersistentCache();

  const std::shared_ptr<IAssetBundleLibrary> _assetBundleLibrary;
  configuration::CustomizationAssetsConfiguration _customizationConfiguration;
};

}  // namespace assets
