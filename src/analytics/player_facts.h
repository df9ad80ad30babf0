#pragma once

#include "engine/core/ordered_map.h"

namespace analytics {

// What events say of the player who has them. Without an account it is nothing.
struct PlayerFacts {
  std::string PublicId;
  int32_t Trophies = 0, CharacterTrophies = 0;  // all, and those of the character that he plays
  int32_t Gems = 0;
  int64_t Coins = 0;
  int32_t TotalMatches = 0, Wins = 0;
  float Mu = 0, Sigma = 0;  // his rating
  int32_t HighestTour = 0;  // that he may play; -1: none
  std::string HighestTourId;
  std::string League, LeagueId, LeagueNameKey;
  int32_t LeaguePosition = 0;
  int64_t LeagueSecondsLeft = 0;
  std::string ClubId, ClubDivision;  // empty in no club
  bool IsSubscriber = false, IsPayer = false, IsFirstSession = false;
  int32_t VipTier = 0, DaysSinceInstall = 0;
  std::string Language;
  int32_t TournamentEntryCost = 0;      // of the one for which he has signed up
  std::vector<std::string> Milestones;  // that the back end knows of, for advertisers
  int32_t LastMilestoneUnlocked = -1,
          LastMilestoneClaimed = -1;  // of the season's pass, from 1; -1: no season
  std::string MatchmakingRegion;
  core::OrderedMap<std::string, double> Pings;  // milliseconds by region
};

}  // namespace analytics
