#include <gtest/gtest.h>

#include <mutex>

#include "analytics/rudara_analytics.h"
#include "app/client/client_test.h"
#include "app/client/guided_match.h"
#include "app/client/hub_matches.h"
#include "backend/backend.h"
#include "engine/core/environment.h"
#include "engine/core/log.h"
#include "engine/ui/driver.h"
#include "foundation/modules/gdpr_helper.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/player/tutorials.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "platform/modules/backup_prefs.h"
#include "session/app_delegate.h"
#include "session/game_initializer.h"
#include "session/sample_session.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/tutorial/guided_finger.h"

namespace app {
namespace {

// Plays the whole game with a new account, from the first swipe to choosing a name. At home the test follows
// the guide's hand.
struct FirstMinutesTest : ClientTest {
  using Steps = std::vector<std::string>;

  FirstMinutesTest() {
    ui::art::ProvideIcons();
    platform::BackupPrefs::Use(nullptr);
    if (foundation::GDPRHelper::ShouldAskForConsent()) foundation::GDPRHelper::GrantConsent();
    backEnd.emplace(backend::Options{.data = core::Folders::Data() / "backend",
                                     .content = core::Folders::Content() / "metagame",
                                     .print = [this](const std::string& line) { Hear(json::Parse(line)); }});
    for (const auto& [service, port] :
         {std::pair{"metagame", backEnd->Port()}, std::pair{"objectStorage", backEnd->ObjectStoragePort()},
          std::pair{"country", backEnd->CountryPort()}})
      core::Environment::Set(service, {"127.0.0.1", port});
    // Some requests go to subdomains.
    core::Environment::Set("platform", {"platform.localhost", backEnd->PlatformPort()});
    Start();
  }
  ~FirstMinutesTest() override {
    game = nullptr;
    if (HasFailure())
      for (const std::string& line : log.Lines()) std::cout << line << std::endl;
  }

  // Starts the game, or restarts it as if its process had been killed.
  void Start() {
    game = nullptr;
    t.Step();  // until the old game's screens are gone
    const auto root = session::CreateSampleRoot();
    ProvideMatches(*root, /*playsItself=*/true);
    ProvideLessons(*root, /*playsItself=*/true);
    game = core::Make<session::AppDelegate>(root);
    game->StartGame();
  }

  // Called on the back end's thread.
  void Hear(const json::Value& call) {
    if (call["route"] != json::Value("metagame.playerHandler.finishTutorialStep")) return;
    const std::scoped_lock lock(_mutex);
    _steps.push_back(call["parameters"]["id"].Text() + " " + json::Write(call["parameters"]["step"]));
  }
  Steps Sent() {
    const std::scoped_lock lock(_mutex);
    return _steps;
  }

  void Act() {
    const auto& services = game->Session()->Services();
    if (t.Shown("EndMatchView/Continue")) {
      t.Step(5);
      if (t.Shown("EndMatchView/Continue")) t.Click("EndMatchView/Continue");
    } else if (t.Shown("MainHubView") && !services->Matches->IsAway()) {
      ui::FollowGuide(t);
      t.Step(0.5);
    }
  }
  void Until(const std::function<bool()>& holds) {
    constexpr double enough = 3600;
    t.Until(
        [&] {
          Act();
          return holds();
        },
        enough);
  }
  void ExpectWhatOthersHave() const {
    const metagame::MetagameCacheCollection& has = *game->Session()->Services()->Caches;
    EXPECT_EQ(has.PlayerCache->Name(), "Newbie");
    EXPECT_EQ(has.PlayerCache->SoftCurrency(), 1600);
    EXPECT_EQ(has.PlayerCache->Trophies(), 10);
    const auto* racket =
        has.PlayerInventoryCache->GetPlayerItemInfo(metagame::TutorialExtensions::TUTORIAL_RACKET);
    ASSERT_TRUE(racket);
    EXPECT_EQ(racket->Level, 1);
    EXPECT_EQ(racket->CopiesOwned, 2);
    EXPECT_FALSE(has.BagCache->MatchBags().front().IsEmpty);
  }

  const Steps all{"v2_gameplay_startup_tutorial 1", "v2_gameplay_startup_tutorial 2",
                  "v2_gameplay_startup_tutorial 3", "v2_metagame_upgrade_tutorial 1",
                  "v2_metagame_upgrade_tutorial 2", "v2_gameplay_match_tutorial 1",
                  "v2_metagame_wrapup_tutorial 1",  "v2_metagame_wrapup_tutorial 2"};
  const logging::Capture log;
  std::optional<backend::Backend> backEnd;
  std::shared_ptr<session::AppDelegate> game;
  ui::Driver t;

 private:
  std::mutex _mutex;
  Steps _steps;
};

TEST_F(FirstMinutesTest, LeadFromTheFirstSwipeHome) {
  std::multiset<std::string> reported;
  const core::Connection listening =
      analytics::RudaraAnalytics::OnEventSubmit.Add([&](const analytics::EventInfo& event) {
        std::string stage;
        for (const char* key : {"Stage", "TutorialStage", "SingleSession"})
          if (const json::Value* told = event.Parameters.Find(key)) stage = json::Write(*told);
        reported.insert(event.Name + stage);
      });
  Until([&] { return reported.contains("TutorialHitBall8"); });
  for (const bool isAway : {true, false}) game->Session()->Services()->Wireframe->OnApplicationPause(isAway);
  Until([&] { return Sent().size() >= all.size(); });
  EXPECT_EQ(Sent(), all);
  for (const char* once :
       {"OnboardingV2_Metagame_BagStartOpen", "TutorialOpenBag", "TutorialUpgradeRacket",
        "TutorialEquippedCard", "TutorialCompleted", "TutorialCompletedtrue",
        "OnboardingV2_Gameplay_CoachMovementPopup", "OnboardingV2_Gameplay_MovementTutorialStart"})
    EXPECT_EQ(reported.count(once), 1u) << once;
  for (const char* never : {"BuyUpgrade", "UpgradeCard", "HitBall", "TrainingCampInterrupted"})
    EXPECT_EQ(reported.count(never), 0u) << never;
  EXPECT_GE(reported.count("TutorialHitBall8"), 10u);
  EXPECT_EQ(reported.count("OnboardingPerformance8"), 3u);
  Start();
  t.Until([&] { return t.Shown("content/Play") && !t.Shown("LoadingView"); });
  ExpectWhatOthersHave();
  t.Step(5);
  EXPECT_FALSE(t.Shown("TutorialOverlayView/Hand") || t.Shown("CoachOverlayView"));
  EXPECT_EQ(Sent(), all);
}

TEST_F(FirstMinutesTest, GoOnWhereTheyBrokeOff) {
  for (size_t known = 0; known < all.size(); known = Sent().size()) {
    Until([&] { return Sent().size() > known; });
    Start();
  }
  EXPECT_EQ(Sent(), all);
  t.Until([&] { return t.Shown("content/Play") && !t.Shown("LoadingView"); });
  ExpectWhatOthersHave();
}

}  // namespace
}  // namespace app
