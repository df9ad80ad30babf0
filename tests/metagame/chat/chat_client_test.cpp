#include "metagame/chat/chat_client.h"

#include "backend/chat.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/chat/chat_world.h"
#include "metagame/online_player.h"

namespace metagame {

class ChatClientTest : public OnlineTest {
 protected:
  struct Member {
    Member(backend::Backend& backend, const std::string& clubId)
        : online(backend), club(std::make_shared<FakeClub>()), player(std::make_shared<FakePlayer>()) {
      online.account->data.Set("clubId", clubId);
      club->id = clubId;
      player->id = online.id;
      MetagameChatConfig config;
      config.Enabled = true;
      config.MessageStorageLimit = 100;
      config.ReconnectionTimeoutInMs = 50;
      config.MaxReconnectionAttempts = 100;
      const backend::Chat& chat = *backend.GetServices().chat;
      client = std::make_unique<ChatClient>(
          std::make_shared<MetagameClubClient>(online.queue), club, player,
          std::make_shared<MetagameChatConfig>(config), std::make_shared<foundation::SystemClock>(),
          ChatEnvironmentData{{"127.0.0.1", chat.BrokerPort()},
                              "http://127.0.0.1:" + std::to_string(chat.HistoryPort())});
      client->Subscribe();
    }
    std::string Heard() const {
      std::string heard;
      for (const ChatMessage& message : client->GetChatMessages()) heard += message.message + " ";
      return heard;
    }

    OnlinePlayer online;
    std::shared_ptr<FakeClub> club;
    std::shared_ptr<FakePlayer> player;
    std::unique_ptr<ChatClient> client;
  };
};

TEST_F(ChatClientTest, ClubsTalkAmongThemselvesAlsoAfterTheBrokerRestarts) {
  logging::Capture log;
  StartBackend(true);
  Member ann(*backend, "club1"), bob(*backend, "club1"), stranger(*backend, "club2");
  ASSERT_TRUE(Until([&] {
    return ann.client->IsConnected() && bob.client->IsConnected() && stranger.client->IsConnected();
  }));
  // Until the broker has taken both subscriptions.
  ASSERT_TRUE(Until([&] {
    if (ann.Heard().empty() || bob.Heard().empty()) ann.client->SendEmoticon("wave");
    return !ann.Heard().empty() && !bob.Heard().empty();
  }));
  bob.client->SendMessage("grüezi");
  ASSERT_TRUE(Until([&] { return ann.Heard().ends_with("grüezi "); }));
  EXPECT_FALSE(ann.client->GetChatMessages().back().isOwner);
  EXPECT_EQ(ann.client->GetUnreadMessagesCount(), 1);
  ASSERT_TRUE(Until([&] { return bob.Heard().ends_with("grüezi "); }));
  EXPECT_TRUE(bob.client->GetChatMessages().back().isOwner);

  backend->GetServices().chat->RestartBroker();
  ASSERT_TRUE(Until([&] { return !ann.client->IsConnected() && !bob.client->IsConnected(); }));
  ASSERT_TRUE(Until([&] { return ann.client->IsConnected() && bob.client->IsConnected(); }));
  ASSERT_TRUE(Until([&] {
    if (!bob.Heard().ends_with("back ")) ann.client->SendMessage("back");
    return bob.Heard().ends_with("back ");
  }));

  // Who comes later reads what was said, in its order.
  Member late(*backend, "club1");
  ASSERT_TRUE(Until([&] { return late.Heard().ends_with("back "); }));
  EXPECT_NE(late.Heard().find("wave grüezi "), std::string::npos);
  EXPECT_EQ(stranger.Heard(), "");

  // Moving on.
  late.club->id = "club2";
  late.online.account->data.Set("clubId", "club2");
  late.club->Changed.Raise();
  EXPECT_EQ(late.Heard(), "");
  ASSERT_TRUE(Until([&] {
    if (late.client->IsConnected()) late.client->SendMessage("hello");
    return stranger.Heard().starts_with("hello ");
  }));
}

TEST_F(ChatClientTest, BannedPlayersLearnWhy) {
  logging::Capture log;
  StartBackend(true);
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    R"({"answers":{"metagame.clubHandler.authorizeInChat":{"code":"DOZ-403","msg":"banned",
                        "payload":{"bannedUntilDate":"2999-01-01T00:00:00Z","reason":"spam"}}}})");
  Member bob(*backend, "club1");
  ASSERT_TRUE(Until([&] { return bob.client->IsBanned(); }));
  EXPECT_EQ(bob.client->BanInfo()->Reason(), "spam");
  EXPECT_TRUE(bob.client->BanInfo()->IsPermanentBan());
  EXPECT_FALSE(bob.client->IsChildBlocked());
}

}  // namespace metagame
