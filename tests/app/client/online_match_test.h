#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "app/client/client_test.h"
#include "app/client/hub_matches.h"
#include "app/server/server_delegate.h"
#include "backend/backend.h"
#include "backend/services.h"
#include "cluster/brokers.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "engine/input/gamepad.h"
#include "engine/ui/button.h"
#include "engine/ui/driver.h"
#include "engine/ui/pointers.h"
#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/key_input_handler.h"
#include "foundation/modules/gdpr_helper.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "platform/modules/backup_prefs.h"
#include "session/app_delegate.h"
#include "session/game_initializer.h"
#include "session/sample_session.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"

namespace app {

// Stops the game's clock while the broker is busy. The game's time runs far faster than real time here, and
// matches wait for their players by that clock: a short delay at the broker would seem like minutes.
class BrokersEcho {
 public:
  explicit BrokersEcho(const cluster::Brokers& brokers) {
    const std::string url = brokers.Nats().endpoint;
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    address.sin_port = htons(static_cast<uint16_t>(std::stoi(url.substr(url.rfind(':') + 1))));
    constexpr timeval patience{20, 0};
    setsockopt(_socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    EXPECT_EQ(connect(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    Say("CONNECT {\"verbose\":false}\r\n");
  }
  ~BrokersEcho() { close(_socket); }

  void Await() {
    Say("PING\r\n");
    for (std::string heard; heard.find("PONG\r\n") == std::string::npos;) {
      std::array<char, 4096> bytes;
      const ssize_t count = recv(_socket, bytes.data(), bytes.size(), 0);
      if (count <= 0) return;
      heard.append(bytes.data(), count);
      if (heard.find("PING\r\n") != std::string::npos) Say("PONG\r\n");
    }
  }

 private:
  void Say(std::string_view text) { send(_socket, text.data(), text.size(), MSG_NOSIGNAL); }
  const int _socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

// The whole game with its services and a match server in one process, where time passes as fast as possible.
class OnlineMatchTest : public ClientTest {
 protected:
  explicit OnlineMatchTest(const std::string& newPlayer = "new_player") {
    ui::art::ProvideIcons();
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    platform::BackupPrefs::Use(nullptr);
    if (foundation::GDPRHelper::ShouldAskForConsent()) foundation::GDPRHelper::GrantConsent();
    const auto data = core::Folders::Data();
    std::filesystem::copy(core::Folders::Content() / "metagame", content,
                          std::filesystem::copy_options::recursive);
    LetBotsCome(0);
    json::Value remote = json::ParseFile(content / "remote_config.json");
    remote.Set("ForcedBotMatches", json::Object({{"Quantity", 0}}));
    core::ReplaceFile(content / "remote_config.json", json::Write(remote));
    brokers.emplace(data / "brokers");
    echo.emplace(*brokers);
    options.data = data / "backend";
    std::filesystem::create_directories(options.data);
    core::ReplaceFile(options.data / "controls.json", json::Write(json::Object({{"newPlayer", newPlayer}})));
    options.content = content;
    options.discovery = brokers->Discovery();
    options.nats = brokers->Nats();
    // The match server answers on the thread that also runs the game, whose frames may take seconds.
    options.nats.requestTimeoutMs = 60'000;
    options.storageAccessKey = options.storageSecretKey = "key";
    options.print = [this](const std::string& call) {  // also called on other threads
      if (call.find("metagame.matchInfoHandler.getMatchInfo") != std::string::npos) wasAskedForMatch = true;
    };
    backEnd.emplace(options);
    options.port = backEnd->Port();  // a restarted back end uses the same ports
    options.roomScheduler.port = backEnd->RoomSchedulerPort();
    options.objectStorage.port = backEnd->ObjectStoragePort();
    options.country.port = backEnd->CountryPort();
    options.platform.port = backEnd->PlatformPort();
    for (const auto& [service, port] :
         {std::pair{"metagame", backEnd->Port()}, std::pair{"objectStorage", backEnd->ObjectStoragePort()},
          std::pair{"country", backEnd->CountryPort()}, std::pair{"platform", backEnd->PlatformPort()}})
      core::Environment::Set(service, {"127.0.0.1", port});

    server::ServerDefines defines =
        server::ServerDefines::Load([](const std::string&) { return std::nullopt; });
    defines.listenPort = 0;
    defines.serverId = "g1";
    defines.serverHost = "127.0.0.1";
    defines.etcdAddr = brokers->Discovery().endpoints;
    defines.natsAddr = brokers->Nats().endpoint;
    defines.conduvoUrl = "http://127.0.0.1:" + std::to_string(backEnd->RoomSchedulerPort());
    defines.conduvoUpdateInterval = 1;
    defines.maxNumberOfMatches = 50;
    defines.matchAbortTimeout = 300;  // counted in the game's fast time, while players connect in real time
    defines.AWSS3AccessKey = defines.AWSS3SecretKey = "key";
    matchServer = core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Cluster);

    Start();
  }
  // Starts the player's game, or restarts it.
  void Start() {
    game = nullptr;
    const auto root = session::CreateSampleRoot();
    root->ExternalRequestHandler->ReplayRequestHandler = std::make_shared<metagame::ReplayRequestHandler>();
    root->InputHandler = std::make_shared<foundation::KeyInputHandler>();
    requests = root->ExternalRequestHandler;
    if (store) root->Store = store;
    ProvideMatches(*root, true);
    const auto createHub = root->CreateMainHub;
    root->CreateMainHub = [this, createHub](const ui::Services& services) {
      const auto made = std::dynamic_pointer_cast<ui::MainHubViewController>(createHub(services));
      made->Context()->Popups->Popups = {};  // greetings would cover the home screen
      hub = made.get();
      return made;
    };
    game = core::Make<session::AppDelegate>(root);
    hasLoggedIn = false;
    game->StartGame();
  }
  ~OnlineMatchTest() override {
    foundation::GamepadCursor::End();
    game = nullptr;
    if (matchServer) matchServer->End();
    matchServer = nullptr;
    core::Graveyard::Empty();  // destroys the match server, which leaves the cluster, before the brokers end
    if (HasFailure())
      for (const std::string& line : log.Lines()) std::cout << line << std::endl;
  }

  bool BringBackEndBack() {
    return Until([&] {
      try {
        backEnd.emplace(options);
      } catch (const core::InvalidOperation&) {  // meanwhile, another program has taken a port
      }
      return backEnd.has_value();
    });
  }
  void LetBotsCome(double seconds) const {
    json::Value matchmaking = json::ParseFile(content / "matchmaking.json");
    matchmaking.Set("secondsUntilBot", seconds);
    core::ReplaceFile(content / "matchmaking.json", json::Write(matchmaking));
  }
  bool Until(const std::function<bool()>& holds) {
    const auto step = [this] {
      if (backEnd) backEnd->Update();
      core::Frame::Step(0.05);
      echo->Await();
      TryLoginAgain();
    };
    return core::testing::Until(holds, step, std::chrono::microseconds(200));  // the time that a packet takes
  }
  // On a busy machine, the answers to the first login may come too late. The game then offers to try again.
  void TryLoginAgain() {
    hasLoggedIn |= game->Session()->Services()->Caches != nullptr;
    if (hasLoggedIn || !t.Shown("GenericPopupView/Button1")) return;
    t.Step(1);
    t.Click("GenericPopupView/Button1");
    t.Step(1);  // until the popup has closed
  }
  // Waits with the game at normal speed, for what takes real time on the network. `Until` runs the game as
  // fast as possible.
  bool UntilInRealTime(const std::function<bool()>& holds) {
    core::Frame::ForgetStall();
    return core::testing::Until(holds, [this] {
      backEnd->Update();
      core::Frame::Run();
      core::DispatchQueue::WaitForPost(std::chrono::milliseconds(5));
    });
  }
  // Waits like `Until`, after a lost connection. If the game offers to try again, presses that button once.
  bool UntilTryingAgain(const std::function<bool()>& holds) {
    bool hasTriedAgain = false;
    return Until([&] {
      if (t.Shown("GenericPopupView/Button1") && !std::exchange(hasTriedAgain, true)) {
        t.Step(1);
        t.Click("GenericPopupView/Button1");
      }
      return holds();
    });
  }
  bool IsHome() const { return hub && t.Shown("content/Play") && !t.Shown("LoadingView"); }
  bool IsPlaying() const { return t.Shown("GameplayScoresView") && !t.Shown("LoadingView"); }
  void Enter() {
    t.Step(2);  // until the button is shown
    t.Click("content/Play");
    ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  }
  void GiveUp() {
    t.Press(input::Key::Back);
    ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
    t.Click("GenericPopupView/Button2");
    // If the connection was lost during the match, the game now connects again behind its loading screen.
    ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Continue") && !t.Shown("LoadingView"); }));
    t.Step(0.5);
  }
  void OpenPrizesUntil(const std::function<bool()>& holds) {
    ASSERT_TRUE(Until([&] {
      for (const char* next : {"BagOpenView/CustomButton", "BagOpenView/Background"})
        if (t.Shown(next)) t.Get<ui::Button>(next).Clicked();
      return holds();
    }));
  }
  // Moves the gamepad's cursor to a widget and clicks. Fails if the cursor doesn't get there, for example
  // because the stick moves the player.
  void ClickWithGamepad(std::string_view path) {
    using foundation::GamepadCursorState;
    constexpr double frame = 1.0 / 60;
    t.Until([] { return !ui::Pointers::IsBlocked(); });
    const core::Vector2 place = t.Reach(t.Find(path));
    const auto way = [&] { return place - foundation::GamepadCursor::State().Position; };
    for (int step = 0; step < 300 && (step < 2 || way().Magnitude() > 5); ++step) {
      const float full = GamepadCursorState::CursorSpeed * input::Input::ScreenSize().y * float(frame);
      const float stick = std::sqrt(std::min(1.f, way().Magnitude() / full));
      const float dead = GamepadCursorState::StickDeadZone;
      input::Gamepad::ReportSticks(way().Normalized() * (dead + (1 - dead) * stick), {});
      t.Step(frame);
    }
    input::Gamepad::ReportSticks({}, {});
    EXPECT_LT(way().Magnitude(), 10) << path << " is out of the gamepad's reach";
    for (const bool isDown : {true, false}) Hold(input::GamepadButton::South, isDown);
  }
  void Hold(input::GamepadButton button, bool isDown) const {
    input::Gamepad::ReportButton(button, isDown);
    t.Step();
  }
  void TakeGamepad() {
    foundation::GamepadCursor::CreateInstance();
    input::Gamepad::ReportConnected(true);
  }
  // Cuts the connection to the back end during a match. The game connects again only when the match is over.
  void LoseConnection() {
    const auto client = game->Session()->Services()->MetagameClient;
    client->ForceDisconnect();
    // Waits without running frames, as a short match might end meanwhile. `IsInitialized` means that nothing
    // is connected.
    ASSERT_TRUE(core::testing::Until([&] { return client->IsInitialized(); }));
    t.Step(1);
    ASSERT_TRUE(client->IsInitialized());
    ASSERT_FALSE(t.Shown("LoadingView"));
  }
  HubMatches& Matches() const { return dynamic_cast<HubMatches&>(*game->Session()->Services()->Matches); }
  const metagame::MetagameCacheCollection& Caches() const { return *game->Session()->Services()->Caches; }
  const metagame::PlayerProfile& Player() const { return Caches().PlayerCache->Profile(); }
  backend::Player& Account() {
    return *backEnd->GetServices().players.Find(Caches().PlayerCache->PublicId());
  }

  const logging::Capture log;
  const std::filesystem::path content = core::Folders::Data() / "content";
  std::optional<cluster::Brokers> brokers;
  std::optional<BrokersEcho> echo;
  backend::Options options;
  std::atomic<bool> wasAskedForMatch = false;  // the back end was asked whether the player is in a match
  std::optional<backend::Backend> backEnd;
  std::shared_ptr<ServerDelegate> matchServer;
  std::shared_ptr<session::AppDelegate> game;
  bool hasLoggedIn = false;  // since the last Start()
  std::shared_ptr<metagame::ExternalRequestHandler> requests;
  std::shared_ptr<foundation::IStore> store;  // null: purchases aren't possible
  core::Ref<ui::MainHubViewController> hub;
  ui::Driver t;
};

// The same with a player who has already played for weeks.
struct SeasonedPlayersMatchTest : OnlineMatchTest {
  SeasonedPlayersMatchTest() : OnlineMatchTest("seasoned_player") {}
};

}  // namespace app
