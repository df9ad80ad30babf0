#pragma once

#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/tournament/tournament_header.h"

namespace ui {

class AnimatedButton;
class FxActionPlayer;
class LoadingNotice;
class TournamentRankingScrollView;

// The background of a round's end, while the hub is hidden: the tournament's header, with room below it.
class TournamentTransitionView : public CanvasView {
 public:
  static TournamentTransitionView& Create();
  void SetCustomization(const Services& services, const TournamentAssets& assets);
  static constexpr float Room = 640;  // how far below the screen's upper edge the room begins

 private:
  core::Ref<Image> _background, _gradient;
  core::Ref<TournamentHeaderView> _headerView;
};
// Ignores the back key, which is meant for the screen on top.
class TournamentTransitionViewController final
    : public ViewControllerImplementation<TournamentTransitionView> {
 public:
  TournamentTransitionViewController(const Services& services, const metagame::Tournament& tournament);
};

// How a round has ended: the last standings, and what that means for the player.
class TournamentRoundEndView : public CanvasView {
 public:
  static TournamentRoundEndView& Create();

  core::Event<> ContinueClicked, RetryClicked;

  TournamentRankingScrollView& Ranking() const { return *_rankingScroll; }
  void Setup(const metagame::TournamentBracket& bracket, const metagame::TournamentLeague& league,
             metagame::RoundEndState state);
  void TransitionEnter();
  void SetLoading(bool loading);
  void ShowConnectionError();  // in place of the standings

 private:
  core::Ref<Image> _banner, _leagueIcon;
  core::Ref<Text> _leagueName;
  core::Ref<TournamentRankingScrollView> _rankingScroll;
  core::Ref<LoadingNotice> _loadingView;
  core::Ref<FxActionPlayer> _transitionEnter;
};

class TournamentRoundEndViewController final : public ViewControllerImplementation<TournamentRoundEndView> {
 public:
  TournamentRoundEndViewController(const Services& services,
                                   std::shared_ptr<metagame::PlayerTournament> tournament,
                                   std::shared_ptr<metagame::TournamentBracket> bracket,
                                   metagame::RoundEndState state);

  core::Event<> Closed;  // the player continues
  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override { SelfDismiss(); }

 private:
  void RequestStandings();
  void UpdateView();
  void Continue() { SelfDismiss(); }
  void ShowProfile(const metagame::TournamentPlayerEntry& entry);
  void OpenFaqTournamentRules();

  const Services _services;
  const std::shared_ptr<metagame::PlayerTournament> _tournament;
  const std::shared_ptr<metagame::TournamentBracket> _bracket;
  bool _hasEntered = false, _hasStandings = false, _hasClosed = false;
};

}  // namespace ui
