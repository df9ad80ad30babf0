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
    // Where the asset storage says what this build has: "http://…/{0}/{1}/assetbundles_url.txt", with holes for the
    // platform and the build. Empty: there is none, and all of the content's bundles count as built in.
    std::string BundlesUrl;
    std::string Platform = "android";
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
    std::function<device::Network()> Network;
  };
  static std::shared_ptr<IAssetBundleLibrary> Create(std::shared_ptr<AsyncLoader> asyncLoader,
                                                     Settings settings);
};

}  // namespace assets
