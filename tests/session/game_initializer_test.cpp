#include "session/game_initializer.h"

#include "analytics/loading_state.h"
#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/async_loader.h"
#include "backend/chat.h"
#include "backend/clubs.h"
#include "configuration/app_preferences.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "foundation/client/key_input_handler.h"
#include "foundation/device/native_popups.h"
#include "metagame/chat/i_chat_client.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_cache.h"
#include "platform/modules/backup_prefs.h"
#include "session/app_delegate.h"
#include "session/configuration_manager.h"
#include "session/panic_system_check.h"
#include "session/remote_settings.h"
#include "session/root_services.h"
#include "session/startup_loading_time.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/common/basic_view_controller_factory.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/theme/widgets.h"

namespace session {

struct NoPopups final : foundation::INativePopupHandler {
  void Show(const std::string&, const std::string&, std::vector<std::string>,
            std::function<void(int32_t)>) override {}
};

// A game whose main screen has one button, which starts it anew.
struct GameTest : metagame::OnlineTest {
  GameTest() {
    platform::BackupPrefs::Use(nullptr);  // this test's own
    render::Screen::SetResolution(540, 1170);
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    StartServices();
    for (const auto& [service, port] : {std::pair{"metagame", backend->Port()},
                                        std::pair{"objectStorage", backend->ObjectStoragePort()},
                                        std::pair{"platform", backend->PlatformPort()},
                                        std::pair{"chat", backend->GetServices().chat->BrokerPort()},
                                        std::pair{"chatHistory", backend->GetServices().chat->HistoryPort()}})
      core::Environment::Set(service, {"127.0.0.1", port});
    game = core::Make<AppDelegate>(CreateRoot());
  }

  // Also anew, where they were.
  void StartServices() {
    const auto content = core::Folders::Data() / "content";
    std::filesystem::create_directories(content / "bundles/docksassetbundle");
    core::ReplaceFile(content / "bundles.json", R"({"docksassetbundle": {}})");
    core::ReplaceFile(content / "bundles/docksassetbundle/docks.json", R"({"Docks": {"type": "Court"}})");
    backend::Options options;
    options.data = core::Folders::Data() / "backend";
    options.content = this->content;
    options.hasChat = true;
    options.bundles = content;
    options.port = _port;
    options.objectStorage.port = _storagePort;
    backend = std::make_unique<backend::Backend>(options);
    _port = backend->Port();
    _storagePort = backend->ObjectStoragePort();
  }

  std::shared_ptr<const RootServices> CreateRoot() {
    using namespace metagame;
    const auto root = std::make_shared<RootServices>();
    root->Configuration = Settings();
    root->ClientConfigProvider = core::Make<ConfigurationManager>();
    root->Preferences = std::make_shared<configuration::RudaraAppPreferences>();
    root->Platforms = std::make_shared<PlatformSetup>(nullptr, platform::GraphicsInfo());  // can't be built
    root->PanicSystemCheck = core::Make<PanicSystemCheck>(std::make_shared<NoPopups>());
    root->StartupLoadingTime = std::make_shared<StartupLoadingTime>(root->ClientConfigProvider);
    root->LoadingState = loading;
    root->AssetBundleLibrary = assets::AssetBundleLibraryFactory::Create(
        core::Make<assets::AsyncLoader>(),
        {.Content = core::Folders::Content(),
         .BundlesUrl = core::Environment::At("objectStorage").Url() + "/content/{0}/{1}/assetbundles_url.txt",
         .Configuration = root->Configuration});
    core::RunUntilEnded(root->AssetBundleLibrary->LoadEssentials());
    root->LoadRemoteBundles = [] { return core::Task<>::Completed(); };
    root->BasicVcFactory = std::make_shared<ui::BasicViewControllerFactory>();
    root->MetagameAudioPlayer = std::make_shared<ui::MetagameAudioCollection>();
    root->RemoteAssetsClient = std::make_shared<ui::RemoteAssetsClient>(
        core::Environment::At("objectStorage").Url() + "/texts", "court-fall", 1);
    root->ViewNavigationCache = std::make_shared<MetagameViewNavigationCache>();
    root->InputHandler = std::make_shared<foundation::NullKeyInputHandler>();
    root->ExternalRequestHandler = core::Make<ExternalRequestHandler>(
        std::make_shared<NullReplayRequestHandler>(), std::make_shared<NullFriendInviteRequestHandler>(),
        std::make_shared<PromotionalEventRequestHandler>(), std::make_shared<NullPartyMatchRequestHandler>(),
        core::Make<ClubInfoRequestHandler>());
    root->CreateMainHub = [this](const ui::Services& services) {
      hubServices = services;
      auto& view = ui::Canvas::Create("Hub").GetObject().Add<ui::CanvasView>();
      auto& button = ui::theme::CreateButton(view, "Restart");
      button.GetObject().name = "Restart";
      restart = button.Clicked.Add([this, services] {
        game->RestartGame();
        EXPECT_GT(services->Caches->PlayerCache->SoftCurrency(), 0);  // whoever called may finish
      });
      return core::Make<ui::ViewControllerImplementation<ui::CanvasView>>(view);
    };
    return root;
  }

