/*
 * Loads whole sessions through GameLoader against a back end that the tests start themselves, and
 * checks what the player ends up with. A test opens a Connection, builds a loader over it with
 * Loader() and steps the load to its end; a second load through the same loader stands for a
 * reconnect. Between loads the tests change the back end's player records, its answers, its
 * content or the remote configuration, then look at which caches followed. The fixture's print
 * callback records each requested route, which lets tests wait for a certain point of the load or
 * compare the order of requests.
 */
#include "session/game_loader.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "liveops/api/wheels.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "platform/api/recording_analytics.h"
#include "platform/modules/crash_reporting_sdk.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "session/startup_loading_time.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/common/basic_view_controller_factory.h"

namespace session {

struct GameLoaderTest : metagame::OnlineTest {
  GameLoaderTest() {
    // Every line the back end prints must be a JSON object with "route" and "parameters". The
    // callback is in place before the back end starts, so no request is missed.
    print = [this](const std::string& line) {
      const json::Value call = json::Parse(line);
      asked.emplace_back(call.At("route").Text(), json::Write(call.At("parameters")));
    };
    StartBackend();
  }

  // Owns one client for the length of a scope. The constructor returns only once the client is
  // connected, stepping frames itself because no test loop runs yet.
  struct Connection {
    explicit Connection(uint16_t port)
        : client(core::Make<net::MetagameClient>("127.0.0.1", port, std::make_shared<net::TarrowClient>(),
                                                 std::make_shared<foundation::SimpleJsonProcessor>(), 0)) {
      client->Connect();
      while (!client->IsConnected()) core::Frame::Step(0.01);
    }
    ~Connection() { client->Dispose(); }
    const std::shared_ptr<net::MetagameClient> client;
    // Declared after client because its initializer uses it; members are initialized in the order
    // of declaration.
    const std::shared_ptr<net::MetagameClientQueue> queue = core::Make<net::MetagameClientQueue>(client);
  };

  // The loader shares the player and settings that are set when it is built, so a test that
  // replaces player must build another loader. The lambdas read hasBackup, hasBundles, art and
  // wheels at the time of the call instead, so these may change between two loads of one loader.
  std::shared_ptr<GameLoader> Loader(const Connection& connection) {
    GameLoader::Services services;
    services.Player = player;
    services.Configuration = settings;
    services.Analytics = std::make_shared<analytics::RudaraAnalytics>();
    services.Timing = std::make_shared<foundation::NullStartupLoadingTimeAnalytics>();
    services.Wireframe = core::Make<ui::SceneWireframe>(std::make_shared<ui::BasicViewControllerFactory>(),
                                                        std::make_shared<foundation::TaskBarrierFactory>());
    services.Client = connection.client;
    // Both queues end in the same client: this wrapper is made anew for each loader, while
    // SessionQueue is shared by all loaders of a Connection.
    services.Queue = std::make_shared<net::InitilizationMetagameClient>(connection.client);
    services.SessionQueue = connection.queue;
    services.Providers = std::make_shared<metagame::MetagameProvidersCollection>(
        connection.queue, services.Configuration, nullptr, [] {});
    services.LoginClient = core::Make<metagame::MetagameLoginClient>(
        connection.client, [] { return core::Task<std::string>::Completed("http://host/bundles/1"); },
        [] { return metagame::MetagameLoginClient::InstallationFacts(); }, services.Timing);
    services.GetAgeInfo = [] {
      return core::Task<metagame::MetagameLoginClient::AgeRange>::Completed({-1, -1});
    };
    services.RecoverBackup = [this] { return core::Task<bool>::Completed(hasBackup); };
    services.FlushRequests = [](auto) { return core::Task<>::Completed(); };
    services.ApplyRemoteConfiguration = [this](const json::Value& remote) { remoteConfiguration = remote; };
    // With hasBundles the result is whatever task is in art: completed by default, or one that a
    // test keeps pending to hold the load. Without it, the task has already failed when it is
    // returned.
    services.LoadRemoteBundles = [this](const auto&) -> core::Task<> {
      if (hasBundles) return art;
      const core::CompletionSource<> failed;
      failed.Fail(core::InvalidOperation("no manifest"));
      return failed.GetTask();
    };
    services.Events = std::make_shared<platform::RecordingAnalytics>();
    services.CreateWheelModule = [this](const std::string&) { return wheels; };
    return core::Make<GameLoader>(std::move(services));
  }
  // Replaces the back end's answers, for example {"metagame.playerHandler.getPlayer": {"code": "DOZ-500"}}.
  void Answer(const json::Value& answers) {
    // The file is replaced as a whole, so each call also ends the answers set before it, and an
    // empty object brings the ordinary answers back.
    core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json",
                      json::Write(json::Object({{"answers", answers}})));
  }

