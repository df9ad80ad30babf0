#include "platform/api/chat.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

TEST(ChatTest, TopicsAndRoomsLeadToEachOther) {
  EXPECT_EQ(ChatUtils::GetTopicFromRoomId("g1", "a/b"), "chat/g1/room/a/b");
  const std::pair<const char*, const char*> rooms[] = {{"chat/g1/room/a/b", "a/b"},
                                                       {"chat/g1/room", "chat/g1/room"},
                                                       {"other/g1/room/r", "other/g1/room/r"},
                                                       {"", ""}};
  for (const auto& [topic, room] : rooms) EXPECT_EQ(ChatUtils::GetRoomIdFromTopic(topic), room);
}

TEST(ChatTest, AMessageArrivesAsItWasSent) {
  const ChatMessage sent = ChatMessage::From({.RoomId = "r/1", .Message = "Hi"}, "m1", "ana");
  json::Value wire = json::Parse(json::Write(sent.Payload()));
  EXPECT_EQ(json::Write(wire),
            R"({"id":"m1","type":"text","timestamp":)" + std::to_string(sent.SentAt) +
                R"(,"player_id":"ana","message":"Hi","should_moderate":true,"metadata":{}})");
  wire.Set("topic", "chat/g1/room/r/1");
  const ChatMessage received = ChatMessage::Read(wire);
  EXPECT_EQ(received.RoomId, "r/1");
  EXPECT_EQ(json::Write(received.Payload()), json::Write(sent.Payload()));

  const ChatMessage bare = ChatMessage::Read(json::Object({{"blocked", true}, {"metadata", nullptr}}));
  EXPECT_TRUE(bare.IsBlocked && bare.Metadata.IsObject() && bare.Message.empty());
  EXPECT_THROW(ChatMessage::Read(json::Object({{"timestamp", "soon"}})), core::Error);
}

TEST(ChatTest, AnErrorTellsItsContext) {
  const ChatException error(ChatErrorType::NotConnected, "Not connected", MakeException(core::Error("gone")),
                            {{"operation", "SendMessage"}, {"roomId", "r1"}});
  EXPECT_EQ(error.ToString(),
            "ChatException [NotConnected]: Not connected | Context: [operation, SendMessage], [roomId, r1] | "
            "InnerException: gone");
}

}  // namespace
}  // namespace platform
