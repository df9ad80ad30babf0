#include "assets/factories/item_assets_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/lineup/skin_selection.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/shop/cards_grid.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/skins_cell.h"

namespace ui {

static ShopSkinCardsInfo Describe(const ShopContext& shop, const metagame::SkinConfig& skin, int32_t price) {
  const Services& services = shop.Hub->Services;
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  const std::string& character = skin.EquippableItemId;
  ShopSkinCardsInfo info{
      .SkinId = skin.Id,
      .Title = assets.GetSkinName(skin.Id),
      .Price = price,
      .SkinTier = skin.SkinTier,
      .HasCharacter = services->Caches->PlayerInventoryCache->HasItem(character),
      .CharacterTour =
          services->Configs->ItemsConfig->GetItemConfig(character).MetagameInfo.UnlockTourNumber(),
      .CharacterOrder = assets.GetCharacterItemAsset(character).Order,
      .Sprite = assets.GetSkinSprite(skin.Id)};
  if (assets.IsSkinDownloaded(skin.Id)) {
    info.Look = assets.GetLook(std::array{character}, skin.Id);
    return info;
  }
  info.Bundle = assets.GetItemBundleName(skin.Id);
  info.Library = services->AssetBundleLibrary;
  info.Fetch = [shop = ShopRef(&shop), bundle = info.Bundle] {
    HasBundle(shop, bundle);
    return shop->Hub->Services->AssetBundleLibrary->LoadAssetBundle(bundle,
                                                                    assets::BundleLoadIntent::ByDemand);
  };
  return info;
}

// Returns the outfits that the player doesn't own, and that have art. Those for the player's champions come
// first.
static std::vector<ShopSkinCardsInfo> SkinsForSale(const ShopContext& shop) {
  const Services& services = shop.Hub->Services;
  std::vector<ShopSkinCardsInfo> infos;
  for (const auto& [id, pack] : services->Caches->PlayerShopCache->Stock().SelectedSkins)
    for (const std::string& skinId : pack->Reward.Skins)
      if (!services->Caches->PlayerInventoryCache->HasSkin(skinId) &&
          services->AssetBundleLibrary->HasBundleDefinition(services->ItemAssets->GetItemBundleName(skinId)))
        infos.push_back(Describe(shop, services->Configs->SkinsConfig->GetSkinConfig(skinId),
                                 pack->BuyInfo.HardCurrency));
  std::ranges::stable_sort(infos, {}, [](const ShopSkinCardsInfo& info) {
    return std::tuple(!info.HasCharacter, info.CharacterTour, info.CharacterOrder, -info.SkinTier);
  });
  return infos;
}

ShopSectionPlans PlanSkins(const ShopRef& shop) {
  const auto cache = shop->Hub->Services->Caches->PlayerShopCache;
  if (SkinsForSale(*shop).empty()) return {};
  return {PlanGrid<ShopSkinCardsViewCell>(
      shop,
      {.Title = Localizer::Localize("lineup_outfits"),
       .Subtitle = Localizer::Localize("skins_refreshes_in"),
       .TimeLeft = [cache] { return cache->TimeLeft(); }},
      {.Name = "ShopSkinCardsView",
       .GetCellsInfo = SkinsForSale,
       .Clicked =
           [hub = shop->Hub](const ShopSkinCardsInfo& skin, ShopSkinCardsViewCell&, core::Vector2) {
             hub->Hub->PresentViewController(CreateSkinPreviewViewController(
                 hub->Services, hub->Wallet, skin.SkinId, /*canBuySkin=*/true));
           },
       .IsDisabled = [](const ShopContext& shop) { return shop.IsStockExpired(); }})};
}

}  // namespace ui
