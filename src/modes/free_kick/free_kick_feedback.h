/*
 * Declares systems that watch the free kick state and pass its changes on to the HUD, the
 * indicator and the sounds. Each keeps the last values it saw, so it must live as long as the
 * match it follows.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "presentation/audio/mode_audio_collections.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

// What players see and hear of their shots.
namespace modes {

class FreeKickHUDSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickHUDSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _huds;
  int32_t _lastScore = -1, _lastBallsLaunched = -1;
};

// Over the player's head.
class FreeKickOutcomeIndicatorSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickOutcomeIndicatorSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _indicators;
  // Stays -1 until the first Execute, which tells a match that was just resumed from a new shot.
  int32_t _lastBallsResolved = -1;
};

class FreeKickAudioSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickAudioSystem(match::Contexts& contexts);
  ~FreeKickAudioSystem() override;
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _matches;
  // Declared before _sounds, which is built on this object.
  const core::Ref<core::SceneObject> _source;
  const presentation::FreeKickAudioCollection _sounds;
  bool _crowdStarted = false;
  int32_t _lastResolvedCount = 0;
};

}  // namespace modes
