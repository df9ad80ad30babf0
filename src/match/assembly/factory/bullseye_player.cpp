/*
 * Adapts an ordinary profile and player entity to the bullseye minigame, in two steps. The profile
 * is changed first, because the player entity is built from it. The entity's own flags and ball
 * score come after that, on top of what CreateBasePlayer has set.
 */
#include "match/assembly/factory/bullseye_player.h"

#include "match/bullseye/bullseye_ids.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/physics_aggregator.h"

namespace match {

void SetupBullseyeProfile(PlayerGameplayProfile& profile, const BullseyeMatchSetup& setup,
                          const metagame::ItemConfigCollection& items) {
  profile.Id = kBullseyePlayer;
  profile.Team = Team::A;
  profile.TourId = kBullseyeTour;
  profile.P0_w = {-1.07f, 0, -14.19917f};
  profile.SwipeAssist = {};
  std::vector<PlayerItem> cards = setup.CharacterItem();
  // The types come from the item configs and are filled in before Aggregate gets the cards.
  for (PlayerItem& item : cards) item.Type = items.GetItemConfig(item.Id).MetagameInfo.Type;
  profile.AttributesWrapper = metagame::PhysicsAggregator(items).Aggregate(cards);
  // This loop has to follow the aggregation, which replaces the whole AttributesWrapper and with
  // it the hand set here.
  for (PlayerItem& own : profile.EquippedItems) {
    const metagame::ItemConfig& item = items.GetItemConfig(own.Id);
    if (item.IsCharacter())
      profile.AttributesWrapper.Physics->LeftHanded = item.GetConstantPhysics().LeftHanded;
    if (item.IsString()) own.Id = metagame::ItemConfigCollection::ROOKIE_STRING_ID;
  }
}

// Call this after CreateBasePlayer, which sets the intersection error flag by its own test and
// would otherwise overwrite the value.
void SetupBullseyePlayer(GameEntity& player) {
  constexpr int32_t ballScore = 85;  // the same for every stroke
  player.AddBallScoreOverride(kBullseyePlayer, ballScore);
  player.isRandomPolarIntersectionError(true);
  player.isPracticePlayer(true);
}

}  // namespace match
