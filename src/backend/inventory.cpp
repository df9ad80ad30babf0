/*
 * Loads a player's cards, decks, skins and boosters from his document, changes them in memory and
 * writes them back in Save. Each object has a copy of its own, so if two exist for one player, the
 * later Save overwrites what the earlier one stored. Save also brings up to date what follows from
 * the cards: second forms, missing decks and the equipped marks. The star is set through
 * Characters, and signature moves are read from the document directly.
 */
#include "backend/inventory.h"

#include "backend/characters.h"
#include "backend/services.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

Inventory::Inventory(Player& player, const Services& services) : _player(player), _services(services) {
  const json::Value& data = player.data["inventory"];
  static_cast<InventoryRecord&>(*this) = json::Read<InventoryRecord>(data, json::Lenient, "inventory");
  // Boosters are a member of this class, not of InventoryRecord, so reading the record doesn't
  // fill them.
  boosters = json::Read<decltype(boosters)>(data["boosters"], json::Lenient, "inventory/boosters");
  // Premium may have begun or ended since the last save, so the locks are worked out again at each
  // load.
  Rules().UpdateLocks(decks, Wallet(_player).HasPremium(_services.clock));
}

metagame::DeckRules Inventory::Rules() const {
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  return metagame::DeckRules::Of(configs.PlayerConfig.get(), configs.PremiumConfig.get());
}

// Adds the decks that a champion lacks: all of a new one's, or more if operators have raised their number.
void Inventory::AddDecks(const std::string& characterId) {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  const auto own = std::ranges::count(decks, characterId, &metagame::DeckRecord::character);
  if (own >= Rules().Count()) return;
  const bool isStar = Characters(_player).IsStar(cards.ResolvePrimary(characterId));
  // NewDecks makes the champion's whole set and is told how many decks the others have; those he
  // already owns are then skipped. With 5 decks of which 2 are his, it gets 3, and the first 2 of
  // its result are dropped.
  std::vector<metagame::DeckRecord> all =
      Rules().NewDecks(characterId, decks.size() - static_cast<size_t>(own),
                       Wallet(_player).HasPremium(_services.clock), cards);
  for (metagame::DeckRecord& deck : std::span(all).subspan(static_cast<size_t>(own))) {
    // The same rule as in SetStar: decks of the star aren't capped by the character's level.
    deck.capByCharacter = !isStar;
    decks.push_back(std::move(deck));
  }
}

// Whoever owns a champion also owns its second form, at the same level and with decks of its own.
void Inventory::GiveSecondForms() {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  for (const metagame::ItemConfig* form : cards.GetAllItemsOfType(match::ItemType::CHARACTER)) {
    const auto first = items.find(form->MetagameInfo.LinkedToItemId);
    if (first == items.end()) continue;
    // Read before items[form->Id], which may insert a card and, depending on the container,
    // invalidate `first`.
    const int32_t level = first->second.Level, copies = first->second.CopiesOwned;
    metagame::PlayerItemInfo& card = items[form->Id];
    card.ItemId = form->Id;
    // Set again at each Save, so a level raised on the second form alone wouldn't last.
    card.Level = level;
    card.CopiesOwned = copies;
  }
}

void Inventory::Save() {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  // Second forms come first, so that the loop below finds them among the items and gives them
  // decks.
  GiveSecondForms();
  for (const metagame::ItemConfig* champion : cards.GetAllItemsOfType(match::ItemType::CHARACTER))
    if (items.contains(champion->Id)) AddDecks(champion->Id);
  // Looked up after decks were added, since adding may move them and leave an earlier pointer
  // dangling.
  const metagame::DeckRecord* const active = ActiveDeck();
  // A card counts as equipped if the active deck has its id in the slot for its type. Cards that
  // the configuration no longer has are never equipped.
  for (auto& [id, card] : items)
    card.Equipped = active && cards.HasItem(id) && (*active)[cards.GetItemConfig(id).MetagameInfo.Type] == id;
  constexpr json::Options options{.omitNull = true};
  json::Value data = _player.data["inventory"];  // keeps members that aren't set below
  if (!data.IsObject()) data = json::Object();
  data.Set("items", json::From(items, options));
  data.Set("decks", json::From(decks, options));
  data.Set("skins", json::From(skins));
  data.Set("lastSkins", json::From(lastSkins));
  data.Set("boosters", json::From(boosters));
  _player.data.Set("inventory", std::move(data));
}

