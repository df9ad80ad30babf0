#pragma once

#include "metagame/model/leagues/league_info.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class LeagueRankingScrollView;

// The ranking before a match. The player climbs to their new place while their points count up.
class LeagueClimb {
 public:
  LeagueClimb(metagame::LeagueRanking before, int32_t newPosition);

  const metagame::LeagueRanking& Ranking() const { return _ranking; }
  const metagame::LeaguePlayerEntry& Player() const { return _ranking.Entries.at(_player); }
  bool HasPlayer() const { return _player < _ranking.Entries.size(); }
  // Counts up to this share of the match's points, at most 1. Returns true if the player has passed somebody.
  bool CountTo(float share);

 private:
  metagame::LeagueRanking _ranking;
  const int32_t _newPosition;
  size_t _player = 0;  // the player's index
  int64_t _from = 0, _to = 0;
};

// A league's places, with its name above.
class LeagueRankingPopupView : public PopupView {
 public:
  static LeagueRankingPopupView& Create(std::string name, std::string_view titleKey,
                                        const metagame::PlayerLeagueInfo& league);

  core::Event<> Updated;  // every frame

  LeagueRankingScrollView& Ranking() const { return *_ranking; }

 protected:
  void Update() override { Updated(); }

 private:
  core::Ref<LeagueRankingScrollView> _ranking;
};

// Shows the final places of a league.
class LeagueLastWeekPopupViewController final : public PopupViewController<LeagueRankingPopupView> {
 public:
  LeagueLastWeekPopupViewController(const Services& services, const metagame::PlayerLeagueInfo& league,
                                    const metagame::LeagueRanking& ranking);
};

// Shows how the player climbs in the league after a match.
class LeagueRankingUpViewController final : public PopupViewController<LeagueRankingPopupView> {
 public:
  LeagueRankingUpViewController(const Services& services, metagame::LeagueRanking oldRanking,
                                int32_t newRankingPosition);

 private:
  void Update();

  const Services _services;
  LeagueClimb _climb;
  float _elapsed = 0, _share = 0;
};

std::shared_ptr<LeagueLastWeekPopupViewController> CreateLeagueLastWeekRankingPopupViewController(
    const Services& services, const metagame::PlayerLeagueInfo& league,
    const metagame::LeagueRanking& ranking);
std::shared_ptr<LeagueRankingUpViewController> CreateLeagueRankingUpViewController(
    const Services& services, metagame::LeagueRanking oldRanking, int32_t newRankingPosition);

}  // namespace ui