  // Writes into the back end's own record, so the client learns of it only with its next load. The
  // account must exist already, since the result of Find is used unchecked. The whole "balances"
  // object is replaced, not just the coins in it.
  void SetCoins(int64_t coins) {
    backend->GetServices()
        .players.Find(player->PublicId())
        ->data.Set("balances", json::Object({{"softCurrency", coins}}));
  }

  std::shared_ptr<metagame::Player> player = std::make_shared<metagame::Player>("test", "", "");
  std::vector<std::pair<std::string, std::string>> asked;  // requested routes with their parameters
  const std::shared_ptr<configuration::IRuntimeConfiguration> settings =
      configuration::ShippedConfiguration(core::Folders::Content());
  json::Value remoteConfiguration;
  bool hasBundles = true, hasBackup = false;
  core::Task<> art = core::Task<>::Completed();
  std::shared_ptr<liveops::IWheelModule> wheels = std::make_shared<liveops::NullWheelModule>();
};

TEST_F(GameLoaderTest, PlayersComeBackToWhatTheyHave) {
  {
    // The inner scope disposes of the first connection before the second opens, so the second load
    // has only the player object and the back end to go by.
    const Connection first(backend->Port());
    const auto session = Wait(Loader(first)->Load({}));
    EXPECT_EQ(session.Caches->PlayerCache->SoftCurrency(), 1000);
    EXPECT_GT(remoteConfiguration.Size(), 0u);
    EXPECT_TRUE(session.RunningMatch.IsNull());
    EXPECT_GT(session.Caches->PlayerInventoryCache->Inventory().size(), 5u);
    EXPECT_FALSE(session.Caches->QuestsCache->ActiveQuests().empty());
    EXPECT_TRUE(session.Caches->SeasonCache->CurrentSeason());
  }
  // SetCoins finds the record by the public id, so the test cannot go on without an account.
  ASSERT_TRUE(player->HasServerAccount());
  SetCoins(77);

  // The remote configuration is taken as a copy, changed and handed back; changing the copy alone
  // has no effect on settings.
  auto remote = settings->RemoteConfiguration();
  remote.CoinsPiggyBank.Enabled = true;
  settings->UpdateRemoteConfiguration(std::move(remote));
  const Connection again(backend->Port());
  const auto loader = Loader(again);
  const auto session = Wait(loader->Load({}));
  EXPECT_EQ(session.Caches->PlayerCache->SoftCurrency(), 77);
  const auto events = std::make_shared<platform::RecordingAnalytics>();
  // This object took no part in the load, so the task times it reports must have been kept outside
  // the analytics object that the loader was given.
  std::make_shared<analytics::RudaraAnalytics>(
      analytics::AnalyticsServices{.Module = events, .Configuration = settings})
      ->LoadingFinished(false, {});
  // A recorded event is text with its JSON after the first space. The task times are JSON again
  // inside a string of that JSON, hence the two calls of Parse.
  const std::string& loaded = events->Events.at(0);
  const json::Value times =
      json::Parse(json::Parse(loaded.substr(loaded.find(' ')))["loading_tasks_ms"].Text());
  ASSERT_TRUE(times.Contains("load_event_list_Gacha")) << loaded;
  // The combined entry has to cover both steps, less 2 ms of tolerance: with 30 ms for the list
  // and 12 ms for Gacha, anything from 40 ms up passes.
  EXPECT_GE(times["load_event_list_Gacha"].Real(),
            times["load_event_list"].Real() + times["Gacha"].Real() - 2);

  EXPECT_FALSE(session.Caches->EventsCache->AllOnGoing().empty());
  EXPECT_TRUE(
      session.Caches->EventsCache->EventsList()->EventDataMap.contains(metagame::MetagameEventType::Gacha));

  const auto caches = session.Caches;  // after a lost connection, the same caches are filled again
  SetCoins(78);
  backend->GetServices()
      .players.Find(player->PublicId())
      ->data.Set("coinsPiggyBank", json::Object({{"softCurrency", 2340}, {"timesBought", 0}}));
  // The clock comes from the session of the earlier load. It must follow the back end's jump of
  // one day although the session returned by the later load is not used for it.
  const int64_t before = session.Clock->Now();
  backend->GetServices().clock.Move(86400);  // the same happens if the player changes the device's clock
  EXPECT_EQ(Wait(loader->Load({})).Caches, caches);
  EXPECT_EQ(caches->PlayerCache->SoftCurrency(), 78);
  EXPECT_EQ(caches->CoinsPiggyBankCache->Value()->SoftCurrency, 2340);
  EXPECT_GE(session.Clock->Now(), before + 86400) << "screens have this clock";
}

