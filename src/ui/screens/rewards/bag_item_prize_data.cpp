/*
 * Builds the display data for prizes and puts it in reveal order. The factory methods take an ID
 * and a quantity, look up names, sprites and configuration through the shared services, and return
 * a finished value. Cards also depend on the player's inventory, which the item method both reads
 * and changes, so the order of calls matters there. Boosters lead back to the item method when
 * surplus wildcards became copies of a card.
 */
#include "ui/screens/rewards/bag_item_prize_data.h"

#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "platform/modules/logger.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/consumables/wildcard_popups.h"

namespace ui {

using match::BoosterType;
using metagame::MetagameBoostersConfig;

bool BagItemPrizeData::IsWildcard() const {
  return PrizeType == PrizeTypeEnum::Booster && MetagameBoostersConfig::IsWildcard(ItemID);
}

// The place of the prize's kind, then its place among prizes of the same kind.
static std::pair<int32_t, int32_t> SortOrder(const BagItemPrizeData& prize) {
  // Smaller pairs come first: titles, coins, other currencies, known cards, wildcards, new cards,
  // tickets, other boosters, strings, string wildcards. A new card of rarity value 1 gives {4, 1}
  // and so follows a known card of rarity value 3 with {2, 3}.
  switch (prize.PrizeType) {
    case PrizeTypeEnum::Title: return {-1, 0};
    case PrizeTypeEnum::Currency:
      return {prize.ItemID == metagame::RewardIds::kSoftCurrencyRewardId ? 0 : 1, 0};
    case PrizeTypeEnum::Card:
    case PrizeTypeEnum::Character: return {prize.IsNewCard ? 4 : 2, int32_t(prize.Rarity)};
    case PrizeTypeEnum::Ticket: return {5, 0};
    case PrizeTypeEnum::String: return {7, 0};
    case PrizeTypeEnum::Booster:
      // Tested first, so that a string wildcard goes to the end whatever IsWildcard says of it.
      if (prize.BoosterType == BoosterType::WILDCARD_STRING) return {8, 0};
      return prize.IsWildcard() ? std::pair{3, int32_t(prize.BoosterType)} : std::pair{6, 0};
  }
  return {10, 0};
}

void BagItemPrizeData::Sort(std::vector<BagItemPrizeData>& prizes) {
  // Prizes with equal pairs keep the order in which they were added.
  std::ranges::stable_sort(prizes, {}, SortOrder);
}

BagItemPrizeData PrizeDataFactory::CreateItemPrizeData(const std::string& itemId, int32_t quantity,
                                                       bool updatedCache) const {
  const metagame::ItemConfig& item = _services->Configs->ItemsConfig->GetItemConfig(itemId);
  const assets::ItemAssetsFactory& assets = *_services->ItemAssets;
  const auto& inventory = _services->Caches->PlayerInventoryCache->Inventory();
  const auto owned = inventory.find(itemId);
  // Not const, because the new-card mark is cleared below. Null means that the player doesn't own
  // the item; level and copies then count as 0.
  metagame::PlayerItemInfo* const card = owned == inventory.end() ? nullptr : owned->second.get();
  const int32_t level = card ? card->Level : 0;
  const int32_t copies = card ? card->CopiesOwned : 0;

  // The quantity is taken off again if the inventory already includes it: 5 copies with a prize of
  // 3 give QuantityOwned 2. The floor of 0 covers an inventory with fewer copies than the prize.
  BagItemPrizeData prize{.ItemID = itemId,
                         .Name = assets.GetItemName(itemId),
                         .Quantity = quantity,
                         .Rarity = item.MetagameInfo.Rarity,
                         .Level = item.GetDisplayLevel(level),
                         .QuantityOwned = updatedCache ? std::max(0, copies - quantity) : copies,
                         .QuantityNextLevel = item.MetagameInfo.GetCopiesForNextLevel(level),
                         .IsMaxLevel = item.MetagameInfo.IsMaxLevel(level)};
  // Strings get neither attributes nor a new-card mark, so they have no unlock reveal. An item
  // that is neither a string nor a character keeps the default type, Card.
  if (item.MetagameInfo.Type == metagame::ItemType::STRING) {
    prize.PrizeType = PrizeTypeEnum::String;
    prize.Sprite = assets.GetStringIconSpritePromise(itemId);
  } else {
    prize.RelevantAttributes = _services->ItemAttributeFactory->GetItemRelevantAttributes(item, level);
    // Before the inventory is updated, a missing entry means a new card. Afterwards the entry
    // exists, and only its mark can tell.
    prize.IsNewCard = !card || (updatedCache && card->IsNewCard);
    prize.Sprite =
        item.IsCharacter() ? assets.GetCharacterSpritePromise(itemId) : assets.GetItemSprite(itemId);
  }
  // Changes the shared inventory entry, so it must follow the read of the mark above. A second
  // call for the same owned item gives IsNewCard false.
  if (card) card->IsNewCard = false;
  if (!item.IsCharacter()) return prize;

  prize.PrizeType = PrizeTypeEnum::Character;
  prize.Forms = DualCharacterForms::Resolve(
      itemId, *_services->Configs->ItemsConfig, assets,
      [&](std::string_view form) { return assets.GetCharacterSpritePromise(form); });
  const assets::CharacterItemAsset& character = assets.GetCharacterItemAsset(itemId);
  prize.IsLegendaryChampion = character.IsLegendary;
  if (assets.IsCeremonyCharacter(itemId))
    prize.CharacterEventSfx = character.LegendsUnlockCharacterData.EventSfx;
  return prize;
}

BagItemPrizeData PrizeDataFactory::CreateBoosterPrizeData(const std::string& boosterId, int32_t quantity,
                                                          const metagame::WildcardCapResult* report) const {
  BagItemPrizeData prize{.PrizeType = PrizeTypeEnum::Booster,
                         .ItemID = boosterId,
                         .Name = _services->ItemAssets->GetItemName(boosterId),
                         .Sprite = _services->ItemAssets->GetBoosterSprite(boosterId, false),
                         .Quantity = quantity,
                         .BoosterType = _services->Configs->BoostersConfig->GetBoosterTypeSafe(boosterId)};
  if (prize.IsWildcard()) prize.Rarity = WildcardKind::Of(boosterId).Rarity;
  // Cap stays empty unless something was converted, so its presence marks a conversion.
  if (!report || !report->HasConversion()) return prize;
  prize.Cap = {.GrantedAmount = report->Granted,
               .CapWallet = report->WalletAfter,
               .CapMax = report->Cap,
               .ConvertedGoldAmount = report->Conversion->GoldFallback};
  // A failure to build the card is logged and leaves ConvertedCardPrize null. The amounts set
  // above stay, and the booster prize is still returned.
  if (const auto& card = report->Conversion->Card; card && card->Qty > 0) try {
      prize.Cap->ConvertedCardPrize =
          std::make_shared<BagItemPrizeData>(CreateItemPrizeData(card->CardId, card->Qty, false));
    } catch (const core::Error& error) {
      platform::Logger::LogError(error, "Failed to build converted card prize for {cardId}", {card->CardId});
    }
  return prize;
}

BagItemPrizeData PrizeDataFactory::CreateTokenPrizeData(const std::string& tokenId, int32_t quantity) const {
  return {.PrizeType = PrizeTypeEnum::Ticket,
          .ItemID = tokenId,
          .Name = _services->ItemAssets->GetItemName(tokenId),
          .Sprite = _services->ItemAssets->GetTicketSprite(tokenId, 1),
          .Quantity = quantity};
}

BagItemPrizeData PrizeDataFactory::CreateTitlePrizeData(const std::string& titleId,
                                                        const match::PlayerTitle* title) const {
  // A null title gives a general name and no TitleInfo, which makes IsNewTitle false, so there is
  // no unlock reveal.
  return {.PrizeType = PrizeTypeEnum::Title,
          .ItemID = titleId,
          .Name = Localizer::Localize(title ? title->LocalizationKey : "title_player_titles"),
          .Sprite = _services->FeatureAssets->GetTitleAsset(),
          .Quantity = 1,
          .TitleInfo = title ? std::optional(*title) : std::nullopt};
}

static BagItemPrizeData CreateCurrencyPrizeData(std::string_view id, std::string_view nameKey,
                                                int32_t quantity, std::shared_ptr<Sprite> sprite) {
  return {.PrizeType = PrizeTypeEnum::Currency,
          .ItemID = std::string(id),
          .Name = Localizer::Localize(nameKey),
          .Sprite = core::Make<assets::AssetPromise<Sprite>>(std::move(sprite)),
          .Quantity = quantity};
}

BagItemPrizeData PrizeDataFactory::CreateCoinPrizeData(int32_t quantity, std::string_view nameKey) {
  return CreateCurrencyPrizeData(metagame::RewardIds::kSoftCurrencyRewardId, nameKey, quantity,
                                 assets::FeatureAssets::GetCoinsSprite(quantity));
}

BagItemPrizeData PrizeDataFactory::CreateGemPrizeData(int32_t quantity) {
  // Quantities below 2 show the single gem; from 2 on, the quantity selects the picture.
  return CreateCurrencyPrizeData(
      metagame::RewardIds::kHardCurrencyRewardId, "prize_gems", quantity,
      quantity < 2 ? Sprites::Find("gem") : assets::FeatureAssets::GetGemsSprite(quantity));
}

}  // namespace ui
