#pragma once

#include "engine/core/task.h"
#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/kit/tab_bar.h"
#include "ui/theme/widgets.h"

namespace ui {

class Group;
class ListTeaserView;
class LoadingNotice;
class PlayerRowView;
class ScrollView;

// The points of a player's matches in one round, as a grid that ends with the total.
class TournamentScorecardView : public core::Behaviour {
 public:
  enum class ScoreCardState : uint8_t { Notag, Qualified, Disqualified, Soon };
  static TournamentScorecardView& Create(theme::Parent parent);

  void SetupRound(const metagame::TournamentRound& round);
  // Active: the player is in this round now. The cards of all other rounds are dimmed.
  void SetState(ScoreCardState state, bool isActive);
  // `replaced` is the match whose result another try would replace; −1 if there is none.
  void UpdateRound(const metagame::TournamentRoundScoreCard& card, int32_t maxMatches, int32_t replaced = -1);

  static ScoreCardState GetScoreCardTag(const metagame::TournamentBracket& bracket,
                                        std::string_view playerId);

 private:
  Image& AddCell(RectTransform& row, const theme::Tone* tone, float alpha);

  core::Ref<Text> _cardTitle, _cardRoundDatesLabel;
  core::Ref<Image> _tag;
  core::Ref<RectTransform> _cardCenter;
  core::Ref<Group> _group;
  bool _isActive = false;
};

core::Task<metagame::TournamentScoreCard> AskForScoreCard(const Services& services,
                                                          const metagame::PlayerTournament& tournament,
                                                          const std::string& playerId);

class TournamentScorecardHolderView : public RegularView {
 public:
  static TournamentScorecardHolderView& Create();

  PlayerRowView& Player() const { return *_player; }
  void ShowLoading();
  void ShowError();
  void Show(const Services& services, const metagame::TournamentScoreCard& card,
            const metagame::PlayerTournament& tournament, std::string_view playerId);

 private:
  core::Ref<PlayerRowView> _player;
  core::Ref<RectTransform> _cellsHolder;
  core::Ref<ScrollView> _scroll;
  core::Ref<ListTeaserView> _teaser;
  core::Ref<LoadingNotice> _notice;
};

// The first page of a participant's profile: their results, round by round.
class TournamentScorecardHolderViewController final
    : public TabBarItemViewController<TournamentScorecardHolderView> {
 public:
  TournamentScorecardHolderViewController(const Services& services,
                                          std::shared_ptr<const metagame::PlayerTournament> tournament,
                                          metagame::TournamentPlayerEntry player);

 protected:
  void Present() override;

 private:
  const Services _services;
  const std::shared_ptr<const metagame::PlayerTournament> _tournament;
  const metagame::TournamentPlayerEntry _player;
  bool _loaded = false;
};

}  // namespace ui
