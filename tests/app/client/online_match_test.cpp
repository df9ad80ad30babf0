#include "ui/screens/match/online_match.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "analytics/rudara_analytics.h"
#include "app/client/client_bundles.h"
#include "app/client/client_matches.h"
#include "app/client/client_test.h"
#include "app/client/hub_matches.h"
#include "app/client/local_matchmaking_client.h"
#include "app/client/seeker.h"
#include "app/server/server_delegate.h"
#include "backend/backend.h"
#include "backend/clubs/club_contest.h"
#include "backend/events/tournaments.h"
#include "backend/friends.h"
#include "backend/matches/found_match_message.h"
#include "backend/services.h"
#include "backend/wallet.h"
#include "cluster/brokers.h"
#include "engine/core/application.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/until.h"
#include "engine/input/gamepad.h"
#include "engine/ui/button.h"
#include "engine/ui/driver.h"
#include "engine/ui/pointers.h"
#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/key_input_handler.h"
#include "foundation/modules/gdpr_helper.h"
#include "match/assembly/local/local_match.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/input_message.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "metagame/events/blitz.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/mini_game_memory.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/party_match_request_handler.h"
#include "metagame/session_clients.h"
#include "platform/modules/backup_prefs.h"
#include "presentation/assembly/match_art.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "protos/create_match_response.pb.h"
#include "session/app_delegate.h"
#include "session/game_initializer.h"
#include "session/sample_session.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/events/events.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/freekick/main_menu.h"
#include "ui/screens/freekick/play_free_kick.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/offers/paying_player.h"
#include "ui/screens/popabarrel/main_menu.h"
#include "ui/screens/popabarrel/play_pop_a_barrel.h"
#include "ui/screens/practice/play_practice.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/social/social_hub.h"
#include "ui/sound/metagame_audio_collection.h"

extern "C" size_t __sanitizer_get_current_allocated_bytes();

namespace app {
namespace {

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
    options.storageAccessKey = options.storageSecretKey = "key";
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
    };
    return core::testing::Until(holds, step, std::chrono::microseconds(200));  // the time that a packet takes
  }
  // Waits with the game's clock at the speed of the network's. Elsewhere the game's runs far ahead.
  bool UntilInRealTime(const std::function<bool()>& holds) {
    core::Frame::ForgetStall();
    return core::testing::Until(holds, [this] {
      backEnd->Update();
      core::Frame::Run();
      core::DispatchQueue::WaitForPost(std::chrono::milliseconds(5));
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
    ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Continue"); }));
    t.Step(0.5);
  }
  void OpenPrizesUntil(const std::function<bool()>& holds) {
    ASSERT_TRUE(Until([&] {
      for (const char* next : {"BagOpenView/CustomButton", "BagOpenView/Background"})
        if (t.Shown(next)) t.Get<ui::Button>(next).Clicked();
      return holds();
    }));
  }
  // Clicks with the gamepad's cursor, which another control must not have taken.
  void Choose(std::string_view path) {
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
  // Cuts the connection to the back end and waits until the game has restored it.
  void LoseConnection() {
    const auto client = game->Session()->Services()->MetagameClient;
    client->ForceDisconnect();
    ASSERT_TRUE(Until([&] { return client->IsInitialized(); }));
    t.Step(1);
    ASSERT_TRUE(client->IsInitialized());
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
  std::optional<backend::Backend> backEnd;
  std::shared_ptr<ServerDelegate> matchServer;
  std::shared_ptr<session::AppDelegate> game;
  std::shared_ptr<metagame::ExternalRequestHandler> requests;
  std::shared_ptr<foundation::IStore> store;  // null: purchases aren't possible
  core::Ref<ui::MainHubViewController> hub;
  ui::Driver t;
};

TEST_F(OnlineMatchTest, ThirtyInARowLeaveNothingBehind) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  // A replay's link from the chat, where somebody has replaced the server's name with their own.
  const auto watch = [&] {
    const std::string& url = Account().data["matchHistory"].Items().front()["replayUrl"].Text();
    requests->ReplayRequestHandler->RequestReplay("http://127.0.0.1:1" + url.substr(url.rfind('/')),
                                                  Player().Name, nullptr, metagame::PostReplayScreen::Social);
  };
  size_t settled = 0;
  for (int round = 0; round < 30; ++round) {
    SCOPED_TRACE(round);
    Enter();
    const core::Ref<ui::OnlineMatch> match(Matches().Match().get());
    if (round == 29) watch();  // ignored during a match
    GiveUp();
    t.Click("EndMatchView/Continue");
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    ASSERT_FALSE(match);
    if (round == 2) settled = __sanitizer_get_current_allocated_bytes();
  }
  EXPECT_LT(double(__sanitizer_get_current_allocated_bytes()), double(settled) * 1.02);
  EXPECT_TRUE(Until([&] { return Player().Losses == 30; }));

  hub->Show(ui::MainHubTab::Champions);
  watch();
  ASSERT_TRUE(Until([&] { return t.Shown("ReplayControlsView") && !t.Shown("LoadingView"); }));
  ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Continue"); }));
  EXPECT_FALSE(t.Shown("BagCard"));  // viewers get no rewards
  t.Step(0.5);
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return hub && t.Shown("TabBar/MainMenu") && !t.Shown("LoadingView"); }));
  EXPECT_FALSE(IsHome());  // replays from the chat lead back to the chat's tab
  t.Click("TabBar/MainMenu");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_EQ(game->Session()->Services()->MetagameAudio->GetMusicState(), ui::MusicState::MainMenu);

  backEnd->GetServices().push(Caches().PlayerCache->PublicId(), "metagame.onSignatureMoveUpgradesAvailable",
                              json::Object({{"signatureMoveIDs", json::Array({"smash"})}}));
  EXPECT_TRUE(
      Until([&] { return Caches().PlayerInventoryCache->AvailableSignatureMoveUpgrades.contains("smash"); }));
  t.Press(input::Key::Back);
  EXPECT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));  // asks whether to quit the game
}

// The entry fee changes hands once, and nothing else of the player's changes.
TEST_F(OnlineMatchTest, WinnersGetThePrizeAndLosersPay) {
  std::vector<std::string> events;
  const core::Connection reported = analytics::RudaraAnalytics::OnEventSubmit.Add(
      [&](const analytics::EventInfo& event) { events.push_back(event.Name); });
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_FALSE(hub->GetViewControllerByType<ui::ShopViewController>());
  LetBotsCome(60);
  Seeker bob(backEnd->Port());
  auto search = bob.FindMatch();
  Enter();
  ASSERT_TRUE(search.IsEnded());
  const match::ClientMatch::Settings his = std::move(search).Take();
  his.Client->SendReadyForMatch();
  const match::PlayerGameplayProfile& player = *his.Match.FindProfile(bob.id);
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, player.Id)}));
    return t.Shown("EndMatchView");
  }));
  const auto expect = [&](int64_t coins, int32_t gems) {
    EXPECT_TRUE(Until([&] { return Player().SoftCurrency == coins; })) << Player().SoftCurrency;
    EXPECT_EQ(Player().HardCurrency, gems);
    const backend::Wallet wallet(Account());
    EXPECT_EQ(wallet.Balance("softCurrency"), coins);
    EXPECT_EQ(wallet.Balance("hardCurrency"), gems);
  };
  expect(1050, 100);
  ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Continue"); }));
  EXPECT_FALSE(t.Shown("GameplayScoresView/player") || t.Shown("GameplayScoresView/shade"));
  EXPECT_EQ(t.Read("TrophiesCard/amount"), "+12");
  t.Step(3);
  EXPECT_EQ(t.Read("CoinsCard/amount"), "+100");
  t.Click("EndMatchView/Compare");
  ASSERT_TRUE(Until([&] { return t.Shown("ComparePlayerView"); }));
  t.Press(input::Key::Back);
  ASSERT_TRUE(Until([&] { return !t.Shown("ComparePlayerView"); }));
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_TRUE(hub->GetViewControllerByType<ui::ShopViewController>());  // unlocked by the first match
  for (const char* once : {"StartMatch", "GameplayLatency"})
    EXPECT_EQ(std::ranges::count(events, once), 1) << once;
  LetBotsCome(0);
  Enter();
  GiveUp();
  expect(1000, 100);
}

