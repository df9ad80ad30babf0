#pragma once

#include "assets/bundles/asset_bundle_library.h"
#include "foundation/device/build_info.h"

namespace assets {

// This client's version, as players quote it to customer support.
class ClientDetails {
 public:
  // `assetBundleLibrary` may be null; BundleNumber is then empty.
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
