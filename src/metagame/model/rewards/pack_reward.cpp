/*
 * Reads packs and turns them into the forms that the rest of the program works with: lists of
 * rewards and bag prizes. Both kinds of list are collected by PackEntries, which puts currencies
 * first, but they differ in order and content: Entries is for granting, ConvertToNewRewardsModel
 * for showing. AsBagPrize and ClaimedReward build on the latter.
 */
#include "metagame/model/rewards/pack_reward.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "metagame/model/events/metagame_tokens_config.h"
#include "metagame/model/rewards/reward_config.h"

using enum json::Mark;

// Every field is optional, so a document names only what its pack gives. SuitableTourRetriever and
// BoosterMetadata aren't read from documents; code has to set them.
FIELDS(metagame::PackReward, {"hardCurrency", &R::HardCurrency, Optional},
       {"softCurrency", &R::SoftCurrency, Optional}, {"bullseyeTickets", &R::BullseyeTickets, Optional},
       {"chestsRerolls", &R::ChestsRerolls, Optional}, {"noReward", &R::NoReward, Optional},
       {"chestsTourId", &R::ChestsTour, Optional}, {"chests", &R::Chests, Optional},
       {"items", &R::Items, Optional}, {"boosters", &R::Boosters, Optional},
       {"tickets", &R::Tickets, Optional}, {"itemsLevel", &R::ItemsLevel, Optional},
       {"signatureMoves", &R::SignatureMoves, Optional}, {"skins", &R::Skins, Optional},
       {"titles", &R::Titles, Optional})

namespace metagame {

// Asks the retriever anew on each call and doesn't store its answer, so the result can change
// between calls. Without a retriever, a blank tour is returned as it is.
std::string PackReward::ChestsTourId() const {
  return core::IsBlank(ChestsTour) && SuitableTourRetriever ? SuitableTourRetriever() : ChestsTour;
}

// Sorting makes the result independent of the order in the document: silver, gold becomes gold,
// silver.
std::vector<std::string> PackReward::OrderedChests() const {
  std::vector<std::string> subtypes;
  for (const auto& [subtype, count] : Chests) subtypes.push_back(subtype);
  std::ranges::sort(subtypes);
  return subtypes;
}

bool PackReward::HasRewards() const {
  return HasVisibleRewards([](const std::string&) { return false; });
}

// Without items, all_of is true, so an empty list counts as nothing to see. One item that isn't
// hidden is enough for true. Only the presence of boosters, tickets and items matters, not their
// quantities. BullseyeTickets and NoReward aren't looked at.
bool PackReward::HasVisibleRewards(const std::function<bool(const std::string& itemId)>& isHiddenItem) const {
  return HasCurrency() || !Boosters.empty() || !Tickets.empty() ||
         !std::ranges::all_of(Items, [&](const auto& item) { return isHiddenItem(item.first); });
}

BagItemPrize PackReward::First(const Amounts& amounts) {
  if (amounts.empty()) return {};
  const auto& [id, quantity] = amounts.AtIndex(0);
  return {id, quantity};
}

// Three expired tokens worth 20 coins each add 60 to SoftCurrency and leave Tickets. Kinds that
// the config doesn't know stay, as there is no rate for them. The remaining tickets are collected
// in a new map, so that nothing is erased during the loop, and keep their order.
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

// Bags and skins have no list of their own here and appear only in RewardContent. Item levels and
// signature moves are left out entirely.
MetagameBagPrize PackReward::AsBagPrize() const {
  MetagameBagPrize prize{.BaseSoftCurrency = SoftCurrency,
                         .HardCurrency = HardCurrency,
                         .Items = AsBagItemPrize(Items),
                         .Boosters = AsBagItemPrize(Boosters),
                         .Tickets = AsBagItemPrize(Tickets),
                         .RewardContent = ConvertToNewRewardsModel()};
  // Has to follow the initialization, as it is computed from the finished RewardContent.
  prize.WildcardCapConvertedSoftCurrency =
      MetagameBagPrize::ComputeWildcardCapConvertedSoftCurrency(prize.RewardContent);
  for (const std::string& title : Titles) prize.Titles.push_back({title, 1});
  return prize;
}

namespace {

// Collects rewards in the order of the calls. Keeps a reference to the pack, so it must not
// outlive it.
class PackEntries {
 public:
  // Currencies of 0 or less get no entry. The other methods don't filter: they add whatever
  // quantity the pack has.
  explicit PackEntries(const PackReward& pack) : _pack(pack) {
    if (pack.HardCurrency > 0) Add(RewardIds::kHardCurrencyRewardId, pack.HardCurrency);
    if (pack.SoftCurrency > 0) Add(RewardIds::kSoftCurrencyRewardId, pack.SoftCurrency);
    if (pack.BullseyeTickets > 0) Add(RewardIds::kBullseyeTicketRewardId, pack.BullseyeTickets);
  }

