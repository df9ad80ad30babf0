#pragma once

namespace metagame {

struct MatchResultPlayerSimplified {
  std::string Name;
  int32_t Score = 0;
};

// How a match ended. Call IsValid first: the other functions need both players.
struct MatchResultSimplified {
  std::optional<MatchResultPlayerSimplified> Player, Opponent;

  bool IsValid() const { return Player && Opponent && !IsZeroMatch(); }
  bool IsZeroMatch() const { return Player->Score == 0 && Opponent->Score == 0; }
  bool IsWinByZeroMatch() const { return Player->Score > 0 && Opponent->Score == 0; }
  bool IsWinMatch() const { return Player->Score > Opponent->Score; }
};

}  // namespace metagame
