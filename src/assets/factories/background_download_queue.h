#pragma once

#include "engine/core/task.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace assets {

class IAssetBundleLibrary;

// Downloads bundles before players need them: those that operators name, over any network, one after the
// other, and after everything that a screen waits for. Stops when the queue is destroyed.
class BackgroundDownloadQueue : public core::Object {
 public:
  using Names = std::vector<std::string>;
  // Placeholders that operators write for bundles that depend on the player: "#NextTourArena",
  // "#ShopContentTag".
  using Tags = std::map<std::string, std::function<Names()>, std::less<>>;

  BackgroundDownloadQueue(std::shared_ptr<IAssetBundleLibrary> library,
                          std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                          Tags tags);

  void StartDownloadingBundles();  // call whenever the home screen is created

 private:
  Names GenerateOrderedBundlesList() const;
  core::Task<> DownloadBundles(Names names);

  const std::shared_ptr<IAssetBundleLibrary> _library;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  const Tags _tags;
};

}  // namespace assets
