/*
 * Credits rewards to the caches after the back end has given them. RewardClaimer completes a pack
 * with details from the answer and passes its entries on one at a time. PlayerRewarder looks up
 * the config for each id, and the config's category decides which cache receives the quantity.
 * Corrections for wildcards above the cap follow the credit that they adjust.
 */
#include "metagame/rewards/player_rewarder.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/inventory/wildcard_cap_reconciler.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/listed_prizes.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"

namespace metagame {
namespace {

// Gives the move's character, too, if the player doesn't have it yet.
void EarnSignatureMove(const RewarderServices& services, const std::string& id, int32_t levels) {
  // Looked up before anything is credited, so that a failure here leaves both caches as they were.
  const std::string& character =
      services.Documents->SignatureMovesConfig->GetSignatureMoveConfig(id).CharacterItemId;
  // The quantity counts levels, so 3 means three increases. Observers are notified after the loop,
  // when the final level is in place.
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
  // The callback captures the retriever and not `this`, so it still works if the titles cache
  // outlives this object. It uses the parameter because the member only gives const access.
  if (_services.Caches.PlayerTitlesCache)
    _services.Caches.PlayerTitlesCache->SetRewardConfigs([configs](const RewardConfig& title) {
      // Keeps a config that is already known, so loading titles again adds no duplicates.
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
  // Returning here means that even a category that can't be credited causes no error when its
  // quantity is zero.
  if (quantity == 0) return;
  // Cases that are handled return. Leaving the switch means that no cache takes the category,
  // which ends in the exception below.
  switch (config.Category) {
    case SoftCurrencyRewardCategory: return caches.PlayerCache->AddSoftCurrency(quantity);
    case HardCurrencyRewardCategory: return caches.PlayerCache->AddHardCurrency(quantity);
    case BullseyeTicketRewardCategory: return caches.EventsCache->BullseyeCache()->AddTickets(quantity);
    case TokenRewardCategory:
      // While tokens are switched off, the reward is skipped without an error. Titles below follow
      // the same rule with their own switch.
      if (_services.Configuration->RemoteConfiguration().TicketsRefactorConfiguration.TokensEnable)
        caches.PlayerTokensCache->AddTokenReward({{config.Id, quantity}});
      return;
    case ItemRewardCategory: {
      // std::get_if returns null for a null pointer as well as for another type of metadata, so
      // both cases fall back to level 0.
      const auto* const card = std::get_if<ItemRewardMetadata>(reward.Metadata.get());
      return caches.PlayerInventoryCache->EarnItem(config.Id, quantity, card ? card->Level : 0);
    }
    // A skin is owned or not, so the quantity isn't passed on.
    case SkinRewardCategory: caches.PlayerInventoryCache->EarnSkin(config.Id); return;
    case SignatureMoveRewardCategory: return EarnSignatureMove(_services, config.Id, quantity);
    case TitleRewardCategory:
      if (_services.Configuration->RemoteConfiguration().PlayerTitlesConfiguration.Enabled)
        caches.PlayerTitlesCache->EarnTitle(config.Id);
      return;
    case BoosterRewardCategory:
    case SignatureMoveShardRewardCategory:
      caches.PlayerBoosterInventoryCache->IncreaseBoosterAmount(config.Id, quantity);
      // Has to follow the increase, since it replaces part of what was just added.
      if (const WildcardCapResult* cap = reward.WildcardCap()) CorrectWildcards({{config.Id, *cap}});
      return;
    case BagRewardCategory: {
      const BagRewardConfig& bag = config.Bag();
      // Checked before the loop, so a bag of another type adds nothing at all.
      if (bag.Type != BagConfigType::MatchBag)
        throw core::Argument("The bag of type " + std::string(core::Name(bag.Type)) + " cannot be given");
      const auto* const metadata = std::get_if<BagRewardMetadata>(reward.Metadata.get());
      // Each bag becomes its own pending chest: a quantity of 2 inserts two, with the same number
      // of rerolls.
      for (int32_t i = 0; i < quantity; ++i)
        caches.BagCache->InsertPendingChest(bag.Subtype, bag.TourId, metadata ? metadata->ChestRerolls : 0);
      return;
    }
    case TowerOfFortuneTicketRewardCategory:  // has no cache: the tower loads its tickets from the back end
    case SurpriseRewardCategory:
    case RandomItemByRarityCategory: break;
  }
  throw RewarderNotFoundException(config.Category);
}

void PlayerRewarder::CorrectWildcards(const WildcardCapResultParser::ByBooster& results) const {
  // Without cap results there is nothing to correct, so observers aren't notified either.
  if (results.empty()) return;
  const MetagameCacheCollection& caches = _services.Caches;
  WildcardCapReconciler::Reconcile(results, *caches.PlayerBoosterInventoryCache, *caches.PlayerInventoryCache,
                                   *caches.PlayerCache, true);
  caches.PlayerInventoryCache->NotifyObservers();
}

std::shared_ptr<Reward> PlayerRewarder::GetRewardData(const RewardBase& reward) const {
  return std::make_shared<Reward>(reward, _configs->GetRewardConfig(reward.Id));
}

RewardExtensions::Rewards PlayerRewarder::GetRewardsData(const RewardList& rewards) const {
  RewardExtensions::Rewards data;
  for (const auto& reward : rewards) data.push_back(GetRewardData(*reward));
  return data;
}

ClaimedReward RewardClaimer::ClaimReward(const PackReward& given, const json::Value& answer) const {
  const RewarderServices& services = _rewarder->_services;
  const MetagamePlayerCache& player = *services.Caches.PlayerCache;
  ClaimedReward claimed{given, {}};  // a copy, as offers drop skins as soon as the player has them
  PackReward& reward = claimed.PackReward;
  // The pack must be complete before Entries() is called below, as that list is what gets
  // credited.
  for (const auto& [id, result] : WildcardCapResultParser::FromAnswer(answer))
    reward.BoosterMetadata[id] = std::make_shared<const RewardMetadata>(result);
  // Fills in a tour only where the pack names none; one that it already names is kept.
  if (!reward.Chests.empty() && core::IsBlank(reward.ChestsTourId()))
    reward.ChestsTour = player.GetChestSuitableTourID();
  // Must run before the credit, after which these skins would count as owned. Walking backwards
  // reverses the order: from A, B and C with B owned, NewSkins becomes C, A.
  for (auto skin = reward.Skins.rbegin(); skin != reward.Skins.rend(); ++skin)
    if (!services.Caches.PlayerInventoryCache->HasSkin(*skin)) claimed.NewSkins.push_back(*skin);
  ClaimRewards(reward.Entries());
  return claimed;
}

void RewardClaimer::ClaimRewards(const RewardList& rewards) const {
  // Passing one entry at a time confines an error to that entry. The whole list in one call would
  // stop at the first error and leave the rest uncredited.
  for (const auto& entry : rewards) try {
      _rewarder->ClaimRewards({entry});
    } catch (const core::Error& error) {
      logging::Error(error, "Reward {id} can't be shown before the next login", {entry->Id});
    }
}

void RewardClaimer::CorrectWildcards(const json::Value& answer) const {
  _rewarder->CorrectWildcards(WildcardCapResultParser::FromAnswer(answer));
}

ClaimedReward RewardClaimer::ClaimRewards(const core::OrderedMap<std::string, int64_t>& rewards,
                                          const json::Value& answer) const {
  // Turning the map into a pack sends it down the same path, so cap results and new skins are
  // handled here too.
  return ClaimReward(PackOf(rewards, *_rewarder->_services.Documents), answer);
}

}  // namespace metagame
