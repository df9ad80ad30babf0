/*
 * Turns inventory records and item configs into the plain data that card views draw. MakeCardInfo
 * does the common part for a record of any owner, and PlayerCard and DeckCard add to its result
 * what depends on the player's caches or on a deck. Strings take a separate path through StringOf,
 * because they have a quantity instead of a level. Nothing here changes the caches.
 */
#include "ui/screens/cards/player_cards.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/i_character_trophy_cache.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/progress/character_trophy_cache.h"
#include "ui/cards/item_attribute_factory.h"

namespace ui {

using metagame::ItemConfig;
using metagame::PlayerItemInfo;

// A missing record becomes one that carries only the id, so the callers need no null check and an
// unowned item still gets a card.
static PlayerItemInfo OwnedBy(const metagame::PlayerInventoryCache& inventory, const std::string& itemId) {
  const PlayerItemInfo* owned = inventory.GetPlayerItemInfo(itemId);
  return owned ? *owned : PlayerItemInfo{.ItemId = itemId};
}

// Gear and champions share all fields up to the sprite. Gear returns early, and ChampionLevel is
// set for champions alone, which PlayerCard relies on to tell them apart.
ItemCardInfo MakeCardInfo(const Services& services, const PlayerItemInfo& owned) {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  const ItemConfig& item = items.GetItemConfig(owned.ItemId);
  const metagame::MetagameItemInfo& info = item.MetagameInfo;
  // The two copy counts are for successive steps: at level 3, CopiesForUpgrade is the price of
  // leaving level 3 and NextItemQuantityToUpgrade that of leaving level 4. At the maximum level
  // the second is 0. The configs are asked with the stored level, while the card shows the display
  // level.
  ItemCardInfo card{
      .Rarity = info.Rarity,
      .Name = assets.GetItemName(item.Id),
      .IsNew = owned.IsNew,
      .IsEquipped = owned.Equipped,
      .IsString = item.IsString(),
      .Attributes = services->ItemAttributeFactory->GetItemRelevantAttributes(item, owned.Level),
      .Level = item.GetDisplayLevel(owned.Level),
      .IsMaxLevel = info.IsMaxLevel(owned.Level),
      .CopiesOwned = owned.CopiesOwned,
      .CopiesForUpgrade = info.GetCopiesForNextLevel(owned.Level),
      .NextItemQuantityToUpgrade =
          info.IsMaxLevel(owned.Level) ? 0 : info.GetCopiesForNextLevel(owned.Level + 1),
      .TourNumber = info.UnlockTourNumber()};
  if (!item.IsCharacter()) {
    card.Sprite = assets.GetItemSprite(item.Id);
    return card;
  }
  card.Sprite = assets.GetCharacterSpritePromise(item.Id);
  card.IsLegendaryChampion = assets.GetCharacterItemAsset(item.Id).IsLegendary;
  card.ChampionLevel = card.Level;
  return card;
}

ItemCardInfo PlayerCard(const Services& services, const std::string& itemId) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  ItemCardInfo card = MakeCardInfo(services, OwnedBy(*caches.PlayerInventoryCache, itemId));
  card.IsGemUpgrade = caches.PlayerInventoryCache->ShouldShowPurchaseWithGemsBadge(itemId);
  // Gear ends here, as trophies and forms exist only for champions.
  if (!card.ChampionLevel) return card;
  card.Trophies = caches.CharacterTrophyCache->GetTrophies(itemId);
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  card.Forms =
      DualCharacterForms::Resolve(itemId, *services->Configs->ItemsConfig, assets,
                                  [&](std::string_view id) { return assets.GetCharacterSpritePromise(id); });
  return card;
}

// The deck must hold an item of this type, because the entry is dereferenced unchecked.
// MakeCardInfo fills in attributes for the owned level, and these are then replaced by those for
// the level at which the item plays in the deck. The card's own level stays as it is, and the cap
// is stored beside it.
ItemCardInfo DeckCard(const Services& services, const metagame::Deck& deck, metagame::ItemType type) {
  const PlayerItemInfo& owned = *deck[type];
  const ItemConfig& item = services->Configs->ItemsConfig->GetItemConfig(owned.ItemId);
  ItemCardInfo card = MakeCardInfo(services, owned);
  card.Attributes = services->ItemAttributeFactory->GetItemRelevantAttributes(
      deck.GetItemLevel(owned, item, metagame::AttributeSelect::Regular));
  SetCharacterCap(services, card, deck.GetCharDisplayLevelCap());
  return card;
}

// Sets both fields together. Whether the cap is strict comes from the remote configuration and is
// stored even when there is no cap.
void SetCharacterCap(const Services& services, ItemCardInfo& card, std::optional<int32_t> cap) {
  card.LevelCapByCharacter = cap;
  card.UseStrictLevelCap =
      services->Configuration->RemoteConfiguration().TrophiesPerChampionConfiguration.UseStrictLevelCap;
}

ConsumableCardInfo PlayerString(const Services& services, const std::string& itemId) {
  return StringOf(services, OwnedBy(*services->Caches->PlayerInventoryCache, itemId));
}

ConsumableCardInfo StringOf(const Services& services, const PlayerItemInfo& owned) {
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  return {.Id = owned.ItemId,
          .Sprite = assets.GetStringIconSpritePromise(owned.ItemId),
          .Name = assets.GetItemName(owned.ItemId),
          .Attributes = services->ItemAttributeFactory->GetConsumableRelevantAttributes(
              services->Configs->ItemsConfig->GetItemConfig(owned.ItemId)),
          .Quantity = owned.CopiesOwned,
          .Unlimited = services->Caches->PlayerInventoryCache->IsUnlimited(owned.ItemId),
          .IsEquipped = owned.Equipped,
          .IsNew = owned.IsNew};
}

}  // namespace ui
