#pragma once

namespace match {

// A minigame of one player, as the back end asks for it.
struct MinigameCreateMatchArg {
  std::string AccessToken, MatchId;
  int32_t RoomIndex = 0;
  std::string PlayerId;
  std::vector<std::string> PlayerDeck;  // item ids
  bool IsContinue = false;
  int32_t Score = 0;
  std::vector<int32_t> ExtraRounds;
  int32_t RoundStart = 0;
  double PremiumMultiplier = 0;
  std::string MinigameMatchType;
};

}  // namespace match
