/*
 * Converts chat messages between the game's structs and the broker's JSON, and room ids to topics
 * and back. From fills in a message that is about to be sent, Payload turns it into JSON, and Read
 * builds one from received JSON, finding its room through ChatUtils. ChatException gets its
 * one-line text for logs here, too.
 */
#include "platform/api/chat.h"

#include "engine/core/date_time.h"
#include "engine/core/text.h"

namespace platform {

std::string ChatException::ToString() const {
  std::string text = "ChatException [" + std::string(core::Name(ErrorType)) + "]: " + what();
  std::vector<std::string> details;
  for (const auto& [key, value] : Context) details.push_back("[" + key + ", " + value + "]");
  if (!details.empty()) text += " | Context: " + core::Join(details, ", ");
  if (Inner) text += std::string(" | InnerException: ") + Inner->what();
  return text;
}

std::string ChatUtils::GetTopicFromRoomId(const std::string& gameId, const std::string& roomId) {
  return "chat/" + gameId + "/room/" + roomId;
}

std::string ChatUtils::GetRoomIdFromTopic(const std::string& topic) {
  const auto parts = core::Split(topic, '/');
  // Splitting "chat/g1/room/a/b" gives five parts, of which the first and third must match.
  if (parts.size() < 4 || parts[0] != "chat" || parts[2] != "room") return topic;
  // The parts are views into `topic`, so the pointer difference is an offset: 13 for
  // "chat/g1/room/a/b", which yields "a/b".
  return topic.substr(parts[3].data() - topic.data());  // room ids may contain slashes
}

ChatMessage ChatMessage::From(const OutgoingChatMessage& message, std::string id, std::string playerId) {
  return {.Id = std::move(id),
          .Type = message.Type,
          .SentAt = core::DateTime::Now().UnixSeconds(),
          .RoomId = message.RoomId,
          .PlayerId = std::move(playerId),
          .Message = message.Message,
          .Metadata = message.Metadata,
          .ShouldModerate = message.ShouldModerate};
}

ChatMessage ChatMessage::Read(const json::Value& received) {
  const auto text = [&](const char* key) { return json::Read<std::string>(received[key]); };
  // Only a JSON true counts; a missing flag or the string "true" reads as false.
  const auto isTrue = [&](const char* key) { return received[key] == json::Value(true); };
  const json::Value& time = received["timestamp"];
  ChatMessage message{.Id = text("id"),
                      .SentAt = time.IsNull() ? 0 : json::Read<int64_t>(time),
                      .RoomId = ChatUtils::GetRoomIdFromTopic(text("topic")),
                      .PlayerId = text("player_id"),
                      .Message = text("message"),
                      .IsBlocked = isTrue("blocked"),
                      .ShouldModerate = isTrue("should_moderate")};
  // Anything but an object is ignored and the default empty object stays, which keeps Metadata an
  // object for its users.
  if (received["metadata"].IsObject()) message.Metadata = received["metadata"];
  return message;
}

// The room id is not among the fields; Read takes it from "topic" instead.
json::Value ChatMessage::Payload() const {
  return json::Object({{"id", Id},
                       {"type", Type},
                       {"timestamp", SentAt},
                       {"player_id", PlayerId},
                       {"message", Message},
                       {"should_moderate", ShouldModerate},
                       {"metadata", Metadata}});
}

}  // namespace platform