struct SeasonedPlayersMatchTest : OnlineMatchTest {
  SeasonedPlayersMatchTest() : OnlineMatchTest("seasoned_player") {}
};

TEST_F(SeasonedPlayersMatchTest, ASearchIsCancelledAndTheNextLeadsIntoAMatchWithTheChosenString) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(60);
  t.Step(2);
  t.Click("content/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("MatchmakingView/Sheet/Cancel"); }));
  t.Click("MatchmakingView/Sheet/Cancel");
  ASSERT_TRUE(Until([&] { return IsHome() && !t.Shown("MatchmakingView"); }));

  LetBotsCome(0);
  t.Step(2);
  t.Click("content/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("MatchStrings/AllStrings"); }));
  EXPECT_FALSE(t.Shown("MatchmakingView/Sheet/Cancel"));
  const auto string = [&] {
    return Caches().PlayerInventoryCache->ActiveDeck()[match::ItemType::STRING]->ItemId;
  };
  const std::string before = string();
  t.Click("MatchStrings/AllStrings");
  t.Step(1);
  t.Click("EquipStringPopupView/Cards[0]/Choice[1]/Equip");
  EXPECT_NE(string(), before);
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto& matches = Matches();
  EXPECT_EQ(matches.Match()->Match().LocalPlayer().EquippedItems.back().Id, string());
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
}

// The back end dies during a search. After its return, the same game finds a match at the next search.
TEST_F(SeasonedPlayersMatchTest, PlayersFindMatchesAgainWhenTheBackEndIsBack) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(60);
  t.Step(2);
  t.Click("content/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("MatchmakingView/Sheet/Cancel"); }));
  backEnd.reset();
  t.Step(1);
  LetBotsCome(0);
  ASSERT_TRUE(BringBackEndBack());
  bool hasTriedAgain = false;  // not needed if the connection is back before the popup
  ASSERT_TRUE(Until([&] {
    if (t.Shown("MatchmakingView")) return false;
    if (t.Shown("GenericPopupView") && !std::exchange(hasTriedAgain, true)) {
      t.Step(1);
      t.Click("GenericPopupView/Button1");
    }
    return IsHome() && !t.Shown("GenericPopupView");
  }));
  Enter();
}

// The back end may leave a match to the player's own device, but it still decides about the rewards.
struct MatchOnHisDeviceTest : OnlineMatchTest {
  void Play();
};
void MatchOnHisDeviceTest::Play() {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  matchServer->End();
  protos::CreateMatchArg match = LocalMatchmakingClient::TestMatch();
  match.set_type("normalMatch");
  match.mutable_teama(0)->set_publicid(Account().id);
  json::Value found = backend::FoundMatchMessage(match, protos::CreateMatchResponse(), {});
  found.Set("localMatchOnly", true);
  for (const char* ofServer : {"protocolConfig", "gameplayConfig"}) found.Set(ofServer, nullptr);
  const auto services = game->Session()->Services();
  backEnd->GetServices().matches.Enter(Account().id, found);
  ui::MatchSearch search =
      ui::MatchSearch::OfTour(services, services->Configs->TourConfig->GetTourById("Tour1"));
  search.Match = metagame::FoundMatch::Read(found, "Tour1", *services->Clients->Matchmaking.Factory);
  Matches().Play(std::move(search)).Forget();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(Matches().Match()->Match().Opponent().BotSkill, "easy");
  t.Step(1);
}

TEST_F(MatchOnHisDeviceTest, NeedsNoServer) {
  Play();
  // The game's clock is ahead of the back end's, which refuses results of matches that were too short.
  backEnd->GetServices().clock.Move(60);
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));  // the loss may be booked late
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), Player().SoftCurrency);
}

TEST_F(MatchOnHisDeviceTest, IsOverThoughTheConnectionWasLostDuringIt) {
  Play();
  backEnd->GetServices().clock.Move(60);
  LoseConnection();
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));
}

TEST_F(MatchOnHisDeviceTest, IsOverWhenItsResultIsRefused) {
  Play();
  backEnd->GetServices().clock.Move(-60);  // the match seems to end before it began, so its result is refused
  t.Press(input::Key::Back);
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  t.Click("GenericPopupView/Button2");
  std::string told;
  ASSERT_TRUE(Until([&] {
    if (t.Shown("ShortLivedMessage")) told = t.Read("ShortLivedMessage");
    return IsHome() && !told.empty();
  }));
  EXPECT_EQ(told, "This match couldn't be counted.");
  EXPECT_FALSE(log.Contains("Invalid queued request")) << "the game has started over";
  EXPECT_EQ(backEnd->GetServices().matches.Of(Account().id), json::Object())
      << "the next login leads into it";
}

// The back end dies during a match, which is played to its end. Its result counts later.
TEST_F(OnlineMatchTest, AMatchOutlivesTheBackEnd) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  backEnd.reset();
  const double pause = core::Time::Now() + 45;
  ASSERT_TRUE(Until([&] { return core::Time::Now() > pause || !IsPlaying(); }));
  ASSERT_TRUE(IsPlaying());
  t.Press(input::Key::Back);
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  t.Click("GenericPopupView/Button2");
  // The back end must stay away until now: otherwise it might still take the result, and the player would see
  // the end of the match as usual.
  ASSERT_TRUE(Until([&] { return log.Contains("metagame.matchmakingRemote.matchEnded"); }));
  ASSERT_TRUE(Until([&] { return !t.Shown("GameplayScoresView"); }));

  ASSERT_TRUE(BringBackEndBack());
  std::string told;
  bool hasTriedAgain = false;
  ASSERT_TRUE(Until([&] {
    if (t.Shown("ShortLivedMessage")) told = t.Read("ShortLivedMessage");
    if (t.Shown("GenericPopupView/Button1") && !std::exchange(hasTriedAgain, true)) {
      t.Step(1);
      t.Click("GenericPopupView/Button1");
    }
    return IsHome() && !told.empty();
  }));
  EXPECT_EQ(told, "We can't save your match result right now. It will count as soon as we can.");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));
  EXPECT_EQ(Player().SoftCurrency, 950);
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), 950);
}

// Two friends play, and the loser asks for a rematch while the winner still celebrates.
TEST_F(OnlineMatchTest, FriendsPlayAgainOnceBothWantTo) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(600);
  Seeker bob(backEnd->Port());
  auto search = bob.FindMatch();
  const auto status = [&] { return backEnd->GetServices().players.Find(bob.id); };
  ASSERT_TRUE(Until([&] { return !bob.id.empty() && status(); }));
  backend::FriendsOf(Account()).Add(bob.id);
  backend::FriendsOf(*status()).Add(Account().id);
  const auto ask = [&](net::IMetagameAsyncClientQueue& queue, const char* method, const json::Value& wish) {
    const auto asked = queue.RequestAsync(std::string("metagame.friendsHandler.") + method, wish);
    EXPECT_TRUE(Until([&] { return asked.IsEnded(); }));
    return asked.Get();
  };
  // A challenged friend may join at any time, even while searching for another match.
  const json::Value challenge =
      ask(*game->Session()->Services()->ClientQueue, "createFriendMatch",
          json::Object(
              {{"friendPublicId", bob.id}, {"tourId", "Tour1"}, {"levelCap", 5}, {"allowAllStrings", true}}));
  ask(*bob.services->ClientQueue, "friendMatchJoin", json::Object({{"matchId", challenge["friendMatchId"]}}));
  Start();  // the restarted game leads into the match
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  match::ClientMatch::Settings his = std::move(search).Take();
  his.Client->SendReadyForMatch();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const match::PlayerGameplayProfile& player = *his.Match.FindProfile(bob.id);
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, player.Id)}));
    return !t.Shown("GameplayScoresView/player");
  }));

  metagame::MatchmakingClient matchmaking(metagame::MatchmakingMode::Default,
                                          bob.services->Clients->Matchmaking);
  const core::Task<metagame::FoundMatch> rematch = matchmaking.RequestRematch("Tour1", 0);
  ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Rematch"); }));
  EXPECT_FALSE(t.Shown("OpponentBalloon"));
  ASSERT_TRUE(Until([&] { return t.Shown("OpponentBalloon"); }));
  EXPECT_EQ(t.Read("OpponentBalloon"), "Rematch?");
  t.Click("EndMatchView/Rematch");
  ASSERT_TRUE(UntilInRealTime([&] { return rematch.IsEnded(); }));
  const auto entered = ui::EnterMatch(bob.services, rematch.Get());
  ASSERT_TRUE(UntilInRealTime([&] { return entered.IsEnded(); }));
  his = entered.Get();
  his.Client->SendReadyForMatch();
  ASSERT_TRUE(Until([&] { return t.Shown("GameplayScoresView/player") && IsPlaying(); }));

  LoseConnection();
  const match::PlayerGameplayProfile& again = *his.Match.FindProfile(bob.id);
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, again.Id)}));
    return t.Shown("EndMatchView/Rematch") && !t.Shown("LoadingView");
  }));
  t.Step(0.5);
  t.Click("EndMatchView/Rematch");
  t.Step(0.5);
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
}