  void Answer(const std::string& route, const json::Value& answer) {
    core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json",
                      json::Write(json::Object({{"answers", json::Object({{route, answer}})}})));
  }
  ~GameTest() override {
    if (HasFailure())
      for (const std::string& line : log.Lines()) std::cout << line << std::endl;
  }
  bool IsPlaying() const { return t.Shown("Hub") && !t.Shown("LoadingView"); }
  std::string PopupText(const std::string& popup = "GenericPopupView") const {
    std::string all;
    for (const ui::Text* text : t.Find(popup).GetObject().GetAllInChildren<ui::Text>())
      all += text->GetText() + "|";
    return all;
  }

  const logging::Capture log;
  const std::shared_ptr<analytics::AnalyticsLoadingState> loading =
      std::make_shared<analytics::AnalyticsLoadingState>();
  std::shared_ptr<AppDelegate> game;  // ends before what its screens hold
  ui::Services hubServices;
  core::Connection restart;
  ui::Driver t;

 private:
  uint16_t _port = 0, _storagePort = 0;
};

TEST_F(GameTest, RestartsLeaveNothingBehind) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const std::string player = hubServices->Caches->PlayerCache->PublicId();
  for (int i = 0; i < 50; ++i) {
    const core::Ref<GameInitializer> session = game->Session();
    const std::weak_ptr<const metagame::MetagameCacheCollection> caches = hubServices->Caches;
    t.Click("Hub/Restart");
    t.Step();
    ASSERT_FALSE(session);
    ASSERT_TRUE(caches.expired());
    ASSERT_TRUE(Until([&] { return IsPlaying(); })) << i;
  }
  EXPECT_EQ(hubServices->Caches->PlayerCache->PublicId(), player);
  EXPECT_FALSE(loading->GameState.IsLoading);
}

TEST_F(GameTest, EachFailureOffersAWayOn) {
  constexpr const char* login = "metagame.playerHandler.authenticate";
  const auto answer = [](const char* code, const json::Value& payload = json::Object()) {
    return json::Object({{"code", code}, {"payload", payload}});
  };
  const std::string soon = core::DateTime::FromUnixSeconds(core::DateTime::Now().UnixSeconds() + 90)
                               .Format("yyyy-MM-ddTHH:mm:ssZ");
  const struct {
    json::Value answer;
    const char *title, *text;
  } cases[] = {
      {answer("DOZ-500"), "That didn't work", "Our server didn't answer"},
      {answer("DOZ-503", json::Object({{"maintenanceUntilDate", soon}})), "Maintenance", "Back in 1m"},
      {answer("DOZ-503"), "Something went wrong", "Our server didn't answer"},
      {answer("DOZ-403", json::Object({{"bannedUntilDate", soon}})), "You can't play now", "Suspended for another 1m"},
  };
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  for (const auto& failure : cases) {
    Answer(login, failure.answer);
    t.Click("Hub/Restart");
    ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); })) << failure.title;
    t.Step(1);
    const std::string shown = PopupText();
    EXPECT_NE(shown.find(failure.title), std::string::npos) << shown;
    EXPECT_NE(shown.find(failure.text), std::string::npos) << shown;
    Answer("", json::Object());
    t.Click("GenericPopupView/Button1");
    ASSERT_TRUE(Until([&] { return IsPlaying(); })) << failure.title;
  }
}