TEST_F(GameLoaderTest, TheBlitzIsListedWithoutOtherEvents) {
  configuration::RemoteConfiguration remote = settings->RemoteConfiguration();
  // The pointers lead into the local copy, so the loop must run before the copy is moved into
  // settings.
  for (bool* const other :
       {&remote.EnableTournaments, &remote.EnableBullseye, &remote.GachaConfiguration.Enabled,
        &remote.PopABarrelConfiguration.PopABarrelEnabled, &remote.FreeKickConfiguration.Enabled,
        &remote.BossModeConfiguration.Enabled})
    *other = false;
  remote.BlitzConfiguration.Enabled = true;
  settings->UpdateRemoteConfiguration(std::move(remote));
  const Connection connection(backend->Port());
  Wait(Loader(connection)->Load({}));  // makes the account
  EXPECT_TRUE(Wait(Loader(connection)->Load({})).Caches->EventsCache->EventsList());
}

// Loads twice through one loader, and the second result must report the recovery just as the first
// did.
TEST_F(GameLoaderTest, ARestoredAccountIsStillKnownAsOneAfterALostConnection) {
  hasBackup = true;
  const Connection connection(backend->Port());
  const auto loader = Loader(connection);
  for (int connections = 2; connections > 0; --connections)
    EXPECT_TRUE(Wait(loader->Load({})).ExecutedRecoverAccount);
}