// A friend match's rules also hold for the rematch, and nobody wins or loses anything.
TEST_F(SeasonedPlayersMatchTest, FriendsPlayWithCardsOfTheLevelThatTheyAgreedOn) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(600);
  Seeker bob(backEnd->Port());
  auto search = bob.FindMatch();
  const auto account = [&] { return backEnd->GetServices().players.Find(bob.id); };
  ASSERT_TRUE(Until([&] { return !bob.id.empty() && account(); }));
  backend::FriendsOf(Account()).Add(bob.id);
  backend::FriendsOf(*account()).Add(Account().id);
  const int64_t coins = Player().SoftCurrency;
  const int32_t trophies = Player().Trophies;

  const auto challenge = bob.services->ClientQueue->RequestAsync(
      "metagame.friendsHandler.createFriendMatch", json::Object({{"friendPublicId", Account().id},
                                                                 {"tourId", "Tour1"},
                                                                 {"levelCap", 5},
                                                                 {"allowAllStrings", true}}));
  ASSERT_TRUE(Until([&] { return challenge.IsEnded() && t.Shown("FriendlyMatchPopupView/Accept"); }));
  // Otherwise this search would find Bob another match, and the player would wait in vain.
  const auto stopped =
      bob.services->ClientQueue->RequestAsync("metagame.matchmakingHandler.cancelMatchmaking");
  ASSERT_TRUE(Until([&] { return stopped.IsEnded(); }));
  t.Step(1);
  EXPECT_EQ(t.Read("MaxCardLevel/Option"), "Lv 5");
  t.Click("FriendlyMatchPopupView/Accept");
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  match::ClientMatch::Settings his = std::move(search).Take();
  const auto play = [&] {
    his.Client->SendReadyForMatch();
    ASSERT_TRUE(Until([&] { return t.Shown("GameplayScoresView/player") && IsPlaying(); }));
    for (const std::string& id : {bob.id, Account().id})
      for (const match::PlayerItem& card : his.Match.FindProfile(id)->EquippedItems) EXPECT_LE(card.Level, 5);
    const match::PlayerGameplayProfile& player = *his.Match.FindProfile(bob.id);
    ASSERT_TRUE(Until([&, tick = 0]() mutable {
      his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, player.Id)}));
      return !t.Shown("GameplayScoresView/player");
    }));
    ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Rematch"); }));
  };
  play();
  his.Client->Disconnect();
  ASSERT_TRUE(Until([&] { return !t.Shown("EndMatchView/Rematch"); }));
  metagame::MatchmakingClient matchmaking(metagame::MatchmakingMode::Default,
                                          bob.services->Clients->Matchmaking);
  const core::Task<metagame::FoundMatch> rematch = matchmaking.RequestRematch("Tour1", 5);
  // The balloon may still say that the opponent has left.
  ASSERT_TRUE(Until([&] { return t.Shown("OpponentBalloon") && t.Shown("EndMatchView/Rematch"); }));
  t.Click("EndMatchView/Rematch");
  ASSERT_TRUE(UntilInRealTime([&] { return rematch.IsEnded(); }));
  const auto entered = ui::EnterMatch(bob.services, rematch.Get());
  ASSERT_TRUE(UntilInRealTime([&] { return entered.IsEnded(); }));
  his = entered.Get();
  play();
  t.Step(0.5);
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_EQ(Player().SoftCurrency, coins);
  EXPECT_EQ(Player().Trophies, trophies);
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), coins);
}

TEST_F(OnlineMatchTest, ALinkLeadsIntoAMatchWithWhomeverElseHasIt) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  const auto find = [](Seeker& seeker, const char* code) {
    return seeker.FindMatch(metagame::MatchmakingMode::PartyMatch, "Tour3",
                            json::Object({{"matchCode", code}, {"configName", "default"}}));
  };
  Seeker stranger(backEnd->Port());
  const auto other = find(stranger, "deuce");  // was there first, but has another code
  ASSERT_TRUE(Until([&] { return !stranger.id.empty(); }));
  metagame::PartyMatchRequestHandler().SetPartyMatchRequest({.MatchCode = "ace", .ConfigName = "default"});
  Start();
  Seeker bob(backEnd->Port());
  const auto search = find(bob, "ace");
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  search.Get().Client->SendReadyForMatch();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto& match = Matches().Match()->Match();
  EXPECT_EQ(match.Match().MatchType, "partyMatch");
  EXPECT_FALSE(other.IsEnded());
}

struct BossModeMatchTest : SeasonedPlayersMatchTest {
  void OpenMenu() {
    ASSERT_TRUE(Until([&] { return IsHome() && Caches().EventsCache->BossModeCache()->IsAvailable(); }));
    t.Step(2);
    t.Click("TabBar/Events");
    t.Step(3);
    t.Click("EventsListingView/BossMode");
    ASSERT_TRUE(Until([&] { return t.Shown("BossModeMainMenuView/Play"); }));
    t.Step(2);
  }
  void MeetGiant() {
    OpenMenu();
    t.Click("BossModeMainMenuView/Play");
    ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  }
};

TEST_F(BossModeMatchTest, AGiantIsMetOnHisDeviceAndLeftForTheMenu) {
  MeetGiant();
  const match::GameEntity& giant =
      Matches().Match()->Match().Contexts().game.GetGroup(match::GameMatcher::BossModeGiant).Single();
  const auto scale = [&] { return giant.characterVisual().Visual->GetTransform().LocalScale().x; };
  ASSERT_TRUE(Until([&] { return scale() > 1.59f; }));
  t.Step(5);
  // Nobody can give up against a giant. Only players who stay away forfeit.
  t.Press(input::Key::Back);
  t.Step(1);
  EXPECT_FALSE(t.Shown("GenericPopupView"));
  const match::ClientMatch& played = Matches().Match()->Match();
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    played.Client().SendInputs(
        match::InputMessage({match::ForfeitInputComponent(++tick, played.LocalPlayer().Id)}));
    return t.Shown("EndMatchView/Continue");
  }));
  t.Step(0.5);
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return t.Shown("BossModeMainMenuView/Play"); }));
  EXPECT_EQ(Account().data["bossMode"]["stage"].Int(), 1);
}

// A giant with large targets, who is beaten with two points.
struct SmallGiantTest : BossModeMatchTest {
  SmallGiantTest() {
    core::ReplaceFile(
        content / "matches.json",
        R"({"pointsToWinMatch": {"default": {"default": 2}}, "forfeitAllowed": {"bossModeMatch": true}})");
    json::Value calendar = json::ParseFile(content / "event_calendar.json"), event = calendar.At("boss_mode"),
                metadata = event.At("metadata"), stage = metadata.At("stages").Items().front(),
                giant = stage.At("giant");
    giant.Set("dynamicCourtTargets", json::Parse(R"([{"center": {"x": 0, "z": 8}, "scale": 6},
                                                     {"center": {"x": 0, "z": 8}, "scale": 6}])"));
    giant.Set("botInitialStats", json::Parse(R"({"Agility": 0.5})"));
    giant.Set("botFinalStats", json::Parse(R"({"Agility": 0.1})"));
    stage.Set("giant", giant);
    metadata.Set("stages", json::Array({stage}));
    event.Set("metadata", metadata);
    calendar.Set("boss_mode", event);
    core::ReplaceFile(content / "event_calendar.json", json::Write(calendar));
    // The rules of matches are only read at a start, so this restarts the documents.
    backend::Documents& documents = backEnd->GetServices().documents;
    std::destroy_at(&documents);
    std::construct_at(&documents, content);
  }
};

