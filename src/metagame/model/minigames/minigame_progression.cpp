#include "metagame/model/minigames/minigame_progression.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "metagame/model/events/events_list.h"

namespace metagame {
namespace {

constexpr std::string_view kKinds[] = {"coins",  "gems", "chest", "string",       "character", "skin",
                                       "common", "rare", "epic",  "energy_drink", "double_sp"};

struct Reward : MilestoneReward {
  std::string kind;
};

}  // namespace

RewardKind GetRewardKind(std::string_view type, std::string_view rewardGroup) {
  if (type == "booster")
    return rewardGroup == "energy_drink" || rewardGroup == "double_sp" ? GetRewardKind(rewardGroup)
                                                                       : RewardKind::None;
  return static_cast<RewardKind>(std::ranges::find(kKinds, type) - std::begin(kKinds));
}

std::string_view RewardKindToType(RewardKind kind) {
  const auto index = static_cast<size_t>(kind);
  return index < std::size(kKinds) ? kKinds[index] : std::string_view();
}

static void ReadReward(const json::Place& place, const json::Value& value, MilestoneReward& target) {
  Reward reward;
  json::ReadInto(place, value, reward);
  reward.RewardKind = GetRewardKind(reward.kind, reward.RewardGroup);
  target = std::move(reward);
}

static json::Value WriteReward(const MilestoneReward& reward) {
  return json::Object({{"amount", reward.Amount},
                       {"rewardKind", RewardKindToType(reward.RewardKind)},
                       {"rewardGroup", reward.RewardGroup},
                       {"fixedRewardID", reward.FixedRewardID}});
}

}  // namespace metagame

FIELDS(metagame::Reward, {"amount", &R::Amount}, {"rewardKind", &R::kind}, {"rewardGroup", &R::RewardGroup},
       {"fixedRewardID", &R::FixedRewardID})
JSON_TYPE(metagame::MilestoneReward, metagame::ReadReward, metagame::WriteReward)
FIELDS(metagame::MinigameMilestone, {"requiredXP", &R::RequiredXP}, {"type", &R::Type},
       {"rewards", &R::Rewards}, {"claimed", &R::Claimed})
FIELDS(metagame::MinigameProgression, {"currentXP", &R::CurrentXP}, {"milestones", &R::Milestones})

#define NAME(Field) \
  { #Field, &R::Field, json::Optional }
FIELDS(metagame::MinigameReward, NAME(Id), NAME(Quantity), NAME(Metadata))
FIELDS(metagame::PopABarrelData, NAME(PopABarrelResult), NAME(TotalDuration), NAME(MatchId),
       NAME(StringWithBonus), NAME(StringStats), NAME(MatchCount), NAME(GoldenTime), NAME(HardCurrencyCost),
       NAME(BombHitXP), NAME(BarrelHitXP), NAME(BarrelBreakXP), NAME(PointsGoldenClock),
       NAME(GoldenClockMatchCount))
FIELDS(metagame::FreeKickFinishedData, NAME(Goals))
FIELDS(metagame::MinigameFinishedMatch, NAME(MatchXP), NAME(MatchRewards), NAME(PopABarrelData),
       NAME(FreeKickData))
#undef NAME

namespace metagame {

int32_t MinigameProgression::GetLevelForXp(int32_t xp) const {
  return static_cast<int32_t>(std::ranges::count_if(Milestones, [&](const MinigameMilestone& milestone) {
    return milestone.IsLevel() && milestone.RequiredXP > 0 && milestone.RequiredXP <= xp;
  }));
}

bool MinigameProgression::IsOnFinalLevel() const {
  const MinigameMilestone* last = GetFinalLevelMilestone();
  return last && CurrentXP >= last->RequiredXP;
}

const MinigameMilestone* MinigameProgression::GetFinalLevelMilestone() const {
  const auto last =
      std::find_if(Milestones.rbegin(), Milestones.rend(), std::mem_fn(&MinigameMilestone::IsLevel));
  return last == Milestones.rend() ? nullptr : &*last;
}

const MinigameMilestone* MinigameProgression::GetLevelMilestone(int32_t level) const {
  for (const MinigameMilestone& milestone : Milestones)
    if (milestone.IsLevel() && GetLevelForXp(milestone.RequiredXP) == level) return &milestone;
  return nullptr;
}

int32_t MinigameProgression::GetXpForCurrentLevel() const {
  const MinigameMilestone* level = GetLevelMilestone(GetPlayerLevel());
  return level ? level->RequiredXP : 0;
}

int32_t MinigameProgression::GetMilestoneIndex() const {
  const auto next = std::ranges::upper_bound(Milestones, CurrentXP, {}, &MinigameMilestone::RequiredXP);
  return static_cast<int32_t>(next - Milestones.begin()) - 1;
}

float MinigameProgression::ProgressionOnCurrentLevel() const {
  if (Milestones.empty()) return 0;
  const int32_t index = GetMilestoneIndex();
  if (index + 1 == std::ssize(Milestones)) return 1;
  const int32_t from = index < 0 ? 0 : Milestones[index].RequiredXP;
  return static_cast<float>(CurrentXP - from) / static_cast<float>(Milestones[index + 1].RequiredXP - from);
}

int32_t MinigameProgression::QuantityRewardsToClaim() const {
  size_t count = 0;
  for (const MinigameMilestone& milestone : Milestones)
    if (!milestone.Claimed && milestone.RequiredXP < CurrentXP) count += milestone.Rewards.size();
  return static_cast<int32_t>(count);
}

std::vector<const MinigameMilestone*> MinigameProgression::GetRewardTrackMilestones() const {
  std::vector<const MinigameMilestone*> track;
  for (const MinigameMilestone& milestone : Milestones)
    if (milestone.RequiredXP >= 1) track.push_back(&milestone);
  return track;
}

bool MinigameInstance::IsAvailable(const foundation::IClock& clock) const {
  const int64_t now = clock.Now();
  return EventItem && now >= EventItem->StartDate.ToUtc().UnixSeconds() &&
         now <= EventItem->EndDate.ToUtc().UnixSeconds();
}

int32_t MinigameInstance::GetEntryTokenCostForCurrentLevel() const {
  const int32_t level = PlayerProgression.GetPlayerLevel();
  const auto cost = EntryTokensPerLevel.find(level);
  if (cost == EntryTokensPerLevel.end())
    throw core::OutOfRange("the minigame has no entry cost for level " + std::to_string(level));
  return cost->second;
}

std::shared_ptr<RewardBase> MinigameReward::ToReward() const {
  const auto cap = WildcardCapResultParser::TryParse(Metadata);
  return std::make_shared<RewardBase>(
      RewardBase{Id, Quantity, cap ? std::make_shared<const RewardMetadata>(*cap) : nullptr});
}

RewardList MinigameFinishedMatch::GetMatchRewardsList() const {
  RewardList rewards;
  for (const MinigameReward& reward : MatchRewards) rewards.push_back(reward.ToReward());
  return rewards;
}

}  // namespace metagame