TEST_F(GameLoaderTest, WhatOperatorsChangeHoldsAfterTheNextConnection) {
  // The fixture's constructor has already started a back end. It is dropped so that the new one
  // starts after CopyContent, and the documents can then be changed while it runs.
  backend.reset();
  CopyContent();
  StartBackend();
  const Connection connection(backend->Port());
  const auto loader = Loader(connection);
  const auto session = Wait(loader->Load({}));
  const auto& moves = *session.Configs->SignatureMovesConfig;
  // Stays a reference on purpose: the last check reads through it after two more loads, so the old
  // configuration object must survive being replaced.
  const metagame::SignatureMoveConfig& shown = moves.SignatureMoveCollection().begin()->second;
  // Id and price are copied out now. Compared with a reference into the same object, the last
  // check could not fail.
  const std::string id = shown.Id;
  const std::vector<int32_t> price = shown.RequiredShards;

  ChangeDocument("signature_moves", [&](json::Value& document) {
    // Takes copies from the outside in, then writes them back from the inside out; leaving out one
    // Set would lose the change. Prices of 10 and 20 shards become 11 and 21, so every level
    // differs from what was shown.
    json::Value move = document[id], metagame = move["metagame"], upgrades = json::Array();
    for (const int32_t shards : price) upgrades.Add(json::Object({{"requiredShards", shards + 1}}));
    metagame.Set("upgrades", upgrades);
    move.Set("metagame", metagame);
    document.Set(id, move);
  });
  ChangeDocument("tours", [](json::Value& document) {
    // The new array is built from a copy of the former list, with each tour copied, changed and
    // added in its old order.
    const json::Value former = document["tours"];
    json::Value tours = json::Array();
    for (json::Value tour : former.Items()) {
      tour.Set("registrationFee", json::Object({{"value", 51}}));
      tours.Add(tour);
    }
    document.Set("tours", tours);
  });
  // Two loads, so that the old object must outlive more than one replacement.
  for (int connections = 2; connections > 0; --connections) Wait(loader->Load({}));
  EXPECT_EQ(moves.GetSignatureMoveConfig(id).RequiredShards.front(), price.front() + 1);
  EXPECT_EQ(session.Caches->PlayerCache->HighestUnlockedTour().EntryFee, 51);
  EXPECT_EQ(shown.RequiredShards, price) << "a screen may still point to it";
}

// The season in the player's record carries three tickets as prizes, and two loads follow. A
// player with 2 tickets must have 5 after both; 8 after the second would mean the prizes were
// added again.
TEST_F(GameLoaderTest, PrizesOfTheLastSeasonCountOnce) {
  const Connection connection(backend->Port());
  const auto loader = Loader(connection);
  const auto caches = Wait(loader->Load({})).Caches;
  // Reads through the caches on each call, which works because later loads fill these same
  // objects.
  const auto tickets = [&] { return caches->PlayerTokensCache->GetAmountOf("gacha_academy"); };
  const int32_t before = tickets();
  json::Value& data = backend->GetServices().players.Find(player->PublicId())->data;
  json::Value season = data["grandTour"];
  season.Set("prizes", json::Parse(R"([{"id": "gacha_academy", "quantity": 3}])"));
  data.Set("grandTour", season);

  for (const char* when : {"with the prizes", "before the player has seen them"}) {
    Wait(loader->Load({}));
    EXPECT_EQ(tickets(), before + 3) << when;
  }
}

// Friends may challenge the player from the login on, and until everything is loaded, only the player's data
// tells of it.
TEST_F(GameLoaderTest, WhatHappensWhileArtIsDownloadedIsInThePlayersData) {
  // Holds the load at the art: it cannot finish before Complete is called below.
  const core::CompletionSource<> downloaded;
  art = downloaded.GetTask();
  const Connection connection(backend->Port());
  const auto loader = Loader(connection);
  const auto load = loader->Load({});
  // A request to this handler shows that the load has come far enough; the loop below then lets
  // its answers arrive.
  ASSERT_TRUE(Until([&] {
    return std::ranges::any_of(
        asked, [](const auto& request) { return request.first.starts_with("metagame.trophyRoadHandler"); });
  }));
  for (int i = 0; i < 2; ++i) {  // waits for the answer, and for what the loader would ask next
    bool hasHeard = false;
    connection.client->HealthCheck([&] { hasHeard = true; }, nullptr);
    ASSERT_TRUE(Until([&] { return hasHeard; }));
  }
  // The coins change after the requests have been answered and before the art is there. The cache
  // can show 77 only if the player's data is fetched once more after the download.
  SetCoins(77);
  downloaded.Complete();
  EXPECT_EQ(Wait(load).Caches->PlayerCache->SoftCurrency(), 77);
}

