/*
 * Turns a reward's id and quantity into the description that cards are set up with.
 * GetRewardCardInfo finds the reward's config, takes the row of kLooks for its category, and lets
 * that row's functions pick the picture and the text. A switch then replaces the pattern,
 * background or picture where the single reward has its own. The result is a plain value; no
 * widget is created here.
 */
#include "ui/cards/widget_factory.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/enumeration.h"
#include "engine/core/format.h"
#include "metagame/model/items/item_config.h"
#include "metagame/model/rewards/player_bags.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using assets::FeatureAssets;
using assets::Ready;
using assets::SpritePromise;
using metagame::ItemRarity;
using metagame::RewardCategory;
using theme::Tone;

namespace {

// A reward, and the sources of its pictures and texts.
struct Reward {
  // Borrowed, like the other references here: a Reward is valid only while the config and the
  // factory's services live, so it must not be kept beyond the call that made it.
  const metagame::RewardConfig& config;
  int32_t quantity;
  const assets::ItemAssetsFactory& items;
  const assets::BagAssetsRepository& bags;
  FeatureAssets& features;

  const std::string& Id() const { return config.Id; }
  // Free and victory bags are found by their type alone; for other types the subtype decides. The
  // result may be null, which the label's function checks.
  assets::BagAssetsRepository::Bag Bag() const {
    const metagame::BagRewardConfig& bag = config.Bag();
    using metagame::BagConfigType;
    return bags.GetBagAssetsByType(bag.Type == BagConfigType::FreeBag ? metagame::MetagameBagType::Free
                                   : bag.Type == BagConfigType::VictoryBag
                                       ? metagame::MetagameBagType::Victory
                                       : bag.Subtype);
  }
  // For random items the id itself is the name of a rarity, in upper or lower case. An id that
  // names none counts as COMMON.
  ItemRarity Rarity() const {
    return core::ParseIgnoringCase<ItemRarity>(config.Id).value_or(ItemRarity::COMMON);
  }
  // Keeps the language of the name, since the text around it is only a number: 3 and "Falcon" give
  // "x3 Falcon".
  LocalizedString Counted(const LocalizedString& name) const {
    return {"x" + std::to_string(quantity) + " " + name.Text, name.Language};
  }
  // The tag puts an icon behind the number: 50 with sprite 14 gives "50 <sprite=14>".
  LocalizedString Amount(int sprite) const {
    return LocalizedString(core::FormatNumber(quantity, "N0") + " <sprite=" + std::to_string(sprite) + ">");
  }
};

// One row for each category that has something to show.
struct CategoryLook {
  // Rows are searched by this value and the first match wins, so a second row for the same
  // category would have no effect.
  RewardCategory category;
  const char* pattern;
  // Null if the background depends on the single reward. Tone::Common is then the fallback that
  // stays when no asset is found for it.
  const Tone* tone;
  // Plain function pointers, so the lambdas in the table can't capture anything; what they need
  // has to come through Reward.
  SpritePromise (*sprite)(const Reward&);
  LocalizedString (*label)(const Reward&);
};
using enum RewardCategory;
constexpr CategoryLook kLooks[] = {
    {BagRewardCategory, "PatternBag", &Tone::Common,
     [](const Reward& reward) { return reward.bags.GetBagSpritePromise(reward.Bag()); },
     [](const Reward& reward) {
       // The bag may be null, so its name key is read only after a check.
       const auto bag = reward.Bag();
       return reward.Counted(
           Localizer::Localize("shop_arena_bag_title", {Localizer::Localize(bag ? bag->NameKey : "")}));
     }},
    {ItemRewardCategory, "PatternCard", nullptr,
     [](const Reward& reward) {
       // Characters and other items get their pictures from different calls, though they share one
       // category.
       return reward.config.Item().IsCharacter() ? reward.items.GetCharacterSpritePromise(reward.Id())
                                                 : reward.items.GetItemSprite(reward.Id());
     },
     [](const Reward& reward) { return reward.Counted(reward.items.GetItemName(reward.Id())); }},
    {SkinRewardCategory, "PatternSkin", nullptr,
     [](const Reward& reward) { return reward.items.GetSkinSprite(reward.Id()); },
     [](const Reward& reward) { return reward.items.GetSkinName(reward.Id()); }},
    {SoftCurrencyRewardCategory, "PatternCurrency", &Tone::Violet,
     [](const Reward& reward) { return Ready(FeatureAssets::GetCoinsSprite(reward.quantity)); },
     [](const Reward& reward) { return reward.Amount(14); }},
    {HardCurrencyRewardCategory, "PatternCurrency", &Tone::Blue,
     [](const Reward& reward) { return Ready(FeatureAssets::GetGemsSprite(reward.quantity)); },
     [](const Reward& reward) { return reward.Amount(15); }},
    {BoosterRewardCategory, "PatternBooster", nullptr,
     [](const Reward& reward) { return reward.items.GetBoosterRewardSprite(reward.Id()); },
     [](const Reward& reward) { return reward.Counted(reward.items.GetItemName(reward.Id())); }},
    {SignatureMoveShardRewardCategory, "PatternBooster", nullptr,
     [](const Reward& reward) { return reward.items.GetBoosterRewardSprite(reward.Id()); },
     [](const Reward& reward) { return reward.Counted(reward.items.GetItemName(reward.Id())); }},
    {TokenRewardCategory, "PatternTicket", &Tone::Orange,
     [](const Reward& reward) { return reward.items.GetTicketSprite(reward.Id(), reward.quantity); },
     [](const Reward& reward) { return reward.Counted(reward.items.GetItemName(reward.Id())); }},
    {SurpriseRewardCategory, "PatternSurprise", &Tone::Orange,
     [](const Reward& reward) { return reward.features.GetSurpriseAsset(); },
     [](const Reward&) { return Localizer::Localize("surprise_reward_title"); }},
    {RandomItemByRarityCategory, "PatternCard", nullptr,
     [](const Reward& reward) {
       const auto* card = reward.features.GetCardRarityAsset(reward.Rarity(), 1);
       // A null promise means that the card has no picture, so a rarity without an asset still
       // gets its pattern, background and label.
       return card ? Ready(Sprites::Find(card->SpriteAddress)) : nullptr;
     },
     [](const Reward& reward) {
       static constexpr const char* keys[] = {"rarity_common_name", "rarity_rare_name", "rarity_epic_name",
                                              "type_character_string", ""};
       // The keys are indexed by the rarity's number. This stops the build if a rarity is added
       // without a key, but it can't notice a changed order: keys and enumerators must be kept in
       // step by hand.
       static_assert(std::size(keys) == core::MemberCount<ItemRarity>());
       return reward.Counted(Localizer::Localize(keys[size_t(reward.Rarity())]));
     }},
    {TitleRewardCategory, "PatternTitles", &Tone::Epic,
     [](const Reward& reward) { return reward.features.GetTitleAsset(); },
     [](const Reward&) { return Localizer::Localize("title_player_titles"); }},
};

// These functions replace parts of a category's look with those of the reward itself.
void ShowItem(const Reward& reward, RewardCardInfo& card) {
  // The steps go from general to special: a rarity background for all items, a pattern for
  // strings, and for characters a pattern and background that overwrite the earlier ones. Moving
  // the character part up would let the rarity color win.
  const metagame::ItemConfig& item = reward.config.Item();
  card.IsItem = !item.IsString();
  card.Background = RarityTone(item.MetagameInfo.Rarity).Fill();
  if (item.IsString()) card.Pattern = "PatternString";
  if (!item.IsCharacter()) return;
  card.Pattern = "PatternCharacter";
  const assets::CharacterItemAsset& character = reward.items.GetCharacterItemAsset(reward.Id());
  // Legendary characters share one fill; the others use their own color.
  card.Background = character.IsLegendary ? LegendFill : Fill::Of(character.Color);
}
void ShowBooster(const Reward& reward, RewardCardInfo& card) {
  const auto booster = reward.items.Items().GetAssetById<assets::BoostersAsset>(reward.Id());
  // Without an asset the card keeps the look of its category.
  if (!booster) return;
  card.Background = {booster->StartGradientColor, booster->EndGradientColor};
  if (booster->BoosterType == match::BoosterType::ENERGY_DRINK) card.Pattern = "PatternEnergyDrink";
}

}  // namespace

