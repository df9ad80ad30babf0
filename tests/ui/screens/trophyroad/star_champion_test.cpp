#include <gtest/gtest.h>

#include "../mainhub/hub_test.h"
#include "engine/core/preferences.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/deck.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/popups/champion_popups.h"

namespace ui {
namespace {

// In the sample, the star is Carla at level 6. Bruno has level 4 and Denis level 3.
struct StarChampionTest : HubTest {
  void OpenChoice() {
    t.Click("EquipChampionView/ChangeStarChampion");
    t.Step(0.5);
  }
  // Returns the inventory as a restart would load it.
  json::Value StoredInventory() {
    const auto asking =
        services->ClientQueue->RequestAsync("metagame.itemHandler.getInventory", json::Object());
    core::RunUntilEnded(asking);
    return asking.Get()["inventory"];
  }

  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const std::string carla = "53172691-7421-4652-81ea-b91be4bd8fe5",
                    bruno = "769722e0-5795-4a8e-8ae3-0ef6a259a185",
                    denis = "bbe7f54d-7aea-5a35-be4f-59fdf0511f5d";
};

TEST_F(StarChampionTest, AnotherStarIsChosenOnceASeasonAndStays) {
  Show();
  ShowStarChampionChange(*hub);
  t.Step(1);
  OpenChoice();
  EXPECT_TRUE(t.Shown("ChooseStarChampionView/" + bruno));
  EXPECT_FALSE(t.Shown("ChooseStarChampionView/" + denis)) << "much weaker than the best";
  t.Click("ChooseStarChampionView/" + carla);
  t.Step(0.5);
  EXPECT_FALSE(hub->Presenting()) << "she is the star already";

  t.Click("ChooseStarChampionView/" + bruno);
  t.Until([&] { return t.Shown("ChangeStarChampionPopupView"); });
  t.Click("ChangeStarChampionPopupView/Change");
  t.Until([&] { return t.Shown("ChangeStarChampionFeedbackView"); });
  EXPECT_TRUE(caches.CharacterTrophyCache->IsStar(bruno));
  for (const auto& deck : caches.PlayerInventoryCache->GetDecks())
    EXPECT_EQ(deck->CappedByCharacterLevel, deck->CharacterItemId() != bruno);
  t.Click("ChangeStarChampionFeedbackView/Continue");
  t.Until([&] { return t.Shown("EquipChampionView"); });
  OpenChoice();
  EXPECT_FALSE(t.Shown("ChooseStarChampionView")) << "once a season";

  const json::Value stored = StoredInventory();
  EXPECT_EQ(stored["characters"][bruno]["star"], json::Value(true));
  EXPECT_EQ(stored["characters"][carla]["star"], json::Value(false));
  core::RunUntilEnded(caches.TrophyRoadCache->UpdateData());
  EXPECT_TRUE(caches.TrophyRoadCache->IsChangeStarChampionUnlocked());
  EXPECT_FALSE(caches.TrophyRoadCache->CanChangeStarChampion());
}

TEST_F(StarChampionTest, ANewSeasonTellsOnceThatThereIsAChoice) {
  Show();
  const json::Value usual = StoredInventory();
  json::Value alone = usual, cards = usual["items"], other = cards[bruno];
  other.Set("level", 0);
  cards.Set(bruno, other);
  alone.Set("items", cards);
  metagame::PlayerInventoryCache& inventory = *caches.PlayerInventoryCache;
  inventory.UpdateCache(alone);
  EXPECT_FALSE(IsStarChampionNewCycleDue(*hub->Context())) << "nobody else is strong enough";
  inventory.UpdateCache(usual);
  ASSERT_TRUE(IsStarChampionNewCycleDue(*hub->Context()));
  ShowStarChampionNewCycle(*hub->Context()).Forget();
  EXPECT_FALSE(IsStarChampionNewCycleDue(*hub->Context()));
  t.Click("StarChampionNewCyclePopupView/ChangeStarChampion");
  t.Until([&] { return t.Shown("EquipChampionView/ChangeStarChampion"); });
  OpenChoice();
  t.Click("ChampionsView/Back");
  t.Until([&] { return t.Shown("EquipChampionView"); });
}

TEST_F(StarChampionTest, PlayersOfOldAccountsReadOnceThatChampionsHaveTheirOwnTrophies) {
  Show();
  EXPECT_FALSE(IsTrophiesPerCharacterDue(*hub->Context()));
  core::Preferences::SetInt("is_forced_resync_migration", 1);
  ASSERT_TRUE(IsTrophiesPerCharacterDue(*hub->Context()));
  ShowTrophiesPerCharacter(*hub->Context()).Forget();
  t.Click("TrophiesPerCharacterInfoPopupView/Next");
  t.Click("TrophiesPerCharacterInfoPopupView/Next");
  t.Click("TrophiesPerCharacterInfoPopupView/Finish");
  t.Until([&] { return !hub->Presenting(); });
  EXPECT_FALSE(IsTrophiesPerCharacterDue(*hub->Context()));
}

}  // namespace
}  // namespace ui
