#include "session/game_initializer.h"

#include "analytics/loading_state.h"
#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/async_loader.h"
#include "backend/clubs/chat.h"
#include "backend/clubs/clubs.h"
#include "backend/routes.h"
#include "backend/wallet.h"
#include "configuration/app_preferences.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/until.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "foundation/modules/gdpr_helper.h"
#include "match/assembly/client/metagame_pause.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/chat/i_chat_client.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/requests/i_social_share.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_clients.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/social/metagame_friends_cache.h"
#include "platform/modules/backup_prefs.h"
#include "session/app_delegate.h"
#include "session/app_load_hook.h"
#include "session/sample_session.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/account/account_delete_popup.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/theme/widgets.h"

namespace session {

// A game whose main screen has a single button, which restarts the game.
struct GameTest : metagame::OnlineTest {
  struct Matches final : ui::NullHubMatches {
    explicit Matches(GameTest& test) : test(test) {}
    core::Task<> Rejoin(json::Value match) override {
      test.rejoined += match["matchId"].Text();
      return test.backFromMatch.GetTask();
    }
    bool IsAway() const override { return test.isAway; }
    GameTest& test;
  };

  struct Hook final : IAppLoadHook {
    void OnLoaded(const LoadedSession& session, const std::shared_ptr<analytics::RudaraAnalytics>&) override {
      EXPECT_LE(loaded++, ended);  // every earlier session has ended, even one that couldn't begin
      EXPECT_GT(session.Caches->PlayerCache->SoftCurrency(), 0);
    }
    void OnAppDispose() override { ++ended; }
    int loaded = 0, ended = 0;
  };

  GameTest() {
    platform::BackupPrefs::Use(nullptr);  // uses a backup of the test's own
    render::Screen::SetResolution(540, 1170);
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    StartServices();
    for (const auto& [service, port] :
         {std::pair{"metagame", backend->Port()}, std::pair{"objectStorage", backend->ObjectStoragePort()},
          std::pair{"platform", backend->PlatformPort()},
          std::pair{"chat", backend->GetServices().chat->BrokerPort()},
          std::pair{"chatHistory", backend->GetServices().chat->HistoryPort()}})
      core::Environment::Set(service, {"127.0.0.1", port});
    game = core::Make<AppDelegate>(CreateRoot());
  }

  // Starts the back end, or restarts it on the same ports.
  void StartServices() {
    const auto content = core::Folders::Data() / "content";
    std::filesystem::create_directories(content / "bundles/docksassetbundle");
    core::ReplaceFile(content / "bundles.json", R"({"docksassetbundle": {}})");
    core::ReplaceFile(content / "bundles/docksassetbundle/docks.json", R"({"Docks": {"type": "Court"}})");
    backend::Options options;
    options.data = core::Folders::Data() / "backend";
    options.content = this->content;
    options.hasChat = options.isForThisMachine = true;
    options.bundles = content;
    options.port = _port;
    options.objectStorage.port = _storagePort;
    // Tries again if another program uses one of the ports meanwhile.
    ASSERT_TRUE(core::testing::Until([&] {
      try {
        backend = std::make_unique<backend::Backend>(options);
      } catch (const core::InvalidOperation&) {
      }
      return backend != nullptr;
    }));
    _port = backend->Port();
    _storagePort = backend->ObjectStoragePort();
  }

