#pragma once

#include "match/assembly/data/player_gameplay_profile.h"
#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/football_court.h"

namespace match {

// Who serves first: a named player, or one drawn from the match's seed. The serve alternates in both cases.
struct ServeType {
  std::optional<std::string> Server;  // a player id
};

// Everything that describes one match, whatever its kind.
struct MatchData {
  int32_t Seed = 0;
  int32_t Delay = 0;  // seconds before the start
  std::string MatchId, Region, TourId, MatchType;
  float TimeScale = 1;
  PlayerGameplayProfile P1, P2;
  int32_t PointsToWinGame = 0;
  bool ForfeitAllowed = false, DisconnectionForfeitAllowed = false;
  match::ServeType ServeType;
  int32_t RematchCount = 0;
  bool LocalMatchOnly = false;
  std::optional<match::FootballGameplay> FootballGameplay;
  std::optional<BossModeGiantComponent> Giant;  // set if P2 is a giant

  bool IsBotMatch() const { return P1.IsBot() || P2.IsBot(); }
  bool IsAnyForfeitTypeAllowed() const { return ForfeitAllowed || DisconnectionForfeitAllowed; }
  std::array<const PlayerGameplayProfile*, 2> Profiles() const { return {&P1, &P2}; }
  std::vector<std::string> PlayerIds() const {  // ball machines have none
    std::vector<std::string> ids{P1.PlayerId, P2.PlayerId};
    std::erase(ids, "");
    return ids;
  }
  const PlayerGameplayProfile* FindProfile(std::string_view playerId) const {  // null: not in this match
    return P1.PlayerId == playerId ? &P1 : P2.PlayerId == playerId ? &P2 : nullptr;
  }
};

}  // namespace match
