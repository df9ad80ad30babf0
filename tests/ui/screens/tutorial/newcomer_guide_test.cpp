/*
 * Takes a new player through the onboarding in the hub and checks where the guide's hand and coach
 * lead: bag, racket, first match, name. The fixture starts with the three startup steps finished,
 * and WinFirstMatch skips ahead for tests of the last part. Touch presses a named widget once the
 * hand is there, while FollowUntil leaves the choice to FollowGuide until a condition holds.
 * Outcomes are read from the client's caches and, through Stored, from the backend, so that both
 * have to agree.
 */
#include <gtest/gtest.h>

#include "../mainhub/hub_test.h"
#include "../mainhub/menu_links.h"
#include "engine/core/dispatch_queue.h"
#include "foundation/client/game_monitor.h"
#include "guided_finger.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/mainhub/popups/notice_popups.h"

namespace ui {
namespace {

using metagame::Tutorials;

// The player has just finished the lessons with the coach.
struct NewcomerGuideTest : HubTest {
  NewcomerGuideTest() : HubTest("new_player") {
    for (const int32_t chapter : {0, 1, 2}) Learn(Tutorials::V2GameplayStartupTutorial, chapter);
  }
  // Runs the task to its end before it returns, so that the next step or the hub starts from a
  // finished one.
  void Learn(Tutorials tutorial, int32_t step) {
    const core::Task<> told = CreateTutorialClient(services)->FinishTutorialStep(tutorial, step);
    core::RunUntilEnded(told);
  }
  // No match is played here. The steps that surround one are reported in the order in which a
  // player would finish them: the bag first, by a call of its own, then the upgrade, then the
  // match.
  void WinFirstMatch() {
    const auto opened = CreateTutorialClient(services)->FinishTutorialOpenBagStep(
        Tutorials::V2MetagameUpgradeTutorial, /*forceOpen=*/true, 0);
    core::RunUntilEnded(opened);
    Learn(Tutorials::V2MetagameUpgradeTutorial, 1);
    Learn(Tutorials::V2GameplayMatchTutorial, 0);
  }
  // A hand must show up before the click, so a step without guidance fails here. The pause
  // afterwards lets the click take effect before a following Touch looks for the hand again.
  void Touch(std::string_view widget) {  // waits until nothing else can be touched
    t.Until([&] { return t.Shown("TutorialOverlayView/Hand"); }, 5);
    t.Step(0.2);
    t.Click(widget);
    t.Step(0.5);
  }
  // The condition is checked only after FollowGuide has acted and half a second has passed. A
  // condition that holds from the start therefore still costs one action of the guide.
  void FollowUntil(const std::function<bool()>& holds) {
    t.Until(
        [&] {
          FollowGuide(t);
          t.Step(0.5);
          return holds();
        },
        240);
  }
  // Asks the backend for the player instead of reading the caches, which shows whether a change
  // has arrived there. The part is returned by value, as the answer ends with this call.
  json::Value Stored(const char* part) {
    const auto answer =
        services->ClientQueue->RequestAsync("metagame.playerHandler.getPlayer", json::Object());
    return core::RunUntilEnded(answer)["player"][part];
  }