  void Add(std::string_view id, int32_t quantity, std::shared_ptr<const RewardMetadata> metadata = nullptr) {
    rewards.push_back(
        std::make_shared<RewardBase>(RewardBase{std::string(id), quantity, std::move(metadata)}));
  }
  void AddAll(const PackReward::Amounts& amounts) {
    for (const auto& [id, quantity] : amounts) Add(id, quantity);
  }
  // Makes one entry per subtype, with the number of bags as its quantity. The metadata holds the
  // pack's own rerolls; the tour's limit from MetagameBagsConfig isn't applied here.
  void AddBags(const std::string& subtype, int32_t quantity) {
    Add(BagRewardConfig::CreateBagRewardId(BagConfigType::MatchBag, _pack.ChestsTourId(), subtype), quantity,
        std::make_shared<RewardMetadata>(BagRewardMetadata{_pack.ChestsRerolls}));
  }
  // A booster without metadata gets null.
  void AddBoosters() {
    for (const auto& [id, quantity] : _pack.Boosters) {
      const auto metadata = _pack.BoosterMetadata.find(id);
      Add(id, quantity, metadata == _pack.BoosterMetadata.end() ? nullptr : metadata->second);
    }
  }

  RewardList rewards;

 private:
  const PackReward& _pack;
};

}  // namespace

// Lists currencies, items, boosters, bags, tickets, skins and titles, in this order. Unlike
// Entries, it sorts nothing and keeps skins in their given order.
RewardList PackReward::ConvertToNewRewardsModel() const {
  PackEntries entries(*this);
  entries.AddAll(Items);
  entries.AddBoosters();
  for (const auto& [subtype, quantity] : Chests) entries.AddBags(subtype, quantity);
  entries.AddAll(Tickets);
  for (const auto* ids : {&Skins, &Titles})
    for (const std::string& id : *ids) entries.Add(id, 1);
  // A member of a local object isn't moved automatically on return, so std::move saves copying the
  // list.
  return std::move(entries.rewards);
}

// The order matters. Signature moves come before cards, as a move can unlock the character whose cards
// follow. Skins are reversed, so that the player ends up wearing the first one. Wildcards come after the
// cards, as the player's cards decide what surplus wildcards are converted into.
RewardList PackReward::Entries() const {
  PackEntries entries(*this);
  for (const std::string& subtype : OrderedChests()) entries.AddBags(subtype, Chests.at(subtype));
  entries.AddAll(Tickets);
  entries.AddAll(SignatureMoves);
  // The temporary std::map sorts the cards by id, so their order doesn't depend on the document.
  // Tickets, signature moves and boosters keep the order of their own maps.
  for (const auto& [id, quantity] : std::map(Items.begin(), Items.end())) {
    const auto level = ItemsLevel.find(id);
    entries.Add(id, quantity,
                level == ItemsLevel.end()
                    ? nullptr
                    : std::make_shared<RewardMetadata>(ItemRewardMetadata{level->second}));
  }
  for (auto skin = Skins.rbegin(); skin != Skins.rend(); ++skin) entries.Add(*skin, 1);
  entries.AddBoosters();
  for (const std::string& title : Titles) entries.Add(title, 1);
  return std::move(entries.rewards);
}

// New skins follow everything from the pack. They aren't compared with the pack's Skins, so an id
// in both gets two entries.
RewardList ClaimedReward::ConvertToNewRewardsModel() const {
  RewardList rewards = PackReward.ConvertToNewRewardsModel();
  for (const std::string& skin : NewSkins)
    rewards.push_back(std::make_shared<RewardBase>(RewardBase{skin, 1, nullptr}));
  return rewards;
}

}  // namespace metagame
