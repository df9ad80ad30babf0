#include "metagame/chat/chat_client.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "backend/clubs/chat.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/chat/chat_world.h"
#include "metagame/online_player.h"

namespace metagame {

class ChatClientTest : public OnlineTest {
 protected:
  struct Member {
    Member(backend::Backend& backend, const std::string& clubId, uint16_t brokerPort = 0,
           int32_t attempts = 100)
        : online(backend), club(std::make_shared<FakeClub>(clubId)), player(std::make_shared<FakePlayer>()) {
      online.account->data.Set("clubId", clubId);
      player->id = online.id;
      MetagameChatConfig config;
      config.Enabled = true;
      config.MessageStorageLimit = 100;
      config.ReconnectionTimeoutInMs = 50;
      config.MaxReconnectionAttempts = attempts;
      const backend::Chat& chat = *backend.GetServices().chat;
      client = std::make_unique<ChatClient>(
          std::make_shared<MetagameClubClient>(MetagameClubClient::Services{.Queue = online.queue}), club,
          player, std::make_shared<MetagameChatConfig>(config), std::make_shared<foundation::SystemClock>(),
          ChatEnvironmentData{{"127.0.0.1", brokerPort ? brokerPort : chat.BrokerPort()},
                              "http://127.0.0.1:" + std::to_string(chat.HistoryPort())});
      client->Subscribe();
    }
    const ChatMessage* Heard(const std::string& text) {
      messages = client->GetChatMessages();
      const auto found = std::ranges::find(messages, text, &ChatMessage::message);
      return found == messages.end() ? nullptr : &*found;
    }

