#pragma once

#include "metagame/model/leagues/player_tournament.h"
#include "ui/screens/tournament/tournament_screen.h"

namespace ui {

class LoadingNotice;
class TabBarItemView;
class TournamentRankingScrollView;
class TournamentRewardPaginatorScroller;

// The tournament for which the player has signed up: the standings of the player's group or the prizes, and
// the buttons for the next match.
class TournamentView : public TournamentScreenView {
 public:
  static TournamentView& Create();

  core::Event<> PlayClicked, TryAgainClicked, DeckClicked, RankingClicked, PrizesClicked, RetryClicked;

  TournamentRankingScrollView& Ranking() const { return *_rankingScroll; }
  TournamentRewardPaginatorScroller& Prizes() const { return *_prizes; }

  void Setup(std::string_view leagueType, const LocalizedString& title, int32_t capLevel);
  void SetupDeckButton(std::shared_ptr<Sprite> champion, const Fill& ground);
  void SetLoading(bool loading);
  void ShowConnectionError();  // in place of the standings
  void ShowRanking();
  void ShowPrizes();

  void SetTime(const LocalizedString& text);  // until the round begins or ends
  // Covers the buttons while there is nothing to play.
  void SetState(metagame::PlayerTournamentState state);
  void SetPlayEnabled(bool enabled);
  void SetTryAgainEnabled(bool enabled);  // replaces the button for the next match
  void SetMatch(int32_t number, int32_t count);
  void SetFee(int32_t fee, bool isForGems);  // of each match

 private:
  void BuildHead();
  void BuildFoot();
  void SelectTab(bool isRanking);
  void OnRound(metagame::TournamentRoundType round);

  core::Ref<Image> _leagueIcon, _deckCharacterImage, _deckGround, _match;
  core::Ref<Text> _leagueName, _timeLeft, _capLevel, _textRewardsDisclaimer, _stateTitle, _stateText;
  core::Ref<TabBarItemView> _rankingTab, _prizesTab;
  core::Ref<RectTransform> _rankingContent, _rewardsContent;
  core::Ref<TournamentRankingScrollView> _rankingScroll;
  core::Ref<TournamentRewardPaginatorScroller> _prizes;
  core::Ref<LoadingNotice> _loading;
  core::Ref<AnimatedButton> _playButton, _tryAgainButton, _deckButton;
  core::Ref<core::SceneObject> _statePanel;
  metagame::PlayerTournamentState _state = metagame::PlayerTournamentState::Unknown;
};

}  // namespace ui
