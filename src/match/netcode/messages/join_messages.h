#pragma once

#include "match/netcode/messages/message_fields.h"

namespace match {

struct JoinMatchMessage final : IGameplayMessage {
  std::string MatchId;
  std::string AccessToken;
  bool ConsumableSuggestionEnabled = false;  // whether to offer the player racket strings before the start
  MESSAGE_FIELDS(MatchId, AccessToken, ConsumableSuggestionEnabled)
};

struct JoinSpectatorMessage final : IGameplayMessage {
  std::string MatchId;
  MESSAGE_FIELDS(MatchId)
};

// Why somebody can't join.
struct GameplayErrorMessage final : IGameplayMessage {
  GameplayErrorMessage() = default;
  GameplayErrorMessage(int32_t code, std::string message) : Code(code), Message(std::move(message)) {}

  int32_t Code = 0;
  std::string Message;
  MESSAGE_FIELDS(Code, Message)
};

struct LeftMatchMessage final : IGameplayMessage {
  std::string PublicId;
  MESSAGE_FIELDS(PublicId)
};

}  // namespace match