// Returns the card of this type that every player owns.
static std::string FirstCard(const metagame::ItemConfigCollection& cards, match::ItemType type) {
  if (type == match::ItemType::CHARACTER) return cards.GetAllItemsOfType(type).at(0)->Id;
  return std::string(metagame::DeckRules::StarterCard(type, cards));
}

// If several decks are marked as equipped, the first one counts. The pointer goes into `decks`, so
// don't keep it while decks are added.
metagame::DeckRecord* Inventory::ActiveDeck() {
  const auto deck = std::ranges::find(decks, true, &metagame::DeckRecord::equipped);
  return deck == decks.end() ? nullptr : &*deck;
}

// Fills a deck slot by slot with the player's cards, or with first cards where he has none that is
// usable, and lowers the levels afterwards.
std::vector<match::PlayerItem> Inventory::Lineup(int32_t levelCap) {
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  metagame::Deck deck(configs.ItemsConfig, _services.documents.Configuration());
  const metagame::DeckRecord* const active = ActiveDeck();
  for (auto& [type, slot] : deck.Items) {
    const auto card = items.find(active ? std::string_view((*active)[type]) : "");
    // Strings wear out: one without any copies left can't be used.
    const bool isUsable = card != items.end() && configs.ItemsConfig->HasItem(card->first) &&
                          (type != match::ItemType::STRING || card->second.CopiesOwned > 0);
    // The slot gets a copy, so that nothing done to the lineup reaches the player's own cards.
    slot = std::make_shared<metagame::PlayerItemInfo>(
        isUsable ? card->second : metagame::PlayerItemInfo{.ItemId = FirstCard(*configs.ItemsConfig, type)});
  }
  deck.CappedByCharacterLevel = active && active->capByCharacter;
  const int32_t ofCharacter = deck.GetCharDisplayLevelCap().value_or(0);
  // Values below 1 mean no cap, and the lower of two caps wins: 0 and 7 give 7, 5 and 7 give 5, 0
  // and 0 give INT32_MAX.
  const int32_t cap =
      std::min(levelCap < 1 ? INT32_MAX : levelCap, ofCharacter < 1 ? INT32_MAX : ofCharacter);
  std::vector<match::PlayerItem> cards = deck.EquippedItems();
  for (match::PlayerItem& card : cards)
    card.Level =
        metagame::ItemLevelHelper::CapForMatch(configs.ItemsConfig->GetItemConfig(card.Id), card.Level, cap);
  return cards;
}

void Inventory::Earn(const std::string& itemId, int32_t quantity, int32_t level) {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  // Copies of a second form are credited to the first; Save passes them on to the second.
  const std::string id(cards.ResolvePrimary(itemId));
  const metagame::ItemConfig& config = cards.GetItemConfig(id);
  // A card that is already held keeps its level: `level` counts for new ones only, while the
  // quantity is added in both cases.
  const auto [card, isNew] = items.try_emplace(id);
  if (isNew) card->second = {.ItemId = id, .Level = level, .IsNew = !config.IsConsumable()};
  card->second.CopiesOwned += quantity;
  card->second.LastDismissedGemBadgeLevel = -1;
  if (!isNew || !config.IsCharacter()) return;
  // Characters learns of the champion before AddDecks, which asks it whether he is the star.
  Characters(_player).Earn(id, _services.clock.Now());
  AddDecks(id);
}

void Inventory::EarnSkin(const std::string& skinId) {
  // A skin that is already owned changes nothing, not even what the active deck wears.
  if (!skins.insert(skinId).second) return;
  metagame::DeckRecord* const deck = ActiveDeck();
  const metagame::SkinConfig& skin = _services.documents.Configs().SkinsConfig->GetSkinConfig(skinId);
  if (deck && metagame::DeckRules::CanWear(deck->character, skin))
    lastSkins[deck->character] = deck->skin = skinId;
}

void Inventory::EarnBooster(const std::string& boosterId, int32_t quantity) {
  metagame::BoosterInfo& booster =
      boosters.try_emplace(boosterId, metagame::BoosterInfo{boosterId}).first->second;
  // The quantity may be negative, but the stock stops at 0: 3 held and -5 earned leave 0.
  booster.Quantity = std::max(booster.Quantity + quantity, 0);
}

