#pragma once

#include "match/netcode/messages/message_fields.h"

namespace match {

// A player chooses a racket string and the pack it comes from.
struct EquippingMessage final : IGameplayMessage {
  std::string MatchId;
  std::string AccessToken;
  int32_t PlayerId = 0;
  std::string ItemId;
  std::string PackId;
  MESSAGE_FIELDS(MatchId, AccessToken, PlayerId, ItemId, PackId)
};

// What everybody has chosen, by game id.
struct EquippedMessage final : IGameplayMessage {
  core::OrderedMap<int32_t, std::string> PlayerItemIds;
  core::OrderedMap<int32_t, std::string> PlayerPackIds;
  MESSAGE_FIELDS(PlayerItemIds, PlayerPackIds)
};

// The same, for a player who rejoins.
struct MatchRejoinCheckResponseMessage final : IGameplayMessage {
  core::OrderedMap<int32_t, std::string> PlayerItemIds;
  core::OrderedMap<int32_t, std::string> PlayerPackIds;
  MESSAGE_FIELDS(PlayerItemIds, PlayerPackIds)
};

}  // namespace match