TEST_F(GameTest, ANewInstallationOffersTheAccountOfTheBackup) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const std::string id = hubServices->Caches->PlayerCache->PublicId();
  core::Preferences::DeleteAll();
  t.Click("Hub/Restart");
  const std::string popup = "RestoreBackupPopupView";
  for (const auto& [title, button] : {std::pair{"Welcome back", "Left"}, std::pair{"Delete", "Left"},
                                      std::pair{"Welcome back", "Right"}}) {
    ASSERT_TRUE(Until([&] { return t.Shown(popup) && PopupText(popup).find(title) != std::string::npos; }))
        << title;
    t.Click(popup + "/" + button);
  }
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(hubServices->Caches->PlayerCache->PublicId(), id);
}

TEST_F(GameTest, WhatOperatorsSwitchHoldsFromTheNextLogin) {
  backend.reset();
  CopyContent();
  StartServices();
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto hasDrinks = [&] {
    return hubServices->Configuration->RemoteConfiguration().BoostersConfiguration.Enabled;
  };
  EXPECT_TRUE(hasDrinks());
  ChangeDocument("remote_config", [](json::Value& settings) {
    settings.Set("BoostersConfiguration", json::Object({{"Enabled", false}}));
  });
  EXPECT_TRUE(hasDrinks());
  t.Click("Hub/Restart");
  t.Step();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_FALSE(hasDrinks());
}

TEST_F(GameTest, CachesHearWhatOthersDo) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const std::string id = hubServices->Caches->PlayerCache->PublicId();
  EXPECT_TRUE(Until([&] { return hubServices->Caches->EventsCache->EventsList() != nullptr; }));
  backend::Services& services = backend->GetServices();
  services.Change([&] {
    backend::Clubs clubs(services);
    metagame::Club club = clubs.At(services.population.ClubSummaryAt(1).Id);
    clubs.Join(club, *services.players.Find(id));
    return true;
  });
  t.Click("Hub/Restart");
  t.Step();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto caches = hubServices->Caches;
  ASSERT_TRUE(caches->ClubCache->IsInAClub());
  EXPECT_TRUE(Until([&] { return hubServices->Clients->Chat->IsConnected(); }));
  const std::string title = caches->PlayerTitlesCache->EquippedTitleId();
  EXPECT_TRUE(Until([&] { return caches->PlayerTitlesCache->TryGetTitleConfig(title); }));

  metagame::OnlinePlayer other(*backend);
  Wait(other.queue->RequestAsync("metagame.friendsHandler.createFriendRequest",
                                 json::Object({{"friendPublicID", id}})));
  EXPECT_TRUE(Until([&] { return caches->FriendsCache->FriendRequests().size() == 1; }));
  services.push(id, "metagame.clubHandler.removedFromClub", json::Object());
  EXPECT_TRUE(Until([&] { return !caches->ClubCache->IsInAClub(); }));
}

TEST_F(GameTest, ALostConnectionMendsItselfAndRefillsWhatScreensHold) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto caches = hubServices->Caches;
  const std::string id = caches->PlayerCache->PublicId();
  backend.reset();
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  StartServices();
  backend->GetServices().players.Find(id)->data.Set("balances", json::Object({{"softCurrency", 77}}));
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  ASSERT_TRUE(Until([&] { return IsPlaying() && caches->PlayerCache->SoftCurrency() == 77; }));
  EXPECT_EQ(hubServices->Caches, caches);
}

}  // namespace session
