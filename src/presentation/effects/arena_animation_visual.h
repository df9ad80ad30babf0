#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace presentation {

// Tells the arena's own show how the match goes. Repeating the same Raise method has no effect.
class ArenaAnimationVisual : public core::Behaviour {
 public:
  enum class ArenaAnimationState : int32_t {
    None,
    OnRally,
    OnHomePoint,
    OnOpponentPoint,
    OnHomeGame,
    OnOpponentGame
  };

  core::Event<> OnStartRally, OnHomePoint, OnOpponentPoint, OnHomeGame, OnOpponentGame;

  void RaiseRallyStartEvent() { Raise(ArenaAnimationState::OnRally, OnStartRally, OnStartRally); }
  void RaiseHomePointEvent() { Raise(ArenaAnimationState::OnHomePoint, OnHomePoint, OnOpponentPoint); }
  void RaiseOpponentPointEvent() {
    Raise(ArenaAnimationState::OnOpponentPoint, OnOpponentPoint, OnHomePoint);
  }
  void RaiseHomeGameEvent() { Raise(ArenaAnimationState::OnHomeGame, OnHomeGame, OnOpponentGame); }
  void RaiseOpponentGameEvent() { Raise(ArenaAnimationState::OnOpponentGame, OnOpponentGame, OnHomeGame); }
  bool ChangeState(ArenaAnimationState newState) { return std::exchange(_state, newState) != newState; }

  // In team events, "home" means the first team, even if the local player plays for the second one.
  void SetLocalPlayerTeam(int32_t playerTeam) { _invertTeams = playerTeam > 0; }
  // Raised when the local player has won.
  core::Event<>& OnOwnGame() { return _invertTeams ? OnOpponentGame : OnHomeGame; }

 private:
  void Raise(ArenaAnimationState state, core::Event<>& event, core::Event<>& inverted) {
    if (ChangeState(state)) (_invertTeams ? inverted : event).Raise();
  }

  ArenaAnimationState _state = ArenaAnimationState::None;
  bool _invertTeams = false;
};

}  // namespace presentation