  std::shared_ptr<const RootServices> CreateRoot() {
    const auto root = CreateSampleRoot();
    root->LoadingState = loading;
    root->AssetBundleLibrary = assets::AssetBundleLibraryFactory::Create(
        core::Make<assets::AsyncLoader>(),
        {.Content = core::Folders::Content(),
         .BundlesUrl = core::Environment::At("objectStorage").Url() + "/content/{0}/{1}/assetbundles_url.txt",
         .Configuration = root->Configuration});
    core::RunUntilEnded(root->AssetBundleLibrary->LoadEssentials());
    root->LoadHooks = {hook};
    root->LoadRemoteBundles = [this, load = root->LoadRemoteBundles](auto tours) {
      ++bundleLoads;
      return load(std::move(tours));
    };
    root->CreateMatches = [this](const ui::Services&) { return std::make_shared<Matches>(*this); };
    root->CreateMainHub = [this](const ui::Services& services) {
      hubServices = services;
      auto& view = ui::Canvas::Create("Hub").GetObject().Add<ui::CanvasView>();
      auto& button = ui::theme::CreateButton(view, "Restart");
      button.GetObject().name = "Restart";
      restart = button.Clicked.Add([this, services] {
        game->RestartGame();
        // The old session's objects must survive until the caller is done.
        EXPECT_GT(services->Caches->PlayerCache->SoftCurrency(), 0);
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
    foundation::GDPRHelper::SetLibrary(nullptr);
    configuration::VolatilePreferences::Current().WaitingForGDPRResponse = false;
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
  const std::shared_ptr<Hook> hook = std::make_shared<Hook>();
  std::shared_ptr<AppDelegate> game;  // destroyed before the objects that its screens use
  ui::Services hubServices;
  std::string rejoined;  // the match to which the player was led back
  bool isAway = false;   // true during a match
  int bundleLoads = 0;
  core::CompletionSource<> backFromMatch;
  core::Connection restart;
  ui::Driver t;

 private:
  uint16_t _port = 0, _storagePort = 0;
};

TEST_F(GameTest, AnotherLanguageStartsTheGameAnewOnceItsMenuIsLeft) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const ui::Services first = hubServices;
  first->Wireframe->CurrentViewController()->PresentViewController(
      ui::CreateProfilePopupHubViewController(first, ui::ProfileTab::Settings));
  t.Step(1);
  t.Click("settings_music_label");
  const auto languages = ui::Localization::GetSupportedLanguages();
  const auto spanish = std::ranges::find(languages, "es", &ui::LanguageInfo::Id) - languages.begin();
  for (const std::string& option : {std::string("Close"), "Option" + std::to_string(spanish)}) {
    EXPECT_EQ(ui::Localization::GetSelectedLanguageId(), "en");
    t.Click("settings_language_label");
    t.Step(1);
    t.Click("SettingsContextMenu/" + option);
    t.Step(1);
  }
  ASSERT_TRUE(first);
  t.Click("SettingsContextMenu/Close");
  ASSERT_TRUE(Until([&] { return !first && IsPlaying(); }));
  EXPECT_EQ(ui::Localization::GetSelectedLanguageId(), "es");
  EXPECT_FALSE(hubServices->Preferences->GetMusicEnabled());
}

TEST_F(GameTest, DeletingAnAccountBeginsAnew) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const std::string former = hubServices->Caches->PlayerCache->PublicId();
  hubServices->Wireframe->CurrentViewController()->PresentViewController(
      ui::CreateAccountDeletePopupViewController(hubServices));
  t.Step(1);
  t.Click("AccountDeletePopupView/Proceed");
  t.Step(1);
  for (const char* loss : {"delete_account_progress", "delete_account_purchases", "delete_account_final"}) {
    EXPECT_FALSE(t.Get<ui::Button>("AccountDeletePopupView/Delete").IsInteractable());
    t.Click(loss);
  }
  t.Click("AccountDeletePopupView/Delete");
  ASSERT_TRUE(Until([&] { return !t.Shown("AccountDeletePopupView") && IsPlaying(); }));
  const metagame::MetagamePlayerCache& player = *hubServices->Caches->PlayerCache;
  EXPECT_NE(player.PublicId(), former);
  EXPECT_EQ(player.Trophies(), 0);
}

TEST_F(GameTest, WhatTheGrandToursLastSeasonLeftCountsOnce) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto begin = [&] {
    t.Click("Hub/Restart");
    t.Step();
    ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  };
  backend::Services& services = backend->GetServices();
  backend::Wallet wallet(*services.players.Find(hubServices->Caches->PlayerCache->PublicId()));
  wallet.Add("trophies", 1710);
  begin();
  EXPECT_EQ(hubServices->Caches->TrophyRoadCache->GrandTourProgress().Trophies, 210);

  services.clock.Move(28 * 86400);
  begin();
  const auto& has = *hubServices->Caches->PlayerCache;
  EXPECT_EQ(has.Trophies(), 1500);
  EXPECT_TRUE(hubServices->Caches->BagCache->HasPendingChest());
  const auto season = hubServices->Caches->TrophyRoadCache->PreviousGrandTourSeason();
  ASSERT_TRUE(season && season->ClaimedMarkers);
  EXPECT_EQ(has.HardCurrency(), wallet.Balance("hardCurrency"));
  EXPECT_EQ(has.SoftCurrency(), wallet.Balance("softCurrency"));
}

TEST_F(GameTest, ReportsHaveTheBackEndsTimeEvenIfTheDevicesIsWrong) {
  int64_t seconds = -1;
  const core::Connection reported =
      analytics::RudaraAnalytics::OnEventSubmit.Add([&](const analytics::EventInfo& event) {
        if (event.Name == "GameInitialized") seconds = event.Parameters["InitializationDuration"].Int();
      });
  constexpr int32_t hour = 3600;
  backend->GetServices().clock.Move(-hour);
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_GE(seconds, 0);
  EXPECT_LT(seconds, hour);
}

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
    ASSERT_EQ(hook->ended, i + 1);
  }
  EXPECT_EQ(hubServices->Caches->PlayerCache->PublicId(), player);
  EXPECT_FALSE(loading->GameState.IsLoading);
}

