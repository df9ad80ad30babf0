#pragma once

#include "engine/device/network.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace assets {

class AsyncLoader;
class IAssetBundleLibrary;

struct AssetBundleLibraryFactory {
  struct Settings {
    std::filesystem::path Content;
    // The file in the asset storage that says where this build's bundles are:
    // "http://…/{0}/{1}/assetbundles_url.txt", with placeholders for the platform and the build. Empty: there
    // is no storage, and all bundles of the content count as built in.
    std::string BundlesUrl;
    std::string Platform = "android";
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
    std::function<device::Network()> Network;
  };
  static std::shared_ptr<IAssetBundleLibrary> Create(std::shared_ptr<AsyncLoader> asyncLoader,
                                                     Settings settings);
};

}  // namespace assets