// The game is closed twice: during a match, and after the next one before the reward was shown.
TEST_F(SmallGiantTest, BeatenHePaysOnce) {
  std::vector<json::Value> reports;
  const core::Connection reported =
      analytics::RudaraAnalytics::OnEventSubmit.Add([&](const analytics::EventInfo& event) {
        if (event.Name == "BossModeMatchFinished") reports.push_back(event.Parameters);
      });
  MeetGiant();
  Start();
  MeetGiant();
  ASSERT_EQ(reports.size(), 1);
  EXPECT_EQ(reports[0]["appWasKilled"].Bool(), true);

  const int64_t coins = Player().SoftCurrency;
  const match::GameEntity& giant =
      Matches().Match()->Match().Contexts().game.GetGroup(match::GameMatcher::BossModeGiant).Single();
  backEnd->GetServices().clock.Move(60);
  int32_t hits = 0;
  ASSERT_TRUE(Until([&] {
    if (reports.size() == 1) hits = giant.bossModeGiant().TargetsHit;
    return t.Shown("EndMatchView/Continue");
  }));
  ASSERT_EQ(reports.size(), 2);
  const json::Value rallies = json::Parse(reports[1]["giantTargetHits"].Text());
  EXPECT_GE(rallies.Size(), 2);
  int64_t reportedHits = 0;
  for (const json::Value& rally : rallies.Items()) reportedHits += rally.Int();
  EXPECT_EQ(reportedHits, hits);
  EXPECT_GT(hits, 0);
  EXPECT_TRUE(Until([&] { return Account().data["bossMode"]["rewards"].Size() == 1; }));
  // Both players' cards as they were, including signature moves.
  const json::Value played = Account().data["matchHistory"][0];
  EXPECT_TRUE(played["isBossMode"].Bool());
  EXPECT_EQ(played["winnerPoints"].Int(), 2);
  EXPECT_EQ(played["winnerTeam"][0]["publicId"].Text(), Account().id);
  EXPECT_GE(played["winnerTeam"][0]["items"].Size(), 8);
  EXPECT_EQ(played["loserTeam"][0]["name"].Text(), "Bruno");
  EXPECT_GE(played["loserTeam"][0]["items"].Size(), 8);

  Start();
  OpenMenu();
  ASSERT_TRUE(Until([&] { return Player().SoftCurrency == coins + 200; }));
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), coins + 200);
  EXPECT_EQ(Account().data["bossMode"]["rewards"].Size(), 0);
  EXPECT_EQ(reports.size(), 2);
}

// Here the blitz is open all week.
struct BlitzTest : OnlineMatchTest {
  BlitzTest() : OnlineMatchTest("seasoned_player") {
    json::Value calendar = json::ParseFile(content / "event_calendar.json");
    json::Value blitz = calendar.At("blitz");
    blitz.Set("openHour", 0);
    calendar.Set("blitz", blitz);
    core::ReplaceFile(content / "event_calendar.json", json::Write(calendar));
  }
};

TEST_F(BlitzTest, SignsUpAndPlaysFromTheListOfEvents) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  ASSERT_TRUE(Until([&] { return Caches().EventsCache->BlitzCache()->IsAvailable(); }));
  t.Step(2);
  t.Click("TabBar/Events");
  t.Step(3);
  t.Click("EventsListingView/Blitz");
  ASSERT_TRUE(Until([&] { return t.Shown("BlitzMainView/Play"); }));
  t.Step(1);
  const int64_t coins = Player().SoftCurrency;
  const auto answer = [&](const json::Value& answers) {
    core::ReplaceFile(options.data / "controls.json", json::Write(json::Object({{"answers", answers}})));
  };
  const std::string failed = "Something went wrong. Please try again.";
  answer(json::Object({{"metagame.blitzHandler.signUpBlitz", json::Object({{"code", "DOZ-500"}})}}));
  t.Click("BlitzMainView/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage") && t.Read("ShortLivedMessage") == failed; }));
  answer(json::Object());
  t.Click("BlitzMainView/Play");
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto& match = Matches().Match()->Match();
  EXPECT_EQ(match.Match().MatchType, "blitzMatch");
  Start();  // restarts the game during the match
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return t.Shown("BlitzMainView/Play"); }));
  EXPECT_EQ(Player().SoftCurrency, coins);
  EXPECT_EQ(Account().data.At("blitz").At("league").Text(), "rookie");
}

