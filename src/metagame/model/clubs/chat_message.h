#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

struct ChatUser {
  std::string publicId, profileImageUrl, name;
  int32_t trophies = 0;
};

// What a shared replay says of its match.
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

// One line of a club's chat, or a notice of what happened to the club. The names are those on the wire.
struct ChatMessage {
  using Type = ChatMessageType;
  static constexpr size_t MostBytes = 10 << 10;  // as it is sent: what is larger counts for nothing

  std::string id, game_id;
  std::string message;  // a text, or what the type makes of it: a replay's content, an emoticon's id
  std::string player_id;
  bool should_moderate = false;
  int64_t timestamp = 0;  // Unix seconds
  Type type = Type::UserMessage;
  ChatUser requestor, target;
  bool isOwner = false;  // from the local player, found out by the receiver; replays are everybody's
  bool blocked = false;
  std::string blockedReason;

  std::shared_ptr<const ReplayMessageContent> messageContent;  // of replays

  static ChatMessage FromJson(std::string_view text, const std::string& localPlayerId);
  std::string ToJson() const;
  friend bool operator==(const ChatMessage& a, const ChatMessage& b) {
    return a.timestamp == b.timestamp && a.id == b.id;
  }
};

}  // namespace metagame
