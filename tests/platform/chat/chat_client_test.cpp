#include "backend/clubs/chat.h"
#include "backend/clubs/chat_users.h"
#include "cluster/brokers.h"
#include "engine/core/log.h"
#include "metagame/online_platform.h"
#include "net/mqtt/mqtt.h"
#include "net/tarrow/certificate.h"
#include "platform/api/recording_networking.h"
#include "platform/chat/chat_management_client.h"

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

struct RoomListener final : IChatRoomObserver {
  std::vector<std::string> heard;
  void OnMessageReceived(const ChatMessage& message) override { heard.push_back(message.Message); }
  void OnRoomJoined(const std::string& roomId) override { heard.push_back("in " + roomId); }
  void OnRoomLeft(const std::string& roomId) override { heard.push_back("out " + roomId); }
  void OnMessageBlocked(const ChatMessage& message, BlockReason) override {
    heard.push_back("blocked " + message.Message);
  }
};

struct PlatformChatTest : metagame::OnlineTest {
  PlatformChatTest() {
    const std::filesystem::path folder = core::Folders::Data();
    const std::string certificate = folder / "chat.crt";
    net::testing::WriteCertificate("IP:127.0.0.1", certificate, folder / "chat.key");
    setenv("SSL_CERT_FILE", certificate.c_str(), 1);
    setenv("CHAT_SERVICE_NAME", "courtfall", 1);
    setenv("CHAT_SERVICE_PASSWORD", "serve and volley", 1);
    port = cluster::FreePort();
    Start();
  }
  void Start() {
    StartBackend(true);
    const std::filesystem::path folder = core::Folders::Data();
    backend->GetServices().chat->EnableTls({"127.0.0.1", port}, folder / "chat.crt", folder / "chat.key");
  }
  ~PlatformChatTest() override {
    for (const char* name : {"SSL_CERT_FILE", "CHAT_SERVICE_NAME", "CHAT_SERVICE_PASSWORD"}) unsetenv(name);
  }
  void RestartBackend() {
    backend = nullptr;
    Start();
    core::Environment::Set("platform", {"platform.localhost", backend->PlatformPort()});
  }
  backend::Chat& Chat() { return *backend->GetServices().chat; }

  struct Phone {
    explicit Phone(PlatformChatTest& test, ChatOptions options = {})
        : player(*test.backend),
          platform(*test.backend, player, [options, port = test.port](auto& builder) mutable {
            options.CustomServer = CustomServer{.Host = "127.0.0.1", .Port = port};
            options.ConnectionRetry.RetryIntervalInMilliseconds = 50;
            options.MessageRetry.Enabled = false;
            builder.WithChat(options).WithChatManagement(
                {.ServiceUsername = "courtfall", .ServicePassword = "serve and volley"});
          }) {}
    IChatClient* operator->() const { return platform->Chat.get(); }
    std::string Connect(const std::string& password = "secret") {
      return Ask(platform->Chat->Connect(player.id, password));
    }
    std::string Say(const std::string& room, const std::string& text) {
      return Ask(platform->Chat->SendMessage({.RoomId = room, .Message = text}));
    }
    std::string LetInto(const std::string& room, int64_t until) {
      return Ask(platform->ChatManagement->Authorize(player.id, {room}, until));
    }
    bool IsConnected() const { return platform->Chat->ConnectionStatus() == ChatConnectionStatus::Connected; }

    OnlinePlayer player;
    OnlinePlatform platform;
    std::shared_ptr<RoomListener> listener = std::make_shared<RoomListener>();
  };

  template <class T>
  static std::string Ask(const core::Task<Result<T>>& task) {  // returns the error, or an empty string
    const auto result = Wait(task);
    return result.IsSuccessful() ? "" : result.Exception()->what();
  }
  int64_t InAnHour() const { return backend->GetServices().clock.Now() + 3600; }

  uint16_t port = 0;
};

