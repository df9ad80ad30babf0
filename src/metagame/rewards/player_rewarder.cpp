#include "metagame/rewards/player_rewarder.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/inventory/wildcard_cap_reconciler.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"

namespace metagame {
namespace {

constexpr std::string_view kTowerOfFortuneFallbackCurrency = "TowerOfFortuneFallbackCurrency";

// All wildcards have been added. Those above their cap have become something else.
void Reconcile(const MetagameCacheCollection& caches,
               const std::vector<std::pair<std::string, WildcardCapResult>>& results) {
  if (results.empty()) return;
  WildcardCapReconciler::Reconcile(results, *caches.PlayerBoosterInventoryCache, *caches.PlayerInventoryCache,
                                   *caches.PlayerCache, true);
  caches.PlayerInventoryCache->NotifyObservers();
}

void AddTokens(const RewarderServices& services, const PackReward::Amounts& tokens) {
  if (!tokens.empty() &&
      services.Configuration->RemoteConfiguration().TicketsRefactorConfiguration.TokensEnable)
    services.Caches.PlayerTokensCache->AddTokenReward(tokens);
}

// A move comes with its character.
void EarnSignatureMove(const RewarderServices& services, const std::string& id, int32_t levels) {
  const std::string& character =
      services.Documents->SignatureMovesConfig->GetSignatureMoveConfig(id).CharacterItemId;
  for (; levels > 0; --levels) services.Caches.SignatureMoveCache->IncreaseSignatureMoveLevel(id);
  services.Caches.SignatureMoveCache->NotifyObservers();
  PlayerInventoryCache& inventory = *services.Caches.PlayerInventoryCache;
  if (!inventory.HasItem(character)) inventory.EarnItem(character, 1);
}

}  // namespace

RewarderNotFoundException::RewarderNotFoundException(RewardCategory category)
    : Error("Cannot process reward. Rewarder not found for category: " + std::string(core::Name(category))) {}

PlayerRewarder::PlayerRewarder(RewarderServices services, std::shared_ptr<RewardConfigRetriever> configs)
    : _services(std::move(services)), _configs(configs) {
  _services.Caches.PlayerTitlesCache->SetRewardConfigs([configs](const RewardConfig& title) {
    if (!configs->HasRewardConfig(title.Id)) configs->AddConfig(title);
  });
}

void PlayerRewarder::ClaimRewards(const RewardList& rewards) const {
  for (const auto& reward : rewards) ClaimReward(*_configs->GetRewardConfig(reward->Id), *reward);
}

void PlayerRewarder::ClaimReward(const RewardConfig& config, const RewardBase& reward) const {
  using enum RewardCategory;
  const MetagameCacheCollection& caches = _services.Caches;
  const int32_t quantity = reward.Quantity;
  if (quantity == 0) return;
  switch (config.Category) {
    case SoftCurrencyRewardCategory: return caches.PlayerCache->AddSoftCurrency(quantity);
    case HardCurrencyRewardCategory: return caches.PlayerCache->AddHardCurrency(quantity);
    case BullseyeTicketRewardCategory: return caches.EventsCache->BullseyeCache()->AddTickets(quantity);
    case TokenRewardCategory: return AddTokens(_services, {{config.Id, quantity}});
    case ItemRewardCategory: return caches.PlayerInventoryCache->EarnItem(config.Id, quantity);
    case SkinRewardCategory: caches.PlayerInventoryCache->EarnSkin(config.Id); return;
    case SignatureMoveRewardCategory: return EarnSignatureMove(_services, config.Id, quantity);
    case TitleRewardCategory:
      if (_services.Configuration->RemoteConfiguration().PlayerTitlesConfiguration.Enabled)
        caches.PlayerTitlesCache->EarnTitle(config.Id);
      return;
    case BoosterRewardCategory:
    case SignatureMoveShardRewardCategory:
      caches.PlayerBoosterInventoryCache->IncreaseBoosterAmount(config.Id, quantity);
      if (const WildcardCapResult* cap = reward.WildcardCap()) Reconcile(caches, {{config.Id, *cap}});
      return;
    case BagRewardCategory: {
      const BagRewardConfig& bag = config.Bag();
      if (bag.Type != BagConfigType::MatchBag)
        throw core::Argument("The bag of type " + std::string(core::Name(bag.Type)) + " cannot be given");
      const auto* const metadata = std::get_if<BagRewardMetadata>(reward.Metadata.get());
      for (int32_t i = 0; i < quantity; ++i)
        caches.BagCache->InsertPendingChest(bag.Subtype, bag.TourId, metadata ? metadata->ChestRerolls : 0);
      return;
    }
    case TowerOfFortuneTicketRewardCategory:  // its screens pay with ads and gems
    case SurpriseRewardCategory:
    case RandomItemByRarityCategory: break;
  }
  throw RewarderNotFoundException(config.Category);
}

std::shared_ptr<Reward> PlayerRewarder::GetRewardData(const RewardBase& reward) const {
  return std::make_shared<Reward>(reward, _configs->GetRewardConfig(reward.Id));
}

RewardExtensions::Rewards PlayerRewarder::GetRewardsData(const RewardList& rewards) const {
  RewardExtensions::Rewards data;
  for (const auto& reward : rewards) data.push_back(GetRewardData(*reward));
  return data;
}

ClaimedReward RewardClaimer::ClaimReward(const PackReward& given) const {
  const PackReward reward = given;  // offers drop their outfits as soon as the player has them
  const MetagameCacheCollection& caches = _services.Caches;
  caches.PlayerCache->AddCurrencyRewards(reward.HardCurrency, reward.SoftCurrency);
  caches.EventsCache->BullseyeCache()->AddTickets(reward.BullseyeTickets);
  caches.BagCache->AddReward(reward);
  AddTokens(_services, reward.Tickets);
  for (const auto& [id, levels] : reward.SignatureMoves) EarnSignatureMove(_services, id, levels);
  ClaimedReward claimed{reward, caches.PlayerInventoryCache->AddReward(reward)};
  caches.PlayerBoosterInventoryCache->AddReward(reward);
  std::vector<std::pair<std::string, WildcardCapResult>> results;
  for (const auto& [id, metadata] : reward.BoosterMetadata)
    if (const auto* cap = std::get_if<WildcardCapResult>(metadata.get())) results.emplace_back(id, *cap);
  Reconcile(caches, results);
  return claimed;
}

ClaimedReward RewardClaimer::ClaimRewards(
    const core::OrderedMap<std::string, int64_t>& rewards,
    const core::OrderedMap<std::string, json::Value>& metadataByRewardId) const {
  PackReward reward;
  for (const auto& [id, metadata] : metadataByRewardId)
    if (const auto cap = WildcardCapResultParser::TryParse(metadata))
      reward.BoosterMetadata[id] = std::make_shared<RewardMetadata>(*cap);
  const MetagameConfigCollection& documents = *_services.Documents;
  for (const auto& [id, wide] : rewards) {
    const auto amount = static_cast<int32_t>(wide);
    if (id == RewardIds::kSoftCurrencyRewardId || id == kTowerOfFortuneFallbackCurrency)
      reward.SoftCurrency += amount;
    else if (id == RewardIds::kHardCurrencyRewardId)
      reward.HardCurrency += amount;
    else if (documents.ItemsConfig->HasItem(id))
      reward.Items[id] = amount;
    else if (documents.SkinsConfig->HasSkin(id))
      reward.Skins.push_back(id);
    else if (documents.BoostersConfig->IsValidBooster(id))
      reward.Boosters[id] = amount;
    else if (documents.TokensConfig->HasToken(id))
      reward.Tickets[id] = amount;
  }
  return ClaimReward(reward);
}

}  // namespace metagame
