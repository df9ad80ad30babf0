#include "metagame/chat/chat_client.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "backend/clubs/chat.h"
#include "backend/clubs/chat_history.h"
#include "backend/clubs/clubs.h"
#include "backend/http/http_service.h"
#include "backend/http/httplib_server.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/utf8.h"
#include "metagame/chat/chat_world.h"
#include "metagame/online_player.h"

namespace metagame {

class ChatClientTest : public OnlineTest {
 protected:
  static void BeOnAnotherDevice(OnlinePlayer& device, const OnlinePlayer& player) {
    Wait(device.queue->RequestOffQueueAsync("metagame.playerHandler.authenticate",
                                            json::Object({{"accessToken", player.accessToken}})));
    device.id = player.id;
  }
  struct Member {
    Member(backend::Backend& backend, const std::string& clubId, uint16_t brokerPort = 0,
           int32_t attempts = 100, const OnlinePlayer* sameAs = nullptr, uint16_t historyPort = 0)
        : online(backend), club(std::make_shared<FakeClub>(clubId)), player(std::make_shared<FakePlayer>()) {
      online.account->data.Set("clubId", clubId);
      if (sameAs) BeOnAnotherDevice(online, *sameAs);
      player->id = online.id;
      MetagameChatConfig config;
      config.Enabled = true;
      config.MessageMaxLength = 140;
      config.MessageStorageLimit = 100;
      config.ReconnectionTimeoutInMs = 50;
      config.MaxReconnectionAttempts = attempts;
      const backend::Chat& chat = *backend.GetServices().chat;
      client = std::make_unique<ChatClient>(
          std::make_shared<MetagameClubClient>(MetagameClubClient::Services{.Queue = online.queue}), club,
          player, std::make_shared<MetagameChatConfig>(config), std::make_shared<foundation::SystemClock>(),
          ChatEnvironmentData{
              {"127.0.0.1", brokerPort ? brokerPort : chat.BrokerPort()},
              "http://127.0.0.1:" + std::to_string(historyPort ? historyPort : chat.HistoryPort())});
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

  // Repeats the message, because subscriptions take a moment.
  static bool Say(Member& speaker, const char* text, Member& listener) {
    return Until([&, step = 0]() mutable {
      if (step++ % 20 == 0 && !listener.Heard(text)) speaker.client->SendMessage(text);
      return speaker.Heard(text) && listener.Heard(text);
    });
  }
  bool IsKept(std::string_view text) const {
    const json::Value all = backend->GetServices().chat->History()->Of("chat/rudara/room/club/club1");
    return json::Write(all).find(text) != std::string::npos;
  }
  static json::Value Authorize(const OnlinePlayer& player) {  // as games of the first release do
    return Wait(player.queue->RequestOffQueueAsync("metagame.clubHandler.authorizeInChat"))["password"];
  }
  static json::Value LoginOf(const OnlinePlayer& device) {  // as later games get it
    return Wait(device.queue->RequestOffQueueAsync("metagame.clubHandler.authorizeInChat",
                                                   json::Object({{"ownLogin", true}})));
  }
  // Edits a player as operators do, who try again if the back end is just saving.
  void Edit(const Member& member, const std::string& document) {
    ASSERT_TRUE(Until([&] {
      try {
        backend::Database(core::Folders::Data() / "backend/game.db", false)
            .Run("UPDATE players SET document = " + document + " WHERE id = ?", {member.online.id});
        return true;
      } catch (const core::InvalidOperation&) {
        return false;
      }
    }));
  }
  std::shared_ptr<net::IMqtt> Enter(const OnlinePlayer& player) const {
    const std::string login = "rudara:" + player.id, password = Authorize(player).Text();
    std::shared_ptr<net::IMqtt> client;
    bool isRefused = true;  // until the broker knows the player
    EXPECT_TRUE(Until([&] {
      if (std::exchange(isRefused, false)) {
        client = net::MqttClientFactory::CreateClient(login, login, password);
        client->InitClient(
            "127.0.0.1", backend->GetServices().chat->BrokerPort(), nullptr,
            [&](net::NetWorkState state) { isRefused = state != net::NetWorkState::CONNECTING; });
      }
      return client->IsConnected();
    }));
    return client;
  }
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
  ASSERT_TRUE(Say(ann, "hello", bob));
  ASSERT_TRUE(Say(bob, "grüezi", ann));
  EXPECT_FALSE(ann.Heard("grüezi")->isOwner);
  EXPECT_TRUE(bob.Heard("grüezi")->isOwner);
  EXPECT_GT(ann.client->GetUnreadMessagesCount(), 0);

  // Notices make clients ask for the club's new state.
  EXPECT_EQ(clubsAsked, 0);
  ChatMessage notice;
  notice.id = "left";
  notice.type = ChatMessageType::SystemMemberLeftMessage;
  notice.timestamp = foundation::SystemClock().Now();
  backend->GetServices().chat->Say("club1", notice.ToJson());
  EXPECT_TRUE(Until([&] { return clubsAsked > 0; }));

  // The back end must have heard it, too, before the broker restarts.
  ASSERT_TRUE(Until([&] { return IsKept("grüezi"); }));
  notice.id = notice.message = "told to a broker that no longer listens";
  notice.type = ChatMessageType::UserMessage;
  backend->GetServices().chat->Say("club1", notice.ToJson());
  backend->GetServices().chat->RestartBroker();
  ASSERT_TRUE(Until([&] { return !ann.client->IsConnected() && !bob.client->IsConnected(); }));
  ASSERT_TRUE(Until([&] { return ann.client->IsConnected() && bob.client->IsConnected(); }));
  ASSERT_TRUE(Until([&] { return ann.Heard(notice.message) && bob.Heard(notice.message); }));
  ASSERT_TRUE(Say(ann, "back", bob));

  // Members who join later read what was said before, in the same order.
  Member late(*backend, "club1");
  ASSERT_TRUE(Until([&] { return late.Heard("back"); }));
  const auto place = [&](const char* text) {
    const ChatMessage* found = late.Heard(text);
    return found - late.messages.data();
  };
  EXPECT_LT(place("hello"), place("grüezi"));
  EXPECT_LT(place("grüezi"), place("back"));

  // Players who have left hear nothing more, even if their client still believes that they are members.
  backend::Services& services = backend->GetServices();
  services.Change([&] {
    backend::Clubs(services).Leave(*bob.online.account);
    return true;
  });
  ASSERT_TRUE(Until([&] { return !bob.client->IsConnected(); }));
  ASSERT_TRUE(Say(ann, "he is gone", late));
  EXPECT_FALSE(bob.Heard("he is gone"));

  // The player moves on to another club.
  EXPECT_FALSE(stranger.Heard("back"));
  late.club->club.Id = "club2";
  late.online.account->data.Set("clubId", "club2");
  late.club->NotifyObservers();
  EXPECT_FALSE(late.Heard("back"));
  ASSERT_TRUE(Say(late, "new here", stranger));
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
  // Counts connection attempts. Keeps looking for a while, to notice more attempts than expected.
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
  EXPECT_EQ(attempts(1), 1);  // only one, because no attempt has succeeded since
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

  // The broker would hang up on whoever sends so much, even on the back end.
  EXPECT_THROW(backend->GetServices().chat->Say("club1", std::string(64 << 10, 'x')), core::Argument);
  // The broker also hangs up because of this room's name. Then the back end reconnects.
  backend->GetServices().chat->Say("#", "to everybody");
  ASSERT_TRUE(Until([&] {
    backend->Update();
    return log.Contains("hung up");
  }));
  message.id = "2";  // another id, or clients would take it for the earlier message
  message.message = "and this";
  backend->GetServices().chat->Say("club1", message.ToJson());
  EXPECT_TRUE(Until([&] {
    backend->Update();
    return late.Heard("and this");
  }));
}

TEST_F(ChatClientTest, ALostHistoryIsAskedForAgain) {
  const logging::Capture log;
  StartBackend(true);
  const std::string message = ChatMessage{.id = "1", .message = "good morning"}.ToJson();
  std::atomic<int> asked = 0;
  const backend::HttpService history("127.0.0.1", 0, [&](httplib::Server& server) {
    server.Get(".*", [&](const httplib::Request&, httplib::Response& response) {
      if (++asked <= 2) response.status = 503;
      response.set_content(json::Write(json::Array({json::Object({{"payload", message}})})),
                           "application/json");
    });
  });
  Member ann(*backend, "club1", 0, 100, nullptr, history.Port());
  EXPECT_TRUE(Until([&] { return ann.Heard("good morning"); }));
}

TEST_F(ChatClientTest, PlayersChatOnSeveralDevices) {
  StartBackend(true);
  Member phone(*backend, "club1"), tablet(*backend, "club1", 0, 100, &phone.online);
  const auto areConnected = [&](bool connected) {
    return Until([&] {
      return phone.client->IsConnected() == connected && tablet.client->IsConnected() == connected;
    });
  };
  ASSERT_TRUE(areConnected(true));
  ASSERT_TRUE(Say(phone, "hello", tablet));
  EXPECT_TRUE(tablet.Heard("hello")->isOwner);

  // Devices reconnect after each match, and when the broker restarts. It must not save their logins again:
  // with thousands of devices, that would hold up the chat for minutes.
  backend->GetServices().chat->RestartBroker();
  const auto logins = core::Folders::Data() / "backend/chat/logins.json";
  const auto written = std::filesystem::last_write_time(logins);
  for (const Member* device : {&phone, &tablet}) {
    device->client->Disconnect(false);
    device->client->Connect();
  }
  ASSERT_TRUE(Say(tablet, "back", phone));
  EXPECT_EQ(std::filesystem::last_write_time(logins), written);

  phone.online.account->data.Remove("clubId");
  backend->GetServices().chat->RevokeAccess(phone.online.id);
  EXPECT_TRUE(areConnected(false));
}

TEST_F(ChatClientTest, LoginsOutlastTheBackEndsRestartUnlessThePlayerHasLeftTheClubOrIsBanned) {
  StartBackend(true);
  Member ann(*backend, "club1"), eve(*backend, "club1"), max(*backend, "club1");
  ASSERT_TRUE(Say(ann, "hello", eve));
  ASSERT_TRUE(Until([&] { return max.client->IsConnected(); }));
  backend->GetServices().Change([&] {
    for (const Member* member : {&ann, &eve, &max})
      backend->GetServices().players.Find(member->online.id)->data.Set("clubId", "club1");
    return true;
  });
  const logging::Capture log;  // keeps quiet about lost connections
  backend.reset();
  Edit(eve, "json_remove(document, '$.clubId')");
  Edit(max, "json_set(document, '$.ban', json_object('reason', 'cheating'))");
  StartBackend(true);
  const auto logins = core::Folders::Data() / "backend/chat/logins.json";
  const auto written = std::filesystem::last_write_time(logins);
  for (const Member* gone : {&eve, &max})
    EXPECT_EQ(core::ReadFile(logins)->find(gone->online.id), std::string::npos);
  Member back(*backend, "club1", 0, 100, &ann.online);
  EXPECT_TRUE(Until([&] { return back.client->IsConnected() && back.Heard("hello"); }));
  EXPECT_EQ(std::filesystem::last_write_time(logins), written) << "the broker hasn't made a new login";
}

TEST_F(ChatClientTest, OperatorsEndTheChatOfBannedPlayersAndRemovedPhonesWhileGamesAreOpen) {
  StartBackend(true);
  backend::Services& services = backend->GetServices();
  Member ann(*backend, "club1"), eve(*backend, "club1"), max(*backend, "club1");
  OnlinePlayer annsPhone(*backend);
  annsPhone.accessToken = services.Change([&] {
    for (const Member* member : {&ann, &eve, &max})
      services.players.Find(member->online.id)->data.Set("clubId", "club1");
    return services.players.OfferToken(*services.players.Find(ann.online.id));
  });
  annsPhone.id = ann.online.id;
  Member phone(*backend, "club1", 0, 100, &annsPhone);
  ASSERT_TRUE(Say(ann, "hello", phone));
  ASSERT_TRUE(Say(eve, "good morning", max));

  const logging::Capture log;  // keeps quiet about lost connections
  Edit(ann, "json_remove(document, '$.otherTokenHashes[#-1]')");
  Edit(max, "json_set(document, '$.ban', json_object('reason', 'cheating'))");
  services.clock.Move(1);
  backend->Update();
  ASSERT_TRUE(Until([&] { return !max.client->IsConnected() && !phone.client->IsConnected(); }));
  ASSERT_TRUE(Say(ann, "they are gone", eve));
  EXPECT_FALSE(max.client->IsConnected() || phone.client->IsConnected());
  EXPECT_FALSE(max.Heard("they are gone") || phone.Heard("they are gone"));
  EXPECT_EQ(CodeOf(phone.online.queue->RequestOffQueueAsync("metagame.clubHandler.getPlayerClub")),
            foundation::TarrowCodes::Unauthorized)
      << "the phone's open connection doesn't serve the account any more";
}

// Otherwise a phone that support has removed from the account would still know a valid password.
TEST_F(ChatClientTest, APlayersNextPhoneGetsAnotherPassword) {
  StartBackend(true);
  OnlinePlayer phone(*backend), next(*backend);
  phone.account->data.Set("clubId", "club1");
  const json::Value first = LoginOf(phone);
  phone.client->Dispose();
  ASSERT_TRUE(Until([&] { return backend->GetServices().sessionsOf(phone.id).empty(); }));
  Wait(next.queue->RequestOffQueueAsync(
      "metagame.playerHandler.authenticate",
      json::Object({{"accessToken", phone.accessToken}, {"isRestored", true}})));
  const json::Value second = LoginOf(next);
  EXPECT_EQ(second["login"], first["login"]);
  EXPECT_NE(second["password"], first["password"]);
}

// Whenever a login is added or removed, the broker writes all logins to its file, and passes on no messages
// meanwhile.
TEST_F(ChatClientTest, ALoginIsKeptForAnHourAfterThePlayersConnectionEnds) {
  StartBackend(true);
  auto phone = std::make_unique<OnlinePlayer>(*backend);
  phone->account->data.Set("clubId", "club1");
  const json::Value first = LoginOf(*phone);
  const std::string id = phone->id;
  OnlinePlayer tablet(*backend);
  BeOnAnotherDevice(tablet, *phone);
  EXPECT_NE(LoginOf(tablet)["login"], first["login"]);

  OnlinePlayer later(*backend);
  BeOnAnotherDevice(later, *phone);
  phone.reset();
  ASSERT_TRUE(Until([&] { return backend->GetServices().sessionsOf(id).size() == 2; }));
  EXPECT_EQ(LoginOf(later), first);

  backend::Chat& chat = *backend->GetServices().chat;
  const auto names = [&](const std::string& name) {
    const auto logins = core::ReadFile(core::Folders::Data() / "backend/chat/logins.json");
    return logins->find('"' + name + '"') != logins->npos;
  };
  const auto knows = [&](const json::Value& login) { return names(login["login"].Text()); };
  const json::Value second = LoginOf(tablet);
  ASSERT_TRUE(Until([&] { return knows(first) && knows(second); }));
  const auto leave = [&](const OnlinePlayer& device, size_t others) {
    device.client->Dispose();
    ASSERT_TRUE(Until([&] { return backend->GetServices().sessionsOf(id).size() == others; }));
    for (int hour = 0; hour < 2; ++hour) {
      chat.Revive();
      backend->GetServices().clock.Move(3600);
    }
    chat.Revive();
  };
  leave(tablet, 1);
  EXPECT_TRUE(Until([&] { return !knows(second) && knows(first); })) << "only the latter has a connection";
  const std::string room = "chat/rudara/room/club/club1";
  EXPECT_TRUE(names(room));
  leave(later, 0);
  EXPECT_TRUE(Until([&] { return !names(room) && names("backend"); })) << "nobody is left there";
}

TEST_F(ChatClientTest, MessagesCountAsUnreadOnlyOnceAndOnlyInTheirClub) {
  StartBackend(true);
  Member ann(*backend, "club1"), bob(*backend, "club1");
  ASSERT_TRUE(Until([&] { return ann.client->IsConnected() && bob.client->IsConnected(); }));
  ASSERT_TRUE(Say(bob, "hello", ann));
  ASSERT_TRUE(Until([&] { return IsKept("hello"); }));
  ann.client->Disconnect(false);  // as before a match
  ann.client->Connect();
  ASSERT_TRUE(Until([&] { return ann.Heard("hello"); }));
  EXPECT_EQ(ann.client->GetUnreadMessagesCount(), ann.client->GetChatMessages().size());

  ann.club->club.Id = "";  // Ann is thrown out
  ann.club->NotifyObservers();
  EXPECT_EQ(ann.client->GetUnreadMessagesCount(), 0);
}

// Games of the first release use one login for all of a player's devices, and publish messages themselves.
TEST_F(ChatClientTest, GamesOfTheFirstReleaseSpeakUntilOperatorsRequireNewerOnes) {
  CopyContent();
  for (const char* required : {"1.0.0", "1.0.1"}) {
    const auto require = [](const char* version) {
      return [=](json::Value& versions) { versions.Set("required", version); };
    };
    SaveDocument("client_versions", require(required));
    StartBackend(true);
    ChangeDocument("client_versions", require(""));  // the players of this test name no version
    {
      const std::string club = std::string("club") + required;
      Member ann(*backend, club);
      OnlinePlayer bob(*backend), bobsTablet(*backend);
      bob.account->data.Set("clubId", club);
      BeOnAnotherDevice(bobsTablet, bob);
      const json::Value password = Authorize(bob);
      EXPECT_EQ(Authorize(bob), password);
      // Otherwise the two devices would throw each other out again and again.
      EXPECT_NE(Authorize(bobsTablet), password);
      const auto own = Enter(bob);
      ASSERT_TRUE(Until([&] { return ann.client->IsConnected(); }));

      ChatMessage message;
      message.id = message.message = "from the leader";
      int32_t published = 0;
      const core::Connection answered = own->Answered.Add([&](int32_t id) { published = id; });
      const int32_t id =
          own->Publish("chat/rudara/room/club/" + club, message.ToJson(), net::QoS::AtLeastOnce, false);
      ASSERT_TRUE(Until([&] { return published == id; }));
      Wait(bob.queue->RequestOffQueueAsync("metagame.clubHandler.sayInChat",
                                           json::Object({{"type", 0}, {"message", "from Bob"}})));
      ASSERT_TRUE(Until([&] { return ann.Heard("from Bob"); }));
      EXPECT_EQ(ann.Heard("from Bob")->requestor.publicId, bob.id);
      EXPECT_EQ(ann.Heard("from the leader") != nullptr, required == std::string_view("1.0.0"));
    }
    backend.reset();
  }
}

TEST_F(ChatClientTest, WithAnEarlierBackEndGamesPublishTheirMessagesThemselves) {
  StartBackend(true);
  Member ann(*backend, "club1");
  ASSERT_TRUE(Until([&] { return ann.client->IsConnected(); }));
  const OnlinePlayer bob(*backend);
  bob.account->data.Set("clubId", "club1");
  const json::Value answer =
      json::Object({{"code", "DOZ-200"}, {"payload", json::Object({{"password", Authorize(bob)}})}});
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    json::Write(json::Object(
                        {{"answers", json::Object({{"metagame.clubHandler.authorizeInChat", answer}})}})));
  Member game(*backend, "club1", 0, 100, &bob);
  ASSERT_TRUE(Until([&] { return game.client->IsConnected(); }));
  ASSERT_TRUE(Say(game, "hello", ann));
  EXPECT_EQ(ann.Heard("hello")->requestor.name, "Me");  // the name that Bob's own game uses
}

// A member's client can send anything to the club.
TEST_F(ChatClientTest, NobodyFloodsTheClub) {
  const std::string topic = "chat/rudara/room/club/club1", longName(900, 'n');
  const int64_t now = foundation::SystemClock().Now();
  const auto expect = [&](Member& member) {
    ASSERT_TRUE(Until([&] { return member.Heard("the end"); }));
    for (const ChatMessage& message : member.messages) {
      EXPECT_EQ(message.timestamp, now);
      EXPECT_LE(message.requestor.name.size() + message.target.name.size(), 280);
      if (const auto& replay = message.messageContent)
        EXPECT_EQ(replay->playerName + replay->opponentName, std::string(280, 'n'));
      else
        EXPECT_LE(core::utf8::Utf16Length(message.message), 140);
    }
  };
  StartBackend(true);
  {
    const OnlinePlayer bob(*backend);
    bob.account->data.Set("clubId", "club1");
    const auto own = Enter(bob);
    Member ann(*backend, "club1");
    ASSERT_TRUE(Until([&] { return ann.client->IsConnected(); }));
    const auto say = [&](ChatMessage message, const std::string& id) {
      message.id = id;
      own->Publish(topic, message.ToJson(), net::QoS::AtLeastOnce, false);
    };
    say({.message = std::string(60'000, 'x'), .timestamp = now}, "huge");
    for (int i = 0; i < 100; ++i)
      say({.message = "next year", .timestamp = now + 365 * 86'400}, "late" + std::to_string(i));
    std::string smileys = "a";  // each smiley counts as two characters
    for (int i = 0; i < 100; ++i) smileys += "\U0001F600";
    say({.message = smileys, .timestamp = now, .requestor = {.name = longName}, .target = {.name = longName}},
        "long");
    say({.message = ReplayMessageContent{.playerName = longName, .opponentName = longName}.ToJson(),
         .timestamp = now,
         .type = ChatMessageType::ReplayMessage},
        "replay");
    for (int i = 0; i < 50; ++i) say({.message = "short", .timestamp = now}, std::to_string(i));
    say({.message = "the end", .timestamp = now}, "end");
    expect(ann);
    EXPECT_TRUE(ann.Heard("a" + smileys.substr(1, size_t{4} * 69)));
    ASSERT_TRUE(Until([&] { return IsKept("the end"); }));
    own->Publish(topic, "for everybody at each login", net::QoS::AtLeastOnce, true);
    EXPECT_TRUE(Until([&] { return !own->IsConnected(); })) << "the broker keeps no message for later";
  }
  backend.reset();  // the rest is saved at the end
  StartBackend(true);
  ASSERT_TRUE(IsKept("the end"));
  Member late(*backend, "club1");
  expect(late);
  EXPECT_TRUE(late.Heard("short"));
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
