/*
 * Turns the quests, the points bag and the season held in the caches into plain card data for the
 * quests tab. Sections drives it: it gathers the quest lists, sends each quest through Card and
 * the bag through PointsBag, and both get their prizes from Rewards and their claim button from
 * ClaimButton. The result is a snapshot, so new cards have to be requested after the caches
 * change. The countdowns are the exception: they are callbacks that compute the time left whenever
 * they are called.
 */
#include "ui/screens/season/quest_cards.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/shop/premium.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/quest_texts.h"

namespace ui {

using metagame::Quest;

namespace {

constexpr core::Color kRegularColor = theme::SoftInk, kCoinColor = theme::Tone::Gold.foot,
                      kGemColor = theme::Tone::Green.line;

// IconOf gives a type that isn't listed here a star, so an unknown type still has a picture.
constexpr std::pair<std::string_view, std::string_view> kTypedIcons[] = {
    {"match", "trophy"},     {"bag", "bag"},          {"card", "cards"},    {"event", "events"},
    {"character", "person"}, {"stroke", "racket"},    {"string", "string"}, {"drink", "energy_drink"},
    {"barrel", "barrel"},    {"football", "football"}};

std::string IconOf(std::string_view type) {
  const auto icon =
      std::ranges::find(kTypedIcons, type, &std::pair<std::string_view, std::string_view>::first);
  return std::string(icon == std::end(kTypedIcons) ? "star" : icon->second);
}

assets::SpritePromise Ready(std::string_view icon) {
  return core::Make<assets::AssetPromise<Sprite>>(Sprites::Find(icon));
}

// The order of the checks matters: a character is violet whatever its rarity, and a consumable
// keeps the regular colour even if it is rare.
core::Color ColorOf(const metagame::ItemConfig& item) {
  if (item.IsCharacter()) return theme::Tone::Violet.dark;
  const metagame::ItemRarity rarity = item.MetagameInfo.Rarity;
  return item.IsConsumable() || rarity == metagame::ItemRarity::COMMON ? kRegularColor
                                                                       : RarityTone(rarity).dark;
}

}  // namespace

// Without a current season, or while premium is disabled, the answer is false and claiming stays
// possible.
bool QuestCards::HasSeasonEnded() const {
  const auto& season = _services->Caches->SeasonCache->CurrentSeason();
  return _services->Caches->PremiumCache->IsEnabled() && season && season->Ended();
}

bool QuestCards::NeedsPass(const Quest& quest) const {
  return quest.IsPremium() && !_services->Caches->PremiumCache->IsActive();
}

// A completed quest keeps its button after the season's end, but greyed out. The pass plays no
// part here: a completed quest that needs it has the button on, and the cell changes the caption.
QuestCardData::Button QuestCards::ClaimButton(bool isCompleted) const {
  return !isCompleted       ? QuestCardData::Button::Hidden
         : HasSeasonEnded() ? QuestCardData::Button::Off
                            : QuestCardData::Button::On;
}

QuestCardData::Button QuestCards::SwapButton(const Quest& quest) const {
  const metagame::MetagameQuestsCache& quests = *_services->Caches->QuestsCache;
  const liveops::IRudaraAds& ads = *_services->Ads;
  const bool isEnabled = ads.IsQuestRerollWithAdsEnabled() || quests.RerollEnabled();
  if (!isEnabled || quest.Completed() || quest.IsSeasonal() || NeedsPass(quest))
    return QuestCardData::Button::Hidden;
  // Free swaps run out when the count reaches the maximum: with 2 of 2 used, an ad can still pay
  // for swapping a regular quest, while a premium one shows the button switched off.
  const bool isFree = quests.RerollCount < quests.MaxNumberOfRerolls();
  const bool isPossible = isFree || (ads.CanRerollQuestWithAds() && !quest.IsPremium());
  return isPossible && !quest.Expired(*_services->Clock) ? QuestCardData::Button::On
                                                         : QuestCardData::Button::Off;
}

// Kinds that the cache reports as unavailable are left out, so the group can come back empty. An
// amount of 0 passes through and shows the picture without a number.
QuestRewardGroup QuestCards::Tickets(const metagame::PackReward::Amounts& tickets) const {
  QuestRewardGroup group;
  for (const auto& [kind, amount] : tickets)
    if (_services->Caches->PlayerTokensCache->CheckTokenAvailability(kind))
      group.push_back({_services->ItemAssets->GetItemSprite(kind), amount, kRegularColor});
  return group;
}

std::vector<QuestRewardGroup> QuestCards::Rewards(const metagame::PackReward& reward) const {
  QuestRewardGroup currencies, chests, items;
  constexpr float small = 0.8f;
  if (reward.HasHardCurrency()) currencies.push_back({Ready("gem"), reward.HardCurrency, kGemColor, small});
  if (reward.HasSoftCurrency()) currencies.push_back({Ready("coin"), reward.SoftCurrency, kCoinColor, small});
  const assets::BagAssetsRepository& bags = *_services->BagAssets;
  for (const auto& [type, amount] : reward.Chests)
    chests.push_back({bags.GetBagSpritePromise(bags.GetBagAssetsByType(type)), amount, kRegularColor});
  const metagame::ItemConfigCollection& configs = *_services->Configs->ItemsConfig;
  // An id without a config still gets its picture and amount; HasItem guards the lookup.
  for (const auto& [id, amount] : reward.Items)
    items.push_back({_services->ItemAssets->GetItemSprite(id), amount,
                     configs.HasItem(id) ? ColorOf(configs.GetItemConfig(id)) : kRegularColor});
  for (const auto& [id, amount] : reward.Boosters)
    items.push_back({_services->ItemAssets->GetItemSprite(id), amount, kRegularColor});
  std::vector<QuestRewardGroup> groups{currencies, chests, items, Tickets(reward.Tickets)};
  // Empty groups must go, since the cell shrinks the prizes according to the number of groups.
  std::erase_if(groups, &QuestRewardGroup::empty);
  return groups;
}

QuestCardData QuestCards::Card(const Quest& quest) const {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const auto& season = caches.SeasonCache->CurrentSeason();
  // An old quest is worth 0 points, which also hides the star on its card. Without a current
  // season no quest counts as old.
  const bool needsPass = NeedsPass(quest), isOld = season && quest.IsFromPreviousSeason(season->Id());
  // A quest that needs the pass is a link even when it is old or the season has ended; the others
  // ask the redirect callback.
  return {.Id = quest.Id,
          .Name = QuestName(quest, _services),
          .Description = QuestShortDescription(quest, _services),
          .Icon = quest.IsPremium()
                      ? "star"
                      : IconOf(quest.IconType(*_services->Configs->QuestsConfig,
                                              caches.PlayerCache->HighestUnlockedTour().TourId)),
          .Score = quest.Score,
          .TargetScore = quest.TargetScore,
          .Points = isOld ? 0 : quest.Rewards.GetPoints(caches.PremiumCache->IsEnabled()),
          .Rewards = Rewards(quest.Rewards.Reward),
          .IsOfPass = quest.IsPremium(),
          .NeedsPass = needsPass,
          .IsClaimed = quest.Claimed,
          .IsLoading = quest.Rerolled || (quest.Expired(*_services->Clock) && !quest.Completed()),
          .IsLink = needsPass || (!isOld && !HasSeasonEnded() && _links.CanRedirectQuest(quest)),
          .Claim = ClaimButton(quest.Completed()),
          .Swap = SwapButton(quest)};
}

std::vector<QuestCardData> QuestCards::Cards(const std::vector<std::shared_ptr<Quest>>& quests) const {
  std::vector<QuestCardData> cards;
  for (const auto& quest : quests) cards.push_back(Card(*quest));
  return cards;
}

// Presents the victory bag nearest to opening as a quest: its points become the score and
// PointsToUnlock the target. The swap button and the pass flags keep their defaults, so it can't
// be swapped or locked.
std::vector<QuestCardData> QuestCards::PointsBag() const {
  const metagame::MetagameVictoryBag* bag = _services->Caches->BagCache->ClosestToOpenVictoryBag();
  if (!bag) return {};
  const metagame::VictoryBagConfig& config = _services->Configs->BagsConfig->GetVictoryBagConfig();
  const std::string& tour = _services->Caches->PlayerCache->HighestUnlockedTour().TourId;
  QuestCardData card{
      .Id = std::string(kVictoryBag),
      .Name = Localizer::Localize("quest_name_points_bag"),
      .Description = Localizer::Localize("main_menu_victory_bag_description", {bag->PointsToUnlock}),
      .Icon = "gold_bag",
      .Score = bag->Points,
      .TargetScore = bag->PointsToUnlock,
      .Points = _services->Caches->PremiumCache->IsEnabled()
                    ? config.RewardTrackClaimScore
                    : config.GetQuestChestPoints(*_services->Configs->QuestsConfig, tour),
      .Rewards = Rewards({.Chests = {{std::string(metagame::MetagameBagType::Victory), 1}}}),
      .IsLink = !HasSeasonEnded() && _links.CanRedirectPointsBag(*bag),
      .Claim = ClaimButton(bag->IsReadyToOpen(*_services->Clock))};
  // Tickets depend on the highest unlocked tour. They are entered with amount 0, so the card shows
  // the kinds without a quantity, and a kind listed twice appears once.
  if (const auto prizes = config.PrizePerTour.find(tour); prizes != config.PrizePerTour.end()) {
    metagame::PackReward::Amounts tickets;
    for (const auto& ticket : prizes->second.Tickets) tickets[ticket.Id] = 0;
    if (QuestRewardGroup group = Tickets(tickets); !group.empty()) card.Rewards.push_back(std::move(group));
  }
  // The unlock time and the clock are copied, so the callback doesn't rely on the bag pointer
  // later. For an unlock 90 seconds ahead it returns 90; after that moment it goes negative, and
  // the strip holds it at 0.
  if (bag->IsOnCooldown(*_services->Clock))
    card.TimeToExpire = [until = bag->UnlockAt, clock = _services->Clock] { return until - clock->Now(); };
  return {std::move(card)};
}

std::vector<QuestsSectionDescriptor> QuestCards::Sections() const {
  const metagame::MetagameQuestsCache& quests = *_services->Caches->QuestsCache;
  std::vector<std::shared_ptr<Quest>> daily = quests.ActiveQuests();
  // Unclaimed quests that expired this season follow the active ones in the daily section.
  std::ranges::copy(quests.UnclaimedExpiredQuestsFromCurrentSeason(), std::back_inserter(daily));
  // Held by value, since the seasonal countdown uses it after this method has returned. Without a
  // season that countdown reports 0.
  const auto season = _services->Caches->SeasonCache->CurrentSeason();
  // All four sections are returned, even those without cards; the first has no title.
  return {
      {.Quests = PointsBag()},
      {.TitleLocKey = "previous_seasons", .Quests = Cards(quests.UnclaimedExpiredQuestsFromPreviousSeason())},
      {.TitleLocKey = "daily_quests_label",
       .RefreshLocKey = "daily_quests_refresh_in",
       .TimeToExpire = [cache = _services->Caches->QuestsCache] { return cache->TimeToExpire(); },
       .Quests = Cards(daily)},
      {.TitleLocKey = "seasonal_quests_label",
       .RefreshLocKey = "seasonal_quests_refresh_in",
       .TimeToExpire = [season] { return season ? season->RemainingTime() : 0; },
       .Quests = Cards(quests.SeasonalQuests())}};
}

}  // namespace ui
