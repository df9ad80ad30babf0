/*
 * Declares the systems that give hints during practice, and a function with which other code can
 * request a message by its text key. The swipe hint reacts to changes of game entities, while the
 * others are plain execute systems. They keep no state of their own between runs and work on the
 * entities that their groups find.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/reactive_system.h"
#include "match/model/game_entity.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameContext;
class GameStateEntity;
}  // namespace match

// Short messages during practice that tell the player what to do better.
namespace modes {

// textKey is a localization key and not the text itself. ticks becomes the timer of the request.
void RequestShortLivedMessage(match::GameContext& game, std::string_view textKey, int32_t ticks);

class PracticeSwipeFasterShortLivedMessageRequestSystem : public ecs::ReactiveSystem<match::GameEntity> {
 public:
  explicit PracticeSwipeFasterShortLivedMessageRequestSystem(match::Contexts& contexts);

 protected:
  // The argument holds the entities that triggered the run. What is judged comes from the groups
  // below.
  void ExecuteOn(const std::vector<match::GameEntity*>& strokes) override;

 private:
  match::GameContext& _game;
  const ecs::Group<match::GameEntity> _drills, _strokes, _swipers;
};

class PracticeBallOutShortLivedMessageRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeBallOutShortLivedMessageRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  // _switches is only asked whether it is empty, and its entities are not read.
  const ecs::Group<match::GameEntity> _switches, _balls;
};

class PracticeBallGroundTargetMissShortLivedMessageRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeBallGroundTargetMissShortLivedMessageRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  // Not const, since each message is a new entity in this context.
  match::GameContext& _game;
  const ecs::Group<match::GameEntity> _drills, _hits, _targets;
};

// Shows the messages that other systems have requested about a stroke, if its ball is in flight.
class PracticeOnBallHitGenericShortLivedMessageRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeOnBallHitGenericShortLivedMessageRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _requests;
  const ecs::Group<match::GameEntity> _balls;
};

// Has to run after PracticeOnBallHitGenericShortLivedMessageRequestSystem, which reads the
// requests destroyed here.
class PracticeOnBallHitGenericShortLivedMessageRequestCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeOnBallHitGenericShortLivedMessageRequestCleanUpSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _requests;
};

void RegisterPracticeMessageSystems(match::SystemRegistry& registry);

}  // namespace modes
