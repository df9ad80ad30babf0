#pragma once

#include "engine/core/task.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace assets {

class IAssetBundleLibrary;

// Has bundles on the device before players meet what needs them: those that operators name, over any network, one
// after the other behind whatever a screen waits for. A pass ends with the queue.
class BackgroundDownloadQueue : public core::Object {
 public:
  using Names = std::vector<std::string>;
  // What operators write for bundles that depend on the player: "#NextTourArena", "#ShopContentTag".
  using Tags = std::map<std::string, std::function<Names()>, std::less<>>;

  BackgroundDownloadQueue(std::shared_ptr<IAssetBundleLibrary> library,
                          std::shared_ptr<const configuration::IRuntimeConfiguration> configuration, Tags tags);

  void StartDownloadingBundles();  // whenever the home screen is made

 private:
  Names GenerateOrderedBundlesList() const;
  core::Task<> DownloadBundles(Names names);

  const std::shared_ptr<IAssetBundleLibrary> _library;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  const Tags _tags;
};

}  // namespace assets
