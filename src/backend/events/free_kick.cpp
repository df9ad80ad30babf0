#include "backend/events/free_kick.h"

#include "backend/refusal.h"
#include "engine/core/fields.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::FreeKickPassMilestoneDto;

json::Value FreeKickMatch(const json::Value& rules, const std::string& characterId) {
  json::Value match = rules.At("match");
  match.Set("characterID", characterId);
  int32_t points = 0;
  for (const auto& stage :
       json::Read<metagame::FreeKickMatchData>(match, json::Lenient, "minigames/free_kick/match").Stages)
    if (stage.Target) points += stage.Target->ScoreMultiplier;
  match.Set("maxGoals", points);
  return match;
}

int32_t CountGoals(const json::Value& match, int64_t seconds) {
  try {
    const auto played = json::Read<metagame::FreeKickMatchData>(match, json::Lenient, "free kick match");
    if (played.GameTicks < 0) throw core::Argument("fewer balls than none");
    constexpr double secondsToPlayer = 1.2;  // flight time of each ball from the machine
    const double balls = 1 + std::max<double>(seconds, 0) / secondsToPlayer;
    int32_t most = 0;
    for (size_t stage = 0; stage < played.Stages.size() && stage + 1 <= balls; ++stage)
      if (const auto& target = played.Stages[stage].Target) most += target->ScoreMultiplier;
    return std::clamp(played.Result.Goals, 0, std::clamp(played.MaxGoals, 0, most));
  } catch (const core::Error& error) {
    throw Refusal(TarrowCodes::BadRequest, error.what());
  }
}

FreeKickPass::FreeKickPass(json::Value rules, const std::string& event, const json::Value& state) {
  if (state.IsObject())
    for (const auto& [key, value] : state.Members()) rules.Set(key, value);
  rules.Set("instanceId", event);
  _pass = json::Read<metagame::FreeKickPassDto>(rules, json::Lenient, "minigames/free_kick/pass");
  for (FreeKickPassMilestoneDto& milestone : _pass.Milestones) {
    milestone.FreeClaimed = milestone.RequiredScore <= _pass.LastClaimedFreeScore;
    milestone.PaidClaimed = milestone.RequiredScore <= _pass.LastClaimedPaidScore;
  }
}

json::Value FreeKickPass::State() const {
  return json::Object({{"score", _pass.Score},
                       {"lastClaimedFreeScore", _pass.LastClaimedFreeScore},
                       {"lastClaimedPaidScore", _pass.LastClaimedPaidScore},
                       {"paidUnlocked", _pass.PaidUnlocked}});
}

static metagame::MilestoneReward ToReward(const metagame::FreeKickPassRewardDto& reward) {
  return {reward.Amount, metagame::GetRewardKind(reward.RewardKind, reward.RewardGroup), reward.RewardGroup,
          reward.FixedRewardId};
}

json::Value FreeKickPass::Describe(
    const std::function<std::string(const metagame::MilestoneReward&)>& idOf) const {
  metagame::FreeKickPassDto pass = _pass;
  for (FreeKickPassMilestoneDto& milestone : pass.Milestones)
    for (auto* rewards : {&milestone.FreeReward, &milestone.PaidReward})
      for (metagame::FreeKickPassRewardDto& reward : *rewards) reward.FixedRewardId = idOf(ToReward(reward));
  return json::From(pass, {.naming = json::Naming::LowerCamel});
}

void FreeKickPass::Unlock(std::string_view sku) {
  if (sku != _pass.PaidProductSku) throw Refusal(TarrowCodes::Forbidden, "something else was paid for");
  _pass.PaidUnlocked = true;
}

std::vector<metagame::MilestoneReward> FreeKickPass::Claim(std::string_view instanceId, bool isPaid) {
  if (instanceId != _pass.InstanceId) throw Refusal(TarrowCodes::NotFound, "this pass has ended");
  if (isPaid && !_pass.PaidUnlocked) throw Refusal(TarrowCodes::Forbidden, "these prizes take the paid pass");
  const auto claimed =
      isPaid ? &FreeKickPassMilestoneDto::PaidClaimed : &FreeKickPassMilestoneDto::FreeClaimed;
  const auto rewards = isPaid ? &FreeKickPassMilestoneDto::PaidReward : &FreeKickPassMilestoneDto::FreeReward;
  const auto next = std::ranges::find_if(_pass.Milestones, [&](const FreeKickPassMilestoneDto& milestone) {
    return !(milestone.*claimed) && !(milestone.*rewards).empty();
  });
  if (next == _pass.Milestones.end()) throw Refusal(TarrowCodes::AlreadyClaimed, "you have them all");
  if (next->RequiredScore > _pass.Score) throw Refusal(TarrowCodes::Forbidden, "that isn't reached yet");
  (isPaid ? _pass.LastClaimedPaidScore : _pass.LastClaimedFreeScore) = next->RequiredScore;
  std::vector<metagame::MilestoneReward> given;
  std::ranges::transform(*next.*rewards, std::back_inserter(given), ToReward);
  return given;
}

std::vector<metagame::MilestoneReward> FreeKickPass::Unclaimed() const {
  std::vector<metagame::MilestoneReward> left;
  for (const FreeKickPassMilestoneDto& milestone : _pass.Milestones) {
    if (milestone.RequiredScore > _pass.Score) continue;
    const auto add = [&](const auto& rewards) {
      std::ranges::transform(rewards, std::back_inserter(left), ToReward);
    };
    if (!milestone.FreeClaimed) add(milestone.FreeReward);
    if (_pass.PaidUnlocked && !milestone.PaidClaimed) add(milestone.PaidReward);
  }
  return left;
}

}  // namespace backend
