#pragma once

#include "match/netcode/messages/message_fields.h"

namespace match {

// Answers a join: who plays, and with what.
struct PrepareMatchMessage final : IGameplayMessage {
  core::OrderedMap<std::string, int16_t> GameIds;  // by public id
  core::OrderedMap<int16_t, std::string> ConsumableIds;
  core::OrderedMap<int16_t, std::string> PackIds;
  int32_t Seed = 10;
  int32_t StartDelay = 0;  // seconds
  MESSAGE_FIELDS(GameIds, ConsumableIds, PackIds, Seed, StartDelay)
};

// Each player's overriding stats, as text; usually empty.
struct StartGameMessage final : IGameplayMessage {
  core::OrderedMap<int16_t, std::string> StatsOverrides;  // by game id
  MESSAGE_FIELDS(StatsOverrides)
};

}  // namespace match