// Changes two things on the back end and lets one unrelated request fail. Reload must then return
// false and leave the coins at 1000, even though the player's own data could be had; the next
// Reload brings both changes at once.
TEST_F(GameLoaderTest, ALateResultChangesEverythingOrNothing) {
  auto remote = settings->RemoteConfiguration();
  remote.CoinsPiggyBank.Enabled = true;
  settings->UpdateRemoteConfiguration(std::move(remote));
  const Connection connection(backend->Port());
  const auto loader = Loader(connection);
  const auto caches = Wait(loader->Load({})).Caches;
  SetCoins(77);
  backend->GetServices()
      .players.Find(player->PublicId())
      ->data.Set("coinsPiggyBank", json::Object({{"softCurrency", 2340}, {"timesBought", 0}}));
  const logging::Capture log;
  Answer(json::Object({{"metagame.seasonHandler.getSeasons", json::Object({{"code", "DOZ-503"}})}}));
  EXPECT_FALSE(Wait(loader->Reload()));
  EXPECT_EQ(caches->PlayerCache->SoftCurrency(), 1000);
  Answer(json::Object());
  EXPECT_TRUE(Wait(loader->Reload()));
  EXPECT_EQ(caches->PlayerCache->SoftCurrency(), 77);
  EXPECT_EQ(caches->CoinsPiggyBankCache->Value()->SoftCurrency, 2340);
}

// The player hides the game while it loads. Its next connection loads everything again.
TEST_F(GameLoaderTest, ALoadWhoseConnectionClosesEndsWithoutAnError) {
  // Closes the connection at two points: while the account is being made, and at a request late in
  // the load.
  for (const char* last :
       {"metagame.playerHandler.create", "metagame.trophyRoadHandler.getPlayerProgression"}) {
    // A new player makes the loader ask for an account again in the second round, and clearing the
    // list keeps the first round's requests from ending the wait too early.
    player = std::make_shared<metagame::Player>("test", "", "");
    asked.clear();
    const logging::Capture log;
    const Connection connection(backend->Port());
    const auto loader = Loader(connection);
    const auto load = loader->Load({});
    ASSERT_TRUE(Until([&] {
      return std::ranges::count(asked, last, &std::pair<std::string, std::string>::first) > 0;
    })) << last;
    connection.client->ForceDisconnect();
    // Waits for IsEnded instead of using Wait, because the load is meant to end as cancelled and
    // the test wants to look at that state.
    ASSERT_TRUE(Until([&] { return load.IsEnded(); })) << last;
    EXPECT_TRUE(load.IsCancelled()) << last;
    EXPECT_FALSE(log.Contains("NOT-CONNECTED")) << last;
  }
}

TEST_F(GameLoaderTest, TheWorstErrorDecidesWhatThePlayerIsTold) {
  // Hides the fixture's player, which is why the loop below writes this->player.
  constexpr const char* player = "metagame.playerHandler.getPlayer";
  constexpr const char* shop = "metagame.gemStoreHandler.getPlayerStore";
  const auto code = [](const char* code) { return json::Object({{"code", code}}); };
  // The pairs of errors set the ranking: maintenance outweighs a server error, and missing bundles
  // outweigh maintenance. The other cases fail in one place and show which reason each code leads
  // to.
  const struct {
    json::Value answers;
    bool hasBundles;
    LoadError reason;
  } cases[] = {
      {json::Object({{player, code("DOZ-500")}}), true, LoadError::Server},
      {json::Object({{player, code("DOZ-500")}, {shop, code("DOZ-503")}}), true, LoadError::Maintenance},
      {json::Object({{shop, code("DOZ-503")}}), false, LoadError::Bundles},
      {json::Object({{player, code("DOZ-205")}}), true, LoadError::Resync},
      {json::Object({{"metagame.metagameHandler.get", code("DOZ-500")}}), true, LoadError::Server},
      {json::Object({{"metagame.playerHandler.create", code("DOZ-426")}}), true, LoadError::UpgradeRequired},
  };
  for (const auto& [answers, bundles, reason] : cases) {
    // Each case starts with a new player, so that the create request is made and can be given its
    // error.
    this->player = std::make_shared<metagame::Player>("test", "", "");
    hasBundles = bundles;
    Answer(answers);
    const logging::Capture log;
    const Connection connection(backend->Port());
    const auto loader = Loader(connection);
    const auto load = loader->Load({});
    ASSERT_TRUE(Until([&] { return load.IsEnded(); })) << json::Write(answers);
    try {
      // Get must throw here; returning normally is the failure. An exception of another type is
      // not caught and fails the test as well.
      load.Get();
      ADD_FAILURE() << json::Write(answers);
    } catch (const LoadFailed& failure) {
      EXPECT_EQ(failure.Reason, reason) << json::Write(answers);
    }
  }
}