TEST_F(PlatformChatTest, RoomsAreHeardAgainAfterTheBrokerRestarts) {
  logging::Capture log;
  Phone ana(*this), bob(*this), stranger(*this);
  std::vector<std::shared_ptr<IChatRoomSubscription>> rooms;
  for (Phone* phone : {&ana, &bob, &stranger}) {
    if (phone != &stranger) {
      ASSERT_EQ(phone->LetInto("lobby/1", InAnHour()), "");
    }
    ASSERT_EQ(phone->Connect(), "");
    rooms.push_back(Wait((*phone)->Subscribe("lobby/1", phone->listener)));
  }
  using Heard = std::vector<std::string>;
  const auto heard = [](const Phone& phone, const Heard& expected) {
    EXPECT_TRUE(Until([&] { return phone.listener->heard.size() >= expected.size(); }));
    EXPECT_EQ(phone.listener->heard, expected);
  };
  ASSERT_EQ(ana.Say("lobby/1", "hello"), "");
  ASSERT_EQ(stranger.Say("lobby/1", "let me in"), "");  // nobody receives it
  core::CancelSource changedHisMind;
  changedHisMind.Cancel();
  EXPECT_EQ(Ask(ana->SendMessage({.RoomId = "lobby/1", .Message = "oh"}, changedHisMind.Token())),
            "Send message was cancelled");
  heard(ana, {"in lobby/1", "hello"});
  heard(bob, {"in lobby/1", "hello"});

  Chat().RestartBroker();
  ASSERT_TRUE(Until([&] { return !ana.IsConnected() && !bob.IsConnected(); }));
  EXPECT_EQ(ana.Say("lobby/1", "lost"), "Not connected");
  ASSERT_EQ(ana.Connect(), "");
  ASSERT_EQ(bob.Connect(), "");
  for (const char* text : {"back", "once"}) ASSERT_EQ(bob.Say("lobby/1", text), "");
  heard(ana, {"in lobby/1", "hello", "back", "once"});
  heard(bob, {"in lobby/1", "hello", "back", "once"});
  heard(stranger, {"in lobby/1"});

  const auto history = [&](Phone& phone) {
    const auto result = Wait(phone->GetMessageHistory("lobby/1", phone.player.id, 2));
    std::string texts = result.IsSuccessful() ? "" : result.Exception()->what();
    for (const ChatMessage& message : result.Value()) texts += message.RoomId + ":" + message.Message + " ";
    return texts;
  };
  EXPECT_TRUE(Until([&] { return history(ana) == "lobby/1:once lobby/1:back "; })) << history(ana);
  EXPECT_TRUE(history(stranger).starts_with("Failed to retrieve message history")) << history(stranger);

  rooms[0] = nullptr;
  EXPECT_EQ(ana.listener->heard.back(), "out lobby/1");
}

TEST_F(PlatformChatTest, RoomsStayOpenToMembersForTheirTime) {
  logging::Capture log;
  Phone ana(*this);
  ASSERT_EQ(ana.Connect(), "");
  ASSERT_EQ(ana.LetInto("a", InAnHour()), "");
  ASSERT_EQ(ana.LetInto("b", InAnHour() + 3600), "");
  RestartBackend();
  ana.platform.Restart();
  EXPECT_EQ(ana.Connect("guessed"), "Failed to connect after 3 attempts");
  ASSERT_EQ(ana.Connect(), "");
  const auto a = Wait(ana->Subscribe("a", ana.listener)), b = Wait(ana->Subscribe("b", ana.listener));
  ASSERT_EQ(ana.Say("a", "still here"), "");
  EXPECT_TRUE(Until([&] { return ana.listener->heard.size() == 3; }));

  backend->GetServices().clock.Move(3601);
  EXPECT_TRUE(Until([&] {
    backend->Update();
    return !Chat().Users().MayEnter(ana.player.id, "a") &&
           core::ReadFile(core::Folders::Data() / "backend/chat/rooms.json")->find("\"a\"") ==
               std::string::npos;
  }));
  ASSERT_EQ(ana.LetInto("b", InAnHour()), "");  // once this is answered, the broker has closed the other room
  for (const char* room : {"a", "b"}) ASSERT_EQ(ana.Say(room, std::string("late in ") + room), "");
  EXPECT_TRUE(Until([&] { return ana.listener->heard.size() == 4; }));
  EXPECT_EQ(ana.listener->heard, (std::vector<std::string>{"in a", "in b", "still here", "late in b"}));
}

struct Censor final : IChatMiddleware {
  bool Process(ChatMessage& message) override { return message.Message != "darn"; }
};

