#pragma once

#include "assets/bundles/asset_bundle_info.h"
#include "engine/core/json.h"

namespace assets {

// The sources of all bundles: the folders in content/bundles. How each bundle reaches the players is in
// content/bundles.json.
class BundleSources {
 public:
  explicit BundleSources(std::filesystem::path content);

  // The bundles that come with the program, and those that players download. Hash, CRC and size aren't set.
  const AssetBundleCollection& BuiltIn() const { return _builtIn; }
  const AssetBundleCollection& Remote() const { return _remote; }

  // Returns a bundle's records from all files of its folder.
  json::Value Records(const AssetBundleInfo& bundle) const;

 private:
  const std::filesystem::path _folder;
  AssetBundleCollection _builtIn, _remote;
};

uint32_t BundleCrc(std::string_view content);

}  // namespace assets
