#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/wallet.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::MetagameBoostersConfig;
using metagame::SignatureMoveConfig;

// Shards upgrade signature moves: first those of the move's character, then wild ones, if the player agrees.
void AddSignatureMoveHandler(Routes& routes, Services& services) {
  routes.Add("metagame.signatureMoveHandler.upgradeAll", [&services](const Request& request) {
    Player& player = request.Asker();
    Wallet wallet(player);
    const metagame::MetagameSignatureMovesConfig& moves = *services.documents.Configs().SignatureMovesConfig;
    const bool withWildShards = !request.parameters.Bool("characterShardsOnly");
    const std::string wild(MetagameBoostersConfig::kSMShardWildId);
    json::Value results = json::Object(), rewards = json::Array();
    for (const std::string& requested : request.parameters.Texts("signatureMoveIDs")) {
      const std::string id(moves.ResolvePrimary(requested));
      const auto known = moves.SignatureMoveCollection().find(id);
      if (known == moves.SignatureMoveCollection().end())
        throw Refusal(TarrowCodes::NotFound, "there is no signature move " + id);
      const SignatureMoveConfig& move = known->second;
      if (!Inventory(player, services).items.contains(move.CharacterItemId))
        throw Refusal(TarrowCodes::Forbidden, "the player doesn't have whose move " + id + " is");
      const int32_t level = Inventory(player, services).SignatureMoveLevel(id);
      if (move.IsMaxLevel(level) || results.Contains(id)) continue;

      const auto countOf = [&](const std::string& shard) {
        const Inventory inventory(player, services);
        const auto held = inventory.boosters.find(shard);
        return held == inventory.boosters.end() ? 0 : held->second.Quantity;
      };
      const int32_t price = move.GetNextUpgradeRequiredShards(level), before = countOf(move.ShardId);
      const int32_t own = std::min(price, before), others = price - own;
      if (others > 0 && (!withWildShards || move.ShardId == wild || countOf(wild) < others)) continue;
      if (own > 0) wallet.Take(services, move.ShardId, own);
      if (others > 0) wallet.Take(services, wild, others);

      json::Value result = json::Object(
          {{"shardID", move.ShardId}, {"amountShardsBefore", before}, {"amountShardsAfter", before - own}});
      if (others > 0) {
        result = json::Object({{"shardID", wild},
                               {"amountShardsBefore", countOf(wild) + others},
                               {"amountShardsAfter", countOf(wild)},
                               {"characterShardID", move.ShardId},
                               {"amountCharacterShardsAfter", before - own}});
      }
      results.Set(id, std::move(result));
      rewards.Add(json::Object({{"id", id}, {"quantity", 1}}));
    }
    return json::Object({{"results", results}, {"rewardContent", wallet.Grant(services, rewards)}});
  });
}

}  // namespace backend
