#pragma once

#include <random>

#include "match/ecs/reactive_system.h"
#include "match/model/game_entity.h"
#include "match/model/game_state_entity.h"
#include "match/model/sound_event_type.h"

namespace match {
class Contexts;
}

namespace presentation {

// Lets the audience know how long the rally is.
class RallyLengthSounds {
 public:
  explicit RallyLengthSounds(match::Contexts& contexts);
  void Request(std::initializer_list<match::SoundEventType> types, int32_t leastStrokes = 0) const;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _audiences, _rallies;
};

// Applause for the last rally while the next one begins.
class StrokeCounterOneShotResetSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCounterOneShotResetSoundRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const RallyLengthSounds _sounds;
  const ecs::Group<match::GameStateEntity> _starts, _retries;
};

// And when it has ended.
class StrokeCounterResetSoundRequestSystem : public ecs::ReactiveSystem<match::GameStateEntity> {
 public:
  explicit StrokeCounterResetSoundRequestSystem(match::Contexts& contexts);

 protected:
  bool Filter(match::GameStateEntity& state) override { return state.isIntermission(); }
  void ExecuteOn(const std::vector<match::GameStateEntity*>& states) override;

 private:
  const RallyLengthSounds _sounds;
};

// In long rallies about every second stroke is cheered.
class StrokeCounterStrokeSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCounterStrokeSoundRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const RallyLengthSounds _sounds;
  const ecs::Group<match::GameEntity> _collisions;
  std::minstd_rand _random;  // never the match's own: that one decides
};

}  // namespace presentation