std::optional<int32_t> Inventory::UseUp(const std::string& id, int32_t quantity) {
  // A negative quantity uses up nothing, and the stock stops at 0: with 2 held, 5 leaves 0 and -1
  // leaves 2.
  const auto use = [&](int32_t& held) { return held = std::max(held - std::max(quantity, 0), 0); };
  // Boosters are looked up first: an id found here isn't tried as a card, even if none is left.
  if (const auto booster = boosters.find(id); booster != boosters.end())
    return booster->second.Quantity < 1 ? std::nullopt : std::optional(use(booster->second.Quantity));
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  const auto card = items.find(id);
  if (card == items.end() || !cards.HasItem(id) || !cards.GetItemConfig(id).IsConsumable())
    return std::nullopt;
  // An unlimited string keeps its copies, and their number is returned unchanged.
  return IsUnlimited(id) ? card->second.CopiesOwned : use(card->second.CopiesOwned);
}

bool Inventory::IsUnlimited(std::string_view stringId) const {
  return stringId == metagame::ItemConfigCollection::ROOKIE_STRING_ID &&
         _services.documents.Settings().UnlimitedNylonStringsConfiguration.Enabled;
}

bool Inventory::HasAtHighestLevel(const metagame::ItemConfig& card) const {
  const auto held = items.find(card.Id);
  return held != items.end() && card.MetagameInfo.IsMaxLevel(held->second.Level);
}

void Inventory::SetStar(std::string_view characterId) {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  // The star is kept by its first form. Decks are compared by their first form as well, so those
  // of both forms become free of the cap.
  const std::string star(cards.ResolvePrimary(characterId));
  Characters(_player).SetStar(star);
  for (metagame::DeckRecord& deck : decks) deck.capByCharacter = cards.ResolvePrimary(deck.character) != star;
}

void Inventory::SetStarIfBest(const std::string& characterId) {
  if (characterId.empty()) return;
  // Has to live as long as `player`, which refers into it.
  const json::Value characters = Characters::Of(_player);
  const json::Value& player =
      characters[_services.documents.Configs().ItemsConfig->ResolvePrimary(characterId)];
  // Compares with the character that is the star now. A tie changes nothing: against a star with
  // 500 trophies it takes 501. While no character is the star, none is chosen here.
  const bool isBest = std::ranges::any_of(characters.Members(), [&](const json::Member& character) {
    return character.value["star"].Bool() &&
           character.value.At("maxTrophies").Int() < player.At("maxTrophies").Int();
  });
  if (isBest) SetStar(characterId);
}

int32_t Inventory::SignatureMoveLevel(std::string_view id) const {
  // A second form's move has the level of the first form's.
  const json::Value* const owned =
      _player.data.At("signatureMoves")
          .At("signatureMoves")
          .Find(_services.documents.Configs().SignatureMovesConfig->ResolvePrimary(id));
  if (!owned) return -1;
  // Stored levels may exceed today's highest one, with which no match would begin.
  const int32_t highest =
      _services.documents.Configs().SignatureMovesConfig->GetSignatureMoveConfig(id).GetMaxLevel();
  // A stored 12 with a highest level of 10 gives 10. The comparison is in 64 bits, so a huge
  // stored number is cut down before it is narrowed.
  return static_cast<int32_t>(std::min<int64_t>(owned->At("level").Int(), highest));
}

std::set<std::string> Inventory::UpgradableSignatureMoves() const {
  std::set<std::string> upgradable;
  for (const auto& [id, move] :
       _services.documents.Configs().SignatureMovesConfig->SignatureMoveCollection()) {
    const int32_t level = SignatureMoveLevel(id);
    const auto shards = boosters.find(move.ShardId);
    // Linked moves are left out, as they share the level of the move that they are linked to. A
    // move that isn't owned comes with level -1 and is asked about like the others.
    if (move.LinkedToMoveId.empty() && items.contains(move.CharacterItemId) && !move.IsMaxLevel(level) &&
        shards != boosters.end() && shards->second.Quantity >= move.GetNextUpgradeRequiredShards(level))
      upgradable.insert(id);
  }
  return upgradable;
}

}  // namespace backend
