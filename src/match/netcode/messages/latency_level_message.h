/*
 * Carries a latency level together with the id of the player it concerns.
 */
#pragma once

#include "match/netcode/messages/message_fields.h"

namespace match {

ENUM(LatencyLevel, int32_t, LowLatency, HighLatency)

struct LatencyLevelMessage final : IGameplayMessage {
  LatencyLevelMessage() = default;
  LatencyLevelMessage(LatencyLevel level, int32_t laggedPlayerId)
      : Latency(level), LaggedPlayerId(laggedPlayerId) {}

  LatencyLevel Latency = LatencyLevel::LowLatency;
  // A default-constructed message holds −1 here and LowLatency above.
  int32_t LaggedPlayerId = -1;
  // This order is the order of the bytes, so both sides must agree on it.
  MESSAGE_FIELDS(Latency, LaggedPlayerId)
};

}  // namespace match
