#include "backend/inventory.h"

#include "backend/services.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

Inventory::Inventory(Player& player, const Services& services) : _player(player), _services(services) {
  const json::Value& data = player.data["inventory"];
  static_cast<InventoryRecord&>(*this) = json::Read<InventoryRecord>(data, json::Lenient, "inventory");
  boosters = json::Read<decltype(boosters)>(data["boosters"], json::Lenient, "inventory/boosters");
  characters = data["characters"].IsObject() ? data["characters"] : json::Object();
  UpdateLocks();
}

// Subscribers have more decks of each character.
void Inventory::UpdateLocks() {
  const bool hasAll = Wallet(_player).HasPremium(_services.clock);
  std::map<std::string, int32_t> tabs;
  for (metagame::DeckRecord& deck : decks)
    deck.locked =
        tabs[deck.character]++ >= _services.documents.Configs().PlayerConfig->InitialDecksQty && !hasAll;
}

void Inventory::Save() {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  const metagame::DeckRecord* const active = ActiveDeck();
  for (auto& [id, card] : items)
    card.Equipped = active && cards.HasItem(id) && (*active)[cards.GetItemConfig(id).MetagameInfo.Type] == id;
  constexpr json::Options options{.omitNull = true};
  json::Value data = _player.data["inventory"];  // has more than this
  if (!data.IsObject()) data = json::Object();
  data.Set("items", json::From(items, options));
  data.Set("decks", json::From(decks, options));
  data.Set("skins", json::From(skins));
  data.Set("lastSkins", json::From(lastSkins));
  data.Set("boosters", json::From(boosters));
  data.Set("characters", characters);
  _player.data.Set("inventory", std::move(data));
}

// What everybody has of a type.
static std::string FirstCard(const metagame::ItemConfigCollection& cards, match::ItemType type) {
  if (type == match::ItemType::CHARACTER) return cards.GetAllItemsOfType(type).at(0)->Id;
  if (type == match::ItemType::STRING) return std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID);
  return cards.GetStarterItemByType(type).Id;
}

metagame::DeckRecord* Inventory::ActiveDeck() {
  const auto deck = std::ranges::find(decks, true, &metagame::DeckRecord::equipped);
  return deck == decks.end() ? nullptr : &*deck;
}

std::vector<match::PlayerItem> Inventory::Lineup(int32_t levelCap) {
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  metagame::Deck deck(configs.ItemsConfig, _services.documents.Configuration());
  const metagame::DeckRecord* const active = ActiveDeck();
  for (auto& [type, slot] : deck.Items) {
    const auto card = items.find(active ? std::string_view((*active)[type]) : "");
    // Strings wear out.
    const bool isUsable = card != items.end() && configs.ItemsConfig->HasItem(card->first) &&
                          (type != match::ItemType::STRING || card->second.CopiesOwned > 0);
    slot = std::make_shared<metagame::PlayerItemInfo>(
        isUsable ? card->second : metagame::PlayerItemInfo{.ItemId = FirstCard(*configs.ItemsConfig, type)});
  }
  deck.CappedByCharacterLevel = active && active->capByCharacter;
  const int32_t ofCharacter = deck.GetCharDisplayLevelCap().value_or(0);
  return deck.Cap(std::min(levelCap < 1 ? INT32_MAX : levelCap, ofCharacter < 1 ? INT32_MAX : ofCharacter))
      .EquippedItems();
}

void Inventory::Earn(const std::string& itemId, int32_t quantity, int32_t level) {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  const std::string id(cards.ResolvePrimary(itemId));
  const metagame::ItemConfig& config = cards.GetItemConfig(id);
  const auto [card, isNew] = items.try_emplace(id);
  if (isNew) card->second = {.ItemId = id, .Level = level, .IsNew = !config.IsConsumable()};
  card->second.CopiesOwned += quantity;
  card->second.LastDismissedGemBadgeLevel = -1;
  if (!isNew || !config.IsCharacter()) return;
  if (!characters.Contains(id))
    characters.Set(id, json::Object({{"id", id}, {"trophies", 0}, {"maxTrophies", 0}, {"star", false}}));
  AddDecks(id);
}