  // The order of these two matters, since tutorials is initialised through caches. Both only refer
  // to what services holds, so a test sees each change at once.
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  metagame::PlayerTutorialCache& tutorials = *caches.TutorialCache;
};

// Notes the names of the started measurements in order. The space after each name closes it: "Home
// " can't be mistaken for the beginning of "HomeTutorial ".
struct Sources final : foundation::IGameMonitor {
  void Start(std::string source) override { all += source + " "; }
  void Stop() override {}
  void Complete() override {}
  float LastMeasure() const override { return 0; }
  std::string all;
};

TEST_F(NewcomerGuideTest, LeadsFromTheBagOverTheRacketToTheFirstMatch) {
  const auto measured = std::make_shared<Sources>();
  // Has to be in place before Show, or the first measurement would be missed.
  services->FpsMonitor = measured;
  const int64_t coins = caches.PlayerCache->SoftCurrency();
  Show();
  t.Until([&] { return t.Shown("TutorialOverlayView/Hand"); });
  const auto ringHeight = [&] { return t.Find("TutorialOverlayView/Highlight").WorldRect().height; };
  // The height is taken once and then compared exactly over 30 frames, so the ring may not grow or
  // shrink along with what it surrounds.
  const float height = ringHeight();
  for (int frame = 0; frame < 30; ++frame) {  // the bag's badge springs open meanwhile
    t.Step();
    EXPECT_EQ(ringHeight(), height) << frame;
  }
  EXPECT_THROW(t.Click("Play/Play"), core::Error) << "only the bag can be touched";
  // A screen that the guide didn't open now covers the hub. Touch waits for the hand there too, so
  // the guide must show the way back before it can go on with the bag.
  hub->PresentViewController(core::Make<ScreenViewController<ScreenView>>(ScreenView::Create("Elsewhere")));
  t.Step(0.5);
  Touch("Elsewhere/Back");
  Touch("Bag1/content/Cell");
  Touch("BagContentView/StartUnlocking");
  t.Until([&] { return !t.Shown("BagContentView"); });
  t.Step(0.2);
  t.Click("Play/Play");
  t.Step(1);
  EXPECT_EQ(matches->played, std::vector<std::string>()) << "an ordinary match would end the lessons";
  t.Click("Bag1/content/Cell");  // the player doesn't wait for the bag
  Touch("BagContentView/OpenNow");
  // From here the guide chooses the widgets itself, until the match is the current lesson.
  FollowUntil([&] { return tutorials.GetCurrentOnboardingTutorial() == Tutorials::V2GameplayMatchTutorial; });

  // Only the beginning is compared, because further measurements may follow while the lessons go
  // on.
  EXPECT_TRUE(measured->all.starts_with("HomeTutorial OpenBagTutorial Home ")) << measured->all;

  const metagame::PlayerItemInfo* const racket =
      caches.PlayerInventoryCache->GetPlayerItemInfo(metagame::TutorialExtensions::TUTORIAL_RACKET);
  ASSERT_TRUE(racket);
  EXPECT_TRUE(racket->Equipped);
  EXPECT_EQ(racket->Level, 1);
  EXPECT_EQ(racket->CopiesOwned, 2);
  // 100 coins come in and 50 are spent: whoever began with 200 has 250 now. The next check wants
  // the same sum from the backend.
  EXPECT_EQ(caches.PlayerCache->SoftCurrency(), coins + 100 - 50);
  EXPECT_EQ(Stored("softCurrency"), json::Value(coins + 50));

  // Changes one flag in a copy of the remote configuration and hands the whole copy back, so the
  // other settings stay as they are. The cast is needed because services offers the configuration
  // as const.
  const auto allowPlaying = [&](bool isAllowed) {
    configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
    remote.TourMechanicConfiguration.PlayButtonEnabled = isAllowed;
    std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
        ->UpdateRemoteConfiguration(remote);
    t.Step(1);
  };
  // Without a usable play button the hand has nothing to point at and must go. Once the button is
  // back the guide has to resume by itself, as the rest of the test follows it.
  allowPlaying(false);
  EXPECT_FALSE(t.Shown("TutorialOverlayView/Hand"));
  allowPlaying(true);

  tutorials.LostOnboardingTutorialMatch = true;  // the player comes back from a lost match
  FollowUntil([&] {
    // Read comes second, so the message is looked up only while the coach is shown.
    return t.Shown("CoachOverlayView") && t.Read("CoachOverlayView/Message").starts_with("So close!");
  });
  FollowUntil([&] { return !matches->played.empty(); });
  // Comparing the whole list also rules out a second match.
  EXPECT_EQ(matches->played, (std::vector<std::string>{"first opponent"}));
}

TEST_F(NewcomerGuideTest, EndsWithTheChosenName) {
  WinFirstMatch();
  // The link is opened before the hub and must stay pending during the lessons. Only when they
  // have ended may it lead to the shop.
  OpenLink(services, "store/gems");
  Show();
  EXPECT_TRUE(services->ExternalRequestHandler->HasPendingLink());
  FollowUntil([&] { return t.Shown("ChangePlayerNameView"); });
  hub->OnApplicationBackKeyPressed();
  t.Step(1);
  EXPECT_TRUE(t.Shown("ChangePlayerNameView")) << "the player needs a name";
  FollowUntil([&] { return tutorials.HasFinishedOnboarding(); });
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::Shop)) << "the link has waited";
  EXPECT_EQ(caches.PlayerCache->Name(), "Newbie");
  EXPECT_FALSE(t.Shown("TutorialOverlayView/Hand"));
  EXPECT_EQ(Stored("tutorials")["v2_metagame_wrapup_tutorial"]["step"], json::Value(2));
}

