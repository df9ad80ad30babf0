#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class Contexts;
class GameEntity;
struct GameplayRemoteConfig;
}  // namespace match

// The ball isn't shown where the simulation has it. Its time along the flight is bent so that it meets the
// receiver's racket although the players' inputs travel with latency: it hangs at the contact until the
// stroke is known.

namespace presentation {

class BallWarpParametricTimeSystem : public ecs::IExecuteSystem {
 public:
  BallWarpParametricTimeSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                               std::shared_ptr<const match::GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  void Warp(match::GameEntity& ball);
  void WarpForReceiver(match::GameEntity& ball, const match::GameEntity& receiver, float freeze);
  float GetFreezeReceiverParametricTime(const match::GameEntity& ball,
                                        const match::GameEntity& receiver) const;
  float FreezeTime(const match::GameEntity& ball) const;

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _receivers, _stroking, _balls;
  float _wait = 0;    // how many steps too late the opponent's last stroke was known
  float _behind = 0;  // how far the ball was shown late when he received it
};

// Against a machine or in practice nothing travels: a ball that the player hit keeps its own time.
class PracticeBallWarpParametricTimeSystem : public ecs::IExecuteSystem {
 public:
  PracticeBallWarpParametricTimeSystem(match::Contexts& contexts,
                                       std::shared_ptr<const match::GameplayConfig> config,
                                       std::shared_ptr<const match::GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  void Warp(match::GameEntity& ball);

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _balls, _receivers, _beforeCollision;
};

// A new stroke begins a new flight.
class BallWarpResetSystem : public ecs::IExecuteSystem {
 public:
  explicit BallWarpResetSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _collisions;
};

class BallEstimateStrokeContactResetSystem : public ecs::IExecuteSystem {
 public:
  explicit BallEstimateStrokeContactResetSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _estimated;
};

// In steps: an opponent's stroke, and the ball that comes of it, are known that much after they happened.
int32_t ShownLate(const match::GameEntity& player);

// Also one that falls over the net's edge, though nobody can receive it.
bool LandsIn(const match::GameEntity& ball);

// Whether the ball that the player sees has bounced for the first time in the match's last step.
bool HasJustBounced(const match::GameEntity& ball);

}  // namespace presentation