TEST_F(PlatformChatTest, MutedBlockedAndBrokenMessagesReachNobody) {
  logging::Capture log;
  Phone ana(*this, {.Middlewares = {std::make_shared<Censor>()}}), bob(*this), cleo(*this);
  for (Phone* phone : {&ana, &bob, &cleo}) {
    ASSERT_EQ(phone->LetInto("a", InAnHour()), "");
    ASSERT_EQ(phone->Connect(), "");
  }
  const auto room = Wait(ana->Subscribe("a", ana.listener));
  ana->MutePlayer(cleo.player.id);
  ASSERT_EQ(cleo.Say("a", "spam"), "");
  ASSERT_EQ(bob.Say("a", "darn"), "");
  ASSERT_EQ(ana.Say("a", "darn"), "");
  EXPECT_TRUE(Until([&] { return ana.listener->heard.size() == 2; }));

  // Bob uses a client of his own that sends anything.
  EXPECT_EQ(Ask(bob->Disconnect()), "");
  const auto client =
      net::MqttClientFactory::CreateClient(bob.player.id, "courtfall:" + bob.player.id, "secret");
  client->InitClient("127.0.0.1", Chat().BrokerPort(), nullptr, nullptr);
  ASSERT_TRUE(Until([&] { return client->IsConnected(); }));
  for (const char* payload :
       {"{", "null", "[]", R"({"message":"x","timestamp":"soon"})", R"({"message":"hi"})"})
    client->Publish("chat/courtfall/room/a", payload, net::QoS::BestEfforts, false);
  EXPECT_TRUE(Until([&] { return ana.listener->heard.size() == 3; }));
  EXPECT_EQ(ana.listener->heard, (std::vector<std::string>{"in a", "blocked darn", "hi"}));

  ana.platform.Restart();
  EXPECT_TRUE(ana->IsPlayerMuted(cleo.player.id));
  EXPECT_TRUE(Until([&] {
    const auto history = Wait(ana->GetMessageHistory("a", ana.player.id));
    return history.Value().size() == 1 && history.Value()[0].Message == "hi";
  }));
}

TEST(ChatManagementClient, GivesItsPasswordOnlyToTheConfiguredHost) {
  const auto networking = std::make_shared<RecordingNetworking>();
  const auto client = core::Make<ChatManagementClient>(
      ChatManagementOptions{.ServiceUsername = "u", .ServicePassword = "p", .ChatAuthBaseUrl = ""},
      networking, Identification(), MakeNullPlatformLogger());
  const auto refused = client->Register("ana", "secret", {});
  const auto& error = dynamic_cast<const ChatException&>(*refused.Get().Exception());
  EXPECT_EQ(error.ErrorType, ChatErrorType::InvalidConfiguration);
  EXPECT_TRUE(networking->Requests.empty());
}

TEST_F(PlatformChatTest, RefusalsSayWhy) {
  logging::Capture log;
  Phone ana(*this), bob(*this);
  EXPECT_EQ(ana.Say("a", "hello?"), "Not connected");
  const auto joining = ana->Subscribe("a", ana.listener);
  EXPECT_TRUE(joining.HasFailed());
  const std::string taken = Ask(bob->Connect(ana.player.id, "mine now"));
  EXPECT_TRUE(taken.starts_with("Register failed: ")) << taken;
  const std::string all = ana.LetInto("#", InAnHour());
  EXPECT_TRUE(all.starts_with("Authorize failed: ")) << all;
  const std::string tooMuch = ana.LetInto(std::string(30'000, 'x'), InAnHour());
  EXPECT_TRUE(tooMuch.starts_with("Authorize failed: ")) << tooMuch;
  EXPECT_EQ(ana.LetInto("a", InAnHour()), "");
  setenv("CHAT_SERVICE_PASSWORD", "changed", 1);
  RestartBackend();
  const std::string refused = ana.LetInto("a", InAnHour());
  EXPECT_TRUE(refused.starts_with("Authorize failed: ")) << refused;

  unsetenv("CHAT_SERVICE_NAME");  // without it, nobody can register
  RestartBackend();
  Phone cleo(*this);
  const std::string useless = Ask(cleo->Connect(cleo.player.id, "secret"));
  EXPECT_TRUE(useless.starts_with("Register failed: ")) << useless;
}

}  // namespace
}  // namespace platform
