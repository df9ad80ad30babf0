/*
 * Resolves a reward id to a RewardConfig by asking a fixed table, then the configuration
 * documents, then the configs added by hand. The first source that knows the id wins, so the order
 * in Find decides what an ambiguous id means. GetRewardConfig, HasRewardConfig and AddConfig all
 * rely on Find and differ only in how they treat a null result. Each hit outside the added configs
 * creates a new object.
 */
#include "metagame/model/rewards/reward_config_retriever.h"

#include "metagame/model/metagame_config_collection.h"

namespace metagame {
namespace {

using enum RewardCategory;

// These ids are matched exactly and carry no content. The four rarity names share one category, so
// the rarity itself can only be told from the config's Id.
constexpr std::pair<std::string_view, RewardCategory> kFixed[] = {
    {RewardIds::kSoftCurrencyRewardId, SoftCurrencyRewardCategory},
    {RewardIds::kHardCurrencyRewardId, HardCurrencyRewardCategory},
    {RewardIds::kBullseyeTicketRewardId, BullseyeTicketRewardCategory},
    {RewardIds::kTowerOfFortuneTicketRewardId, TowerOfFortuneTicketRewardCategory},
    {RewardIds::kSurpriseRewardId, SurpriseRewardCategory},
    {"common", RandomItemByRarityCategory},
    {"rare", RandomItemByRarityCategory},
    {"epic", RandomItemByRarityCategory},
    {"unique", RandomItemByRarityCategory},
};

// Instead of splitting the id, this builds the id of each candidate bag and compares, so the
// format stays defined in CreateBagRewardId alone. Returns null if no tour fits.
std::shared_ptr<const BagRewardConfig> FindBag(const MetagameBagsConfig& bags, std::string_view id) {
  const auto find = [&](const BagConfig& bag, const std::string& subtype) {
    for (const auto& [tour, prizes] : bag.PrizePerTour)
      if (BagRewardConfig::CreateBagRewardId(bag.Type, tour, subtype) == id)
        return std::make_shared<const BagRewardConfig>(bag.Type, tour, subtype, prizes);
    return std::shared_ptr<const BagRewardConfig>();
  };
  // The prefix picks which bags are tried. Free and victory bags have one config each and no
  // subtype; match bags have several, and each is tried with its own subtype.
  if (id.starts_with("free::")) return find(bags.GetFreeBagConfig(), "");
  if (id.starts_with("victory::")) return find(bags.GetVictoryBagConfig(), "");
  if (id.starts_with("match::"))
    for (const MatchBagConfig& bag : bags.GetMatchBagConfigs())
      if (auto found = find(bag, bag.SubType)) return found;
  return nullptr;
}

}  // namespace

RewardConfigNotFoundException::RewardConfigNotFoundException(std::string_view rewardId)
    : Error("Cannot process reward. Reward config id not found: " + std::string(rewardId)) {}
DuplicatedRewardConfigException::DuplicatedRewardConfigException(std::string_view rewardId)
    : Error("Cannot have duplicated reward id: " + std::string(rewardId)) {}

std::shared_ptr<const RewardConfig> RewardConfigRetriever::Find(std::string_view id) const {
  // Without a second argument the content is std::monostate, which makes the typed getters of
  // RewardConfig throw.
  const auto known = [&](RewardCategory category, decltype(RewardConfig::Content) content = {}) {
    return std::make_shared<const RewardConfig>(std::string(id), category, std::move(content));
  };
  // The fixed table comes first, so a document entry with the same id cannot replace a currency or
  // ticket.
  const auto fixed = std::ranges::find(kFixed, id, &std::pair<std::string_view, RewardCategory>::first);
  if (fixed != std::end(kFixed)) return known(fixed->second);
  const MetagameConfigCollection& all = *_documents;
  if (all.ItemsConfig->HasItem(id)) return known(ItemRewardCategory, &all.ItemsConfig->GetItemConfig(id));
  if (all.BoostersConfig->IsValidBooster(id)) {
    const BoosterConfig* const booster = all.BoostersConfig->GetBoosterConfig(id);
    // Shards keep their BoosterConfig as content but get their own category. Booster() therefore
    // throws for them, and code that needs the config must read Content.
    const bool isShard = MetagameBoostersConfig::IsSMShard(booster->Type);
    return known(isShard ? SignatureMoveShardRewardCategory : BoosterRewardCategory, booster);
  }
  if (all.SkinsConfig->HasSkin(id)) return known(SkinRewardCategory, &all.SkinsConfig->GetSkinConfig(id));
  if (all.SignatureMovesConfig->SignatureMoveCollection().contains(id))
    return known(SignatureMoveRewardCategory);
  if (all.TokensConfig->HasToken(id)) return known(TokenRewardCategory);
  if (auto bag = FindBag(*all.BagsConfig, id)) return known(BagRewardCategory, std::move(bag));
  // Added configs are asked last. If a document later brings the same id, the document's entry
  // hides the added one.
  const auto added = _added.find(id);
  return added == _added.end() ? nullptr : added->second;
}

std::shared_ptr<const RewardConfig> RewardConfigRetriever::GetRewardConfig(std::string_view rewardId) const {
  auto config = Find(rewardId);
  if (!config) throw RewardConfigNotFoundException(rewardId);
  return config;
}

void RewardConfigRetriever::AddConfig(RewardConfig config) {
  // The check covers the fixed table and the documents too, not just earlier additions.
  if (HasRewardConfig(config.Id)) throw DuplicatedRewardConfigException(config.Id);
  // The config is moved into its shared object first, and the key is then copied from there,
  // because `config.Id` is no longer usable after the move.
  const auto added = std::make_shared<const RewardConfig>(std::move(config));
  _added.emplace(added->Id, added);
}

}  // namespace metagame
