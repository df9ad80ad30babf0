/*
 * Finds a picture for an amount of coins or gems: the shop cell sprite of the pack closest to that
 * amount, or a general sprite for the amount if there is no such pack or its sprite is missing.
 */
#include "ui/screens/shop/pack_pictures.h"

#include "assets/factories/feature_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"

namespace ui {

using assets::FeatureAssets;

std::shared_ptr<Sprite> PictureOfCoins(const Services& services, int32_t coins) {
  const auto pack = services->Caches->PlayerShopCache->GetCoinsPackIdClosestTo(coins);
  // Without a pack there is no Id to look up.
  const auto picture = pack ? services->FeatureAssets->GetShopCellSprite(pack->Id) : nullptr;
  return picture ? picture : FeatureAssets::GetCoinsSprite(coins);
}

std::shared_ptr<Sprite> PictureOfGems(const Services& services, int32_t gems) {
  const auto pack = services->Caches->PlayerShopCache->GetGemsPackIdClosestTo(gems);
  const auto picture = pack ? services->FeatureAssets->GetShopCellSprite(pack->Id) : nullptr;
  return picture ? picture : FeatureAssets::GetGemsSprite(gems);
}

}  // namespace ui
