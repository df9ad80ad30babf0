/*
 * Keeps the player's signature moves with their levels, and has the back end upgrade moves for
 * shards. The cache is filled from a JSON section and searched by primary id. The client sends
 * move ids, waits for the answer, then sets the remaining shard balances and claims the rewards
 * that came with it. Around each request it also keeps the inventory's set of available upgrades
 * in step. The client has no access to the move cache, so it doesn't raise levels there itself.
 */
#include "metagame/inventory/signature_moves.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "foundation/values/string_extensions.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "net/metagame/request_options.h"

namespace metagame {
namespace {

// The shards that are left after an upgrade.
struct UpgradeResult {
  // Stays empty if the answer doesn't name such a shard; Apply relies on this for the character
  // shard.
  std::string shardID, characterShardID;
  // Balances after the upgrade, not the amounts spent.
  int32_t amountShardsAfter = 0, amountCharacterShardsAfter = 0;
};

}  // namespace
}  // namespace metagame

using json::Optional;

// Only the level is mandatory. The id may be absent from an entry because UpdateCache takes it
// from the map key.
FIELDS(metagame::PlayerSignatureMove, {"signatureMoveId", &R::SignatureMoveId, Optional},
       {"level", &R::Level}, {"isNew", &R::IsNew, Optional})
FIELDS(metagame::UpgradeResult, {"shardID", &R::shardID, Optional},
       {"characterShardID", &R::characterShardID, Optional},
       {"amountShardsAfter", &R::amountShardsAfter, Optional},
       {"amountCharacterShardsAfter", &R::amountCharacterShardsAfter, Optional})

namespace metagame {

void MetagameSignatureMoveCache::UpdateCache(const json::Value& section) {
  // The section is read completely before the assignment, so an error while reading leaves the old
  // moves in place.
  _moves = json::Read<Moves>(section.At("signatureMoves"), json::Complete, "signatureMoves");
  // Lookups search under the primary id, so the section's keys must be primary ids already.
  for (auto& [id, move] : _moves) move.SignatureMoveId = id;
  NotifyObservers();
}

int32_t MetagameSignatureMoveCache::GetSignatureMoveLevel(std::string_view id) const {
  const auto move = _moves.find(_config->ResolvePrimary(id));
  // Level 0 is a valid level of an owned move, so a missing one needs a negative value.
  // HasSignatureMove depends on this.
  return move == _moves.end() ? -1 : move->second.Level;
}

void MetagameSignatureMoveCache::IncreaseSignatureMoveLevel(std::string_view id) {
  const std::string primary(_config->ResolvePrimary(id));
  // A missing move enters at level 0 and doesn't rise in the same call. Only a further call can
  // raise it, and one at the highest level stays as it is.
  const auto [move, isNew] = _moves.try_emplace(primary, PlayerSignatureMove{primary, 0, true});
  if (!isNew && move->second.Level < _config->GetSignatureMoveConfig(primary).GetMaxLevel())
    move->second.IncreaseLevel();
}

core::Task<json::Value> MetagameSignatureMoveClient::Request(const Services& services,
                                                             const std::vector<std::string>& ids,
                                                             bool characterShardsOnly) {
  const json::Value wish =
      json::Object({{"signatureMoveIDs", json::From(ids)}, {"characterShardsOnly", characterShardsOnly}});
  return services.queue->RequestAsync("metagame.signatureMoveHandler.upgradeAll", wish, net::kRetryOrRestart);
}

core::Task<RewardList> MetagameSignatureMoveClient::UpgradeAll() {
  const Services services = _services;  // this client may be gone when the answer comes
  std::set<std::string>& available = services.inventory->AvailableSignatureMoveUpgrades;
  if (available.empty()) co_return RewardList();
  // A copy, because the set is emptied next while the ids are still needed for the request, for
  // the error message and for putting them back.
  const std::vector<std::string> ids(available.begin(), available.end());
  available.clear();                      // so that they aren't requested twice
  services.inventory->NotifyObservers();  // makes a running LoadInventory ask again: its answer is outdated
  const core::Task<json::Value> request = Request(services, ids, true);
  co_await request.Ended();
  if (!request.HasSucceeded()) {
    // The upgrades become available again. Inserting merges them with ids that arrived during the
    // wait, and duplicates vanish in the set.
    services.inventory->AvailableSignatureMoveUpgrades.insert(ids.begin(), ids.end());
    co_return RewardList();
  }
  co_return Apply(services, request.Get(), ids);
}

core::Task<RewardList> MetagameSignatureMoveClient::Upgrade(std::string signatureMoveId,
                                                            bool withWildShards) {
  const Services services = _services;
  const std::vector<std::string> ids{signatureMoveId};
  // The flag is inverted: allowing wild shards means not restricting the request to character
  // shards.
  const core::Task<json::Value> request = Request(services, ids, !withWildShards);
  co_await request.Ended();
  if (!request.HasSucceeded()) co_return RewardList();
  // Unlike in UpgradeAll, the id leaves the set only after success, so a failure has nothing to
  // restore. The set is searched by primary id, though the request carried the id as given.
  services.inventory->AvailableSignatureMoveUpgrades.erase(
      std::string(services.config->ResolvePrimary(signatureMoveId)));
  co_return Apply(services, request.Get(), ids);
}

RewardList MetagameSignatureMoveClient::Apply(const Services& services, const json::Value& answer,
                                              const std::vector<std::string>& requested) {
  const json::Value& document = answer["results"];
  // A null "results" becomes an empty map and so ends in the same error branch as an empty one.
  const auto results = document.IsNull() ? core::OrderedMap<std::string, UpgradeResult>()
                                         : json::Read<core::OrderedMap<std::string, UpgradeResult>>(
                                               document, json::Complete, "results");
  if (results.empty()) {
    logging::Error("Failed to upgrade requested SMs: {ids}", {core::Join(requested, ", ")});
    return {};
  }
  for (const auto& [id, result] : results) {
    // The amount replaces the balance instead of being subtracted: with 40 shards and 30 spent,
    // the answer says 10 and 10 is stored. If two results name the same shard, the later one
    // stands.
    services.boosters->SetBoosterAmount(result.shardID, result.amountShardsAfter);
    if (!result.characterShardID.empty() && !foundation::IsEmptyUuid(result.characterShardID))
      services.boosters->SetBoosterAmount(result.characterShardID, result.amountCharacterShardsAfter);
  }
  // Called once after the loop, when the balances of all results are in place.
  services.boosters->NotifyObservers();
  RewardList rewards = RewardBase::GetRewardContentFromJson(answer, "rewardContent");
  // The rewards are credited here, so a caller that claims the returned list would credit them
  // twice.
  services.rewards->ClaimRewards(rewards);
  return rewards;
}

}  // namespace metagame
