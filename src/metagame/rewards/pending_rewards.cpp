/*
 * Keeps lists of rewards as JSON text in the preferences, under one key for each origin. Appending
 * reads the stored list, merges the new rewards into it and writes the whole list back. Nothing is
 * held in memory between calls, so each call works on what was last stored.
 */
#include "metagame/rewards/pending_rewards.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"

namespace metagame {
namespace {

struct StoredMetadata {
  std::optional<metagame::WildcardCapResult> WildcardCapResult;
};
struct StoredReward {
  std::string Id;
  int32_t Quantity = 0;
  std::optional<StoredMetadata> Metadata;
};

// The origin's name is part of the key, so changing a name would cut off the lists already stored
// under it.
std::string KeyOf(RewardOrigin origin) { return "pending_rewards::" + std::string(core::Name(origin)); }

// Rewards are stored with capitalised keys, as in the lists that installations already have.
json::Value WithCapitalKeys(const json::Value& value) {
  // Works through lists and nested objects and changes only keys: {"cap":[{"left":1}]} becomes
  // {"Cap":[{"Left":1}]}.
  if (value.IsArray()) {
    json::Value list = json::Array();
    for (const json::Value& item : value.Items()) list.Add(WithCapitalKeys(item));
    return list;
  }
  if (!value.IsObject()) return value;
  json::Value object = json::Object();
  for (const auto& [key, member] : value.Members()) {
    std::string capital = key;
    if (!capital.empty())
      capital[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(capital[0])));
    object.Set(capital, WithCapitalKeys(member));
  }
  return object;
}

}  // namespace
}  // namespace metagame

FIELDS(metagame::StoredMetadata, {"WildcardCapResult", &R::WildcardCapResult, json::Optional})
FIELDS(metagame::StoredReward, {"Id", &R::Id}, {"Quantity", &R::Quantity},
       {"Metadata", &R::Metadata, json::Optional})

namespace metagame {

bool PendingRewardsHelper::HasPendingRewards(RewardOrigin origin) {
  return !core::IsBlank(core::Preferences::GetText(KeyOf(origin)));
}

RewardList PendingRewardsHelper::GetPendingRewards(RewardOrigin origin) {
  RewardList rewards;
  if (!HasPendingRewards(origin)) return rewards;
  try {
    const json::Value document = json::Parse(core::Preferences::GetText(KeyOf(origin)));
    for (const auto& [id, quantity, metadata] :
         json::Read<std::vector<StoredReward>>(document, json::Complete)) {
      // Both levels are optional. A reward without a cap result gets a null metadata pointer, not
      // an empty object.
      const bool hasCap = metadata && metadata->WildcardCapResult;
      rewards.push_back(std::make_shared<RewardBase>(
          id, quantity, hasCap ? std::make_shared<RewardMetadata>(*metadata->WildcardCapResult) : nullptr));
    }
  } catch (const core::Error& error) {
    logging::Error(error, "Pending rewards of {origin} can't be read; they aren't shown",
                   {core::Name(origin)});
    // Drops what the loop has already added, so that callers get the whole list or nothing.
    rewards.clear();
  }
  return rewards;
}

void PendingRewardsHelper::AppendPendingRewards(RewardOrigin origin, const RewardList& rewards) {
  std::vector<StoredReward> stored;
  // Stored rewards go first, so they keep their places and new ids follow them.
  for (const RewardList& list : {GetPendingRewards(origin), rewards})
    for (const auto& reward : list) {
      // Merging by id keeps one entry for each: 5 stored and 3 appended under the same id become a
      // single entry of 8.
      const auto known = std::ranges::find(stored, reward->Id, &StoredReward::Id);
      if (known != stored.end()) {
        known->Quantity += reward->Quantity;
        continue;
      }
      stored.emplace_back(reward->Id, reward->Quantity);
      if (const WildcardCapResult* cap = reward->WildcardCap()) stored.back().Metadata = {*cap};
    }
  core::Preferences::SetText(KeyOf(origin), json::Write(WithCapitalKeys(json::From(stored))));
}

void PendingRewardsHelper::ClearPendingRewards(RewardOrigin origin) {
  core::Preferences::Delete(KeyOf(origin));
}

}  // namespace metagame