TEST_F(GameLoaderTest, TheLoadEndsWhateverTheBackEndAnswers) {
  // Loads once with a connection and loader of its own and tells whether the load did not fail.
  // That it ends at all is checked here, for every answer tried below.
  const auto load = [&] {
    const Connection connection(backend->Port());
    const auto loader = Loader(connection);
    const auto session = loader->Load({});
    EXPECT_TRUE(Until([&] { return session.IsEnded(); }));
    return !session.HasFailed();
  };
  EXPECT_TRUE(load());
  // The first load makes the account. Its requests are thrown away so that the list holds just
  // what a returning player's load asks.
  asked.clear();
  EXPECT_TRUE(load());
  // Moves the list out, since the loads below append to asked while this one is being walked.
  const auto all = std::exchange(asked, {});
  // Looks for the second route from the first occurrence of the first one onward. If the first was
  // never requested, the search starts at the end and the result is false.
  const auto isBefore = [&](const char* first, const char* then) {
    const auto found = std::ranges::find(all, first, &std::pair<std::string, std::string>::first);
    return std::any_of(found, all.end(), [&](const auto& request) { return request.first == then; });
  };
  EXPECT_TRUE(
      isBefore("metagame.towerOfFortuneHandler.getPlayerTowerOfFortune", "metagame.playerHandler.getPlayer"))
      << "the tower may still change what the player has";
  // Compares route and parameters together, so one route may appear twice as long as its
  // parameters differ.
  EXPECT_EQ(std::set(all.begin(), all.end()).size(), all.size()) << "nothing is asked twice";

  const logging::Capture log;
  // Each route is spoiled alone, in two ways: an error without a payload, then a success whose
  // payload is an empty object.
  for (const auto& [route, parameters] : all)
    for (const json::Value& payload : {json::Value(), json::Object()}) {
      const char* code = payload.IsNull() ? "DOZ-500" : "DOZ-200";
      Answer(json::Object({{route, json::Object({{"code", code}, {"payload", payload}})}}));
      const bool isLoaded = load();
      // For the empty object it is enough that the load ended; whether it succeeded is left open.
      if (!payload.IsNull()) continue;
      constexpr std::array notNeeded{"stringTrade", "rollingOffer", "playerTokens", "coinsPiggyBank",
                                     "checkVersion"};
      // Checks both directions: the load must survive an error on a route that contains one of
      // these names, and must fail on an error of any other route.
      EXPECT_EQ(isLoaded, std::ranges::any_of(
                              notNeeded, [&](const char* name) { return route.find(name) != route.npos; }))
          << route;
    }
}

TEST_F(GameLoaderTest, AnAccountThatTheBackEndDoesNotKnowIsNotReplaced) {
  // Has a token and an id that the back end never gave out. The load must fail and leave the id
  // alone, where making a new account would have changed it.
  player = std::make_shared<metagame::Player>("test", "a token", "an id");
  const logging::Capture log;
  const Connection connection(backend->Port());
  const auto loader = Loader(connection);
  const auto load = loader->Load({});
  ASSERT_TRUE(Until([&] { return load.IsEnded(); }));
  EXPECT_THROW(load.Get(), LoadFailed);
  EXPECT_EQ(player->PublicId(), "an id");
}

// Initialization ends when the test completes it, or never.
struct TestWheels final : liveops::NullWheelModule {
  // Noting the id also tells the test that the call has happened. The task belongs to a member, so
  // a test may settle it before or after this call.
  core::Task<bool> Initialize(const liveops::LiveopsOptions& options, core::CancelToken token) override {
    playerId = options.PlayerId;
    // Passes the loader's cancellation on to the task; a task that nobody completes would
    // otherwise stay pending after the load is cancelled.
    started.CancelWith(token);
    return started.GetTask();
  }