// The player has founded a club, whose slam has just begun.
struct ClubSlamMatchTest : SeasonedPlayersMatchTest {
  ClubSlamMatchTest() {
    using backend::ContestWeek;
    backend::Services& server = backEnd->GetServices();
    const ContestWeek week =
        ContestWeek::Next(backend::ContestKind::Slam, server.clock.Now() + 2 * ContestWeek::kSeconds);
    const auto moveTo = [&](int64_t time) { server.clock.Move(time - server.clock.Now()); };
    moveTo(week.start - 2 * 86'400);
    Start();
    Await([&] { return IsHome(); });
    const auto founding = game->Session()->Services()->Clients->Club->CreateClub(
        {.Name = "Net Nudgers", .Badge = "badge-crown-blue", .Language = "en"});
    Await([&] { return founding.IsEnded(); });
    json::Value tutorials = Account().data["tutorials"];
    tutorials.Set("club_slam_tutorial", json::Object({{"step", 1}}));
    Account().data.Set("tutorials", tutorials);
    const std::string doublePoints(metagame::MetagameBoostersConfig::kDoubleSPBoosterId);
    backend::Wallet(Account()).Grant(server, metagame::PackReward{.Boosters = {{doublePoints, 1}}});
    moveTo(week.start + 60);
    Start();
  }
  void Await(const std::function<bool()>& holds) { ASSERT_TRUE(Until(holds)); }
};

TEST_F(ClubSlamMatchTest, AChosenChampionPlaysForDoublePoints) {
  ASSERT_TRUE(Until([&] { return IsHome() && Caches().ClubSlamCache->Cycle().EligibleToEarnPoints; }));
  t.Step(2);
  t.Click("TabBar/Social");
  const auto social = hub->GetViewControllerByType<ui::SocialHubViewController>();
  ASSERT_TRUE(Until([&] {
    social->GoTo(ui::SocialTab::ClubSlam);
    return t.Shown("ClubSlamTabView");
  }));
  t.Step(1);
  t.Click("ClubSlamTabView/Character0");
  t.Until([&] { return t.Shown("ClubSlamLineupView/CHARACTER"); });
  t.Step(1);
  t.Click("ClubSlamLineupView/CHARACTER");
  const std::string bruno = "769722e0-5795-4a8e-8ae3-0ef6a259a185";
  t.Until([&] { return t.Shown("EquipChampionView"); });
  t.Click("EquipChampionView/" + bruno);
  const auto deck = [&] { return Caches().ClubSlamLineupCache->ActiveDeckOf(0); };
  ASSERT_TRUE(Until([&] { return deck()->CharacterItemId() == bruno; }));
  const std::vector<std::string> before = deck()->ItemIds();
  t.Step(1);
  t.Click("ClubSlamLineupView/BestDeck");
  t.Until([&] { return t.Shown("DeckRecommendationView"); });
  t.Step(1);
  t.Click("DeckRecommendationView/Confirm");
  ASSERT_TRUE(Until([&] { return deck()->ItemIds() != before; }));
  const std::vector<std::string> best = deck()->ItemIds();
  t.Step(1);
  t.Press(input::Key::Back);
  t.Until([&] { return t.Shown("ClubSlamTabView"); });

  t.Click("Courts/Hard1");
  t.Step(1);
  t.Click("DoublePoints/Switch");
  t.Step(1);
  t.Click("GenericPopupView/Button2");
  t.Step(1);
  t.Click("ClubSlamCourtSelectPopupView/Play");
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const match::ClientMatch& match = Matches().Match()->Match();
  EXPECT_EQ(match.Match().MatchType, "clubSlamMatch");
  for (const std::string& card : best)
    EXPECT_TRUE(std::ranges::count(match.LocalPlayer().EquippedItems, card, &match::PlayerItem::Id)) << card;
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubSlamTabView") && !t.Shown("LoadingView"); }));
  EXPECT_EQ(t.Read("Courts/Hard1/Prize"), "Again");
  backend::Services& server = backEnd->GetServices();
  const backend::ClubContest contest(server, backend::ContestKind::Slam,
                                     *backend::Clubs(server).Of(Account()));
  EXPECT_EQ(contest.PointsOf(Account().id), 2 * 10);
}

// A tournament that has just begun, with a single match in each round.
struct TournamentMatchTest : SeasonedPlayersMatchTest {
  TournamentMatchTest() {
    json::Value rules = json::ParseFile(content / "tournaments.json");
    rules.Set("matches", 1);
    core::ReplaceFile(content / "tournaments.json", json::Write(rules));
    backend::Services& server = backEnd->GetServices();
    server.clock.Move(backend::FindEvent(server, "tournament", 1).start + 3600 - server.clock.Now());
    Start();
  }
  void SignUp() {
    ASSERT_TRUE(Until([&] { return IsHome() && Caches().EventsCache->TournamentCache()->IsAvailable(); }));
    t.Step(2);
    t.Click("TabBar/Events");
    t.Step(3);
    t.Click("EventsListingView/Tournament");
    ASSERT_TRUE(Until([&] { return t.Shown("TournamentSignUpView/SignUp"); }));
    t.Step(1);
    t.Click("TournamentSignUpView/SignUp");
    ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView/Button2"); }));
    t.Step(1);
    t.Click("GenericPopupView/Button2");
    ASSERT_TRUE(Until([&] { return t.Shown("TournamentView/Play"); }));
    t.Step(1);
  }
  void EnterAsWell(Seeker& other) {
    const auto tooEarly = other.FindMatch(metagame::MatchmakingMode::Tournament);
    ASSERT_TRUE(Until([&] { return tooEarly.HasFailed(); }));
    backend::Services& server = backEnd->GetServices();
    server.Change([&] {
      backend::Tournaments(server, *server.players.Find(other.id))
          .SignUp(Account().data["tournament"]["league"].Text(), /*useGems=*/false, {});
      return true;
    });
  }
  void KillIt() {
    Start();
    ASSERT_TRUE(UntilInRealTime([&] { return IsPlaying(); }));
  }
  void Return() {
    ASSERT_TRUE(Until([&] {
      if (t.Shown("CoachOverlayView/Background")) t.Click("CoachOverlayView/Background");
      return t.Shown("EndMatchView/Continue");
    }));
    t.Step(1);
    t.Click("EndMatchView/Continue");
    ASSERT_TRUE(Until([&] { return t.Shown("TournamentView/Match") && !t.Shown("LoadingView"); }));
    t.Step(1);
  }
  const json::Value& Round() { return Account().data["tournament"]["rounds"].Items().front(); }
};

TEST_F(TournamentMatchTest, AMatchCountsAndCostsOnceThoughHisProgramDies) {
  const auto expect = [&](int64_t coins, int32_t gems) {
    EXPECT_TRUE(Until([&] { return Player().SoftCurrency == coins && Player().HardCurrency == gems; }))
        << Player().SoftCurrency << " coins, " << Player().HardCurrency << " gems";
    EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), coins);
    EXPECT_EQ(backend::Wallet(Account()).Balance("hardCurrency"), gems);
  };
  SignUp();
  const int64_t coins = Player().SoftCurrency;
  const int32_t gems = Player().HardCurrency;
  const int64_t wins = Account().data["numberOfWins"].Int();
  LetBotsCome(600);
  Seeker bob(backEnd->Port());
  EnterAsWell(bob);
  auto search = bob.FindMatch(metagame::MatchmakingMode::Tournament, "TournamentHard",
                              json::Object({{"isTryAgainMatch", false}}));
  t.Click("TournamentView/Play");
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  const match::ClientMatch::Settings his = std::move(search).Take();
  his.Client->SendReadyForMatch();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  KillIt();
  const match::PlayerGameplayProfile& player = *his.Match.FindProfile(bob.id);
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, player.Id)}));
    return t.Shown("EndMatchView");
  }));
  Return();
  EXPECT_EQ(t.Read("TournamentView/Match"), "Match 1 of 1");
  EXPECT_EQ(Round()["scores"].Size(), 1u);
  EXPECT_EQ(Account().data["numberOfWins"].Int(), wins + 1);
  expect(coins, gems);

  // The next try costs gems.
  LetBotsCome(0);
  t.Click("TournamentView/TryAgain");
  ASSERT_TRUE(Until([&] { return t.Shown("TournamentTryAgainView/TryAgain"); }));
  t.Step(1);
  t.Click("TournamentTryAgainView/TryAgain");
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  KillIt();
  GiveUp();
  Return();
  EXPECT_EQ(Round()["scores"].Size(), 1u);
  EXPECT_EQ(Round()["burned"].Int(), 1);
  expect(coins, gems - 10);
}

// The game dies and is started again while its match goes on.
TEST_F(OnlineMatchTest, WhoWasInAMatchIsBackInIt) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  const auto score = [&] { return t.Read("player/score") + ":" + t.Read("opponent/score"); };
  const std::string nothing = score();
  ASSERT_TRUE(Until([&] { return score() != nothing; }));
  const auto match = [&] { return Matches().Match()->Match().Match().MatchId; };
  const std::string before = match();
  Start();
  ASSERT_TRUE(UntilInRealTime([&] { return IsPlaying() && score() != nothing; }));
  EXPECT_EQ(match(), before);
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
}

// The player has equipped another string during the match. It waits for the next match.
TEST_F(SeasonedPlayersMatchTest, WhoComesBackHasTheStringThatHePlaysWith) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  const std::string playing = match::StringOf(Matches().Match()->Match().LocalPlayer());
  const auto inDeck = [&] {
    return Caches().PlayerInventoryCache->ActiveDeck()[match::ItemType::STRING]->ItemId;
  };
  const auto& owned = Caches().PlayerInventoryCache->Inventory();
  const auto other = std::ranges::find_if(owned, [&](const auto& item) {
    return item.first != playing &&
           game->Session()->Services()->Configs->ItemsConfig->GetItemConfig(item.first).IsString();
  });
  ASSERT_NE(other, owned.end());
  const core::Task<> equipping =
      ui::CreateItemClient(game->Session()->Services())->EquipItem(other->first, "test");
  ASSERT_TRUE(Until([&] { return equipping.IsEnded(); }));
  ASSERT_NE(inDeck(), playing);

  std::string equipped;
  const core::Connection reported =
      analytics::RudaraAnalytics::OnEventSubmit.Add([&](const analytics::EventInfo& event) {
        if (event.Name == "EquippedNewCard")
          equipped +=
              event.Parameters["Location"].Text() + ": " + event.Parameters["EquippedCardName"].Text() + " ";
      });
  Start();
  ASSERT_TRUE(UntilInRealTime([&] { return IsPlaying(); }));
  EXPECT_EQ(match::StringOf(Matches().Match()->Match().LocalPlayer()), playing);
  EXPECT_EQ(inDeck(), playing);
  EXPECT_TRUE(equipped.ends_with("Match init: " + playing + " ")) << equipped;
}

TEST_F(OnlineMatchTest, WhoGivesUpRightAfterHisReturnHasLost) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  Start();
  ASSERT_TRUE(UntilInRealTime([&] { return IsPlaying(); }));
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));  // the loss may be booked late
  EXPECT_EQ(Account().data["numberOfLosses"].Int(), 1);
}

