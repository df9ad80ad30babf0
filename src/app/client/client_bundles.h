#pragma once

#include "assets/bundles/asset_bundle_variant_manager.h"
#include "engine/core/task.h"

namespace app {

// The art that came with the program, and after a login what the asset storage has besides.
class ClientBundles : public core::Object {
 public:
  explicit ClientBundles(bool isOnline);

  const std::shared_ptr<assets::IAssetBundleLibrary>& Library() const { return _library; }
  // For the player's progress, whenever it changes.
  assets::AssetBundleVariantManager& Variants() { return _variants; }
  core::Task<> Download();  // ends with what the game can't begin without; the rest comes meanwhile

 private:
  const std::shared_ptr<assets::IAssetBundleLibrary> _library;
  assets::AssetBundleVariantManager _variants{_library};
};

}  // namespace app