    std::vector<ChatMessage> messages;
    OnlinePlayer online;
    std::shared_ptr<FakeClub> club;
    std::shared_ptr<FakePlayer> player;
    std::unique_ptr<ChatClient> client;
  };
};

TEST_F(ChatClientTest, ClubsTalkAmongThemselvesAlsoAfterTheBrokerRestarts) {
  logging::Capture log;
  std::atomic<int> clubsAsked = 0;
  print = [&](const std::string& line) { clubsAsked += line.find("clubHandler.getClub\"") != line.npos; };
  StartBackend(true);
  Member ann(*backend, "club1"), bob(*backend, "club1"), stranger(*backend, "club2");
  ASSERT_TRUE(Until([&] {
    return ann.client->IsConnected() && bob.client->IsConnected() && stranger.client->IsConnected();
  }));
  // Subscriptions take a moment.
  const auto say = [&](Member& speaker, const char* text, Member& listener) {
    return Until([&, step = 0]() mutable {
      if (step++ % 20 == 0 && !listener.Heard(text)) speaker.client->SendMessage(text);
      return speaker.Heard(text) && listener.Heard(text);
    });
  };
  ASSERT_TRUE(say(ann, "hello", bob));
  ASSERT_TRUE(say(bob, "grüezi", ann));
  EXPECT_FALSE(ann.Heard("grüezi")->isOwner);
  EXPECT_TRUE(bob.Heard("grüezi")->isOwner);
  EXPECT_GT(ann.client->GetUnreadMessagesCount(), 0);

  // Notices make them ask what the club is like now.
  EXPECT_EQ(clubsAsked, 0);
  ChatMessage notice;
  notice.id = "left";
  notice.type = ChatMessageType::SystemMemberLeftMessage;
  notice.timestamp = foundation::SystemClock().Now();
  backend->GetServices().chat->Say("club1", notice.ToJson());
  EXPECT_TRUE(Until([&] { return clubsAsked > 0; }));

  // The back end, too, must have heard it before the broker goes.
  const auto isKept = [&](std::string_view text) {
    const json::Value all = backend->GetServices().chat->HistoryOf("chat/rudara/room/club/club1");
    return json::Write(all).find(text) != std::string::npos;
  };
  ASSERT_TRUE(Until([&] { return isKept("grüezi"); }));
  backend->GetServices().chat->RestartBroker();
  ASSERT_TRUE(Until([&] { return !ann.client->IsConnected() && !bob.client->IsConnected(); }));
  ASSERT_TRUE(Until([&] { return ann.client->IsConnected() && bob.client->IsConnected(); }));
  ASSERT_TRUE(say(ann, "back", bob));

  // Who comes later reads what was said, in its order.
  Member late(*backend, "club1");
  ASSERT_TRUE(Until([&] { return late.Heard("back"); }));
  const auto place = [&](const char* text) {
    const ChatMessage* found = late.Heard(text);
    return found - late.messages.data();
  };
  EXPECT_LT(place("hello"), place("grüezi"));
  EXPECT_LT(place("grüezi"), place("back"));

  // Who has left hears nothing more, even if his client still believes that it is there.
  bob.online.account->data.Remove("clubId");
  backend->GetServices().chat->ShutOut(bob.online.id);
  ASSERT_TRUE(Until([&] { return !bob.client->IsConnected(); }));
  ASSERT_TRUE(say(ann, "he is gone", late));
  EXPECT_FALSE(bob.Heard("he is gone"));

  // Moving on.
  EXPECT_FALSE(stranger.Heard("back"));
  late.club->club.Id = "club2";
  late.online.account->data.Set("clubId", "club2");
  late.club->NotifyObservers();
  EXPECT_FALSE(late.Heard("back"));
  ASSERT_TRUE(say(late, "new here", stranger));
  EXPECT_FALSE(stranger.Heard("back"));
}

TEST_F(ChatClientTest, GivesUpOnABrokerThatHangsUp) {
  logging::Capture log;
  StartBackend(true);
  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  listen(listener, 8);  // on any port
  sockaddr_in address{};
  socklen_t size = sizeof address;
  getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
  const uint16_t port = ntohs(address.sin_port);
  // How often it is tried; also looks for a while whether it is tried more often than expected.
  const auto attempts = [&](int expected) {
    int count = 0, quiet = 0;
    Until([&] {
      if (const int caller = accept(listener, nullptr, nullptr); caller >= 0) {
        close(caller);
        ++count;
      }
      return count >= expected && ++quiet > 100;
    });
    return count;
  };

  const Member ann(*backend, "club1", port, 1);
  EXPECT_EQ(attempts(3), 3);
  ann.client->Connect();
  EXPECT_EQ(attempts(1), 1);  // there was no success since
  close(listener);
}

TEST_F(ChatClientTest, ComesBackOnceItIsLetInAndReadsPastNonsense) {
  logging::Capture log;
  StartBackend(true);
  const auto controls = core::Folders::Data() / "backend/controls.json";
  core::ReplaceFile(controls, R"({"answers":{"metagame.clubHandler.authorizeInChat":{"code":"DOZ-500"}}})");
  Member ann(*backend, "club1");
  ASSERT_TRUE(Until([&] { return log.Contains("authorizeInChat"); }));
  EXPECT_FALSE(ann.client->IsConnected());
  core::ReplaceFile(controls, "{}");
  ASSERT_TRUE(Until([&] { return ann.client->IsConnected(); }));
  backend->GetServices().chat->Say("club1", "this is no message");
  metagame::ChatMessage message;
  message.message = "but this is";
  backend->GetServices().chat->Say("club1", message.ToJson());
  Member late(*backend, "club1");
  EXPECT_TRUE(Until([&] { return late.Heard("but this is"); }));

  // The broker hangs up on whoever sends that much, even on the back end, which then comes back.
  backend->GetServices().chat->Say("club1", std::string(2 << 20, 'x'));
  ASSERT_TRUE(Until([&] {
    backend->Update();
    return log.Contains("hung up");
  }));
  message.id = "2";  // or clients take it for the one before
  message.message = "and this";
  backend->GetServices().chat->Say("club1", message.ToJson());
  EXPECT_TRUE(Until([&] { return late.Heard("and this"); }));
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
