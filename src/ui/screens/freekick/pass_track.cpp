/*
 * Turns the pass as the server describes it into what the season's widgets can draw. One builder
 * makes the reward track, with the contents and the state of every prize, and another makes the
 * progress bar's state from the score now and the score last seen. The prize factory then chooses
 * between a card and a plain item for the pictures. The builders keep nothing between calls, and
 * they rely on the milestones being in ascending order of score.
 */
#include "ui/screens/freekick/pass_track.h"

#include "assets/factories/feature_assets.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "metagame/model/rewards/reward_config.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace ui {

using metagame::FreeKickPassDto;
using metagame::FreeKickPassMilestoneDto;
using metagame::FreeKickPassRewardDto;
using metagame::ItemRarity;
using metagame::PackReward;

namespace {

using Boosters = metagame::MetagameBoostersConfig;

// The fixed id wins if it is itself a wildcard. Otherwise the reward's group is looked up, and an
// empty result tells ApplyOne that this is no wildcard.
std::string WildcardBoosterId(const FreeKickPassRewardDto& reward) {
  return Boosters::IsWildcard(reward.FixedRewardId)
             ? reward.FixedRewardId
             : std::string(Boosters::WildcardNamed(reward.RewardGroup));
}

void AddBag(PackReward& pack, const FreeKickPassRewardDto& reward) {
  using metagame::BagRewardConfig;
  const std::string& id = reward.FixedRewardId;
  // A valid id has exactly four colons. The prefix uses two of them, so two more must follow. Any
  // other id is reported and its bag left out, while the pack's remaining rewards are still added.
  if (!id.starts_with("match::") || std::ranges::count(id, ':') != 4)
    return platform::ObservabilityToolsWrapper::RecordException(
        core::Format("FK pass chest reward has invalid fixedRewardId: '" + id + "'"));
  // A pack has room for one tour, so with several bags the last one's tour stands. Amounts of the
  // same subtype add up.
  pack.ChestsTour = BagRewardConfig::ExtractBagTourId(id);
  pack.Chests[std::string(BagRewardConfig::ExtractBagSubtype(id))] += reward.Amount;
}

void ApplyOne(PackReward& pack, const FreeKickPassRewardDto& reward) {
  using enum metagame::RewardKind;
  // Counts the reward under its fixed id, or under the given substitute if it has none. With
  // neither, nothing is added, so no entry with an empty key arises.
  const auto add = [&](PackReward::Amounts& amounts, std::string_view otherwise) {
    const std::string id(reward.FixedRewardId.empty() ? otherwise : reward.FixedRewardId);
    if (!id.empty()) amounts[id] += reward.Amount;
  };
  // Wildcards are tested before the kind, since they can be recognised by id or group alone and
  // would otherwise be sorted by their kind.
  if (const std::string wildcard = WildcardBoosterId(reward); !wildcard.empty()) {
    pack.Boosters[wildcard] += reward.Amount;
    return;
  }
  if (reward.RewardKind == "token") return add(pack.Tickets, "");
  const metagame::RewardKind kind = metagame::GetRewardKind(reward.RewardKind, reward.RewardGroup);
  switch (kind) {
    case Coins: pack.SoftCurrency += reward.Amount; return;
    case Gems: pack.HardCurrency += reward.Amount; return;
    case Chest: return AddBag(pack, reward);
    case Strings:
    case Characters: return add(pack.Items, "");
    case Skins:
      // Skins are a list of ids and not amounts, so the skin is entered once whatever the amount
      // says.
      if (!reward.FixedRewardId.empty()) pack.Skins.push_back(reward.FixedRewardId);
      return;
    case ItemCommon:
    case ItemRare:
    // An item without a fixed id is counted under the type name of its rarity.
    case ItemEpic: return add(pack.Items, metagame::RewardKindToType(kind));
    case EnergyDrinks: return add(pack.Boosters, Boosters::kEnergyDrinkBoosterId);
    case DoubleSPs: return add(pack.Boosters, Boosters::kDoubleSPBoosterId);
    case None: return;
  }
}

// One of the pass's two tracks, free or paid.
struct Lane {
  // Pointers to members let the same rules run over the free and the paid fields of a milestone.
  std::vector<FreeKickPassRewardDto> FreeKickPassMilestoneDto::*Reward;
  bool FreeKickPassMilestoneDto::*Claimed;
  bool IsOpen;