TEST_F(OnlineMatchTest, PracticeLeadsFromHomeAndBack) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  const core::Ref<ui::ViewController> before(hub.Get());
  for (const ui::PracticeType type : {ui::PracticeType::TimeTrial, ui::PracticeType::SwipeCalibration}) {
    const bool isTimed = type == ui::PracticeType::TimeTrial;
    const core::Task<> practice = ui::PlayPractice(hub, game->Session()->Services(), type);
    const char* const way = isTimed ? "PracticeTimeTrialView/exit" : "PracticeCalibrationView/_buttonBack";
    ASSERT_TRUE(Until([&] { return t.Shown(way) && !t.Shown("LoadingView"); })) << isTimed;
    EXPECT_FALSE(before) << "the hub has ended";
    if (!isTimed) {
      TakeGamepad();
      for (const bool isDown : {true, false}) Hold(input::GamepadButton::West, isDown);
      Choose("SwipeCalibrationView/_buttonBack");
      ASSERT_TRUE(Until([&] { return !t.Shown("SwipeCalibrationView"); }));
      EXPECT_TRUE(foundation::GamepadCursor::Suppressed);
    }
    t.Click(way);
    ASSERT_TRUE(Until([&] { return practice.IsEnded() && IsHome(); })) << isTimed;
  }
  EXPECT_FALSE(Matches().IsAway());

  ui::PlayPractice(hub, game->Session()->Services(), ui::PracticeType::TimeTrial).Forget();
  ASSERT_TRUE(Until([&] { return t.Shown("PracticeTimeTrialView/exit"); }));
  Start();  // the running practice ends with its session
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_FALSE(t.Shown("PracticeTimeTrialView"));
}

// The player has paid for the premium wheel's spin when the game is killed.
TEST_F(SeasonedPlayersMatchTest, PrizeWheelsLeadFromHomeAndBack) {
  // Some requests go to subdomains.
  core::Environment::Set("platform", {"platform.localhost", backEnd->PlatformPort()});
  const auto payer = std::make_shared<ui::Payer>();
  store = std::make_shared<foundation::TestStore>(payer);
  Start();
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  const auto popUp = [&] {
    hub->Context()->Popups->Popups = ui::MainHubPopups();
    return hub->Context()->Popups->Present(ui::MainHubTrigger::WheelFreeSpinPopup);
  };
  const auto enter = [&](const std::string& popup) {
    ASSERT_TRUE(Until([&] { return t.Shown(popup); }));
    t.Step(1);
    t.Click(popup + "/Play");
    ASSERT_TRUE(Until([&] { return t.Shown("WheelGameplayView/SwipingHand") && !t.Shown("LoadingView"); }));
    EXPECT_FALSE(hub);
  };
  const auto spinUntil = [&](const std::function<bool()>& holds) {
    const core::Vector2 screen = input::Input::ScreenSize();
    for (const auto& [phase, height] : {std::pair{input::TouchPhase::Began, 0.2f},
                                        {input::TouchPhase::Moved, 0.4f},
                                        {input::TouchPhase::Ended, 0.5f}}) {
      input::Input::ReportTouch(1, phase, {screen.x / 2, screen.y * height});
      t.Step();
    }
    ASSERT_TRUE(Until([&] { return t.Shown("WheelCollectRewardPopupView"); }));
    t.Step(1);
    t.Click("WheelCollectRewardPopupView/Collect");
    OpenPrizesUntil(holds);
  };

  ASSERT_TRUE(Until(popUp));  // shown once its pictures are loaded
  enter("WheelFreePopupView");
  spinUntil([&] { return t.Shown("WheelPremiumPopupView"); });
  enter("WheelPremiumPopupView");
  EXPECT_EQ(payer->asked, 1);

  Start();
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  ASSERT_TRUE(Until(popUp));
  enter("WheelPremiumPopupView");
  spinUntil([&] { return IsHome(); });
  EXPECT_EQ(payer->asked, 1);
  EXPECT_FALSE(popUp());  // not again before tomorrow
}

// The game doesn't know the match's type, or the match's server has died. The back end believes for an hour
// that the match goes on.
TEST_F(OnlineMatchTest, AMatchThatCantBeJoinedLeadsHomeWithAWordAndIntoTheNext) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  int errors = 0;
  const core::Connection reported = analytics::RudaraAnalytics::OnEventSubmit.Add(
      [&](const analytics::EventInfo& event) { errors += event.Name == "ErrorOnMatchmaking"; });
  for (const auto& [key, value] :
       {std::pair<const char*, json::Value>{"matchType", "matchOfTomorrow"}, {"port", cluster::FreePort()}}) {
    SCOPED_TRACE(key);
    Enter();
    const std::string id = Account().id;
    json::Value running = backEnd->GetServices().matches.Of(id);
    running.Set(key, value);
    backEnd->GetServices().matches.Enter(id, running);
    Start();
    ASSERT_TRUE(UntilInRealTime([&] { return t.Shown("ShortLivedMessage"); }));
    EXPECT_EQ(t.Read("ShortLivedMessage"), "The match is over or can't be reached.");
    EXPECT_EQ(errors, key == std::string("port") ? 1 : 0)
        << "what it can't play at all is no error of matchmaking";
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    t.Step(2);
    t.Click("content/Play");
    ASSERT_TRUE(UntilInRealTime([&] { return t.Shown("MatchmakingView"); }));
    ASSERT_TRUE(Until([&] { return IsPlaying(); }));
    GiveUp();
    t.Click("EndMatchView/Continue");
    ASSERT_TRUE(Until([&] { return IsHome(); }));
  }
}

// Both players are told which strings are played with. A player who was disconnected hears it after
// returning.
TEST_F(OnlineMatchTest, WhoIsGoneWhileStringsAreChosenStillPlays) {
  LetBotsCome(60);
  Seeker ann(backEnd->Port()), bob(backEnd->Port());
  core::CompletionSource<std::string> string;
  std::shared_ptr<match::GameplayClient> connection;
  ann.choose = [&](const match::ClientMatch::Settings& match) {
    connection = match.Client;
    return string.GetTask();
  };
  const auto hers = ann.FindMatch(), his = bob.FindMatch();
  ASSERT_TRUE(Until([&] { return connection != nullptr; }));
  connection->Disconnect();
  ASSERT_TRUE(Until([&] { return his.IsEnded(); }));
  EXPECT_FALSE(hers.IsEnded());
  connection->Reconnect();
  string.Complete(std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID));
  ASSERT_TRUE(Until([&] { return hers.IsEnded(); }));
  for (const std::string& player : {ann.id, bob.id})
    EXPECT_EQ(match::StringOf(*hers.Get().Match.FindProfile(player)),
              match::StringOf(*his.Get().Match.FindProfile(player)));
}

// A short match in which nobody strikes. A single hit would break any barrel.
struct PopABarrelMatchTest : SeasonedPlayersMatchTest {
  PopABarrelMatchTest() {
    json::Value games = json::ParseFile(content / "minigames.json");
    json::Value barrels = games["pop_a_barrel"], match = barrels["match"];
    match.Set("intervals", json::Array({"8s"}));
    match.Set("ballDamage", 800);
    barrels.Set("match", match);
    json::Value milestone = barrels["milestones"][1];
    milestone.Set("requiredXP", 48);
    barrels.Set("milestones", json::Array({barrels["milestones"][0], milestone}));
    games.Set("pop_a_barrel", barrels);
    core::ReplaceFile(content / "minigames.json", json::Write(games));
  }
  const metagame::MetagamePopABarrelCache& Event() const { return *Caches().EventsCache->PopABarrelCache(); }
  int64_t Tickets() { return backend::Wallet(Account()).Balance("pop_a_barrel"); }
  bool IsInMenu() const { return t.Shown("PopABarrelMainMenuView/Play") && !t.Shown("LoadingView"); }
  bool PlaysBarrels() const { return t.Shown("PopABarrelGameplayHUDView") && !t.Shown("LoadingView"); }
  void EnterMenu() {
    ASSERT_TRUE(Until([&] { return IsHome() && Event().IsAvailable(); }));
    ui::OpenPopABarrel(&*hub, game->Session()->Services()).Forget();
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    t.Step(2);
  }
};