TEST_F(GameTest, EachFailureOffersAWayOn) {
  constexpr const char* login = "metagame.playerHandler.authenticate";
  const auto answer = [](const char* code, const json::Value& payload = json::Object()) {
    return json::Object({{"code", code}, {"payload", payload}});
  };
  const std::string soon = core::DateTime::FromUnixSeconds(core::DateTime::Now().UnixSeconds() + 90 * 60)
                               .Format("yyyy-MM-ddTHH:mm:ssZ");
  const struct {
    json::Value answer;
    const char *title, *text;
  } cases[] = {
      {answer("DOZ-500"), "That didn't work", "Our server didn't answer"},
      {answer("DOZ-503", json::Object({{"maintenanceUntilDate", soon}})), "Maintenance", "Back in 1h"},
      {answer("DOZ-503"), "Something went wrong", "Our server didn't answer"},
      {answer("DOZ-403", json::Object({{"bannedUntilDate", soon}})), "Account suspended",
       "Suspended for another 1h"},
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

TEST_F(GameTest, ALostAccountIsFoundByItsLinkedLogin) {
  // Some requests go to subdomains.
  core::Environment::Set("platform", {"platform.localhost", backend->PlatformPort()});
  core::ReplaceFile(
      core::Folders::Data() / "device-accounts.json",
      R"({"GooglePlayGames": {"id": "g-1", "name": "Ana", "token": "test:g-1", "accessToken": "a1"}})");
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const std::string id = hubServices->Caches->PlayerCache->PublicId();
  backend::Services& services = backend->GetServices();
  services.Change([&] {
    backend::Player& player = *services.players.Find(id);
    player.data.Set("accounts", json::Object({{"googleplay", "g-1"}}));
    player.data.Set("tokenHash", "");
    return true;
  });
  t.Click("Hub/Restart");
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  t.Step(1);
  const std::string shown = PopupText();
  EXPECT_NE(shown.find("Google Play Games"), std::string::npos) << shown;
  t.Click("GenericPopupView/Button1");
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(hubServices->Caches->PlayerCache->PublicId(), id);

  // During a session, the linked login moves to another account. The session still belongs to the former
  // player.
  const metagame::OnlinePlayer other(*backend);
  services.Change([&] {
    backend::Player& player = *services.players.Find(id);
    services.players.Find(other.id)->data.Set("accounts", player.data["accounts"]);
    player.data.Remove("accounts");
    services.players.ForgetTokens(player);
    return true;
  });
  const std::weak_ptr<const void> former = hubServices->Caches;
  hubServices->MetagameClient->ForceDisconnect();
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  ASSERT_TRUE(Until([&] { return former.expired() && IsPlaying(); }));
  EXPECT_EQ(hubServices->Caches->PlayerCache->PublicId(), other.id);
}

TEST_F(GameTest, ADamagedCopyOfADocumentIsDownloadedAnew) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto copy = core::Folders::Data() / "cache/attributes-data";
  std::string text = *core::ReadFile(copy);
  text.replace(text.find("content"), 7, "bontent");
  core::ReplaceFile(copy, text);
  t.Click("Hub/Restart");
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
}

TEST_F(GameTest, AGameToldToStartAnewPausesBetweenTries) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  Answer("metagame.playerHandler.authenticate", json::Object({{"code", "DOZ-205"}}));
  t.Click("Hub/Restart");
  const double start = core::Time::Real();
  for (int session = 0; session < 4; ++session) {
    const core::Ref<GameInitializer> last(game->Session().get());
    ASSERT_TRUE(Until([&] { return last != game->Session(); }));
  }
  EXPECT_GE(core::Time::Real() - start, 3);  // retries come after 0, 0.5, 1 and 2 seconds at the earliest
  Answer("", json::Object());
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
}

