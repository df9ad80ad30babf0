#pragma once

#include "engine/core/date_time.h"
#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"
#include "presentation/audio/mode_audio_collections.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class TimeoutEntity;
}  // namespace match
namespace presentation {
class TargetHitVisual;
}
namespace render {
class VirtualCamera;
}
namespace ui {
class ShortLivedMessageView;
}

namespace modes {

using BossModeSounds = std::shared_ptr<const presentation::BossModeAudioCollection>;

// Tells the match's creator what happens in it. A service of the match.
struct BossModeCallbacks {
  std::function<void()> TutorialShown, TargetHit;
  std::function<void()> RallyEnded;  // not after the last one, which ends the match
  std::function<void(const std::string& boosterId)> DrinkUsed;  // by the player
};

// The giant grows while a camera looks up at it, and shrinks with each target that is hit. Nobody moves until
// it has grown.
class BossModeGiantVisualSystem final : public ecs::IExecuteSystem {
 public:
  BossModeGiantVisualSystem(match::Contexts& contexts, BossModeSounds sounds,
                            std::shared_ptr<BossModeCallbacks> callbacks);  // which may be null
  ~BossModeGiantVisualSystem() override;
  void Execute() override;

 private:
  void LookAt(const match::GameEntity& giant);
  void EndIntro(const match::GameEntity& giant);
  void ShowTutorial(const match::GameEntity& giant);
  void Grow(match::GameEntity& giant);
  void Bounce(match::GameEntity& giant);

  match::Contexts& _contexts;
  const BossModeSounds _sounds;
  const std::shared_ptr<BossModeCallbacks> _callbacks;
  const ecs::Group<match::GameEntity> _giants;
  core::Ref<ui::ShortLivedMessageView> _tutorial;
  core::Ref<render::VirtualCamera> _camera;   // of the intro
  match::TimeoutEntity* _block = nullptr;     // of the player's moves
  float _time = 0;                            // since the match began, in seconds
  bool _hasGrown = false, _hasEnded = false;  // _hasEnded: the intro is over
  int32_t _lastHits = 0;
};

// Shows the target that the player has to hit next, while hits count, and how many targets they have hit.
class BossModeGiantTargetVisualSystem final : public ecs::IExecuteSystem {
 public:
  BossModeGiantTargetVisualSystem(match::Contexts& contexts, BossModeSounds sounds);
  ~BossModeGiantTargetVisualSystem() override;
  void Execute() override;

 private:
  void ShowHit(const match::GameEntity& giant);

  const BossModeSounds _sounds;
  const ecs::Group<match::GameEntity> _giants;
  const ecs::Group<match::GameStateEntity> _ends;
  core::Ref<core::SceneObject> _target;
  core::Ref<presentation::TargetHitVisual> _message;
  int32_t _lastHits = 0;
};

// Shakes the ground under the giant's steps, less the more it has shrunk.
class BossModeGiantStepShakeSystem final : public ecs::IExecuteSystem {
 public:
  explicit BossModeGiantStepShakeSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Shake() const;

  const ecs::Group<match::GameEntity> _giants, _sources;
  core::Connection _steps;
};

class BossModeRallyTargetTrackingSystem final : public ecs::IExecuteSystem {
 public:
  BossModeRallyTargetTrackingSystem(match::Contexts& contexts, std::shared_ptr<BossModeCallbacks> callbacks);
  void Execute() override;

 private:
  const std::shared_ptr<BossModeCallbacks> _callbacks;
  const ecs::Group<match::GameStateEntity> _points;
  const ecs::Group<match::GameEntity> _giants;
  int32_t _lastHits = 0;
  bool _hasPoint = false;
};

// Reports drinks as soon as they are used, because they are gone however the match ends.
class BossModeDrinkTrackingSystem final : public ecs::IExecuteSystem {
 public:
  BossModeDrinkTrackingSystem(match::Contexts& contexts, std::shared_ptr<BossModeCallbacks> callbacks);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<BossModeCallbacks> _callbacks;
  const ecs::Group<match::GameEntity> _players;
  std::map<std::string, int32_t> _used;
};

// Players who leave the game for too long give up, as on match servers. This match's server runs on the
// device and sleeps with the game.
class BossModeAbsenceSystem final : public ecs::IExecuteSystem {
 public:
  using Clock = core::DateTime (*)();
  BossModeAbsenceSystem(match::Contexts& contexts, Clock clock);
  void Execute() override;

 private:
  void OnPause(bool isPaused);

  match::Contexts& _contexts;
  const Clock _clock;
  const ecs::Group<match::GameEntity> _players;
  core::Connection _pauses;
  std::optional<core::DateTime> _left;
  bool _wasTooLong = false;
};

void RegisterBossModeSystems(match::SystemRegistry& registry);

}  // namespace modes
