#pragma once

#include "engine/core/ordered_map.h"

namespace analytics {

// What events tell about the player. Empty without an account.
struct PlayerFacts {
  std::string PublicId;
  int32_t Trophies = 0, CharacterTrophies = 0;  // all, and those of the active character
  int32_t Gems = 0;
  int64_t Coins = 0;
  int32_t TotalMatches = 0, Wins = 0;
  float Mu = 0, Sigma = 0;  // the player's rating
  int32_t HighestTour = 0;  // the highest unlocked one; −1: none
  std::string HighestTourId;
  std::string League, LeagueId, LeagueNameKey;
  int32_t LeaguePosition = 0;
  int64_t LeagueSecondsLeft = 0;
  std::string ClubId, ClubDivision;  // empty without a club
  bool IsSubscriber = false, IsPayer = false, IsFirstSession = false;
  int32_t VipTier = 0, DaysSinceInstall = 0;
  int64_t InstalledAt = 0;  // when this device got the game, Unix seconds; 0: unknown
  std::string Language;
  int32_t TournamentEntryCost = 0;      // of the tournament that the player has signed up for
  std::vector<std::string> Milestones;  // counted by the back end, reported to advertisers
  int32_t LastMilestoneUnlocked = -1,
          LastMilestoneClaimed = -1;  // of the season's pass, from 1; -1: no season
  std::string MatchmakingRegion;
  core::OrderedMap<std::string, double> Pings;  // milliseconds by region
};

}  // namespace analytics
