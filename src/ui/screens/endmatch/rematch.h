#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "ui/screens/endmatch/ended_match.h"

namespace match {
struct EndMatchPlayerResult;
}
namespace metagame {
class IMatchmakingClient;
struct FoundMatch;
struct TourConfig;
}  // namespace metagame

namespace ui {

class EndMatchView;
class ViewController;

// What the balloons of both players say of a rematch. What is said while the winner still celebrates shows later.
class RematchUiRequestDispatcher {
 public:
  explicit RematchUiRequestDispatcher(EndMatchView& view) : _view(view) {}

  void SetCanRequest();  // from now on
  void RequestAccepted(bool isOpponent);
  void RequestDisconnectedFromGameplayServer(bool isOpponent) {
    if (!_states[isOpponent].Accepted) Change(isOpponent, &State::DisconnectedFromGameplayServer);
  }
  void RequestCancel(bool isOpponent) { Change(isOpponent, &State::Cancelled); }

 private:
  struct State {
    bool Accepted = false, DisconnectedFromGameplayServer = false, Cancelled = false;
  };
  void Change(bool isOpponent, bool State::*what);
  void Show(bool isOpponent) const;

  EndMatchView& _view;
  std::array<State, 2> _states;  // the player's first
  bool _canRequest = false;
};

// Whether both players want the same match again. They have half a minute from the moment that the result stands.
class EndMatchRematch final : public core::Object {
 public:
  static constexpr float RematchTimerLimit = 30;

  // Between friends it costs nothing, and there is no limit.
  struct Terms {
    bool IsBetweenFriends = false;
    int32_t LevelCap = 0;
  };
  EndMatchRematch(const Services& services, const EndedMatch& match,
                  const match::EndMatchPlayerResult& player, const match::EndMatchPlayerResult& opponent,
                  ViewController& screen, EndMatchView& view, Terms terms);
  ~EndMatchRematch() override;

  core::Event<const metagame::FoundMatch&> Found;

  void Open();  // the result stands
  // `exit` runs once the back end has let him go, unless both have agreed at this very moment.
  void Cancel(std::function<void()> exit = nullptr);

 private:
  bool CanRematch() const;
  const metagame::TourConfig* Tour() const;
  void Listen();
  void ShowButton() const;
  void HideButton();
  void Press();
  const char* ReasonAgainst() const;  // the key of its text; null: there is none
  void OnCoinsAnswered(bool wantsThem);
  void Request();
  void OnRematchTimerFinished();
  void OnOpponentLeft();
  void OnOpponentAsks();

  const Services _services;
  const EndedMatch _match;
  ViewController& _screen;
  EndMatchView& _view;
  const Terms _terms;
  const std::shared_ptr<metagame::IMatchmakingClient> _matchmakingClient;
  RematchUiRequestDispatcher _dispatcher;
  const bool _wasWon;
  const std::array<int32_t, 2> _score;
  const bool _hasSomebodyForfeited;
  bool _isWaiting = false, _canRematch = false, _isCancelling = false, _opponentLeft = false;
  bool _isOpen = false, _isButtonHidden = false;
};

}  // namespace ui
