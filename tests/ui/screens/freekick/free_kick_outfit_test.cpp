#include "engine/core/json.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/freekick/play_free_kick.h"
#include "ui/screens/mainhub/late_downloads.h"

namespace ui {
namespace {

// Another champion stands on the home screen, which has therefore not loaded this outfit.
TEST_F(LateDownloadsTest, FreeKicksLoadWhatTheWeeksChampionWears) {
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  std::string champion;
  for (const auto& deck : inventory.GetDecks())
    if (deck->CharacterItemId() != inventory.ActiveDeck().CharacterItemId())
      champion = deck->CharacterItemId();
  ASSERT_FALSE(champion.empty());
  for (const auto& deck : inventory.GetDecksByCharacter(champion)) deck->Skin = Outfit;
  services->Caches->EventsCache->FreeKickCache()->UpdateCache(
      json::Object({{"characterID", champion}, {"playerProgression", json::Object()}}));
  library->AllowQueuedDownloads(true);
  PlayFreeKick(core::Ref<ViewController>(hub), services).Forget();
  EXPECT_TRUE(Until([&] { return services->ItemAssets->IsSkinDownloaded(Outfit); }));
}

TEST_F(LateDownloadsTest, MatchesBeginWithoutAnOutfitThatCantBeDownloaded) {
  const auto load = [&](const char* outfit) {
    return LoadTour(core::Ref<ViewController>(hub), services, *services->TourAssets, "Tour1",
                    TourDownloadReason::Match, outfit);
  };
  library->AllowQueuedDownloads(true);
  EXPECT_TRUE(Wait(load("")));
  library->AllowQueuedDownloads(false);
  const core::Task<bool> loading = load(Bundle);
  t.Step(0.5);
  EXPECT_NE(services->Wireframe->CurrentViewController(), hub.get())
      << "no loading screen: players could leave the menu, and would play all the same";
  EXPECT_TRUE(Wait(loading));
  EXPECT_FALSE(services->ItemAssets->IsSkinDownloaded(Outfit));
}

}  // namespace
}  // namespace ui
