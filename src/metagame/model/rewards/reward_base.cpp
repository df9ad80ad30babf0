/*
 * Converts rewards between JSON entries and RewardBase objects. Reading goes through Entry, whose
 * field table lets "id" and "metadata" be absent, and then turns the loose metadata into one of
 * the alternatives of RewardMetadata. Writing chooses the metadata key from the alternative that
 * is held, so both directions must change together.
 */
#include "metagame/model/rewards/reward_base.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

struct Entry {
  std::string id;
  int32_t quantity = 0;
  json::Value metadata;
};

constexpr const char *kRerolls = "chestRerolls", *kLevel = "level";

}  // namespace
}  // namespace metagame

FIELDS(metagame::Entry, {"id", &R::id, json::Optional}, {"quantity", &R::quantity},
       {"metadata", &R::metadata, json::Optional})

namespace metagame {

RewardList RewardBase::GetRewardContentFromJson(const json::Value& data, std::string_view rewardsKey) {
  RewardList rewards;
  for (const Entry& entry : json::Read<std::vector<Entry>>(data[rewardsKey], json::Complete, rewardsKey)) {
    // The first entry with an id creates the reward and fixes its metadata; later ones only add
    // their quantity. Quantities 2 and 3 for one id give a single reward of 5.
    const auto known =
        std::ranges::find_if(rewards, [&](const auto& reward) { return reward->Id == entry.id; });
    if (known != rewards.end()) {
      (*known)->Quantity += entry.quantity;
      continue;
    }
    auto reward = std::make_shared<RewardBase>(RewardBase{entry.id, entry.quantity, nullptr});
    // The order sets the priority: cap report, then rerolls, then level. A malformed report yields
    // nothing here, so the other keys are still tried. If none fits, Metadata stays null.
    if (const auto cap = WildcardCapResultParser::TryParse(entry.metadata))
      reward->Metadata = std::make_shared<RewardMetadata>(*cap);
    else if (const json::Value& rerolls = entry.metadata[kRerolls]; rerolls.IsNumber())
      reward->Metadata =
          std::make_shared<RewardMetadata>(BagRewardMetadata{static_cast<int32_t>(rerolls.Int())});
    else if (const json::Value& level = entry.metadata[kLevel]; level.IsNumber())
      reward->Metadata =
          std::make_shared<RewardMetadata>(ItemRewardMetadata{static_cast<int32_t>(level.Int())});
    rewards.push_back(std::move(reward));
  }
  return rewards;
}

json::Value RewardBase::ToJson() const {
  json::Value entry = json::Object({{"id", Id}, {"quantity", Quantity}});
  // std::get_if returns null for a null variant pointer, so a reward without metadata passes all
  // three tests and gets no "metadata" key.
  if (const WildcardCapResult* const cap = WildcardCap())
    entry.Set("metadata", WildcardCapResultParser::ToMetadata(*cap));
  else if (const auto* const bag = std::get_if<BagRewardMetadata>(Metadata.get()))
    entry.Set("metadata", json::Object({{kRerolls, bag->ChestRerolls}}));
  else if (const auto* const item = std::get_if<ItemRewardMetadata>(Metadata.get()))
    entry.Set("metadata", json::Object({{kLevel, item->Level}}));
  return entry;
}

}  // namespace metagame