TEST_F(NewcomerGuideTest, AFarewellThatATabCutsOffBeginsAnew) {
  WinFirstMatch();
  Show();
  // Waits for the farewell to be on screen, as switching the tab earlier would interrupt nothing.
  t.Until([&] { return hub->Presenting(); });
  hub->Show(MainHubTab::Shop);
  t.Step(1);
  EXPECT_FALSE(hub->Presenting());
  ShowLineup(*hub);  // has a back button in place of the tabs
  FollowUntil([&] { return tutorials.HasFinishedOnboarding(); });
  t.Step(1);
  // An ordinary match can start now, which shows that the guide has let go of the play button.
  t.Click("Play/Play");
  t.Until([&] { return !matches->played.empty(); });
}

TEST_F(NewcomerGuideTest, ReturningPlayersFinishTheLessonsFirst) {
  caches.PlayerCache->UpdateCache(json::Parse(
      R"({"reengagement": {"welcomeCharacter": {"isClaimed": false, "characterId": "", "characterQuantity": 0,
                                                "isUpgrade": false, "rewardContent": []}}})"));
  // Makes sure that the welcome is really on offer. Otherwise the check below, that it isn't due
  // yet, would prove nothing.
  ASSERT_TRUE(caches.PlayerCache->IsReengagementWelcomeBackCharacter());
  Show();
  const HubContext& context = *hub->Context();
  EXPECT_FALSE(IsWelcomeBackDue(context));
  // Tries to start an ordinary match and tells whether one was played. The task isn't awaited;
  // after a second the list of matches decides. The same call is made before and after the
  // lessons, so only their progress can change the answer.
  const auto play = [&] {
    EnterMatchmaking(context,
                     MatchSearch::OfTour(services, services->Configs->TourConfig->GetTourByNumber(1)))
        .Forget();
    t.Step(1);
    return !matches->played.empty();
  };
  EXPECT_FALSE(play()) << "an ordinary match would end the lessons";
  WinFirstMatch();
  for (const int32_t step : {0, 1}) Learn(Tutorials::V2MetagameWrapupTutorial, step);
  EXPECT_TRUE(IsWelcomeBackDue(context));
  EXPECT_TRUE(play());
}

TEST_F(NewcomerGuideTest, AsksOnceForTheName) {
  WinFirstMatch();
  // With this step done only the last one is open. Nobody follows the guide below: the hub has to
  // finish the onboarding on its own, without the coach asking again.
  Learn(Tutorials::V2MetagameWrapupTutorial, 0);
  Show();  // the game ended before it could report the last step
  t.Until([&] { return tutorials.HasFinishedOnboarding(); });
  EXPECT_FALSE(t.Shown("CoachOverlayView"));
}

}  // namespace
}  // namespace ui
