#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Places the shown ball each frame: in the server's hand, tossed, on its flight, or as a body that rolls
// about.
class BallMovementVisualSystem : public ecs::IExecuteSystem {
 public:
  BallMovementVisualSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  void PlaceInHand();
  void PlaceBounced(match::GameEntity& ball, match::GameEntity& server);
  void PlaceTossed();
  void PlaceFlying();
  void PlaceInFlight(match::GameEntity& ball);
  void PlacePhysics();
  float NormalizedTimeBetweenFixedFrames() const;
  // The share of the way from one tick to another that is gone in this frame.
  float Share(int32_t tick, double from, double to) const;

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _flying, _thrown, _notFlying, _beforeThrow, _bouncing, _beforeToss,
      _tossing, _physics, _clocks;
  int32_t _lastFixedTick = 0, _lastBounceTick = 0;  // of the last bounce that was heard
};

}  // namespace presentation
