#pragma once

#include "metagame/tower/tower_of_fortune_provider.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace foundation {
class ITaskBarrier;
}

namespace metagame {

// How the tower of fortune asks the back end.
decltype(TowerOfFortuneGame::Request) MetagameTowerOfFortuneHandler(
    std::shared_ptr<net::IMetagameClientQueue> queue);

// What of the metagame brings its own state and requests.
class MetagameProvidersCollection {
 public:
  using Configuration = std::shared_ptr<const configuration::IRuntimeConfiguration>;
  using ErrorCallback =
      std::function<void(std::string_view task, std::string_view code, const json::Value& data)>;

  MetagameProvidersCollection(std::shared_ptr<net::IMetagameClientQueue> queue, Configuration configuration,
                              decltype(TowerOfFortuneGame::LuckyCanMachineRetryLimitExceeded) analytics,
                              std::function<void()> restartGame);
  // For programs without a back end.
  MetagameProvidersCollection(Configuration configuration, std::shared_ptr<TowerOfFortuneProvider> tower)
      : TowerOfFortune(std::move(tower)), _configuration(std::move(configuration)) {}

  const std::shared_ptr<TowerOfFortuneProvider> TowerOfFortune;

  // While the game loads. Ends well even if something can't be had: `onError` hears of that.
  core::Task<> Update(std::shared_ptr<foundation::ITaskBarrier> taskBarrier, ErrorCallback onError,
                      const core::CancelToken& token = {}) const;

 private:
  const Configuration _configuration;
};

}  // namespace metagame
