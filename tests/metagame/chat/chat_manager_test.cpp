#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "metagame/chat/base_chat_client.h"
#include "metagame/chat/chat_world.h"

namespace metagame {

struct ChatManagerTest : core::EngineTest, IChatHistoryObserver {
  static ChatMessage Message(const std::string& id, int64_t timestamp, bool isOwner = false) {
    ChatMessage message;
    message.id = id;
    message.timestamp = timestamp;
    message.isOwner = isOwner;
    return message;
  }
  void OnAddMessage(const ChatMessage& latest) override { heard += latest.id; }
  std::string heard;
};

TEST_F(ChatManagerTest, KeepsTheLatestAndCountsWhatIsNew) {
  ChatManager chat(3);
  chat.AddObserver(this);
  ChatUtils::SetLastSeenChatMessageTimestamp(10);
  chat.AddMessage({Message("a", 10), Message("b", 11), Message("c", 12, true)});
  EXPECT_EQ(chat.GetUnreadMessagesCount(), 1);
  chat.AddMessage({Message("b", 11), Message("c", 12)});
  chat.AddMessage({Message("b", 11), Message("d", 13), Message("e", 14)});
  EXPECT_EQ(heard, "ce");
  EXPECT_EQ(chat.GetUnreadMessagesCount(), 3);
  ASSERT_EQ(chat.GetChatMessages().size(), 3);
  EXPECT_EQ(chat.GetChatMessages().front().id, "c");
  chat.ChatDisconnected(true);
  chat.AddMessage({Message("f", 15)});
  EXPECT_EQ(heard, "ce");
}

TEST_F(ChatManagerTest, OnlyWhatTheChatShowsOfMutedPlayersCounts) {
  ChatManager chat(10, [](const std::string& id) { return id == "muted"; });
  using enum ChatMessageType;
  for (const auto& [type, ofMuted] : {std::pair(UserMessage, 0), {EmoticonMessage, 0}, {ReplayMessage, 1}})
    for (const char* const author : {"muted", "friend"}) {
      ChatMessage message = Message(author + std::to_string(int(type)), 20);
      message.type = type;
      message.requestor.publicId = author;
      chat.ClearUnreadMessagesCount();
      chat.AddMessage({message});
      EXPECT_EQ(chat.GetUnreadMessagesCount(), author == std::string_view("muted") ? ofMuted : 1)
          << message.id;
    }
}

TEST_F(ChatManagerTest, HistoryStandsAboveWhatWasSaidMeanwhile) {
  ChatManager chat(3);
  chat.AddMessage({Message("c", 12)});
  chat.AddMessage({Message("a", 10), Message("b", 11), Message("c", 12)});
  std::string order;
  for (const ChatMessage& message : chat.GetChatMessages()) order += message.id;
  EXPECT_EQ(order, "abc");
}

TEST_F(ChatManagerTest, FreshNoticesSayThatTheClubHasChanged) {
  const auto clock = std::make_shared<foundation::SafeClock>(1'000'000'000);
  int changes = 0;
  ChatListener listener(clock, [&] { ++changes; });
  const auto hear = [&](ChatMessageType type, int64_t age) {
    ChatMessage message = Message("x", clock->Now() - age);
    message.type = type;
    listener.OnAddMessage(message);
    return std::exchange(changes, 0);
  };
  EXPECT_EQ(hear(ChatMessageType::SystemOwnerChangedMessage, 0), 1);
  EXPECT_EQ(hear(ChatMessageType::SystemMemberLeftMessage, 5), 0);  // from before the club was loaded
  EXPECT_EQ(hear(ChatMessageType::UserMessage, 0), 0);
}

TEST_F(ChatManagerTest, SharedReplaysArriveWithTheirMatch) {
  MetagameChatConfig config;
  config.MessageStorageLimit = 10;
  MockChatClient chat(std::make_shared<FakeClub>(), std::make_shared<FakePlayer>(),
                      std::make_shared<MetagameChatConfig>(config),
                      std::make_shared<foundation::SystemClock>());
  const std::vector<ChatMessage>& messages = chat.GetChatMessages();
  chat.SendMessage("nobody hears");
  chat.Connect();
  chat.SendReplay({.matchReplayUrl = "http://x/m1.qvr", .playerScore = 7, .victory = true});
  ASSERT_EQ(messages.size(), 1);
  EXPECT_EQ(messages[0].messageContent->matchReplayUrl, "http://x/m1.qvr");
  EXPECT_EQ(messages[0].messageContent->playerScore, 7);
  EXPECT_EQ(chat.GetUnreadMessagesCount(), 1);  // replies are news for the player who shared the replay, too
  chat.SendMessage("look");
  EXPECT_EQ(chat.GetUnreadMessagesCount(), 1);
}

}  // namespace metagame