TEST_F(GameTest, AFailureThatRestartsTheGameEndsTheMeasurementOfItsStart) {
  foundation::GDPRHelper::SetLibrary(foundation::MakeConsentLibrary("PT"));  // the game waits for consent
  int32_t ends = 0;
  const core::Connection reported = analytics::RudaraAnalytics::OnEventSubmit.Add(
      [&](const analytics::EventInfo& event) { ends += event.Name == "StartupLoadingEnded"; });
  game->StartGame();
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  const core::Ref<GameInitializer> first(game->Session().get());
  constexpr const char* route = "metagame.titlesHandler.get";
  Answer(route, json::Object({{"code", "DOZ-500"}}));
  first->Services()->ClientQueue->RequestAsync(route).Forget();
  ASSERT_TRUE(Until([&] { return first != game->Session(); }));
  EXPECT_EQ(ends, 1);
}

TEST_F(GameTest, ARestartLeadsBackIntoARunningMatchOnce) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(rejoined, "");
  const std::string player = hubServices->Caches->PlayerCache->PublicId();
  backend->GetServices().matches.Enter(player, json::Object({{"matchId", "m1"}}));
  t.Click("Hub/Restart");
  ASSERT_TRUE(Until([&] { return rejoined == "m1" && !t.Shown("LoadingView"); }));
  EXPECT_FALSE(t.Shown("Hub"));
  backFromMatch.Complete();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(rejoined, "m1");
}

TEST_F(GameTest, TheGameStaysConnectedWhileThePlayerPastesAnInvitationElsewhere) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto isConnectedWhileHidden = [&] {
    game->Session()->OnApplicationPause(true);
    t.Step();
    const bool isConnected = hubServices->MetagameClient->IsConnected();
    game->Session()->OnApplicationPause(false);
    return isConnected;
  };
  hubServices->SocialShare->ShareFriendBattleInvite();
  EXPECT_TRUE(isConnectedWhileHidden());
  EXPECT_FALSE(isConnectedWhileHidden()) << "the invitation is pasted by now";
}

TEST_F(GameTest, ANewInstallationOffersTheAccountOfTheBackup) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const std::string id = hubServices->Caches->PlayerCache->PublicId();
  const auto token = [&] { return backend->GetServices().sessionsOf(id).at(0)->accessToken; };
  const std::string former = token();
  core::Preferences::DeleteAll();
  t.Click("Hub/Restart");
  const std::string popup = "RestoreBackupPopupView";
  for (const auto& [title, button] :
       {std::pair{"Welcome back", "Left"}, std::pair{"Delete", "Left"}, std::pair{"Welcome back", "Right"}}) {
    ASSERT_TRUE(Until([&] { return t.Shown(popup) && PopupText(popup).find(title) != std::string::npos; }))
        << title;
    t.Click(popup + "/" + button);
  }
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(hubServices->Caches->PlayerCache->PublicId(), id);
  EXPECT_NE(token(), former) << "the device of the backup goes on with that";
}

