#include "metagame/model/rewards/reward_config_retriever.h"

#include "metagame/model/metagame_config_collection.h"

namespace metagame {

RewardConfigNotFoundException::RewardConfigNotFoundException(std::string_view rewardId)
    : Error("Cannot process reward. Reward config id not found: " + std::string(rewardId)) {}
DuplicatedRewardConfigException::DuplicatedRewardConfigException(std::string_view rewardId)
    : Error("Cannot have duplicated reward id: " + std::string(rewardId)) {}

RewardConfigRetriever::RewardConfigRetriever(std::shared_ptr<const MetagameConfigCollection> configs)
    : _collection(std::move(configs)) {
  using enum RewardCategory;
  const MetagameConfigCollection& all = *_collection;
  for (const MatchBagConfig& bag : all.BagsConfig->GetMatchBagConfigs()) AddBag(bag, bag.SubType);
  AddBag(all.BagsConfig->GetVictoryBagConfig(), "");
  AddBag(all.BagsConfig->GetFreeBagConfig(), "");
  for (const auto& [id, booster] : all.BoostersConfig->GetAllBoosters())
    AddConfig({id,
               MetagameBoostersConfig::IsSMShard(booster.Type) ? SignatureMoveShardRewardCategory
                                                               : BoosterRewardCategory,
               &booster});
  for (const auto& [id, item] : all.ItemsConfig->GetConfigs()) AddConfig({id, ItemRewardCategory, &item});
  for (const auto& [id, skin] : all.SkinsConfig->GetConfigs()) AddConfig({id, SkinRewardCategory, &skin});
  for (const auto& [id, move] : all.SignatureMovesConfig->SignatureMoveCollection())
    AddConfig({id, SignatureMoveRewardCategory, {}});
  for (const std::string& id : all.TokensConfig->Tokens()) AddConfig({id, TokenRewardCategory, {}});
  for (const char* rarity : {"common", "rare", "epic", "unique"})
    AddConfig({rarity, RandomItemByRarityCategory, {}});
  for (const auto& [id, category] :
       {std::pair(RewardIds::kSoftCurrencyRewardId, SoftCurrencyRewardCategory),
        {RewardIds::kHardCurrencyRewardId, HardCurrencyRewardCategory},
        {RewardIds::kBullseyeTicketRewardId, BullseyeTicketRewardCategory},
        {RewardIds::kTowerOfFortuneTicketRewardId, TowerOfFortuneTicketRewardCategory},
        {RewardIds::kSurpriseRewardId, SurpriseRewardCategory}})
    AddConfig({std::string(id), category, {}});
}

void RewardConfigRetriever::AddBag(const BagConfig& bag, const std::string& subtype) {
  for (const auto& [tour, prizes] : bag.PrizePerTour) {
    auto content = std::make_shared<const BagRewardConfig>(bag.Type, tour, subtype, prizes);
    AddConfig({content->Id, RewardCategory::BagRewardCategory, content});
  }
}

void RewardConfigRetriever::AddConfig(RewardConfig config) {
  if (HasRewardConfig(config.Id)) throw DuplicatedRewardConfigException(config.Id);
  const auto shared = std::make_shared<const RewardConfig>(std::move(config));
  _configs.Add(shared->Id, shared);
}

std::shared_ptr<const RewardConfig> RewardConfigRetriever::GetRewardConfig(std::string_view rewardId) const {
  const auto found = _configs.find(rewardId);
  if (found == _configs.end()) throw RewardConfigNotFoundException(rewardId);
  return found->second;
}

}  // namespace metagame
