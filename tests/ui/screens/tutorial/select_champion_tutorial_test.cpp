/*
 * Checks the guide that takes a player to a newly joined champion and then back to the play
 * button. SetLearned decides whether the lesson is open, and Reach waits for each screen before
 * the test clicks on it. The first test strays from the path twice before it selects Hamid, and
 * the lesson must stay open until then. The second selects him without being led and expects no
 * guide at all.
 */
#include <gtest/gtest.h>

#include "../mainhub/hub_test.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"

namespace ui {
namespace {

// Carla is the current champion. Hamid has just joined.
struct SelectChampionTest : HubTest {
  // With false the lesson is active, with true it counts as finished. A test calls this before
  // Show to set what the hub finds when it opens.
  void SetLearned(bool hasLearned) { tutorials.SetTutorialStep("unlock_champion_tutorial", hasLearned); }
  // Waits one more second after the widget appears, so that a screen still moving in isn't
  // clicked.
  void Reach(std::string_view widget) {
    t.Until([&] { return t.Shown(widget); });
    t.Step(1);
  }

  // Refers to the cache inside services, so changes made by the hub are visible here without
  // reading again.
  metagame::PlayerTutorialCache& tutorials = *services->Caches->TutorialCache;
  const std::string carla = "53172691-7421-4652-81ea-b91be4bd8fe5",
                    hamid = "cd29a05a-2253-5e23-8bfb-854792161ba7";
};

TEST_F(SelectChampionTest, LeadsToTheNewChampionAndBackToPlay) {
  SetLearned(false);
  Show();
  EXPECT_TRUE(tutorials.IsUnlockChampionTutorialActive());
  EXPECT_TRUE(hub->Context()->Home->Popups().Suppressed);
  // The hand is awaited first, because the overlay that blocks the other buttons comes with it.
  // The check runs again after the detour to show that the block returns.
  const auto expectOnlyChampions = [&] {
    t.Until([&] { return t.Shown("TutorialOverlayView/Hand"); });
    EXPECT_THROW(t.Click("TrophyRoad/TrophyRoad"), core::Error) << "only the champions can be reached";
  };
  expectOnlyChampions();
  hub->PresentViewController(
      core::Make<ScreenViewController<ScreenView>>(ScreenView::Create("FriendsChallenge")));
  t.Step(0.5);
  // The guide withdraws while another screen covers the hub, which leaves the Back button free for
  // the click below.
  EXPECT_FALSE(t.Shown("TutorialOverlayView/Hand"));
  t.Click("FriendsChallenge/Back");
  t.Step(1);
  expectOnlyChampions();

  hub->Show(MainHubTab::Champions);
  Reach("EquipChampionView");
  t.Click("EquipChampionView/" + carla);
  Reach("LineupView");
  // Going back without Select isn't a choice, so the lesson has to be active still when the player
  // is in the main menu again.
  t.Click("ChampionsView/Back");  // Carla is the current champion already
  Reach("EquipChampionView");
  hub->Show(MainHubTab::MainMenu);  // the player leaves without a choice
  t.Step(1);
  EXPECT_TRUE(tutorials.IsUnlockChampionTutorialActive());

  hub->Show(MainHubTab::Champions);
  Reach("EquipChampionView");
  t.Click("EquipChampionView/" + hamid);
  Reach("LineupView");
  t.Click("LineupView/Select");
  // Leaves time for the selection to be made and for the way back to the menu, where the overlay
  // first waits for a tap and then rings the play button.
  t.Step(1.5);
  EXPECT_EQ(services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId(), hamid);
  EXPECT_TRUE(t.Shown("TutorialOverlayView/TapToContinue"));
  t.Until([&] { return t.Shown("TutorialOverlayView/Highlight"); });
  t.Click("Play/Play");
  t.Step(0.5);
  t.Click("GenericPopupView/Button1");  // agrees to play with starter cards
  t.Until([&] { return !matches->played.empty(); });
  EXPECT_FALSE(tutorials.IsUnlockChampionTutorialActive());
  EXPECT_FALSE(hub->Context()->Home->Popups().Suppressed);

  // The caches have been checked above; this asks the backend whether the finished lesson was
  // stored there as well.
  const auto stored = services->ClientQueue->RequestAsync("metagame.playerHandler.getPlayer", json::Object());
  core::RunUntilEnded(stored);
  EXPECT_EQ(stored.Get()["player"]["tutorials"]["unlock_champion_tutorial"]["step"], json::Value(1));
}

TEST_F(SelectChampionTest, PlayersWhoSelectAnotherChampionFirstAreLeftAlone) {
  SetLearned(true);
  Show();
  // The hub opened with the lesson finished, so no guide has started. Reopening it now and going
  // straight to Hamid's lineup lets the player choose him before any guide could lead there.
  SetLearned(false);  // Hamid joins while the hub is open
  ShowLineup(*hub, hamid);
  Reach("LineupView");
  t.Click("LineupView/Select");
  t.Step(2);
  EXPECT_TRUE(hub->IsShown(MainHubTab::MainMenu));
  EXPECT_FALSE(t.Shown("TutorialOverlayView"));
}

}  // namespace
}  // namespace ui
