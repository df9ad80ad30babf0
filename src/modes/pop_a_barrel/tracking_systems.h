#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "presentation/audio/mode_audio_collections.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class PopABarrelGameState;
struct PopABarrelCollisionComponent;
}  // namespace match

// Those who only watch a pop-a-barrel match.
namespace modes {

// Counts what becomes of the balls, and tells the back end now and then, so that the player can come back.
class PopABarrelTrackingSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelTrackingSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  // Without a collision the player has missed the ball.
  static void TrackTrajectoryOutcome(match::PopABarrelGameState& state, const match::GameEntity& ball,
                                     const match::PopABarrelCollisionComponent* collision);
  void SampleCurrentGameplayState(match::PopABarrelGameState& state) const;

  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _strokeFails, _collisions, _balls, _launches, _barrels, _players;
  int32_t _rejoinSampleCount = 0;  // shots since the last report
};

class PopABarrelHUDSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelHUDSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _huds;
};

class PopABarrelAudioSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelAudioSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void PlayBomb(const match::GameEntity& ball);
  void PlayHit(const match::PopABarrelCollisionComponent& collision, bool isBomb) const;

  const presentation::PopABarrelAudioCollection _sounds;
  const ecs::Group<match::GameEntity> _beginnings, _spawns, _balls, _launches, _strokeFails, _collisions;
  int32_t _stepsToBombBounce = 0;  // until one may be heard again
};

// Counts which barrels break, and where.
class PopABarrelStatsAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelStatsAnalyticsSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _collisions;
};

}  // namespace modes