  // A milestone without a prize counts as claimed once it is reached.
  bool IsDone(const FreeKickPassMilestoneDto& milestone) const {
    // An empty prize has nothing to claim. Left open, it would be offered as the next claim and
    // hold back the prizes after it.
    return milestone.*Claimed || (milestone.*Reward).empty();
  }
};

// Gives the states of a track's prizes. Next must be called for each milestone, in their order.
class LaneStates {
 public:
  LaneStates(const FreeKickPassDto& pass, const Lane& lane) : _pass(pass), _lane(lane) {}

  // With a score of 250 on an open track, milestones at 100 (claimed), 200, 250 and 300 give
  // Claimed, Unlocked, Ready and Locked. On a track that is not open, reached prizes that are
  // unclaimed stay Locked.
  TrackPrizeState Next(const FreeKickPassMilestoneDto& milestone) {
    using enum TrackPrizeState;
    const bool isReached = milestone.RequiredScore <= _pass.Score;
    if (milestone.*_lane.Claimed || (isReached && _lane.IsDone(milestone))) return Claimed;
    if (!isReached || !_lane.IsOpen) return Locked;
    // The first claimable prize finds the mark unset and becomes Unlocked. It sets the mark, so
    // those after it become Ready.
    return std::exchange(_hasClaimable, true) ? Ready : Unlocked;
  }

 private:
  // Only a reference is kept, so the pass must outlive this object.
  const FreeKickPassDto& _pass;
  const Lane _lane;
  bool _hasClaimable = false;
};

}  // namespace

SeasonAssetsPromise LoadFreeKickPassAssets(const Services& services) {
  return LoadSeasonAssets(services, {"freekickassetbundle.unity3d", "FreeKickPassAssets"});
}

PackReward FreeKickPassPackRewardAdapter::FromDto(std::span<const FreeKickPassRewardDto> rewards) {
  // NoReward says that the milestone lists no rewards. It stays false if rewards are listed but
  // none could be added.
  PackReward pack{.NoReward = rewards.empty()};
  for (const FreeKickPassRewardDto& reward : rewards) ApplyOne(pack, reward);
  return pack;
}

TrackData FreeKickPassRewardTrackBinder::Build(const FreeKickPassDto& pass) {
  // The two tracks are counted apart, so an unclaimed free prize does not hold back a paid one.
  LaneStates free(pass,
                  {&FreeKickPassMilestoneDto::FreeReward, &FreeKickPassMilestoneDto::FreeClaimed, true});
  LaneStates paid(pass, {&FreeKickPassMilestoneDto::PaidReward, &FreeKickPassMilestoneDto::PaidClaimed,
                         pass.PaidUnlocked});
  TrackData track{.HasPremium = pass.PaidUnlocked};
  for (const FreeKickPassMilestoneDto& milestone : pass.Milestones) {
    // Taken before the push, when the size equals the index of the new entry. The number shown to
    // the player is one higher.
    const auto index = static_cast<int32_t>(track.Rewards.size());
    track.Rewards.push_back({.FreeReward = FreeKickPassPackRewardAdapter::FromDto(milestone.FreeReward),
                             .PremiumReward = FreeKickPassPackRewardAdapter::FromDto(milestone.PaidReward),
                             .FreeState = free.Next(milestone),
                             .PremiumState = paid.Next(milestone),
                             .Tier = milestone.Tier,
                             .Number = index + 1,
                             .Index = index});
    // Both marks move forward with the loop and end on the last milestone that fits. A claim on
    // either track is enough for LastClaimed.
    if (milestone.RequiredScore <= pass.Score) track.LastUnlocked = index;
    if (milestone.FreeClaimed || milestone.PaidClaimed) track.LastClaimed = index;
  }
  return track;
}

