#pragma once

#include "match/ecs/reactive_system.h"
#include "match/model/game_state_entity.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
}

namespace presentation {

namespace DialogEvent {
enum class GameState : int32_t;
}

// Tells the audience what has happened in the match. Each kind of event has a system of its own.
class GameStateSoundRequestSystem : public ecs::ReactiveSystem<match::GameStateEntity> {
 public:
  struct Kind {
    ecs::Trigger<match::GameStateEntity> Begins, AlsoBegins;
    bool (*Holds)(match::GameStateEntity&);
    DialogEvent::GameState State;
    bool MovesCrowd;  // its applause swells or ends
  };
  GameStateSoundRequestSystem(match::Contexts& contexts, const Kind& kind);

  static void Register(match::SystemRegistry& registry);  // one system for each kind

 protected:
  bool Filter(match::GameStateEntity& state) override;
  void ExecuteOn(const std::vector<match::GameStateEntity*>& states) override;

 private:
  match::Contexts& _contexts;
  const Kind _kind;
};

}  // namespace presentation
