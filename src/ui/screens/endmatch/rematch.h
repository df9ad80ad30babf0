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

class BuyCoinsPopUpViewController;
class EndMatchView;
class ViewController;

// Shows in balloons what both players say about a rematch. What they say while the winner still celebrates is
// shown later.
class RematchUiRequestDispatcher {
 public:
  explicit RematchUiRequestDispatcher(EndMatchView& view) : _view(view) {}

  void SetCanRequest();  // balloons may show from now on
  bool CanRequest() const { return _canRequest; }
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
  std::array<State, 2> _states;  // 0: the player, 1: the opponent
  bool _canRequest = false;
};

// Finds out whether both players want a rematch. They have half a minute once the result is shown.
class EndMatchRematch final : public core::Object {
 public:
  static constexpr float RematchTimerLimit = 30;

  // Between friends, rematches are free of charge and without limit.
  struct Terms {
    bool IsBetweenFriends = false;
    int32_t LevelCap = 0;
  };
  EndMatchRematch(const Services& services, const EndedMatch& match,
                  const match::EndMatchPlayerResult& player, const match::EndMatchPlayerResult& opponent,
                  ViewController& screen, EndMatchView& view, Terms terms);
  ~EndMatchRematch() override;

  core::Event<const metagame::FoundMatch&> Found;

  void Open();  // call once the result is shown
  // `exit` is called once the back end has cancelled the request, unless both players have agreed just
  // before.
  void Cancel(std::function<void()> exit = nullptr);

 private:
  // What the player has said. Withdrawing: the back end hasn't answered yet whether the match has begun.
  enum class Wish : uint8_t { Free, Asking, Withdrawing, Declined };

  bool CanRematch() const;
  bool CanStillAsk() const { return _wish == Wish::Free && !_isButtonHidden; }
  const metagame::TourConfig* Tour() const;
  void Listen();
  void ShowButton() const;
  void HideButton();
  void Press();
  const char* ReasonAgainst() const;  // a text key; null: no reason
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
  Wish _wish = Wish::Free;
  bool _canRematch = false, _opponentLeft = false, _isButtonHidden = false;
  core::Ref<BuyCoinsPopUpViewController> _coinsOffer;
  std::function<void()> _exit;  // to call once the request is withdrawn
};

}  // namespace ui
