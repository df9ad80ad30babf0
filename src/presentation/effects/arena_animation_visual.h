#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace presentation {

// What the arena's own show hangs on: each event comes once for a change of the match's fortune.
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

  // In an arena of team events the second team is the home team for those who play for it.
  void SetLocalPlayerTeam(int32_t playerTeam) { _invertTeams = playerTeam > 0; }
  // Won by the player himself.
  core::Event<>& OnOwnGame() { return _invertTeams ? OnOpponentGame : OnHomeGame; }

 private:
  void Raise(ArenaAnimationState state, core::Event<>& event, core::Event<>& inverted) {
    if (ChangeState(state)) (_invertTeams ? inverted : event).Raise();
  }

  ArenaAnimationState _state = ArenaAnimationState::None;
  bool _invertTeams = false;
};

}  // namespace presentation
