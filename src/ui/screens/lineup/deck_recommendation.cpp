#include "ui/screens/lineup/deck_recommendation.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/item_attribute_factory.h"

namespace ui {

using metagame::AttributeSelect;
using metagame::Deck;
using metagame::ItemConfig;
using metagame::ItemType;
using metagame::PlayerItemInfo;
using Kind = DeckRecommendationStrategyKind;

namespace {

struct Stat {
  AttributeIdentifierType type;
  std::string_view name;  // in the configuration
};
constexpr Stat kStats[] = {{AttributeIdentifierType::SERVE, "servePower"},
                           {AttributeIdentifierType::BACKHAND, "backhandPower"},
                           {AttributeIdentifierType::FOREHAND, "fronthandPower"},
                           {AttributeIdentifierType::VOLLEY, "volleyPower"},
                           {AttributeIdentifierType::SPEED, "speed"},
                           {AttributeIdentifierType::STAMINA, "stamina"}};
constexpr float kUnknownWeight = 0.3f, kMoreStamina = 0.1f;

AttributeSelect LevelsOf(const Deck& deck) {
  return deck.SimulatedItems ? AttributeSelect::Simulated : AttributeSelect::Regular;
}

}  // namespace

std::optional<Deck> DeckRecommendationEngine::GetRecommendation(Kind kind) const {
  if (kind == Kind::TopPlayers) return std::nullopt;
  const auto& configured = _services->Configs->DeckRecommendationConfig->StatWeightsPerCharacter;
  Weights weights;
  if (const auto own = configured.find(_charItemId); own != configured.end())
    weights = own->second;
  else
    for (const Stat& stat : kStats) weights[std::string(stat.name)] = 1;

  // Champions who would tire too soon get cards with more stamina, step by step.
  for (;;) {
    Deck deck = ComputeRecommendation(kind, weights);
    const auto stamina = weights.find("stamina");
    if (stamina == weights.end() || std::abs(stamina->second - 1) < 1e-6f || !LacksStamina(deck)) return deck;
    stamina->second = std::min(stamina->second + kMoreStamina, 1.f);
  }
}

bool DeckRecommendationEngine::LacksStamina(const Deck& deck) const {
  const ItemAttributes attributes =
      GetDeckAttributes(deck, _services->Configs->AttributesConfig, LevelsOf(deck));
  const auto valueOf = [&](AttributeIdentifierType type) {
    return std::ranges::find(attributes, type, &ItemAttributeData::Type)->StartValue();
  };
  return valueOf(AttributeIdentifierType::STAMINA) <
         valueOf(AttributeIdentifierType::SPEED) *
             _services->Configs->DeckRecommendationConfig->StaminaAgilityRatio;
}

Deck DeckRecommendationEngine::ComputeRecommendation(Kind kind, const Weights& weights) const {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  const auto selected = inventory.GetSelectedDeckAndTabIndex(_charItemId).first;
  const Deck& current = selected ? *selected : inventory.ActiveDeck();

  Deck deck(_services->Configs->ItemsConfig, _services->Configuration);
  deck.CappedByCharacterLevel = current.CappedByCharacterLevel;
  deck.Items = current.Items;  // kept where the player has no card of the type
  deck.Items[ItemType::CHARACTER] = inventory.Inventory().at(_charItemId);
  deck.Items[ItemType::STRING] = inventory.ActiveDeck()[ItemType::STRING];
  std::map<ItemType, float> best;
  for (const auto& [id, card] : inventory.Inventory()) {
    const ItemConfig& item = items.GetItemConfig(id);
    if (!item.IsEquipment()) continue;
    const auto [prepared, score] = Score(kind, current, *card, weights);
    const auto [found, isFirst] = best.try_emplace(item.MetagameInfo.Type, score);
    if (!isFirst && score <= found->second) continue;
    found->second = score;
    deck.Items[item.MetagameInfo.Type] = prepared;
  }
  deck.SimulatedItems =
      std::ranges::any_of(deck.Items, [](const auto& card) { return card.second->SimulatedLevel > 0; });
  return deck;
}

std::pair<std::shared_ptr<PlayerItemInfo>, float> DeckRecommendationEngine::Score(
    Kind kind, const Deck& currentDeck, const PlayerItemInfo& card, const Weights& weights) const {
  const ItemConfig& item = _services->Configs->ItemsConfig->GetItemConfig(card.ItemId);
  const auto prepared = std::make_shared<PlayerItemInfo>(card);
  if (item.IsStarterItem()) return {prepared, 0.f};  // only for players who have nothing else
  const bool upgrades = kind == Kind::MaxPowerWithUpgrades;
  if (upgrades)
    prepared->SimulatedLevel = item.MetagameInfo.GetCurrentMaxUpgradableLevel(card.Level, card.CopiesOwned);
  const metagame::ItemLevelResult level = currentDeck.GetItemLevel(
      *prepared, item, upgrades ? AttributeSelect::Simulated : AttributeSelect::Regular);
  if (upgrades && level.IsCapped)  // higher levels wouldn't count
    prepared->SimulatedLevel = std::max(card.Level, level.DisplayLevel() - item.MetagameInfo.BaseLevel);

  const metagame::PhysicsItemInfo& physics =
      item.GetPhysicsWithBaseLevel(level.PhysicalLevel, level.PhysicalBaseLevel);
  float score = 0;
  for (const Stat& stat : kStats) {
    const auto weight = weights.find(stat.name);
    score += _services->ItemAttributeFactory
                 ->AttrFromPhysics(item.MetagameInfo.Type, stat.type, physics, /*isEquipment=*/true)
                 .StartValue() *
             (weight == weights.end() ? kUnknownWeight : weight->second);
  }
  return {prepared, score};
}

std::vector<std::string> DeckRecommendationEngine::GetRecommendedDeckItems(const Deck& recommended,
                                                                           const Deck& activeDeck) {
  std::vector<std::string> ids;
  for (const auto& [type, card] : recommended.Items) {
    const PlayerItemInfo* const now = activeDeck.TryGetItemInfo(type);
    const bool isThere = type != ItemType::CHARACTER && now && now->ItemId == card->ItemId;
    if (type != ItemType::STRING && !isThere) ids.push_back(card->ItemId);
  }
  return ids;
}

DeckRecommendationEngine::MissingUpgrades DeckRecommendationEngine::GetMissingUpgrades(
    const Deck& recommended) const {
  MissingUpgrades missing;
  for (const auto& [type, card] : recommended.Items) {
    if (type == ItemType::CHARACTER || type == ItemType::STRING) continue;
    const PlayerItemInfo* const owned =
        _services->Caches->PlayerInventoryCache->GetPlayerItemInfo(card->ItemId);
    if (!owned) continue;
    const metagame::MetagameItemInfo& info =
        _services->Configs->ItemsConfig->GetItemConfig(card->ItemId).MetagameInfo;
    for (int32_t level = owned->Level; level < card->SimulatedLevel; ++level) {
      ++missing.Count;
      missing.Coins += info.GetMetagameItemUpgradeInfo(level).SoftCurrencyCost;
    }
  }
  return missing;
}

int32_t GetRecommendedPower(const Services& services, const Deck& recommended) {
  return recommended.GetDeckPower(*services->Configs->AttributesConfig, LevelsOf(recommended));
}

}  // namespace ui
