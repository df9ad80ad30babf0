/*
 * Converts chat messages and shared replays to and from JSON. The FIELDS tables tie each key to a
 * member, and both directions use them. A replay travels as JSON text inside `message`, so
 * FromJson parses twice for this type.
 */
#include "metagame/model/clubs/chat_message.h"

#include "engine/core/fields.h"

using metagame::ChatMessage;
using metagame::ChatUser;
using metagame::ReplayMessageContent;

FIELDS(ChatUser, {"publicId", &R::publicId}, {"profileImageUrl", &R::profileImageUrl}, {"name", &R::name},
       {"trophies", &R::trophies})
FIELDS(ReplayMessageContent, {"matchReplayUrl", &R::matchReplayUrl}, {"playerName", &R::playerName},
       {"playerScore", &R::playerScore}, {"opponentName", &R::opponentName},
       {"opponentScore", &R::opponentScore}, {"tourId", &R::tourId}, {"tourNumber", &R::tourNumber},
       {"victory", &R::victory})
FIELDS(ChatMessage, {"id", &R::id}, {"game_id", &R::game_id}, {"message", &R::message},
       {"player_id", &R::player_id}, {"should_moderate", &R::should_moderate}, {"timestamp", &R::timestamp},
       {"type", &R::type}, {"requestor", &R::requestor}, {"target", &R::target}, {"isOwner", &R::isOwner},
       {"blocked", &R::blocked}, {"blockedReason", &R::blockedReason})

namespace metagame {

std::string ReplayMessageContent::ToJson() const { return json::Write(json::From(*this)); }
// `messageContent` isn't in the table and so isn't written; a replay's content goes out only as
// the text in `message`.
std::string ChatMessage::ToJson() const { return json::Write(json::From(*this)); }

ChatMessage ChatMessage::FromJson(std::string_view text, const std::string& localPlayerId) {
  auto message = json::Read<ChatMessage>(json::Parse(text, "chat message"), json::Strict, "chat message");
  if (message.type == Type::ReplayMessage)
    message.messageContent = std::make_shared<ReplayMessageContent>(
        json::Read<ReplayMessageContent>(json::Parse(message.message, "replay"), json::Strict, "replay"));
  // Replaces whatever the JSON said about the owner. This needs `messageContent`, so it comes
  // after the replay has been read.
  message.isOwner = !message.messageContent && message.requestor.publicId == localPlayerId;
  return message;
}

}  // namespace metagame
