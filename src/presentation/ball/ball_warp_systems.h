#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class Contexts;
class GameEntity;
struct GameplayRemoteConfig;
}  // namespace match

// The ball isn't shown where the simulation has it. The time along its flight is warped so that it meets the
// receiver's racket in spite of the players' latency: it hangs at the contact point until the stroke is
// known.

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
  float ArrivalTime(const match::GameEntity& ball) const;

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _receivers, _stroking, _balls;
  float _wait = 0;    // how many steps too late the opponent's last stroke was known
  float _behind = 0;  // by how much flight time the shown ball lagged before it had a receiver
};

// For practice and ball machines, where inputs have no latency: a ball that the player hit keeps its own
// time.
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

// Resets the warped time of a ball that was struck, as the stroke begins a new flight.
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

// Returns how many steps late this client learns of the player's strokes, and of the balls that come of them.
int32_t DisplayDelayTicks(const match::GameEntity& player);

// True if the ball lands in. That includes one that drops over the net's edge, though nobody can receive it.
bool LandsIn(const match::GameEntity& ball);

// Returns the time of the ball's flight that this frame shows.
float ShownFlightTime(const match::GameEntity& ball, const match::Contexts& contexts);

// Returns the centre of the ball at `time` of its flight. A ball that has come to rest lies on the ground.
core::Vector3 ShownPosition(const match::GameEntity& ball, float time, float radius);

// Returns where the ball is seen as the current step begins. Call it before the step warps the ball's time.
// The visible ball itself is still where the last frame showed it, which may be metres behind.
core::Vector3 PositionAtStep(const match::GameEntity& ball);

// True if the shown ball has bounced for the first time in the match's last step.
bool HasJustBounced(const match::GameEntity& ball);

}  // namespace presentation
