#pragma once

#include "match/ecs/group.h"
#include "match/ecs/reactive_system.h"
#include "match/model/game_state_entity.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

inline constexpr int32_t LongRally = 7;  // strokes

// Asks the audience to applaud a point, and to stand up for it after a long rally.
class AudienceAnimationPointRequestSystem : public ecs::ReactiveSystem<match::GameStateEntity> {
 public:
  explicit AudienceAnimationPointRequestSystem(match::Contexts& contexts);

 protected:
  bool Filter(match::GameStateEntity& state) override;
  void ExecuteOn(const std::vector<match::GameStateEntity*>& points) override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _strokeCounters;
};

// Hands each request to the audience. Requests end with the frame.
class AudienceAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit AudienceAnimationSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _audiences, _requests;
};

}  // namespace presentation
