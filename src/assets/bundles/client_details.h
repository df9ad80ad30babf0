#pragma once

#include "assets/bundles/asset_bundle_library.h"
#include "foundation/device/build_info.h"

namespace assets {

// Which client this is, as players read it to the support.
class ClientDetails {
 public:
  // Without a library there are no bundles to count.
  explicit ClientDetails(std::shared_ptr<IAssetBundleLibrary> assetBundleLibrary)
      : _assetBundleLibrary(std::move(assetBundleLibrary)) {}

  std::string Version() const { return foundation::BuildInfo::AppVersion(); }
  std::string BuildNumber() const { return foundation::BuildInfo::BuildNumber(); }
  std::string BundleNumber() const { return _assetBundleLibrary ? _assetBundleLibrary->BundleNumber() : ""; }
  std::string FormattedVersionAndBuildNumber() const {  // "1.2.3 (456-78)"; no bundles yet: "1.2.3 (456)"
    const std::string bundles = BundleNumber();
    return Version() + " (" + BuildNumber() + (bundles.empty() ? "" : "-" + bundles) + ")";
  }

 private:
  const std::shared_ptr<IAssetBundleLibrary> _assetBundleLibrary;
};

}  // namespace assets