TEST_F(PopABarrelMatchTest, LeadsFromTheMenuThroughMoreTimeBackToIt) {
  TakeGamepad();
  EnterMenu();
  const int64_t tickets = Tickets();
  const int32_t gems = Player().HardCurrency;
  Caches().PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::PopABarrelTutorial);
  t.Click("PopABarrelMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return PlaysBarrels(); }));
  LoseConnection();
  EXPECT_EQ(Tickets(), tickets - 1);
  EXPECT_EQ(Caches().PlayerTokensCache->GetAmountOf("pop_a_barrel"), tickets - 1);
  ASSERT_TRUE(
      Until([&] { return t.Shown("PopABarrelMatchSummaryPopup/Clock1") && !t.Shown("LoadingView"); }));
  t.Step(2);
  Choose("PopABarrelMatchSummaryPopup/Clock1/Buy");
  ASSERT_TRUE(Until([&] { return !t.Shown("PopABarrelMatchSummaryPopup") && PlaysBarrels(); }));
  EXPECT_EQ(Player().HardCurrency, gems - 20);
  EXPECT_EQ(backend::Wallet(Account()).Balance("hardCurrency"), gems - 20);
  ASSERT_TRUE(Until([&] { return t.Shown("PopABarrelMatchSummaryPopup/Collect"); }));
  EXPECT_FALSE(t.Shown("PopABarrelMatchSummaryPopup/Clock1"));
  t.Step(2);
  Choose("PopABarrelMatchSummaryPopup/Collect");
  ASSERT_TRUE(Until([&] { return IsInMenu(); }));
  EXPECT_FALSE(ui::IsPopABarrelMatchRunning());
  EXPECT_EQ(Tickets(), tickets - 1);
}

// Players who come back get everything from the barrels they broke before.
TEST_F(PopABarrelMatchTest, ItsLootIsThePlayersAtOnceAndAtTheNextLogin) {
  const auto possessions = [&] {
    const metagame::PlayerInventoryCache& cards = *Caches().PlayerInventoryCache;
    std::map<std::string, int64_t> all{{"coins", Player().SoftCurrency}, {"gems", Player().HardCurrency}};
    for (const auto& [id, card] : cards.Inventory()) all[id] = card->CopiesOwned;
    all["bags"] = Caches().BagCache->HasPendingChest();
    return all;
  };
  EnterMenu();
  Caches().PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::PopABarrelTutorial);
  const auto before = possessions();
  t.Click("PopABarrelMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return PlaysBarrels(); }));
  {
    json::Value all = Account().data["minigames"], barrels = all["pop_a_barrel"], match = barrels["match"];
    match.Set("result",
              json::Object({{"poppedBarrels", json::Array({"coins", "strings", "cards", "gems", "bag"})},
                            {"successfulBarrelHits", 5}}));
    barrels.Set("match", match);
    all.Set("pop_a_barrel", barrels);
    Account().data.Set("minigames", all);
  }
  backEnd->GetServices().clock.Move(30);
  Start();
  ASSERT_TRUE(Until([&] { return t.Shown("PopABarrelMatchSummaryPopup/Collect"); }));
  const auto after = possessions();
  EXPECT_EQ(after.at("coins"), before.at("coins") + 20);
  EXPECT_EQ(after.at("gems"), before.at("gems") + 1);
  EXPECT_TRUE(after.at("bags"));
  EXPECT_EQ(Event().Instance()->PlayerProgression.CurrentXP, 5 * 2 + 4 + 6 + 6 + 10 + 12);
  Start();
  EnterMenu();
  EXPECT_EQ(possessions(), after);

  OpenPrizesUntil([&] { return t.Shown("PopABarrelMainMenuView/Claim"); });  // the match's prizes come first
  const int64_t coins = Player().SoftCurrency;
  t.Click("PopABarrelMainMenuView/Claim");
  OpenPrizesUntil([&] { return Player().SoftCurrency == coins + 200; });
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), coins + 200);
}

// The game is killed during a match, and again after its end, before the back end's answer arrives.
TEST_F(PopABarrelMatchTest, WhoWasAwayComesBackToItOrHearsHowItEnded) {
  EnterMenu();
  const int64_t tickets = Tickets();
  Caches().PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::PopABarrelTutorial);
  t.Click("PopABarrelMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return PlaysBarrels(); }));
  Start();
  ASSERT_TRUE(Until([&] { return PlaysBarrels(); }));
  EXPECT_EQ(Tickets(), tickets - 1);
  ASSERT_TRUE(Until([&] { return t.Shown("PopABarrelMatchSummaryPopup/Collect"); }));

  metagame::MiniGameHelpers::SetRejoinMinigameMatch("pop_a_barrel", true);
  const int64_t coins = Player().SoftCurrency;
  Start();
  ASSERT_TRUE(Until([&] { return IsInMenu(); }));
  EXPECT_FALSE(ui::IsPopABarrelMatchRunning());
  EXPECT_EQ(Player().SoftCurrency, coins);
}

// Matches of two balls, which nobody strikes.
struct FreeKickOnlineTest : SeasonedPlayersMatchTest {
  FreeKickOnlineTest() {
    json::Value games = json::ParseFile(content / "minigames.json");
    json::Value freeKick = games["free_kick"], match = freeKick["match"];
    match.Set("totalBalls", 2);
    freeKick.Set("match", match);
    json::Value pass = freeKick["pass"], milestone = pass["milestones"][0];
    milestone.Set("requiredScore", 2);
    pass.Set("milestones", json::Array({milestone}));
    freeKick.Set("pass", pass);
    games.Set("free_kick", freeKick);
    core::ReplaceFile(content / "minigames.json", json::Write(games));
  }
  const metagame::MetagameFreeKickCache& Event() const { return *Caches().EventsCache->FreeKickCache(); }
  int64_t Tickets() { return backend::Wallet(Account()).Balance("free_kick"); }
  bool IsInMenu() const { return t.Shown("FreeKickMainMenuView/Play") && !t.Shown("LoadingView"); }
  bool Plays() const { return t.Shown("FreeKickGameplayHUDView") && !t.Shown("LoadingView"); }
  void EnterMenu() {
    ASSERT_TRUE(Until([&] { return IsHome() && Event().IsAvailable(); }));
    ui::OpenFreeKick(*hub, game->Session()->Services());
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    t.Step(2);
  }
  void End(const char* score) {
    ASSERT_TRUE(Until([&] { return t.Shown("EndGamePopup/Exit"); }));
    t.Step(1);
    EXPECT_EQ(t.Read("EndGamePopup/score"), score);
    TakeGamepad();
    Choose("EndGamePopup/Exit");
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    EXPECT_FALSE(ui::IsFreeKickMatchRunning());
  }
};

TEST_F(FreeKickOnlineTest, WhoComesBackPlaysOnForTheSameTicket) {
  EnterMenu();
  const int64_t tickets = Tickets();
  Caches().PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::FreeKickTutorial);
  t.Click("FreeKickMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return Plays(); }));
  EXPECT_EQ(Caches().PlayerTokensCache->GetAmountOf("free_kick"), tickets - 1);
  const auto reported = [&] { return Account().data["minigames"]["free_kick"]["match"]["result"]; };
  ASSERT_TRUE(Until([&] { return reported()["scoreTracker"].Size() == 1; }));
  {
    json::Value all = Account().data["minigames"], freeKick = all["free_kick"], match = freeKick["match"];
    match.Set("result",
              json::Parse(R"({"goals": 2, "scoreTracker": [{"outcome": "TargetGoal", "score": 2}]})"));
    freeKick.Set("match", match);
    all.Set("free_kick", freeKick);
    Account().data.Set("minigames", all);
  }
  const auto payer = std::make_shared<ui::Payer>();
  store = std::make_shared<foundation::TestStore>(payer);
  Start();
  ASSERT_TRUE(Until([&] { return Plays(); }));
  End("2/29");
  EXPECT_EQ(Tickets(), tickets - 1);
  EXPECT_EQ(Caches().FreeKickPassCache->Pass()->Score, 2);
  EXPECT_EQ(Account().data["minigames"]["free_kick"]["pass"]["score"], 2);

  // The goals reach a prize of the paid pass, which the player now buys.
  foundation::GamepadCursor::End();
  t.Step(1);
  t.Click("FreeKickMainMenuView/BuyPass");
  t.Step(1);
  t.Click("BuyFreeKickPassPopupView/Buy");
  ASSERT_TRUE(Until([&] { return t.Shown("ProPassPurchaseFeedBackView"); }));
  EXPECT_EQ(payer->asked, 1);
  ASSERT_TRUE(Until([&] { return !t.Shown("ProPassPurchaseFeedBackView"); }));
  const auto cards = [&] {
    int32_t copies = 0;
    for (const auto& [id, card] : Caches().PlayerInventoryCache->Inventory()) copies += card->CopiesOwned;
    return copies;
  };
  const int32_t before = cards();
  t.Click("FreeKickPassPanelView/Premium");
  OpenPrizesUntil([&] { return cards() > before; });
  EXPECT_TRUE(Caches().FreeKickPassCache->Pass()->Milestones.front().PaidClaimed);
}

