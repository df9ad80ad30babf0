#pragma once

#include "assets/bundles/asset_bundle_info.h"
#include "engine/core/json.h"

namespace assets {

// What bundles are made of: the folders in content/bundles, with content/bundles.json, which says how each
// reaches the players.
class BundleSources {
 public:
  explicit BundleSources(std::filesystem::path content);

  // Those that come with the program, and the others; of these the manifest says no version yet.
  const AssetBundleCollection& BuiltIn() const { return _builtIn; }
  const AssetBundleCollection& Remote() const { return _remote; }

  // The files of its folder in one.
  json::Value Records(const AssetBundleInfo& bundle) const;

 private:
  const std::filesystem::path _folder;
  AssetBundleCollection _builtIn, _remote;
};

uint32_t BundleCrc(std::string_view content);

}  // namespace assets
