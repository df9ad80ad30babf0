/*
 * Lists the signature move screens with functions that create each one in a chosen state.
 * MakeProgress writes that state into the player's caches before it creates the screen; MakePage
 * takes the first move and leaves the caches as they are.
 */
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/cards/wildcards.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/signaturemoves/move_progress.h"
#include "ui/screens/signaturemoves/shards_progress.h"

namespace ui {

namespace {

// Shows the move at this place of the collection.
template <size_t place, int32_t level>
ViewController::Pointer MakeProgress(const Services& services) {
  // The loop below only raises the level, counted from 0. A target of -1 therefore adds nothing,
  // and a move that is already higher stays there.
  const auto& [id, move] = services->Configs->SignatureMovesConfig->SignatureMoveCollection().AtIndex(place);
  metagame::MetagameSignatureMoveCache& owned = *services->Caches->SignatureMoveCache;
  while (owned.GetSignatureMoveLevel(id) < level) owned.IncreaseSignatureMoveLevel(id);
  services->Caches->PlayerBoosterInventoryCache->SetBoosterAmount(move.ShardId, 26);
  // Otherwise the screen could open the tutorial popup over itself once its automatic upgrade is
  // done.
  services->Caches->PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::SignatureMoveTutorial);
  return CreateSignatureMoveShardsProgressViewController(services, move.CharacterItemId);
}

ViewController::Pointer MakePage(const Services& services) {
  const auto& moves = services->Configs->SignatureMovesConfig->SignatureMoveCollection();
  return CreateSignatureMoveProgressViewController(services, moves.AtIndex(0).second.CharacterItemId);
}

// The arguments are the move's place in the collection and its level from 0, so 4 is the fifth
// level.
constexpr ListedScreen kScreens[] = {
    {"SignatureMoveShardsProgressView", MakeProgress<0, 1>},
    {"SignatureMoveLocked", MakeProgress<5, -1>},
    {"SignatureMoveMaxed", MakeProgress<12, 4>},
    {"SignatureMoveProgressView", MakePage},
};

}  // namespace

// constinit makes the compiler reject a list that would need code at startup, so it doesn't depend
// on the order of initialization.
constinit const ScreenFolder SignatureMoveScreens{"signaturemoves", kScreens};

}  // namespace ui
