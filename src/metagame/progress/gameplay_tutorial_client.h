#pragma once

#include "metagame/caches/bag_cache.h"
#include "metagame/caches/character_trophy_cache.h"
#include "metagame/caches/player_cache.h"
#include "metagame/caches/tutorial_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Tells the metagame how far the player has come in the tutorials. Callbacks may be null; after a failure
// none is called.
class IGameplayTutorialClient {
 public:
  using Success = std::function<void()>;
  using Prize = std::function<void(const json::Value& prize)>;  // as the metagame sent it

  virtual ~IGameplayTutorialClient() = default;
  virtual void FinishTutorialStep(Tutorials tutorial, int32_t step, Success success) = 0;
  virtual void FinishTutorialStepWithReward(Tutorials tutorial, int32_t step, Prize success,
                                            bool useGems) = 0;
  // Only in the steps of the upgrade tutorial that are about this; otherwise nothing happens.
  virtual void FinishTutorialUpgradeRacketStep(Success success) = 0;
  virtual void FinishTutorialOpenBagStep(Tutorials tutorial, bool forceOpen, int32_t index,
                                         Prize success) = 0;
  virtual void SkipOnboarding(Success success) = 0;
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

  void FinishTutorialStep(Tutorials tutorial, int32_t step, Success success) override;
  void FinishTutorialStepWithReward(Tutorials tutorial, int32_t step, Prize success, bool useGems) override;
  void FinishTutorialUpgradeRacketStep(Success success) override;
  void FinishTutorialOpenBagStep(Tutorials tutorial, bool forceOpen, int32_t index, Prize success) override;
  void SkipOnboarding(Success success) override;

 private:
  void Finish(Tutorials tutorial, int32_t step, json::Value parameters, net::SuccessCallback success);
  void Send(const std::string& route, const json::Value& parameters, net::SuccessCallback success);
  bool IsInUpgradeTutorial(int32_t step) const;

  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<IPlayerTutorialCache> _tutorialCache;
  const std::shared_ptr<IMetagamePlayerCache> _playerCache;
  const std::shared_ptr<IMetagameBagCache> _bagCache;
  const std::shared_ptr<ICharacterTrophyCache> _trophyCache;
};

// Sends nothing and succeeds at once.
class NullGameplayTutorialClient final : public IGameplayTutorialClient {
 public:
  void FinishTutorialStep(Tutorials, int32_t, Success success) override { Call(success); }
  void FinishTutorialStepWithReward(Tutorials, int32_t, Prize success, bool) override {
    if (success) success(json::Object());
  }
  void FinishTutorialUpgradeRacketStep(Success success) override { Call(success); }
  void FinishTutorialOpenBagStep(Tutorials, bool, int32_t, Prize success) override {
    if (success) success({});
  }
  void SkipOnboarding(Success success) override { Call(success); }

 private:
  static void Call(const Success& success) {
    if (success) success();
  }
};

}  // namespace metagame
