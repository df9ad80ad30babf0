#include "ui/screens/match/online_match.h"

#include "app/client/client_bundles.h"
#include "app/client/client_matches.h"
#include "app/client/client_test.h"
#include "app/client/hub_matches.h"
#include "app/server/server_delegate.h"
#include "backend/backend.h"
#include "backend/services.h"
#include "cluster/brokers.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/ui/driver.h"
#include "match/assembly/local/local_match.h"
#include "match/model/contexts.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "presentation/assembly/match_art.h"
#include "session/app_delegate.h"
#include "session/game_initializer.h"
#include "session/sample_session.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"

extern "C" size_t __sanitizer_get_current_allocated_bytes();

namespace app {
namespace {

// The whole game with its services and a match server, all in this process, where time passes as fast as it can.
class OnlineMatchTest : public ClientTest {
 protected:
  OnlineMatchTest() {
    ui::art::ProvideIcons();
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    const auto data = core::Folders::Data();
    brokers.emplace(data / "brokers");
    backend::Options options;
    options.data = data / "backend";
    options.content = core::Folders::Content() / "metagame";
    options.discovery = brokers->Discovery();
    options.nats = brokers->Nats();
    options.storageAccessKey = options.storageSecretKey = "key";
    backEnd.emplace(options);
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
    defines.AWSS3AccessKey = defines.AWSS3SecretKey = "key";
    matchServer = core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Cluster);

    const auto root = session::CreateSampleRoot();
    root->MatchFactory =
        std::shared_ptr<const match::MatchFactory>(std::shared_ptr<void>(), &ClientMatches());
    root->MatchArt = core::Make<presentation::MatchArt>(root->AssetBundleLibrary, MatchContent().Tours);
    root->CreateMainHub = [this](const ui::Services& services) {
      this->services = services;
      matches = core::Make<HubMatches>(services, true);
      hub = ui::CreateMainHubViewController(services, matches, services->MatchArt);
      hub->Context()->Popups->Popups = {};
      return hub;
    };
    game = core::Make<session::AppDelegate>(root);
    game->StartGame();
  }
  ~OnlineMatchTest() override {
    hub = nullptr;
    matches = nullptr;
    game = nullptr;
    matchServer->End();
    if (HasFailure())
      for (const std::string& line : log.Lines()) std::cout << line << std::endl;
  }

  bool Until(const std::function<bool()>& holds, int seconds = 20) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    while (!holds()) {
      if (std::chrono::steady_clock::now() > end) return false;
      backEnd->GetServices().clock.Move(1);  // nobody else comes, so a bot does
      backEnd->Update();
      core::Frame::Step(0.05);
      std::this_thread::sleep_for(std::chrono::microseconds(200));  // what a packet takes
    }
    return true;
  }
  bool IsHome() const { return hub && t.Shown("content/Play") && !t.Shown("LoadingView"); }
  void Enter() {
    t.Step(2);  // until the button is there
    t.Click("content/Play");
    ASSERT_TRUE(
        Until([&] { return matches->Match() && t.Shown("GameplayScoresView") && !t.Shown("LoadingView"); }));
  }
  void GiveUp() {
    t.Press(input::Key::Back);
    ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
    t.Click("GenericPopupView/Button2");
    ASSERT_TRUE(Until([&] { return t.Shown("ResultView"); }));
    t.Step(1);
  }
  const metagame::PlayerProfile& Player() const { return services->Caches->PlayerCache->Profile(); }

  const logging::Capture log;
  std::optional<cluster::Brokers> brokers;
  std::optional<backend::Backend> backEnd;
  std::shared_ptr<ServerDelegate> matchServer;
  std::shared_ptr<session::AppDelegate> game;
  ui::Services services;
  std::shared_ptr<HubMatches> matches;
  std::shared_ptr<ui::MainHubViewController> hub;
  ui::Driver t;
};

TEST_F(OnlineMatchTest, ThirtyInARowLeaveNothingBehind) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  size_t settled = 0;
  for (int round = 0; round < 30; ++round) {
    SCOPED_TRACE(round);
    Enter();
    const core::Ref<ui::OnlineMatch> match(matches->Match().get());
    GiveUp();
    t.Click("ResultView/Leave");
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    ASSERT_FALSE(match);
    if (round == 2) settled = __sanitizer_get_current_allocated_bytes();
  }
  EXPECT_LT(double(__sanitizer_get_current_allocated_bytes()), double(settled) * 1.02);
}

}  // namespace
}  // namespace app