TEST_F(GameTest, OperatorsChangesReachPlayersAtTheNextStart) {
  backend.reset();
  CopyContent();
  StartServices();
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto hasDrinks = [&] {
    return hubServices->Configuration->RemoteConfiguration().BoostersConfiguration.Enabled;
  };
  EXPECT_TRUE(hasDrinks());
  const auto stock = [&]() -> const metagame::ShopStock& {
    return hubServices->Caches->PlayerShopCache->Stock();
  };
  const std::string pack = stock().Consumables.begin()->first;
  const auto price = [&] { return stock().Consumables.at(pack)->BuyInfo.HardCurrency; };
  const int32_t lower = price(), higher = lower + 7;
  SaveDocument("remote_config", [&](json::Value& settings) {
    settings.Set("BoostersConfiguration", json::Object({{"Enabled", false}}));
    settings.Set("StringProgressiveDiscount",
                 json::Object({{"Enabled", true}, {"HardCurrencyByPack", json::Object({{pack, higher}})}}));
  });
  const auto former = hubServices->Caches;
  t.Step(2);
  backend->Update();
  const auto asked = hubServices->ClientQueue->RequestAsync("metagame.gemStoreHandler.getPlayerStore");
  ASSERT_TRUE(Until([&] { return asked.IsEnded(); }));
  former->PlayerShopCache->RefreshCache(asked.Get());
  EXPECT_TRUE(IsPlaying() && hubServices->Caches == former && hasDrinks());
  EXPECT_EQ(price(), lower);

  t.Click("Hub/Restart");
  ASSERT_TRUE(Until([&] { return IsPlaying() && hubServices->Caches != former; }));
  EXPECT_EQ(price(), higher);
  EXPECT_FALSE(hasDrinks());
}

TEST_F(GameTest, OperatorsChooseTheEnglishWordForStrings) {
  backend.reset();
  CopyContent();
  ChangeDocument("remote_config", [](json::Value& settings) {
    settings.Set("StringsToBoosters", json::Object({{"Enabled", true}}));
  });
  StartServices();
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(ui::Localization::GetSelectedLanguageId(), ui::kBoosterWording);
  EXPECT_EQ(ui::Localizer::Localize("card_string").Text, "Boosters");
  EXPECT_EQ(ui::Localizer::Localize("button_ok_label").Text, "OK");

  SaveDocument("remote_config", [](json::Value& settings) { settings.Remove("StringsToBoosters"); });
  t.Step(2);
  backend->Update();
  t.Click("Hub/Restart");
  t.Step();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(ui::Localization::GetSelectedLanguageId(), "en");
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
  backend->GetServices().matches.Enter(id, json::Object({{"matchId", "m1"}}));
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  ASSERT_TRUE(Until([&] { return IsPlaying() && caches->PlayerCache->SoftCurrency() == 77; }));
  EXPECT_EQ(hubServices->Caches, caches);
  EXPECT_EQ(rejoined, "m1");
  backend->GetServices().matches.End("m1");

  backend::Wallet tickets(*backend->GetServices().players.Find(id));
  tickets.Add("maxTrophies", 3000);  // the academy opens with these trophies
  tickets.Add("gacha_academy", 5);
  const auto academy =
      hubServices->ClientQueue->RequestAsync("metagame.gachaHandler.getAndPreparePlayerGacha");
  ASSERT_TRUE(Until([&] { return academy.IsEnded(); }));
  caches->EventsCache->UpdateEventOfType(metagame::MetagameEventType::Gacha, academy.Get());
  backend.reset();
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  match::MetagamePauseScope match(hubServices->MetagamePause);  // as if a match had been found just before
  t.Step(1);
  EXPECT_FALSE(t.Shown("GenericPopupView") || t.Shown("LoadingView"));
  const core::Task<json::Value> asked = hubServices->ClientQueue->RequestAsync(
      "metagame.playerHandler.changeName", json::Object({{"name", "Ann"}}));
  StartServices();
  t.Step(1);
  EXPECT_FALSE(hubServices->MetagameClient->IsConnected());

  // After the match, the game reconnects. Requests made during the match are answered before the caches are
  // filled again.
  match.SetPlaying(false);
  EXPECT_TRUE(t.Shown("LoadingView"));
  ASSERT_TRUE(Until([&] { return asked.IsEnded(); }));

  // A draw in the academy that begins while the caches are being filled counts once.
  const auto drawn =
      metagame::MetagameGachaClient({hubServices->ClientQueue, caches->EventsCache->GachaCache(),
                                     caches->PlayerTokensCache, hubServices->RewardClaimer,
                                     caches->PlayerInventoryCache})
          .RequestDrawGachaPrizesAsync(1);
  EXPECT_TRUE(t.Shown("LoadingView"));
  ASSERT_TRUE(Until([&] { return drawn.IsEnded() && IsPlaying(); }));
  EXPECT_EQ(drawn.Get().GachaPrizes.size(), 1);
  EXPECT_EQ(caches->PlayerCache->Name(), "Ann");
  const backend::Wallet wallet(*backend->GetServices().players.Find(id));
  EXPECT_EQ(caches->PlayerTokensCache->GetAmountOf("gacha_academy"), 4);
  EXPECT_EQ(caches->PlayerCache->SoftCurrency(), wallet.Balance("softCurrency"));
  EXPECT_EQ(caches->PlayerCache->HardCurrency(), wallet.Balance("hardCurrency"));

  EXPECT_EQ(bundleLoads, 1);  // newer bundles come with the next start
  t.Click("Hub/Restart");
  t.Step();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(bundleLoads, 2);
}

