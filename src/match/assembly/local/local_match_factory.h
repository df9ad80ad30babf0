#pragma once

#include "match/assembly/local/local_match.h"

namespace match {

// The bot that somebody meets in a match of their own. Levels are those of content/gameplay/bots.json.
PlayerGameplayProfile CreateLocalOpponent(const LocalMatchContent& content, const std::string& level);

struct LocalMatchOptions {
  std::string TourId = "Tour1";
  std::string MatchId{PlayerGameplayProfile::BotId};
  std::optional<int32_t> Seed;   // none: each match another
  PlayerGameplayProfile Player;  // attributes follow from the items, or are average without either
  PlayerGameplayProfile Opponent;
  std::string BotLevel = "tutorial";  // how the opponent plays
  LocalMatchReport Report;            // none: OfflineMatchResults
};

// The player serves first.
std::shared_ptr<LocalMatch> CreateLocalMatch(const LocalMatchContent& content, LocalMatchOptions options);

}  // namespace match
