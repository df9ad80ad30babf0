#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/matchmaking/matchmaking_view.h"

namespace match {
class MetagamePauseScope;
}
namespace metagame {
class Deck;
}

namespace ui {

class IWalletViewController;
class MatchFrame;
class MatchStrings;

// Runs from the search for an opponent to the moment when both players have joined and chosen their strings.
class MatchmakingViewController final : public ViewControllerImplementation<MatchmakingView> {
 public:
  using Match = std::optional<match::ClientMatch::Settings>;

  MatchmakingViewController(const Services& services, MatchSearch search);
  ~MatchmakingViewController() override;

  // None if the player has changed their mind, or was told why there is no match.
  core::Task<Match> Result() const { return _result.GetTask(); }

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override;
  void OnApplicationPause(bool pause) override;

 private:
  void Setup();
  bool ShowsTrophies() const;
  MatchmakingPlayer Player() const;
  MatchmakingPlayer Opponent(const match::PlayerGameplayProfile& opponent) const;
  std::optional<int32_t> MoveLevelOf(const match::PlayerGameplayProfile& player) const;
  std::vector<assets::Look> BuildCharacterPool() const;
  std::shared_ptr<const metagame::Deck> PlayersDeck() const;

  core::Task<> Run();
  core::Task<metagame::FoundMatch> RequestMatch();
  core::Task<match::ClientMatch::Settings> Enter(metagame::FoundMatch found);
  core::Task<> PresentOpponent(const match::ClientMatch::Settings& match);
  core::Task<std::string> ChooseString(const match::ClientMatch::Settings& match);
  void Cancel() { CancelMatch().Forget(); }
  core::Task<> CancelMatch();
  void OnMatchCancelled();                     // by the server
  core::Task<> Leave(std::string messageKey);  // empty: nothing to say

  const Services _services;
  const MatchSearch _search;
  const std::shared_ptr<IWalletViewController> _wallet;
  const core::CompletionSource<Match> _result;
  std::shared_ptr<metagame::IMatchmakingClient> _matchmaking;
  std::shared_ptr<MatchStrings> _strings;             // null: there is nothing to choose
  std::unique_ptr<match::MetagamePauseScope> _pause;  // once a match is found
  core::CancelSource _left, _givenUp{_left.Token()};  // `_givenUp`: by the player, or by leaving the screen
  bool _isCancelling = false, _hasFound = false, _isLeaving = false;
};

// Searches in `frame`, which the match then uses. Returns the controller's Result. Cancelled if the frame
// closes.
core::Task<MatchmakingViewController::Match> FindOpponent(const Services& services, MatchFrame& frame,
                                                          MatchSearch search);

}  // namespace ui
