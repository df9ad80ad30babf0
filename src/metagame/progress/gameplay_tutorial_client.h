/*
 * Declares how the game reports tutorial progress, with one client that talks to the back end and
 * one that does nothing. Callers hold the interface and needn't know which of the two they have.
 * The real client shares its caches with the rest of the game, updates the tutorial step when a
 * request is made and books rewards or costs when the answer arrives. The null client touches no
 * cache, so with it the tutorial step stays where it was.
 */
#pragma once

#include "metagame/caches/bag_cache.h"
#include "metagame/caches/i_character_trophy_cache.h"
#include "metagame/caches/player_cache.h"
#include "metagame/caches/tutorial_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Reports the player's progress in the tutorials to the back end. Tasks end with its answer.
class IGameplayTutorialClient {
 public:
  virtual ~IGameplayTutorialClient() = default;
  // `step` is the step just finished, counted from 0; the real client stores and sends step + 1. A
  // reward in the answer is credited to the caches.
  virtual core::Task<> FinishTutorialStep(Tutorials tutorial, int32_t step) = 0;
  // Returns the prize, as the back end sent it.
  virtual core::Task<json::Value> FinishTutorialStepWithReward(Tutorials tutorial, int32_t step,
                                                               bool useGems) = 0;
  // The next two do nothing unless the upgrade tutorial is at the matching step.
  virtual core::Task<> FinishTutorialUpgradeRacketStep() = 0;
  // `index` selects the bag. With `forceOpen` the player pays hard currency instead of waiting.
  // When nothing is done, the result is an empty object.
  virtual core::Task<json::Value> FinishTutorialOpenBagStep(Tutorials tutorial, bool forceOpen,
                                                            int32_t index) = 0;
  virtual core::Task<> SkipOnboarding() = 0;
};

class GameplayTutorialClient final : public IGameplayTutorialClient {
 public:
  GameplayTutorialClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                         std::shared_ptr<IPlayerTutorialCache> tutorialCache,
                         std::shared_ptr<IMetagamePlayerCache> playerCache,
                         std::shared_ptr<IMetagameBagCache> bagCache,
                         std::shared_ptr<ICharacterTrophyCache> trophyCache)
      : _queue(std::move(queue)),
        _tutorialCache(std::move(tutorialCache)),
        _playerCache(std::move(playerCache)),
        _bagCache(std::move(bagCache)),
        _trophyCache(std::move(trophyCache)) {}

  core::Task<> FinishTutorialStep(Tutorials tutorial, int32_t step) override;
  core::Task<json::Value> FinishTutorialStepWithReward(Tutorials tutorial, int32_t step,
                                                       bool useGems) override;
  core::Task<> FinishTutorialUpgradeRacketStep() override;
  core::Task<json::Value> FinishTutorialOpenBagStep(Tutorials tutorial, bool forceOpen,
                                                    int32_t index) override;
  core::Task<> SkipOnboarding() override;

 private:
  // Without a value for `useGems` the request doesn't mention gems at all, which differs from
  // passing false.
  core::Task<json::Value> Finish(Tutorials tutorial, int32_t step, std::optional<bool> useGems);
  // True only if the upgrade tutorial is the current one and also stands at this step.
  bool IsInUpgradeTutorial(int32_t step) const;

  // The client shares ownership of these. Its coroutines copy the pointers they need after a wait,
  // so that a request can outlive the client.
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<IPlayerTutorialCache> _tutorialCache;
  const std::shared_ptr<IMetagamePlayerCache> _playerCache;
  const std::shared_ptr<IMetagameBagCache> _bagCache;
  const std::shared_ptr<ICharacterTrophyCache> _trophyCache;
};

// Sends nothing and succeeds at once.
class NullGameplayTutorialClient final : public IGameplayTutorialClient {
 public:
  core::Task<> FinishTutorialStep(Tutorials, int32_t) override { return core::Task<>::Completed(); }
  core::Task<json::Value> FinishTutorialStepWithReward(Tutorials, int32_t, bool) override {
    return NoPrize();
  }
  core::Task<> FinishTutorialUpgradeRacketStep() override { return core::Task<>::Completed(); }
  core::Task<json::Value> FinishTutorialOpenBagStep(Tutorials, bool, int32_t) override { return NoPrize(); }
  core::Task<> SkipOnboarding() override { return core::Task<>::Completed(); }

 private:
  // An empty object rather than null, the same as the real client gives when there is no bag to
  // open.
  static core::Task<json::Value> NoPrize() { return core::Task<json::Value>::Completed(json::Object()); }
};

}  // namespace metagame
