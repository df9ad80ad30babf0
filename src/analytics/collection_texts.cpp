#include "analytics/collection_texts.h"

#include "analytics/event_records.h"
#include "analytics/event_texts.h"
#include "engine/core/utf8.h"
#include "match/model/player_item.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config.h"

namespace analytics {

using metagame::BagItemPrize;
using metagame::PlayerItemInfo;

const metagame::ItemConfigCollection& PlayerCollection::Items() const {
  if (!Documents) throw core::InvalidOperation("the cards aren't known yet");
  return *Documents->ItemsConfig;
}

bool PlayerCollection::Has(std::string_view cardId) const {
  return std::ranges::find(Cards, cardId, &PlayerItemInfo::ItemId) != Cards.end();
}

PlayerItemInfo PlayerCollection::Card(std::string_view id) const {
  const auto card = std::ranges::find(Cards, id, &PlayerItemInfo::ItemId);
  return card == Cards.end() ? PlayerItemInfo{.ItemId = std::string(id)} : *card;
}

int32_t PlayerCollection::TokensOf(std::string_view kind) const {
  const auto tokens = Tokens.find(kind);
  return tokens == Tokens.end() ? 0 : tokens->second;
}

std::string StringfyCards(std::span<const BagItemPrize> prizes) {
  return Stringfy(prizes,
                  [](const BagItemPrize& prize) { return prize.Id + ":" + std::to_string(prize.Quantity); });
}

std::string StringfyCards(const Rewards& rewards) {
  return Stringfy(rewards,
                  [](const auto& reward) { return reward->Id + ":" + std::to_string(reward->Quantity); });
}

Prizes PrizesOf(const std::vector<std::shared_ptr<metagame::Reward>>& rewards,
                metagame::RewardCategory category) {
  Prizes prizes;
  for (const auto& reward : rewards)
    if (reward->Category() == category) prizes.push_back({reward->Id, reward->Quantity});
  return prizes;
}

std::string StringfyTrophies(const PlayerCollection& owned) {
  const auto write = [](const auto& entry) { return entry.first + ":" + std::to_string(entry.second); };
  return Stringfy(owned.CharacterTrophies, write, ",");
}

template <class Write>
static std::string StringfyByType(const CardList& cards, const PlayerCollection& owned, const Write& write) {
  std::map<match::ItemType, std::string> texts;
  for (const PlayerItemInfo& card : cards) {
    std::string& text = texts[owned.Items().GetItemConfig(card.ItemId).MetagameInfo.Type];
    if (!text.empty()) text += '|';
    text += write(card);
  }
  json::Value all = json::Object();
  for (const auto& [type, text] : texts) all.Set(core::utf8::ToLower(core::Name(type)), text);
  return json::Write(all);
}

static std::string StringfyInventory(const CardList& cards, const PlayerCollection& owned) {
  return StringfyByType(cards, owned, [](const PlayerItemInfo& card) {
    return card.ItemId + ":" + std::to_string(card.CopiesOwned) + ":" + std::to_string(card.Level);
  });
}

std::string StringfyInventory(const PlayerCollection& owned) { return StringfyInventory(owned.Cards, owned); }

PlayerCollection AddCards(PlayerCollection owned, std::span<const BagItemPrize> gained) {
  for (const BagItemPrize& prize : gained) {
    auto card = std::ranges::find(owned.Cards, prize.Id, &PlayerItemInfo::ItemId);
    if (card == owned.Cards.end()) card = owned.Cards.insert(card, PlayerItemInfo{.ItemId = prize.Id});
    card->CopiesOwned += prize.Quantity;
  }
  return owned;
}

std::string StringfyInventoryBefore(const PlayerCollection& owned, std::span<const BagItemPrize> gained) {
  CardList before = owned.Cards;
  for (const BagItemPrize& prize : gained)
    if (const auto card = std::ranges::find(before, prize.Id, &PlayerItemInfo::ItemId); card != before.end())
      card->CopiesOwned -= prize.Quantity;
  return StringfyInventory(before, owned);
}

std::string StringfyDeck(const CardList& cards, const PlayerCollection& owned) {
  return StringfyByType(cards, owned, [](const PlayerItemInfo& card) {
    return card.ItemId + ":" + std::to_string(card.Level);
  });
}

std::string StringfyDeck(std::span<const match::PlayerItem> cards) {
  std::map<match::ItemType, const match::PlayerItem*> firsts;
  for (const match::PlayerItem& card : cards) firsts.emplace(card.Type, &card);
  json::Value deck = json::Object();
  for (const auto& [type, card] : firsts)
    deck.Set(core::utf8::ToLower(core::Name(type)), card->Id + ":" + std::to_string(card->Level));
  return json::Write(deck);
}

std::string StringfyRewards(const metagame::PackReward& reward) {
  Counts all;
  if (reward.HasHardCurrency()) all["Hard"] = reward.HardCurrency;
  if (reward.HasSoftCurrency()) all["Soft"] = reward.SoftCurrency;
  const auto add = [&](const metagame::PackReward::Amounts& amounts) {
    for (const auto& [id, amount] : amounts) all[id] = amount;
  };
  add(reward.Chests);
  add(reward.Items);
  for (const std::string& skin : reward.Skins) all[skin] = 1;
  add(reward.Boosters);
  add(reward.Tickets);
  return StringfyDictionary(all);
}

std::string StringfyRewards(const std::vector<metagame::PackReward>& rewards) {
  return Stringfy(rewards, [](const metagame::PackReward& reward) { return StringfyRewards(reward); });
}

std::string StringfyQuest(const metagame::Quest& quest) {
  using metagame::QuestUtils;
  const auto truth = [](bool value) { return std::string(value ? "True" : "False"); };
  const std::array<std::string, 10> fields{
      quest.Id,
      quest.TemplateId,
      std::string(QuestUtils::QuestDifficultyToString(quest.Difficulty)),
      std::string(QuestUtils::QuestRewardTypeToString(quest.Rewards.GetMainRewardType())),
      std::to_string(quest.Rewards.GetMainRewardAmount()),
      std::to_string(quest.Score),
      std::to_string(quest.TargetScore),
      truth(quest.Completed()),
      truth(quest.Claimed),
      quest.SeasonId};
  return Stringfy(fields, std::identity(), ":");
}

std::string StringfyQuests(const std::vector<metagame::Quest>& quests) {
  return Stringfy(quests, StringfyQuest);
}

}  // namespace analytics