WidgetFactory::WidgetFactory(std::shared_ptr<const metagame::RewardConfigRetriever> rewards,
                             std::shared_ptr<const metagame::ItemConfigCollection> cards,
                             std::shared_ptr<const assets::ItemAssetsFactory> items,
                             std::shared_ptr<const assets::BagAssetsRepository> bags,
                             std::shared_ptr<FeatureAssets> features)
    : _rewards(std::move(rewards)),
      _cards(std::move(cards)),
      _items(std::move(items)),
      _bags(std::move(bags)),
      _features(std::move(features)) {}

RewardCardInfo WidgetFactory::GetRewardCardInfo(std::string_view rewardId, int32_t quantity) const {
  // Must stay in scope until the card is complete, because the Reward below refers to the object
  // behind it.
  const auto config = _rewards->GetRewardConfig(rewardId);
  const Reward reward{*config, quantity, *_items, *_bags, *_features};
  const auto look = std::ranges::find(kLooks, config->Category, &CategoryLook::category);
  // A category without a row yields an empty frame: no pattern, picture, label or quantity. To
  // give a new category a look, add a row; a case in the switch alone is never reached.
  if (look == std::end(kLooks)) return {};

  // Amounts of currency are written without the "x" that counts things: 50 coins show "50", 3
  // boosters show "x3".
  const bool isCurrency =
      config->Category == SoftCurrencyRewardCategory || config->Category == HardCurrencyRewardCategory;
  // The row's functions run right here, so the general look is complete before the switch
  // overwrites parts of it.
  RewardCardInfo card{
      .Pattern = look->pattern,
      .Background = (look->tone ? *look->tone : Tone::Common).Fill(),
      .Sprite = look->sprite(reward),
      .Label = look->label(reward),
      .Quantity = isCurrency ? core::FormatNumber(quantity, "N0") : "x" + std::to_string(quantity)};
  // Categories without a case keep their row's look unchanged.
  switch (config->Category) {
    case ItemRewardCategory:
      ShowItem(reward, card);
      // Only characters are asked for dual forms. The plain picture stays in Sprite as well, while
      // Forms takes its place on the card if it holds a value.
      if (config->Item().IsCharacter())
        card.Forms = DualCharacterForms::Resolve(rewardId, *_cards, *_items, [&](std::string_view form) {
          return _items->GetCharacterSpritePromise(form);
        });
      break;
    case BoosterRewardCategory:
    case SignatureMoveShardRewardCategory: ShowBooster(reward, card); break;
    case TokenRewardCategory:
      // Tickets have a gradient of their own; if the asset is missing, the row's orange stays.
      if (const auto ticket = _items->Items().GetAssetById<assets::TicketsAsset>(rewardId))
        card.Background = {ticket->StartGradientColor, ticket->EndGradientColor};
      break;
    case SkinRewardCategory:
      if (const auto skin = _items->Items().GetAssetById<assets::SkinAsset>(rewardId))
        card.Background = Fill::Of(skin->SkinBackground);
      break;
    case RandomItemByRarityCategory:
      // No item is known yet, so the color comes from the rarity that the id names. UNIQUE also
      // takes the pattern that characters have.
      card.Background = RarityTone(reward.Rarity()).Fill();
      if (reward.Rarity() == ItemRarity::UNIQUE) card.Pattern = "PatternCharacter";
      break;
    default: break;
  }
  return card;
}

}  // namespace ui