  const core::CompletionSource<bool> started;
  std::string playerId;
};

TEST_F(GameLoaderTest, LiveOperationsKeepNobodyFromTheGame) {
  const auto reports = core::Folders::Data() / "crashes.txt";
  // Reports go to a file because the time-out shows there and not in the result of the load.
  platform::FirebaseWrapper::Use({platform::MakeCrashReportFile(reports), nullptr, nullptr, nullptr});
  Wait(platform::FirebaseWrapper::InitializeFirebase().Ended());
  // Empties the file after reading, so each call answers only for what was reported since the last
  // one. A file that does not exist yet counts as empty.
  const auto hasTimedOut = [&] {
    const std::string text = core::ReadFile(reports).value_or("");
    core::ReplaceFile(reports, "");
    return text.find("LiveOpsSDK Initialization Time Out") != text.npos;
  };
  // Puts a fresh, still pending module into wheels, where the loader's next call of
  // CreateWheelModule finds it.
  const auto prepare = [&](float timeout) {
    auto remote = settings->RemoteConfiguration();
    remote.LiveopsSDKConfiguration = {
        .SDKEnabled = true, .InitializationTimeout = timeout, .WheelConfiguration = {.Enabled = true}};
    settings->UpdateRemoteConfiguration(std::move(remote));
    const auto module = std::make_shared<TestWheels>();
    wheels = module;
    return module;
  };
  const Connection connection(backend->Port());
  const logging::Capture log;

  // Four ways for initialization to go, and every one must let the load succeed; only the first
  // gives the player wheels, and only the last is reported as a time-out.
  const struct {
    const char* name;
    void (*start)(const core::CompletionSource<bool>&);
    bool hasWheels, hasTimedOut;
  } cases[] = {
      {"at once", [](auto& started) { started.Complete(true); }, true, false},
      {"unusable", [](auto& started) { started.Complete(false); }, false, false},
      {"broken", [](auto& started) { started.Fail(core::InvalidOperation("broken")); }, false, false},
      {"too slow", [](auto&) {}, false, true},
  };
  for (const auto& expected : cases) {
    // With a time-out of 0, a module that has already finished must still be accepted, and one
    // that is pending is given up at once.
    const auto module = prepare(0);
    expected.start(module->started);
    const auto loader = Loader(connection);
    const auto session = Wait(loader->Load({}));
    EXPECT_EQ(module->playerId, player->PublicId()) << expected.name;
    EXPECT_EQ(session.Caches->WheelCache->WheelModule() == module, expected.hasWheels) << expected.name;
    EXPECT_EQ(session.Caches->WheelCache->IsWheelStateSynced(), expected.hasWheels) << expected.name;
    EXPECT_EQ(hasTimedOut(), expected.hasTimedOut) << expected.name;
    if (!expected.hasWheels) continue;
    // The second load finds another module on offer but must keep the first. A time-out reported
    // during it would stay in the file and fail the check of the next case.
    prepare(0);
    Wait(loader->Load({}));
    EXPECT_EQ(session.Caches->WheelCache->WheelModule(), module) << "a wheel may be open";
  }

  // A long time-out leaves the load waiting for the module, so that the cancellation is what ends
  // it.
  const auto module = prepare(1000);
  core::CancelSource connectionLost;
  const auto loader = Loader(connection);
  const auto load = loader->Load(connectionLost.Token());
  // The id is set inside Initialize, so from here on the load has reached the module.
  ASSERT_TRUE(Until([&] { return !module->playerId.empty(); }));
  connectionLost.Cancel();
  ASSERT_TRUE(Until([&] { return load.IsEnded(); }));
  EXPECT_TRUE(load.IsCancelled());
  // Losing the connection must not be reported as a module that was too slow.
  EXPECT_FALSE(hasTimedOut());
}

}  // namespace session
