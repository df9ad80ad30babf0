#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

struct ChatUser {
  std::string publicId, profileImageUrl, name;
  int32_t trophies = 0;
};

// What a message with a shared replay says about the match.
struct ReplayMessageContent {
  std::string matchReplayUrl, playerName, opponentName, tourId;
  int32_t playerScore = 0, opponentScore = 0, tourNumber = 0;
  bool victory = false;

  std::string ToJson() const;
};

ENUM(ChatMessageType, int32_t, UserMessage, SystemApplicationApprovedMessage, SystemApplicationDeniedMessage,
     SystemApplicationReceivedMessage, SystemMemberJoinedMessage, SystemMemberLeftMessage,
     SystemMemberRemovedMessage, SystemOwnerChangedMessage, ReplayMessage, CheerUpRequestMessage,
     EmoticonMessage, Hidden, Reported, SystemMemberPromotedMessage, SystemMemberDemotedMessage)

// A message in a club's chat: somebody's words, or a notice about the club. Fields are named as on the wire.
struct ChatMessage {
  using Type = ChatMessageType;
  static constexpr size_t MaxBytes = 10 << 10;  // on the wire; larger messages are ignored

  std::string id, game_id;
  std::string message;  // depends on the type: a text, a replay's content, or an emoticon's id
  std::string player_id;
  bool should_moderate = false;
  int64_t timestamp = 0;  // Unix seconds
  Type type = Type::UserMessage;
  ChatUser requestor, target;
  bool isOwner = false;  // whether the local player wrote it, set by FromJson; always false for replays
  bool blocked = false;
  std::string blockedReason;

  std::shared_ptr<const ReplayMessageContent> messageContent;  // of replays only

  static ChatMessage FromJson(std::string_view text, const std::string& localPlayerId);
  std::string ToJson() const;
  friend bool operator==(const ChatMessage& a, const ChatMessage& b) {
    return a.timestamp == b.timestamp && a.id == b.id;
  }
};

}  // namespace metagame