void Inventory::AddDecks(const std::string& characterId) {
  if (std::ranges::count(decks, characterId, &metagame::DeckRecord::character) > 0) return;
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  const int32_t count = configs.PlayerConfig->InitialDecksQty + configs.PremiumConfig->ExtraDecksQty;
  for (int32_t tab = 0; tab < count; ++tab) {
    metagame::DeckRecord& deck = decks.emplace_back();
    deck.position = static_cast<int32_t>(decks.size()) - 1;
    deck.selected = tab == 0;
    deck.capByCharacter = true;
    deck.name = "tournament_deck_number";
    for (const core::EnumMember& member : core::Members<match::ItemType>()) {
      const auto type = static_cast<match::ItemType>(member.value);
      deck[type] = type == match::ItemType::CHARACTER ? characterId : FirstCard(*configs.ItemsConfig, type);
    }
  }
  UpdateLocks();
}

void Inventory::EarnSkin(const std::string& skinId) {
  if (!skins.insert(skinId).second) return;
  metagame::DeckRecord* const deck = ActiveDeck();
  const std::string& character =
      _services.documents.Configs().SkinsConfig->GetSkinConfig(skinId).EquippableItemId;
  if (deck && deck->character == character) lastSkins[character] = deck->skin = skinId;
}

void Inventory::EarnBooster(const std::string& boosterId, int32_t quantity) {
  metagame::BoosterInfo& booster =
      boosters.try_emplace(boosterId, metagame::BoosterInfo{boosterId}).first->second;
  booster.Quantity = std::max(booster.Quantity + quantity, 0);
}

void Inventory::SetStar(std::string_view characterId) {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  const std::string star(cards.ResolvePrimary(characterId));
  json::Value changed = json::Object();
  for (const auto& [id, character] : characters.Members()) {
    json::Value its = character;
    its.Set("star", id == star);
    changed.Set(id, std::move(its));
  }
  characters = std::move(changed);
  for (metagame::DeckRecord& deck : decks) deck.capByCharacter = cards.ResolvePrimary(deck.character) != star;
}

void Inventory::PassStar() {
  const metagame::DeckRecord* const active = ActiveDeck();
  if (!active) return;
  const json::Value& player = characters[active->character];
  const bool isBest = std::ranges::any_of(characters.Members(), [&](const json::Member& character) {
    return character.value["star"].Bool() &&
           character.value.At("maxTrophies").Int() < player.At("maxTrophies").Int();
  });
  if (isBest) SetStar(active->character);
}

int32_t Inventory::SignatureMoveLevel(std::string_view id) const {
  const json::Value* const owned = _player.data.At("signatureMoves").At("signatureMoves").Find(id);
  if (!owned) return -1;
  // Files may have higher ones than there are now, with which no match would begin.
  const int32_t highest =
      _services.documents.Configs().SignatureMovesConfig->GetSignatureMoveConfig(id).GetMaxLevel();
  return static_cast<int32_t>(std::min<int64_t>(owned->At("level").Int(), highest));
}

std::set<std::string> Inventory::UpgradableSignatureMoves() const {
  std::set<std::string> upgradable;
  for (const auto& [id, move] :
       _services.documents.Configs().SignatureMovesConfig->SignatureMoveCollection()) {
    const int32_t level = SignatureMoveLevel(id);
    const auto shards = boosters.find(move.ShardId);
    if (move.LinkedToMoveId.empty() && items.contains(move.CharacterItemId) && !move.IsMaxLevel(level) &&
        shards != boosters.end() && shards->second.Quantity >= move.GetNextUpgradeRequiredShards(level))
      upgradable.insert(id);
  }
  return upgradable;
}

json::Value WornTitle(const Player& player) {
  if (const json::Value& titles = player.data["inventory"]["titles"]; titles.IsArray())
    for (const json::Value& title : titles.Items())
      if (title["isEquipped"] == json::Value(true)) return title;
  return {};
}

}  // namespace backend
