#pragma once

#include "engine/core/completion.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/endmatch/end_match_view.h"
#include "ui/screens/endmatch/ended_match.h"
#include "ui/screens/endmatch/savings.h"
#include "ui/screens/match/end_match_screen.h"

namespace metagame {
struct FoundMatch;
struct TourConfig;
}  // namespace metagame

namespace ui {

class EndMatchRematch;
class TournamentMatchView;
struct ComparedPlayer;

// Runs the end of an online match: the winner celebrates, then the result appears piece by piece. Each kind
// of match derives from this class and overrides what is different.
class EndMatchViewControllerBase : public ViewControllerImplementation<EndMatchView>, public IEndMatchScreen {
 public:
  EndMatchViewControllerBase(const Services& services, EndedMatch match);
  ~EndMatchViewControllerBase() override;

  void Show(const Services& frame, std::shared_ptr<presentation::GameplayViewController> match) override;
  void SetupActions(std::function<void()> unloadGameplay, std::function<void()> exit) override;
  void SetupResults(const core::OrderedMap<std::string, match::EndMatchPlayerResult>& byPublicId) override;
  void ShowTapToContinue() override {}
  bool VictoryAnimationCompleted() const override { return _hasCelebrated; }
  void ShowEmoji(int32_t gameId, const std::string& emojiId) override { TView().ShowEmoji(gameId, emojiId); }
  void ShowSpeech(int32_t gameId, const std::string& speechId) override {
    TView().ShowSpeech(gameId, speechId);
  }

 protected:
  using enum EndMatchTrack;
  using Tracks = std::vector<EndMatchTrack>;
  using Result = match::EndMatchPlayerResult;

  // What differs between kinds of matches.
  virtual bool HasTournamentCap() const { return false; }  // all cards were capped at the same level
  virtual bool RematchEnabled() const { return false; }
  virtual bool FriendRematch() const { return false; }  // free of charge, without limit
  virtual bool AdsEnabled() const { return true; }
  virtual bool ShowTrophies() const;
  virtual bool ShowsSavings() const { return true; }  // the badge or coin bank that the match fills
  virtual int32_t LevelCap() const;                   // of a rematch
  virtual Tracks AnimationCoreTracks() const;
  virtual Tracks AnimationTracks() const;
  virtual void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag);
  virtual void SetupCoinsAnimation() { TView().SetCoinAnimationEnabled(true); }
  virtual void OnRematchFound(const metagame::FoundMatch& match);
  virtual void Exit();

  void Present() override;
  void Back() override { Exit(); }

  bool HasWon() const { return _myResult.WonAgainst(_opponentResult); }

  const Services _services;
  const EndedMatch _match;
  Services _frame;  // the services of the match's frame, for messages over the match
  Result _myResult, _opponentResult;

 private:
  void SetupClubInfo();
  void SetupTitles();
  const metagame::TourConfig* Tour() const;  // null: not played on a tour
  EndMatchBag BagOf(const Result& result) const;
  void ShowResult();
  void OnChampionBadgeOnboarding();
  void SetupEndMatchAdButtons();
  void OnEndMatchAdsButton();
  void OnCompare();
  ComparedPlayer Describe(const match::PlayerGameplayProfile& player, const Result& result) const;

  core::Ref<presentation::GameplayViewController> _gameplay;
  const EndMatchSavings _savings;
  Tracks _savingTracks;
  std::shared_ptr<EndMatchRematch> _rematch;  // null: this kind of match has none
  core::Connection _coinSounds;
  std::function<void()> _exit;
  bool _hasCelebrated = false, _showsAdsButton = false;
};

// The end of a match on a tour.
class EndMatchViewController : public EndMatchViewControllerBase {
 public:
  using EndMatchViewControllerBase::EndMatchViewControllerBase;

 protected:
  void Exit() override;
};

// The end of a tournament match, whose winner gets a bag. Also shows which of the round's matches it was.
class TournamentEndMatchViewController : public EndMatchViewControllerBase {
 public:
  TournamentEndMatchViewController(const Services& services, EndedMatch match);

 protected:
  bool HasTournamentCap() const override { return true; }
  bool AdsEnabled() const override { return false; }
  bool ShowTrophies() const override { return false; }
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override;

 private:
  core::Ref<TournamentMatchView> _panel;  // null: the tournament has ended during the match
};

// The end of a match in the clubs' slam, which brings points for the club.
class ClubSlamEndMatchViewController final : public EndMatchViewControllerBase {
 public:
  using EndMatchViewControllerBase::EndMatchViewControllerBase;

 protected:
  bool AdsEnabled() const override { return false; }
  bool ShowTrophies() const override { return false; }
  Tracks AnimationCoreTracks() const override;
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override;
};

// The end of a new player's guided match. Only shows what the player has won.
class GuidedEndMatchViewController final : public EndMatchViewControllerBase {
 public:
  using EndMatchViewControllerBase::EndMatchViewControllerBase;

 protected:
  bool AdsEnabled() const override { return false; }
  bool ShowsSavings() const override { return false; }
  Tracks AnimationTracks() const override;
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override;
};

// The end of a match between players who share a code: nothing is won or lost.
class PartyMatchEndMatchViewController : public EndMatchViewControllerBase {
 public:
  using EndMatchViewControllerBase::EndMatchViewControllerBase;

 protected:
  bool AdsEnabled() const override { return false; }
  bool ShowsSavings() const override { return false; }
  Tracks AnimationTracks() const override;
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override;
};

// The end of a match between friends, who may play any number of rematches.
class FriendsEndMatchViewController : public PartyMatchEndMatchViewController {
 public:
  using PartyMatchEndMatchViewController::PartyMatchEndMatchViewController;

 protected:
  bool RematchEnabled() const override { return true; }
  bool FriendRematch() const override { return true; }
  int32_t LevelCap() const override;
  Tracks AnimationTracks() const override;
  void OnRematchFound(const metagame::FoundMatch& match) override;
};

// The end of a match against a giant. The event's menu gives the prizes.
class BossModeEndMatchViewController final : public PartyMatchEndMatchViewController {
 public:
  using PartyMatchEndMatchViewController::PartyMatchEndMatchViewController;

 protected:
  Tracks AnimationTracks() const override {
    return {ScoreAnimation, ContinueButtonAnimation, PlayerAvatarAnimation};
  }
};

// The end of a replay. Shows what a match on that tour brings; the viewer gets nothing.
class EndReplayMatchViewController : public EndMatchViewControllerBase {
 public:
  using EndMatchViewControllerBase::EndMatchViewControllerBase;

 protected:
  bool AdsEnabled() const override { return false; }
  bool ShowsSavings() const override { return false; }
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override;
};

}  // namespace ui
