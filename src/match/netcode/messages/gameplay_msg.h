#pragma once

#include "engine/core/enumeration.h"

namespace match {

// The code that begins every packet. It alone tells the receiver what the body is, so a code may mean one
// body towards the server and another towards the client.
ENUM(GameplayMsg, int16_t, JoinMatch = 1000, PreparingMatch = 1005, ReadyForMatch = 1010,
     JoinMatchError = 1020, JoinSpectatorMatch = 1030, JoinSpectatorMatchError = 1040, Equipped = 1500,
     StateChangeBall = 2020, StateChangePlayer = 2030, StateChangeGameState = 2035, Input = 3000,
     Emoji = 3500, PrepareMatch = 4000, StartMatch = 4010, EndMatch = 4020, EndReplayMatch = 4021,
     CancelMatch = 4030, JoinedMatch = 5000, LeftMatch = 5010, MatchRejoinCheck = 5020,
     GameplayFeaturesCheat = 5050, Healthcheck = 6000, LatencyLevel = 6010)

// For logs and metrics; "unknown" for a code that isn't in the list.
inline std::string_view GetMsgName(GameplayMsg code) {
  const std::string_view name = core::Name(code);
  return name.empty() ? "unknown" : name;
}

}  // namespace match