// Players don't notice when operators save documents. A restart of the back end activates them, but each game
// only starts over when its player isn't in a match.
TEST_F(GameTest, NewDocumentsRestartTheGameOnceThePlayerIsFree) {
  CopyContent();
  backend.reset();
  StartServices();
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto restartWith = [&](int32_t price) {
    SaveDocument("packs", [&](json::Value& packs) {
      packs.Set("nameChange", json::Object({{"freeQuantity", 1}, {"hardCurrency", price}}));
    });
    t.Step(1);
    EXPECT_TRUE(IsPlaying());
    backend.reset();
    ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
    StartServices();
    t.Step(1);
    t.Click("GenericPopupView/Button1");
  };
  const auto price = [&] { return hubServices->Configs->PacksConfig->NameChange.NameChangeCost; };
  hubServices->SocialShare->ShareFriendBattleInvite();  // a copied invitation doesn't delay restarts
  std::weak_ptr<const void> former = hubServices->Caches;
  restartWith(150);
  ASSERT_TRUE(Until([&] { return former.expired() && IsPlaying(); }));
  EXPECT_EQ(price(), 150);

  former = hubServices->Caches;
  isAway = true;
  restartWith(180);
  ASSERT_TRUE(Until([&] { return IsPlaying() && price() == 180; }));
  t.Step(5);
  EXPECT_FALSE(former.expired());
  isAway = false;
  ASSERT_TRUE(Until([&] { return former.expired() && IsPlaying(); }));
  EXPECT_EQ(price(), 180);
}

TEST_F(GameTest, ALateResultReachesThePlayerAtHome) {
  game->StartGame();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto caches = hubServices->Caches;
  const std::string id = caches->PlayerCache->PublicId();
  const auto book = [&](int32_t coins) {
    backend::Services& services = backend->GetServices();
    services.Change([&] {
      backend::Player& player = *services.players.Find(id);
      player.data.Set("balances", json::Object({{"softCurrency", coins}}));
      backend::Wallet(player).Add("trophies", 1);  // also for the champion
      services.push(id, "metagame.onLateMatchResult", json::Object());
      return true;
    });
  };
  book(77);
  EXPECT_TRUE(Until([&] { return IsPlaying() && caches->PlayerCache->SoftCurrency() == 77; }));
  EXPECT_EQ(caches->CharacterTrophyCache->GetTotalTrophies(), 1);

  const auto hearAll = [&] {  // waits until that change and all later requests have been heard
    bool hasHeard = false;
    hubServices->MetagameClient->HealthCheck([&] { hasHeard = true; }, nullptr);
    EXPECT_TRUE(Until([&] { return hasHeard; }));
    t.Step(1);
  };
  isAway = true;
  book(78);
  hearAll();
  EXPECT_EQ(caches->PlayerCache->SoftCurrency(), 77);
  isAway = false;
  EXPECT_TRUE(Until([&] { return IsPlaying() && caches->PlayerCache->SoftCurrency() == 78; }));

  const ui::Services session = hubServices;
  Answer("metagame.playerHandler.getPlayer", json::Object({{"code", "DOZ-503"}}));
  book(79);
  for (int i = 0; i < 2; ++i) hearAll();
  EXPECT_TRUE(session && IsPlaying()) << "the next login brings it";
}

}  // namespace session