BattlePassState FreeKickPassStateBuilder::Build(const metagame::MetagameFreeKickPassCache& cache,
                                                const TierBadges& getTierBadge) {
  // At least one milestone is needed, or the stretches below would have no target to point to.
  if (!cache.Pass() || cache.Pass()->Milestones.empty()) return {};
  const FreeKickPassDto& pass = *cache.Pass();
  const int32_t score = pass.Score, seen = cache.SeenReachedScore();
  struct Stretch {  // the way from one milestone to the next, which fills the whole bar
    const FreeKickPassMilestoneDto* Target = nullptr;
    int32_t Base = 0, Number = 0;
    // Past the last milestone the base equals the target and the length would be 0. The minimum of
    // 1 keeps the bar's target above zero.
    int32_t Length() const { return std::max(1, Target->RequiredScore - Base); }
  };
  // Finds the stretch that holds a score. With milestones at 100, 200 and 300, a score of 250
  // gives base 200, target 300 and number 3. A score of 300 runs through the loop, so base and
  // target are both 300.
  const auto stretchAt = [&](int32_t points) {
    Stretch stretch;
    for (const FreeKickPassMilestoneDto& milestone : pass.Milestones) {
      ++stretch.Number;
      stretch.Target = &milestone;
      if (milestone.RequiredScore > points) break;
      stretch.Base = milestone.RequiredScore;
    }
    return stretch;
  };
  // Scores are given relative to their stretch. With 250 now and 150 seen, the bar goes from 50 of
  // 100 in the second stretch to 50 of 100 in the third, and the higher base reports a new
  // milestone.
  const Stretch now = stretchAt(score), before = stretchAt(seen);
  const bool isComplete = now.Target->RequiredScore <= score;
  const auto badgeOf = [&](const Stretch& stretch) {
    return getTierBadge ? getTierBadge(stretch.Target->Tier) : nullptr;
  };
  return {.IsPremium = pass.PaidUnlocked,
          .PreviousScore = std::max(0, seen - before.Base),
          .CurrentScore = std::max(0, score - now.Base),
          .CurrentTargetScore = now.Length(),
          .PreviousTargetScore = before.Length(),
          .TrackLevel = now.Number,
          .UnlockedNewMilestone = !isComplete && now.Base > before.Base,
          .IsComplete = isComplete,
          .MilestoneCurrentTier = badgeOf(now),
          .MilestonePreviousTier = badgeOf(before)};
}

ItemRarity FreeKickTrackPrizeDataFactory::RarityOf(const std::string& itemId) const {
  const ItemRarity named = metagame::MetagameItemRarityExtensions::GetRarity(itemId);
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  // A rarity that follows from the id itself is used first. The configuration is read only if the
  // id gives none, and only after HasItem has confirmed the entry.
  if (named != ItemRarity::UNKNOWN || !items.HasItem(itemId)) return named;
  const metagame::MetagameItemInfo& item = items.GetItemConfig(itemId).MetagameInfo;
  // Characters and strings are shown as themselves and not as cards, so their configured rarity is
  // held back and UNKNOWN returned.
  const bool isCard = item.Type != match::ItemType::CHARACTER && item.Type != match::ItemType::STRING;
  return isCard ? item.Rarity : ItemRarity::UNKNOWN;
}

TrackPrizeType FreeKickTrackPrizeDataFactory::ResolveItemPrizeType(const std::string& itemId) const {
  // UNKNOWN is the sign for a plain item here, so a change in RarityOf also changes which prizes
  // appear as cards.
  return RarityOf(itemId) == ItemRarity::UNKNOWN ? TrackPrizeType::Item : TrackPrizeType::GenericCard;
}

assets::SpritePromise FreeKickTrackPrizeDataFactory::ResolveItemSprite(const std::string& itemId,
                                                                       TrackPrizeType type) const {
  const assets::CardRarityAsset* const card =
      type == TrackPrizeType::GenericCard ? _services->FeatureAssets->GetCardRarityAsset(RarityOf(itemId), 1)
                                          : nullptr;
  // A card's picture depends on its rarity alone. Other prizes, and rarities without a card asset,
  // take the base class's way to a sprite.
  return card ? assets::Ready(Sprites::Find(card->SpriteAddress))
              : TrackPrizeDataFactory::ResolveItemSprite(itemId, type);
}

}  // namespace ui
