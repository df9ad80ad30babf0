#pragma once

#include "match/netcode/messages/message_fields.h"

namespace match {

// Cheats that a developer applies to a running match. Fields with "Target" in their names hold a Target; the
// others act on the sender or on the whole match.
struct GameplayFeaturesCheatMessage final : IGameplayMessage {
  enum Target : int32_t { NoOne, Me, Opponent, Everyone };  // as the sender sees it

  std::string MatchId;
  std::string AccessToken;
  std::string SenderId;
  bool HandicappedReach = false;
  bool StatsOverride = false;
  std::string StatsOverrideInfo;
  bool CancelMatch = false;
  float SlowdownFactor = -1;  // −1: not given
  bool OverrideMatchScore = false;
  bool WinMatch = false;
  int32_t CustomScore = 0;
  int32_t AddSignatureToTarget = 0;
  int32_t AddTriggerToTarget = 0;
  int32_t RemoveTriggerToTarget = 0;
  int32_t RemoveSignatureMoveToTarget = 0;
  int32_t MakeTargetHaveStrongestDeck = 0;
  int32_t MakeTargetMaxStackSmaller = 0;
  int32_t WhichSignatureMoveToAdd = 0;
  MESSAGE_FIELDS(MatchId, AccessToken, SenderId, HandicappedReach, StatsOverride, StatsOverrideInfo,
                 CancelMatch, SlowdownFactor, OverrideMatchScore, WinMatch, CustomScore, AddSignatureToTarget,
                 AddTriggerToTarget, RemoveTriggerToTarget, RemoveSignatureMoveToTarget,
                 MakeTargetHaveStrongestDeck, MakeTargetMaxStackSmaller, WhichSignatureMoveToAdd)

  bool IsSignatureMoveCheat() const {
    return AddSignatureToTarget > 0 || AddTriggerToTarget > 0 || RemoveTriggerToTarget > 0 ||
           RemoveSignatureMoveToTarget > 0 || MakeTargetHaveStrongestDeck > 0 ||
           MakeTargetMaxStackSmaller > 0;
  }
};

}  // namespace match
