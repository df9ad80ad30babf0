/*
 * Turns a reward of the season's track into the data to show for it: picture, title, type and
 * state. Build takes the first kind of prize that the reward contains, and a helper fills the data
 * from item assets, bag assets and configs. Pictures are promises, so the data can be used before
 * a picture has loaded. PrepareRewardAssets works apart from this and starts loading the bundles
 * that a reward needs.
 */
#include "ui/screens/season/track_prize_data.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/required_bundles.h"
#include "assets/factories/tour_label.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"

namespace ui {

using assets::FeatureAssets;
using assets::Ready;
using assets::SpritePromise;
using metagame::BagItemPrize;
using metagame::PackReward;

namespace {

// "Gold bag", "3x Gold bag".
LocalizedString Counted(const LocalizedString& name, int32_t amount) {
  // Amounts below 2 show just the name. The composed text takes over the name's language.
  return amount < 2 ? name
                    : LocalizedString(core::FormatPositional("{0:N0}x {1}", {amount, name}), name.Language);
}

// The amount serves as the title, without a name, and the callers also choose the picture by it.
// That picture is already at hand, so Ready wraps it as a promise.
TrackPrizeData CurrencyPrizeData(TrackPrizeType type, std::shared_ptr<Sprite> sprite, std::string_view icon,
                                 int32_t amount) {
  return {.Sprite = Ready(std::move(sprite)),
          .CurrencyIcon = Sprites::Find(icon),
          .Title = LocalizedString(core::FormatNumber(amount, "N0")),
          .Type = type};
}

}  // namespace

TrackPrizeData TrackPrizeDataFactory::Build(const TrackItemData& row, bool isPremium) const {
  return isPremium ? Build(row.PremiumReward, row.PremiumState, row.PremiumRerolls)
                   : Build(row.FreeReward, row.FreeState, row.FreeRerolls);
}

// The order of the branches is the order of precedence: a reward with a chest and coins shows as
// the chest alone.
TrackPrizeData TrackPrizeDataFactory::Build(const PackReward& reward, TrackPrizeState state,
                                            int32_t rerolls) const {
  using enum TrackPrizeType;
  const metagame::MetagameBoostersConfig& boosters = *_services->Configs->BoostersConfig;
  // HasReward stays false for NoReward and for a reward that matches no branch; otherwise a branch
  // replaces the whole struct.
  TrackPrizeData prize{.HasReward = false};
  if (reward.NoReward) {
  } else if (!reward.Chests.empty()) {
    prize = ChestPrizeData(reward);
    // Has to follow the assignment, which would overwrite it. Other kinds of prize drop the
    // rerolls.
    prize.MaxNumberOfRerolls = rerolls;
  } else if (!reward.Skins.empty()) {
    prize = SkinPrizeData(reward.Skins.front());
  } else if (!reward.Items.empty()) {
    const BagItemPrize item = reward.ItemReward();
    prize = CardPrizeData(item, ResolveItemPrizeType(item.Id));
  } else if (!reward.Boosters.empty()) {
    const BagItemPrize booster = reward.BoosterReward();
    const bool isShard = metagame::MetagameBoostersConfig::IsSMShard(boosters.GetBoosterTypeSafe(booster.Id));
    prize = CardPrizeData(booster, isShard ? SignatureMoveShard : Booster);
  } else if (reward.HasHardCurrency()) {
    prize = CurrencyPrizeData(HardCurrency, FeatureAssets::GetGemsSprite(reward.HardCurrency), "gem",
                              reward.HardCurrency);
  } else if (reward.HasSoftCurrency()) {
    prize = CurrencyPrizeData(SoftCurrency, FeatureAssets::GetCoinsSprite(reward.SoftCurrency), "coin",
                              reward.SoftCurrency);
  } else if (!reward.Tickets.empty()) {
    prize = TicketPrizeData(reward.TicketReward());
  }
  // Set last, since the branches replace the whole struct, and set even when there is no reward.
  prize.State = state;
  return prize;
}

TrackPrizeData TrackPrizeDataFactory::ChestPrizeData(const PackReward& reward) const {
  const BagItemPrize chest = reward.ChestReward();
  const auto bag = _services->BagAssets->GetBagAssetsByType(chest.Id);
  // The bag may be null, so its name key is read only when it is there.
  const LocalizedString name = MetagameUtil::GetBagLabelByAssetName(bag ? bag->NameKey : "");
  const metagame::TourConfig& tour = _services->Configs->TourConfig->GetTourById(reward.ChestsTourId());
  return {.Sprite = _services->BagAssets->GetBagSpritePromise(bag),
          .Title = Counted(name, chest.Quantity),
          .Subtitle = assets::GetTourLabel(tour),
          .HasBigSprite = true,
          .Type = TrackPrizeType::Chest};
}

TrackPrizeData TrackPrizeDataFactory::SkinPrizeData(const std::string& skinId) const {
  const assets::ItemAssetsFactory& items = *_services->ItemAssets;
  return {.Sprite = items.GetSkinSprite(skinId),
          .Title = items.GetSkinName(skinId),
          .Type = TrackPrizeType::Skin};
}

// Serves items, shards and boosters. An id that stands for a rarity is titled with the rarity's
// name, another id with the item's own, and a quantity of 3 puts "3x" before it.
TrackPrizeData TrackPrizeDataFactory::CardPrizeData(const BagItemPrize& item, TrackPrizeType type) const {
  using Rarities = metagame::MetagameItemRarityExtensions;
  const metagame::ItemRarity rarity = Rarities::GetRarity(item.Id);  // UNKNOWN for a specific card
  const LocalizedString name = rarity == metagame::ItemRarity::UNKNOWN
                                   ? _services->ItemAssets->GetItemName(item.Id)
                                   : Localizer::Localize(Rarities::GetNameKey(rarity));
  return {.Sprite = ResolveItemSprite(item.Id, type),
          .Title = Counted(name, item.Quantity),
          .HasBigSprite = true,
          .Type = type};
}

TrackPrizeData TrackPrizeDataFactory::TicketPrizeData(const BagItemPrize& ticket) const {
  const LocalizedString name = _services->ItemAssets->GetItemName(ticket.Id);
  // The count is in the title even for 1, unlike in Counted: 1 and 3 tickets put "1" and "3"
  // before the name, without an x.
  return {
      .Sprite = _services->ItemAssets->GetTicketSprite(ticket.Id, ticket.Quantity),
      .Title = LocalizedString(core::FormatPositional("{0:N0} {1}", {ticket.Quantity, name}), name.Language),
      .Type = TrackPrizeType::Ticket};
}

TrackPrizeType TrackPrizeDataFactory::ResolveItemPrizeType(const std::string&) const {
  return TrackPrizeType::Item;
}

SpritePromise TrackPrizeDataFactory::ResolveItemSprite(const std::string& itemId, TrackPrizeType type) const {
  const assets::ItemAssetsFactory& items = *_services->ItemAssets;
  // Only character cards of type Item try the large picture; boosters and shards skip it by their
  // type. If there is no large picture, the ordinary one is used.
  if (type == TrackPrizeType::Item && items.Items().Is<assets::CharacterItemAsset>(itemId))
    if (auto large = items.GetCharacterItemLargeSpritePromise(itemId)) return large;
  return items.GetItemSprite(itemId);
}

// Starts the loads and returns without waiting. Forget drops the results, so the caller learns
// nothing of success or failure.
void TrackPrizeDataFactory::PrepareRewardAssets(const PackReward& reward) const {
  for (const std::string& bundle :
       assets::GetRequiredBundles(reward, *_services->ItemAssets, *_services->BagAssets))
    _services->AssetBundleLibrary->LoadAssetBundle(bundle, assets::BundleLoadIntent::ByDemand).Forget();
}

}  // namespace ui
