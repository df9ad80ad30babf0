#include "metagame/model/rewards/reward_base.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

struct Entry {
  std::string id;
  int32_t quantity = 0;
  json::Value metadata;
};

}  // namespace
}  // namespace metagame

FIELDS(metagame::Entry, {"id", &R::id, json::Optional}, {"quantity", &R::quantity},
       {"metadata", &R::metadata, json::Optional})

namespace metagame {

RewardList RewardBase::GetRewardContentFromJson(const json::Value& data, std::string_view rewardsKey) {
  RewardList rewards;
  for (const Entry& entry : json::Read<std::vector<Entry>>(data[rewardsKey], json::Complete, rewardsKey)) {
    const auto known =
        std::ranges::find_if(rewards, [&](const auto& reward) { return reward->Id == entry.id; });
    if (known != rewards.end()) {
      (*known)->Quantity += entry.quantity;
      continue;
    }
    auto reward = std::make_shared<RewardBase>(RewardBase{entry.id, entry.quantity, nullptr});
    if (const auto cap = WildcardCapResultParser::TryParse(entry.metadata))
      reward->Metadata = std::make_shared<RewardMetadata>(*cap);
    else if (const json::Value& rerolls = entry.metadata["chestRerolls"]; rerolls.IsNumber())
      reward->Metadata =
          std::make_shared<RewardMetadata>(BagRewardMetadata{static_cast<int32_t>(rerolls.Int())});
    rewards.push_back(std::move(reward));
  }
  return rewards;
}

}  // namespace metagame
