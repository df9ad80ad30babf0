#include "metagame/model/rewards/reward_base.h"

#include "engine/core/fields.h"

FIELDS(metagame::RewardBase, {"Id", &R::Id, json::Plain, "id"},
       {"Quantity", &R::Quantity, json::Plain, "quantity"},
       {"Metadata", &R::Metadata, json::Optional, "metadata"})

namespace metagame {

std::vector<RewardBase> RewardBase::GetRewardContentFromJson(const json::Value& data,
                                                             std::string_view rewardsKey) {
  std::vector<RewardBase> merged;
  if (!data.Contains(rewardsKey)) return merged;
  for (RewardBase& reward :
       json::Read<std::vector<RewardBase>>(data[rewardsKey], json::Complete, "rewards")) {
    const auto known = std::ranges::find(merged, reward.Id, &RewardBase::Id);
    if (known == merged.end())
      merged.push_back(std::move(reward));
    else
      known->Quantity += reward.Quantity;
  }
  return merged;
}

}  // namespace metagame
