#pragma once

#include "match/netcode/messages/message_fields.h"

namespace match {

// Messages of the bullseye minigame. Running matches of any kind also send BullseyeJoinedMessage, with all
// fields zero, when a player rejoins.
struct BullseyeJoinedMessage final : IGameplayMessage {
  double PremiumMultiplier = 0;
  std::vector<int32_t> ExtraRounds;
  bool IsContinue = false;
  int32_t Score = 0;
  int32_t RoundStart = 0;
  MESSAGE_FIELDS(PremiumMultiplier, ExtraRounds, IsContinue, Score, RoundStart)
};

struct BullseyeGameStateMessage final : IGameplayMessage {
  int32_t Turn = 0;
  int32_t Score = 0;
  int32_t BallsLeft = 0;
  MESSAGE_FIELDS(Turn, Score, BallsLeft)
};

struct BullseyeEndMatchMessage final : IGameplayMessage {
  int32_t Score = 0;
  int32_t Reward = 0;
  std::string MatchID;
  int32_t Extra1RoundCost = 0;
  int32_t Extra2RoundsCost = 0;
  bool ForceEndMatch = false;
  MESSAGE_FIELDS(Score, Reward, MatchID, Extra1RoundCost, Extra2RoundsCost, ForceEndMatch)
};

}  // namespace match
