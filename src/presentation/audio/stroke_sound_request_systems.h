#pragma once

#include "match/ecs/reactive_system.h"
#include "match/model/game_entity.h"

namespace match {
class Contexts;
}

namespace presentation {

// A racket begins to swing.
class StrokeSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeSoundRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _strokes;
};

// It meets the ball. The request comes with the step whose pictures show it, not when the rules have dealt with
// it: that is a step later, which one hears.
class StrokeCollisionSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCollisionSoundRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _strokes;
  std::map<int32_t, int32_t> _lastHits;  // by player: the tick
};

// It swings without a ball.
class FakeStrokeSoundRequestSystem : public ecs::ReactiveSystem<match::GameEntity> {
 public:
  explicit FakeStrokeSoundRequestSystem(match::Contexts& contexts);

 protected:
  bool Filter(match::GameEntity& entity) override { return entity.hasFakeStrokeAnimation(); }
  void ExecuteOn(const std::vector<match::GameEntity*>& strokes) override;

 private:
  match::Contexts& _contexts;
};

}  // namespace presentation
