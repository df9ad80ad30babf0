#include "metagame/model/rewards/pack_reward.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "metagame/model/events/metagame_tokens_config.h"
#include "metagame/model/rewards/reward_config.h"

using enum json::Mark;

FIELDS(metagame::PackReward, {"hardCurrency", &R::HardCurrency, Optional},
       {"softCurrency", &R::SoftCurrency, Optional}, {"bullseyeTickets", &R::BullseyeTickets, Optional},
       {"chestsRerolls", &R::ChestsRerolls, Optional}, {"noReward", &R::NoReward, Optional},
       {"chestsTourId", &R::ChestsTour, Optional}, {"chests", &R::Chests, Optional},
       {"items", &R::Items, Optional}, {"boosters", &R::Boosters, Optional},
       {"tickets", &R::Tickets, Optional}, {"itemsLevel", &R::ItemsLevel, Optional},
       {"signatureMoves", &R::SignatureMoves, Optional}, {"skins", &R::Skins, Optional},
       {"titles", &R::Titles, Optional})

namespace metagame {

std::string PackReward::ChestsTourId() const {
  return core::IsBlank(ChestsTour) && SuitableTourRetriever ? SuitableTourRetriever() : ChestsTour;
}

std::vector<std::string> PackReward::OrderedChests() const {
  std::vector<std::string> subtypes;
  for (const auto& [subtype, count] : Chests) subtypes.push_back(subtype);
  std::ranges::sort(subtypes);
  return subtypes;
}

bool PackReward::HasRewards() const {
  return HasVisibleRewards([](const std::string&) { return false; });
}

bool PackReward::HasVisibleRewards(const std::function<bool(const std::string& itemId)>& isHiddenItem) const {
  return HasCurrency() || !Boosters.empty() || !Tickets.empty() ||
         !std::ranges::all_of(Items, [&](const auto& item) { return isHiddenItem(item.first); });
}

BagItemPrize PackReward::First(const Amounts& amounts) {
  if (amounts.empty()) return {};
  const auto& [id, quantity] = amounts.AtIndex(0);
  return {id, quantity};
}

void PackReward::ExchangeExpiredTokensForSoftCurrency(
    const std::function<bool(const std::string& kind)>& isAvailable, const MetagameTokensConfig& tokens) {
  Amounts left;
  for (const auto& [kind, quantity] : Tickets)
    if (isAvailable(kind) || !tokens.HasToken(kind))
      left[kind] = quantity;
    else
      SoftCurrency += quantity * tokens.CoinsPerExpiredToken(kind);
  Tickets = std::move(left);
}

std::vector<BagItemPrize> PackReward::AsBagItemPrize(const Amounts& amounts) {
  std::vector<BagItemPrize> prizes;
  for (const auto& [id, quantity] : amounts) prizes.push_back({id, quantity});
  return prizes;
}

MetagameBagPrize PackReward::AsBagPrize() const {
  MetagameBagPrize prize{.BaseSoftCurrency = SoftCurrency,
                         .HardCurrency = HardCurrency,
                         .Items = AsBagItemPrize(Items),
                         .Boosters = AsBagItemPrize(Boosters),
                         .Tickets = AsBagItemPrize(Tickets),
                         .RewardContent = ConvertToNewRewardsModel()};
  prize.WildcardCapConvertedSoftCurrency =
      MetagameBagPrize::ComputeWildcardCapConvertedSoftCurrency(prize.RewardContent);
  for (const std::string& title : Titles) prize.Titles.push_back({title, 1});
  return prize;
}

RewardList PackReward::ConvertToNewRewardsModel() const {
  RewardList rewards;
  const auto add = [&](std::string_view id, int32_t quantity,
                       std::shared_ptr<const RewardMetadata> metadata = nullptr) {
    rewards.push_back(
        std::make_shared<RewardBase>(RewardBase{std::string(id), quantity, std::move(metadata)}));
  };
  if (HardCurrency > 0) add(RewardIds::kHardCurrencyRewardId, HardCurrency);
  if (SoftCurrency > 0) add(RewardIds::kSoftCurrencyRewardId, SoftCurrency);
  if (BullseyeTickets > 0) add(RewardIds::kBullseyeTicketRewardId, BullseyeTickets);
  for (const auto& [id, quantity] : Items) add(id, quantity);
  for (const auto& [id, quantity] : Boosters) {
    const auto metadata = BoosterMetadata.find(id);
    add(id, quantity, metadata == BoosterMetadata.end() ? nullptr : metadata->second);
  }
  for (const auto& [subtype, quantity] : Chests)
    add(BagRewardConfig::CreateBagRewardId(BagConfigType::MatchBag, ChestsTourId(), subtype), quantity,
        std::make_shared<RewardMetadata>(BagRewardMetadata{ChestsRerolls}));
  for (const auto& [kind, quantity] : Tickets) add(kind, quantity);
  for (const auto* ids : {&Skins, &Titles})
    for (const std::string& id : *ids) add(id, 1);
  return rewards;
}

RewardList ClaimedReward::ConvertToNewRewardsModel() const {
  RewardList rewards = PackReward.ConvertToNewRewardsModel();
  for (const std::string& skin : NewSkins)
    rewards.push_back(std::make_shared<RewardBase>(RewardBase{skin, 1, nullptr}));
  return rewards;
}

}  // namespace metagame
