/*
 * Declares a system whose data members are all constant groups and tick counts, so what changes
 * between two calls of Execute has to live in the entities. Execute is the sole entry point after
 * construction; the private methods are its steps for scheduling, showing and hiding the hints.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match
namespace metagame {
class IMetagamePlayerCacheReadonly;
}

namespace presentation {

// Shows new players how to swipe when they hesitate to serve.
class GameHintsVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit GameHintsVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  static constexpr int32_t SwipeToServeTicksDuration = 46, SwipeToServeTicksCooldown = 30;

  static bool WantsHint(const match::GameEntity& server,
                        const metagame::IMetagamePlayerCacheReadonly& player);
  void Schedule(int32_t cooldown);
  void TurnOnWhenServing();
  void TurnOffWhenNotServing();
  bool IsTooLate() const;

  const ecs::Group<match::GameEntity> _hints, _unscheduled, _scheduled, _visible, _servers, _nonServers,
      _caches;
  const ecs::Group<match::GameStateEntity> _points, _startRallies, _onboarding, _serves, _ended;
};

}  // namespace presentation