// A skipped lesson leads straight into the first match.
TEST_F(FreeKickOnlineTest, BeginsWithALesson) {
  EnterMenu();
  const int64_t tickets = Tickets();
  t.Click("FreeKickMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("FreeKickTutorialSkip/Skip") && !t.Shown("LoadingView"); }));
  EXPECT_EQ(Tickets(), tickets);
  LoseConnection();
  t.Step(2);
  t.Click("FreeKickTutorialSkip/Skip");
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView/Button2"); }));
  t.Step(1);
  t.Click("GenericPopupView/Button2");
  ASSERT_TRUE(Until([&] { return Plays(); }));
  EXPECT_EQ(Tickets(), tickets - 1);
  End("0/29");
}

struct BullseyeOnlineTest : SeasonedPlayersMatchTest {
  const metagame::Bullseye& Event() const {
    return *Caches().EventsCache->BullseyeCache()->CurrentBullseye();
  }
  bool IsInMenu() const { return t.Shown("SuperBullseyeMainMenuView/Play") && !t.Shown("LoadingView"); }
  bool Plays() const { return t.Shown("BullseyeHUDView/score") && !t.Shown("LoadingView"); }
  void EnterMenu() {
    ASSERT_TRUE(Until([&] { return IsHome() && Caches().EventsCache->BullseyeCache()->IsAvailable(); }));
    hub->Show(ui::MainHubTab::Events);
    hub->GetViewControllerByType<ui::EventsViewController>()->PresentEventByType(
        configuration::MetagameEventType::Bullseye);
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    t.Step(2);
  }
  void AwaitResult() {
    ASSERT_TRUE(
        Until([&] { return t.Shown("SuperBullseyeInGamePopupView/Leave") && !t.Shown("LoadingView"); }));
    t.Step(2);
  }
};

// Nobody strikes in these runs.
TEST_F(BullseyeOnlineTest, LeadsFromTheMenuThroughMoreRoundsBackToIt) {
  EnterMenu();
  const int32_t gems = Player().HardCurrency, tickets = Event().TicketsFree;
  t.Click("SuperBullseyeMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("SuperBullseyeSetupView/Play"); }));
  t.Step(2);
  t.Click("SuperBullseyeSetupView/Play");
  ASSERT_TRUE(Until([&, step = 0]() mutable {  // the connection is cut while the player joins
    const bool hasMatch = backEnd->GetServices().matches.Plays(Account().id);
    if (hasMatch && ++step % 5 == 0 && step < 50 && !Plays()) {
      core::Application::SetPaused(true);
      core::Application::SetPaused(false);
    }
    return Plays();
  }));
  Start();  // the game is closed and restarted
  ASSERT_TRUE(Until([&] { return Plays(); }));
  EXPECT_EQ(Event().TicketsFree, tickets);
  LoseConnection();
  AwaitResult();
  EXPECT_EQ(Event().TicketsFree, tickets - 1);
  TakeGamepad();
  Choose("SuperBullseyeInGamePopupView/Continue1/Buy");
  ASSERT_TRUE(Until([&] { return !t.Shown("SuperBullseyeInGamePopupView") && Plays(); }));
  Start();
  AwaitResult();
  EXPECT_TRUE(Until([&] { return Player().HardCurrency == gems - 30; })) << Player().HardCurrency;
  EXPECT_EQ(backend::Wallet(Account()).Balance("hardCurrency"), gems - 30);
  Choose("SuperBullseyeInGamePopupView/Leave");
  ASSERT_TRUE(Until([&] { return t.Shown("SuperBullseyeSetupView"); }));
  t.Step(2);
  for (const bool isDown : {true, false}) Hold(input::GamepadButton::East, isDown);
  ASSERT_TRUE(Until([&] { return IsInMenu(); }));
  EXPECT_EQ(Event().TicketsFree, tickets - 1);
}

struct TicketBuyerTest : BullseyeOnlineTest {
  TicketBuyerTest() {
    const auto change = [&](const char* file, std::string_view from, std::string_view to) {
      std::string text = core::ReadFile(content / file).value();
      text.replace(text.find(from), from.size(), to);
      core::ReplaceFile(content / file, text);
    };
    change("bullseye.json", R"("freeTickets": 1)", R"("freeTickets": 0)");
    change("bullseye.json", R"("score": 60)", R"("score": 0)");  // every run wins the first bag
    change("seasoned_player.json", R"("bullseyeTicket": 2)", R"("bullseyeTicket": 0)");
    change("store.json", R"("buyInfo": {"hardCurrency": 25})", R"("buyInfo": {"productSku": "a.ticket"})");
    change("shop.json", R"("productSkus": {)", R"("productSkus": {"a.ticket": {"price": 1},)");
    store = std::make_shared<foundation::TestStore>(payer);
    Start();
  }
  const std::shared_ptr<ui::Payer> payer = std::make_shared<ui::Payer>();
};

// The player minimises the game during the run, and so loses the connection to the match server.
TEST_F(TicketBuyerTest, MoneyBuysARunThatOutlivesItsConnection) {
  EnterMenu();
  t.Click("SuperBullseyeMainMenuView/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("SuperBullseyeSetupView/bullseye1/Buy"); }));
  EXPECT_FALSE(t.Shown("SuperBullseyeSetupView/Play"));
  t.Step(2);
  t.Click("SuperBullseyeSetupView/bullseye1/Buy");
  ASSERT_TRUE(Until([&] { return Plays(); }));
  EXPECT_EQ(payer->asked, 1);
  EXPECT_EQ(backend::Wallet(Account()).Balance("bullseyeTicket"), 1);
  core::Application::SetPaused(true);
  t.Step(1);
  core::Application::SetPaused(false);
  ASSERT_TRUE(Until([&] { return !Plays(); }));
  ASSERT_TRUE(Until([&] { return Plays(); }));
  AwaitResult();
  EXPECT_EQ(backend::Wallet(Account()).Balance("bullseyeTicket"), 0);
  EXPECT_EQ(Event().Tickets, 0);

  const int64_t coins = Player().SoftCurrency;
  t.Click("SuperBullseyeInGamePopupView/Leave");
  OpenPrizesUntil([&] { return t.Shown("SuperBullseyeSetupView/bullseye1/Buy"); });
  EXPECT_EQ(Player().SoftCurrency, coins + 100);
  backend::Wallet(Account()).Add("bullseyeTicket", 1);  // a ticket from elsewhere
  Caches().EventsCache->BullseyeCache()->AddTickets(1);
  EXPECT_TRUE(Until([&] { return Plays(); }));

  AwaitResult();
  const int32_t gems = Caches().PlayerCache->HardCurrency();
  t.Click("SuperBullseyeInGamePopupView/Continue1/Buy");
  ASSERT_TRUE(Until([&] { return !t.Shown("SuperBullseyeInGamePopupView") && Plays(); }));
  EXPECT_EQ(Caches().PlayerCache->HardCurrency(), gems - 30);
  matchServer = nullptr;  // the server has crashed, so the player gets back the gems paid for more balls
  ASSERT_TRUE(Until([&] {
    if (t.Shown("GenericPopupView/Button1")) {
      t.Click("GenericPopupView/Button1");
      t.Step(1);  // until the popup has closed
    }
    return IsInMenu();
  }));
  EXPECT_EQ(Caches().PlayerCache->HardCurrency(), gems);
}

}  // namespace
}  // namespace app
