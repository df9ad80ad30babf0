/*
 * Declares a factory that holds the services for the loading screen and passes them on when it
 * creates that screen's controller. Each service is optional, so the factory can be built before
 * any of them exists. The members are const, so one built without them stays that way, and a new
 * factory is needed once they are available.
 */
#pragma once

#include "configuration/download_settings.h"
#include "ui/framework/scene_wireframe.h"

namespace assets {
class IAssetBundleLibrary;
}
namespace configuration {
class IRuntimeConfiguration;
}
namespace metagame {
class IMetagameViewNavigationCache;
}

namespace ui {

// Creates the screens that are available before anything is loaded, and messages that lie over everything
// else.
class BasicViewControllerFactory final : public IBasicViewControllerFactory {
 public:
  using AssetBundleLibrary = std::shared_ptr<assets::IAssetBundleLibrary>;
  using Configuration = std::shared_ptr<const configuration::IRuntimeConfiguration>;
  using Navigation = std::shared_ptr<metagame::IMetagameViewNavigationCache>;
  // With defaults for all parameters this could be called with a single argument; explicit
  // prevents a silent conversion from a library pointer to a factory.
  explicit BasicViewControllerFactory(AssetBundleLibrary assetBundleLibrary = nullptr,
                                      Configuration configuration = nullptr,
                                      std::optional<configuration::LoadingScreenTest> test = std::nullopt,
                                      Navigation navigation = nullptr)
      : _assetBundleLibrary(std::move(assetBundleLibrary)),
        _configuration(std::move(configuration)),
        _loadingScreenTest(test),
        _navigation(std::move(navigation)) {}

  CanvasView& CreateWindow() override;
  std::shared_ptr<ILoadingViewController> CreateLoadingViewController() override;
  std::shared_ptr<IShortLivedMessageViewController> CreateShortLivedMessage() override;
  std::shared_ptr<IShortLivedMessageViewController> CreateUIShortLivedMessage() override;

 private:
  const AssetBundleLibrary _assetBundleLibrary;
  const Configuration _configuration;
  // Held by value, so its full definition is needed here, unlike the classes behind the shared
  // pointers, for which forward declarations are enough.
  const std::optional<configuration::LoadingScreenTest> _loadingScreenTest;
  const Navigation _navigation;
};

}  // namespace ui
