/*
 * Holds a player's cards, skins and decks, and keeps them consistent as they are loaded, earned,
 * upgraded and equipped. Decks hold pointers to the same card records as the inventory map, so a
 * record is either changed in place or swapped in the map and the decks together. Earning a new
 * card queues an unlock event, and for a character that event creates its first decks. Deck ids
 * are positions in the list, so decks are added or dropped at the end and never reordered. Changes
 * to the active deck refresh the cards' equipped flags before observers are notified.
 */
#include "metagame/inventory/player_inventory_cache.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "foundation/time/trusted_clock.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/bag_prize.h"

namespace metagame {
namespace {

// UpdateCache appends decks until a record's position exists, so this also bounds how far one
// record can grow the list. The highest position accepted is 9'999.
constexpr int32_t kMaxDecks = 10'000;  // positions beyond are invalid

}  // namespace

// The members are initialised in the order of their declaration, so _premium is set before the
// observer is registered on it. The connection is declared last and therefore destroyed first,
// while the members that PremiumChanged uses still exist.
PlayerInventoryCache::PlayerInventoryCache(const MetagameConfigCollection& documents,
                                           std::shared_ptr<const IMetagamePremiumCacheReadonly> premium,
                                           Deck::Configuration configuration)
    : _itemsConfig(documents.ItemsConfig),
      _skinsConfig(documents.SkinsConfig),
      _playerConfig(documents.PlayerConfig),
      _premiumConfig(documents.PremiumConfig),
      _premium(std::move(premium)),
      _configuration(std::move(configuration)),
      _unlockedEvents([this](const std::string& itemId) { OnItemUnlocked(itemId); }),
      _premiumChanged(_premium->AddCacheObserverCallback(
          [this](const IMetagamePremiumCacheReadonly&) { PremiumChanged(); }, true)) {
  for (int32_t i = Rules().Count(); i > 0; --i) AddEmptyDeck();
}

void PlayerInventoryCache::UpdateCache(const json::Value& inventory) {
  // Parsing and the check of positions come before the first assignment to a member. Keep new
  // validation up here, or a rejected document would leave the cache half replaced.
  auto document = json::Read<InventoryRecord>(inventory, json::Complete, "inventory");
  for (const DeckRecord& deck : document.decks)
    if (deck.position < 0 || deck.position >= kMaxDecks)
      throw core::Format("inventory: a deck has no position");

  // The old records are set aside because IsNewCard is carried over from them below. Until the
  // decks are refilled, their slots still point to these old records.
  const Cards before = std::exchange(_inventory, {});
  for (auto& [id, item] : document.items) {
    if (!_itemsConfig->HasItem(id)) continue;  // a card of another version of the game
    item.ItemId = id;
    if (const auto known = before.find(id); known != before.end()) item.IsNewCard = known->second->IsNewCard;
    _inventory[id] = std::make_shared<PlayerItemInfo>(std::move(item));
  }
  _ownedSkins = std::move(document.skins);
  _lastSkinUsed = std::move(document.lastSkins);
  AvailableSignatureMoveUpgrades = std::move(document.smUpgradesAvailable);
  _preferredForm.clear();
  const json::Value& characters = inventory["characters"];
  if (characters.IsObject())
    for (const json::Member& character : characters.Members()) {
      // Only the secondary form's id is stored. A missing entry stands for the primary form, the
      // same rule that SetPreferredForm keeps.
      const json::Value& form = character.value["preferredFormId"];
      const ItemConfig* secondary = _itemsConfig->GetSecondaryOf(character.key);
      if (secondary && form.IsText() && form.Text() == secondary->Id)
        _preferredForm[character.key] = form.Text();
    }

  // Remaining Deck objects are reused, so pointers to them stay valid and show the new data.
  // Positions may have gaps: with 8 decks and records for positions 0 and 5, the list shrinks to
  // 2, then grows to 6, and decks 1 to 4 aren't filled from a record.
  if (_decks.size() > document.decks.size()) _decks.resize(document.decks.size());
  for (const DeckRecord& data : document.decks) {
    while (std::ssize(_decks) <= data.position) AddEmptyDeck();
    // If several records are equipped, the last one wins. If none is, the previous active id
    // stays, unless it now lies past the end of the list and is reset to 0 below.
    if (data.equipped) _activeDeckId = data.position;
    Fill(*_decks[data.position], data);
    _decks[data.position]->IsPersisted = true;
  }
  if (_activeDeckId >= std::ssize(_decks)) _activeDeckId = 0;
  for (const auto& deck : _decks)  // slots that weren't filled above need the cards' new records, too
    for (auto& [type, slot] : deck->Items)
      if (const auto card = _inventory.find(slot->ItemId); card != _inventory.end()) slot = card->second;
  // The primary's numbers overwrite those that the document gave for the secondary form. Only
  // primaries the player holds are listed, so the lookup of the primary's record can't fail here.
  for (const ItemConfig* character : GetAllCharacters()) MirrorPrimaryLevelToSecondary(character->Id);
  NotifyObservers();
}

// Cards

const PlayerItemInfo* PlayerInventoryCache::GetPlayerItemInfo(const std::string& itemId) const {
  // The pointer is valid only while the map, a deck or another owner holds the record. Replace and
  // UpdateCache can release it, so don't use it after calling them.
  const auto card = _inventory.find(itemId);
  return card == _inventory.end() ? nullptr : card->second.get();
}

const ItemConfig& PlayerInventoryCache::ConfigOf(std::string_view itemId) const {
  return _itemsConfig->GetItemConfig(itemId);
}

// Without a type every card matches, and its configuration isn't looked up.
bool PlayerInventoryCache::IsOfType(const std::string& itemId, std::optional<ItemType> type) const {
  return !type || ConfigOf(itemId).MetagameInfo.Type == *type;
}

// Replaces a card's record instead of changing it, as screens may still show the old numbers.
void PlayerInventoryCache::Replace(Card card) {
  // A deck is changed only if its slot for this type holds the same card. If three decks share the
  // card, all three get the new pointer; one left behind would keep showing the old level and
  // copies. The map comes last because the card is moved into it, and it gains an entry if the
  // card is new.
  const ItemType type = ConfigOf(card->ItemId).MetagameInfo.Type;
  for (const auto& deck : _decks)
    if (const auto slot = deck->Items.find(type);
        slot != deck->Items.end() && slot->second->ItemId == card->ItemId)
      slot->second = card;
  _inventory[card->ItemId] = std::move(card);
}

// Does nothing if the character has no secondary form or the player doesn't hold it. Otherwise the
// primary must be in the inventory. For example, a primary at level 5 with 12 copies turns a
// secondary at level 3 into level 5 with 12 copies, while its equipped, new and favourite marks
// stay its own. Fields not listed here go back to their defaults.
void PlayerInventoryCache::MirrorPrimaryLevelToSecondary(const std::string& primaryId) {
  const ItemConfig* secondary = _itemsConfig->GetSecondaryOf(primaryId);
  const PlayerItemInfo* form = secondary ? GetPlayerItemInfo(secondary->Id) : nullptr;
  if (!form) return;
  const PlayerItemInfo& primary = *_inventory.at(primaryId);
  Replace(std::make_shared<PlayerItemInfo>(PlayerItemInfo{.ItemId = form->ItemId,
                                                          .CopiesOwned = primary.CopiesOwned,
                                                          .Level = primary.Level,
                                                          .Equipped = form->Equipped,
                                                          .IsNew = form->IsNew,
                                                          .FavoritedAt = form->FavoritedAt}));
}

// Copies earned for a secondary form go to the primary and reach the secondary through the
// mirroring at the end. The level counts only for a card the player doesn't hold yet; a held card
// keeps its own. A negative quantity takes copies away, which UseString relies on.
void PlayerInventoryCache::EarnItem(const std::string& itemId, int32_t quantity, int32_t level) {
  const std::string id(_itemsConfig->ResolvePrimary(itemId));
  const bool isConsumable = ConfigOf(id).IsConsumable();
  const PlayerItemInfo* held = GetPlayerItemInfo(id);
  auto card = held ? std::make_shared<PlayerItemInfo>(*held)
                   : std::make_shared<PlayerItemInfo>(
                         PlayerItemInfo{.ItemId = id, .Level = level, .IsNew = !isConsumable});
  card->CopiesOwned += quantity;
  card->LastDismissedGemBadgeLevel = -1;
  // True only when a card that isn't consumable is earned for the first time; the next copy clears
  // it. IsNew, in contrast, is copied from the held record and lasts until the card is marked as
  // seen.
  card->IsNewCard = !held && !isConsumable;
  card->SimulatedLevel = 0;
  Replace(std::move(card));
  // After Replace the old record may be gone, so the pointer is only compared with null here. The
  // event must follow Replace, since creating a character's decks looks up its card in the
  // inventory.
  if (!held) {
    _unlockedEvents.AddEvent(id);
    if (!_holdsUnlockedEvents) _unlockedEvents.ExecuteQueue();
  }
  MirrorPrimaryLevelToSecondary(id);
  NotifyObservers();
}

// Using the last copy leaves a record with 0 copies. The card therefore still counts as held, and
// earning it again isn't announced as an unlock.
void PlayerInventoryCache::UseString(const std::string& itemId) {
  const PlayerItemInfo* held = GetPlayerItemInfo(itemId);
  if (held && held->CopiesOwned > 0 && ConfigOf(itemId).IsConsumable() && !IsUnlimited(itemId))
    EarnItem(itemId, -1);
}

// Changes the shared record in place, so decks that hold the card have the new amount at once.
void PlayerInventoryCache::AddItemAmount(const std::string& itemId, int32_t quantity) {
  _inventory.at(itemId)->CopiesOwned += quantity;
}
void PlayerInventoryCache::UpdateItemAmount(const std::string& itemId, int32_t quantity) {
  _inventory.at(itemId)->CopiesOwned = quantity;
}

void PlayerInventoryCache::UpgradeItem(const std::string& itemId) {
  const std::string id(_itemsConfig->ResolvePrimary(itemId));
  PlayerItemInfo& card = *_inventory.at(id);
  const MetagameItemInfo& info = ConfigOf(id).MetagameInfo;
  // At the highest level nothing is spent and observers aren't notified. Whether there are enough
  // copies isn't checked here; IsUpgradeAvailable answers that.
  if (info.IsMaxLevel(card.Level)) return;
  // The price is looked up for the level before the increment. With 25 copies at level 3 and a
  // price of 20 for the next level, the card ends at level 4 with 5 copies.
  card.CopiesOwned -= info.GetCopiesForNextLevel(card.Level++);
  MirrorPrimaryLevelToSecondary(id);
  NotifyObservers();
}

void PlayerInventoryCache::ForceItemLevel(const std::string& itemId, int32_t level) {
  const PlayerItemInfo& card = *_inventory.at(itemId);
  // The old record is read before Replace can release it. Fields not listed fall back to their
  // defaults, and the level isn't compared with the card's maximum.
  Replace(std::make_shared<PlayerItemInfo>(PlayerItemInfo{.ItemId = itemId,
                                                          .CopiesOwned = card.CopiesOwned,
                                                          .Level = level,
                                                          .Equipped = true,
                                                          .FavoritedAt = card.FavoritedAt}));
  NotifyObservers();
}

void PlayerInventoryCache::MarkManyCardsAsSeen(std::span<const std::string> itemIds) {
  // Each id must be in the inventory. Observers hear of the whole batch once, after the loop.
  for (const std::string& id : itemIds) _inventory.at(id)->IsNew = false;
  NotifyObservers();
}

void PlayerInventoryCache::DismissGemBadge(const std::string& itemId) {
  _inventory.at(itemId)->DismissGemBadge();
  NotifyObservers();
}

void PlayerInventoryCache::MarkItemFavorite(const std::string& itemId) {
  // The time is set before sorting, which makes this card the newest favourite and the last to be
  // dropped.
  _inventory.at(itemId)->FavoritedAt = foundation::AppDateTime::UtcNow();
  std::vector<Card> favorites = GetFavorites();
  std::ranges::stable_sort(favorites, std::greater(), &PlayerItemInfo::FavoritedAt);
  // With a limit of 3 and four favourites sorted newest first, index 3, the oldest, loses its
  // mark. A limit of 0 or less removes every favourite, including the one just added. Without a
  // player configuration there is no limit.
  const size_t most = _playerConfig ? std::max(_playerConfig->MaxFavoriteItems, 0) : favorites.size();
  for (size_t i = most; i < favorites.size(); ++i) favorites[i]->FavoritedAt.reset();
  NotifyObservers();
}

void PlayerInventoryCache::UnmarkItemFavorite(const std::string& itemId) {
  _inventory.at(itemId)->FavoritedAt.reset();
  NotifyObservers();
}

std::vector<PlayerInventoryCache::Card> PlayerInventoryCache::GetFavorites() const {
  std::vector<Card> favorites;
  for (const auto& [id, card] : _inventory)
    if (card->IsFavorite()) favorites.push_back(card);
  // The pointers lead to the inventory's own records, which is how MarkItemFavorite can remove
  // marks through this list.
  return favorites;
}

void PlayerInventoryCache::ReleaseItemUnlockedEvents() {
  // Cleared before the queue runs, so a card earned while the events are handled isn't held back
  // by the flag.
  _holdsUnlockedEvents = false;
  _unlockedEvents.ExecuteQueue();
}

void PlayerInventoryCache::OnItemUnlocked(const std::string& itemId) {
  // The decks are created before ItemUnlocked is raised, so its listeners can already find them.
  if (ConfigOf(itemId).IsCharacter()) CreateInitialDecks(itemId);
  ItemUnlocked(itemId);
}

bool PlayerInventoryCache::IsUpgradeAvailable(const std::string& itemId) const {
  const PlayerItemInfo* card = GetPlayerItemInfo(itemId);
  return card && ConfigOf(itemId).MetagameInfo.IsUpgradeAvailable(card->Level, card->CopiesOwned);
}

int32_t PlayerInventoryCache::GetUpgradesAvailable(std::optional<ItemType> type) const {
  // Secondary forms are left out because they mirror the primary's level and copies. A character
  // held in both forms would otherwise count twice for one upgrade.
  return static_cast<int32_t>(std::ranges::count_if(_inventory, [&](const auto& card) {
    return IsOfType(card.first, type) && !_itemsConfig->IsSecondary(card.first) &&
           IsUpgradeAvailable(card.first);
  }));
}

int32_t PlayerInventoryCache::GetNewCardsCount(std::optional<ItemType> type) const {
  // A new card with no copies isn't counted.
  return static_cast<int32_t>(std::ranges::count_if(_inventory, [&](const auto& card) {
    return card.second->IsNew && card.second->CopiesOwned > 0 && IsOfType(card.first, type);
  }));
}

bool PlayerInventoryCache::ShouldShowPurchaseWithGemsBadge(const std::string& itemId) const {
  const auto& purchase = _configuration->RemoteConfiguration().PurchaseAnyCardWithGemsConfiguration;
  const std::string id(_itemsConfig->ResolvePrimary(itemId));
  const PlayerItemInfo* card = GetPlayerItemInfo(id);
  if (!purchase.Enabled || !purchase.Badge.Enabled || !card || card->IsGemBadgeDismissedForLevel())
    return false;
  const MetagameItemInfo& info = ConfigOf(id).MetagameInfo;
  // If the next level needs 50 copies and the player has 42, 8 are missing: a threshold of 10 for
  // the rarity shows the badge, a threshold of 5 doesn't. With nothing missing, the upgrade needs
  // no purchase. A rarity without a threshold gets no badge, and at the highest level this number
  // has no effect.
  const int32_t missing = info.GetCopiesForNextLevel(card->Level) - card->CopiesOwned;
  const auto& thresholds = purchase.Badge.CopiesThresholdPerRarity;
  const auto threshold = thresholds.find(std::string(core::Name(info.Rarity)));
  return !info.IsMaxLevel(card->Level) && missing > 0 && threshold != thresholds.end() &&
         threshold->second >= missing;
}

// Strings

std::vector<PlayerInventoryCache::Card> PlayerInventoryCache::GetStrings() const {
  std::vector<Card> strings;
  for (const auto& [id, card] : _inventory)
    if (ConfigOf(id).IsString()) strings.push_back(card);
  return strings;
}

int32_t PlayerInventoryCache::StringsCount() const {
  int32_t count = 0;
  // A negative amount counts as 0, so it can't hide copies of other strings: 3, 0 and -1 give 3.
  for (const Card& string : GetStrings()) count += std::max(string->CopiesOwned, 0);
  return count;
}

bool PlayerInventoryCache::HasStringsToPlay() const {
  // An unlimited string lets the player play even when the count is 0.
  return StringsCount() > 0 || IsUnlimited(ItemConfigCollection::ROOKIE_STRING_ID);
}

bool PlayerInventoryCache::IsUnlimited(std::string_view itemId) const {
  return _configuration->RemoteConfiguration().UnlimitedNylonStringsConfiguration.Enabled &&
         itemId == ItemConfigCollection::ROOKIE_STRING_ID;
}

bool PlayerInventoryCache::CannotConsume(const PlayerItemInfo& item) const {
  // Cards that aren't consumable are never used up, whatever their amount.
  return !IsUnlimited(item.ItemId) && ConfigOf(item.ItemId).IsConsumable() && item.CopiesOwned < 1;
}

PlayerInventoryCache::Card PlayerInventoryCache::GetReplacementString(
    const std::function<std::optional<int32_t>(const std::string&)>& gemPrice) const {
  const auto rookie = _inventory.find(ItemConfigCollection::ROOKIE_STRING_ID);
  // While this string is unlimited it is returned even with 0 copies, as long as the player has a
  // record of it.
  if (rookie != _inventory.end() && !CannotConsume(*rookie->second)) return rookie->second;
  Card best;
  int32_t bestPrice = 0;
  for (const Card& string : GetStrings()) {
    if (string->CopiesOwned < 1) continue;
    // A string that isn't sold gets the highest possible price and so is preferred to those on
    // sale: with prices of 30, none and 80, the second is chosen.
    const int32_t price = gemPrice(string->ItemId).value_or(std::numeric_limits<int32_t>::max());
    // On equal prices the first string found stays. The test of best lets the first candidate
    // through even if its price is 0. If no string has a copy left, the result is null.
    if (best && price <= bestPrice) continue;
    best = string;
    bestPrice = price;
  }
  return best;
}

// Characters

std::vector<const ItemConfig*> PlayerInventoryCache::GetAllCharacters() const {
  std::vector<const ItemConfig*> characters;
  // Having a record is enough to be listed, even with 0 copies. The pointers belong to the item
  // configuration, so replacing a card's record doesn't affect them.
  for (const auto& [id, card] : _inventory)
    if (const ItemConfig& config = ConfigOf(id); config.IsCharacter() && !_itemsConfig->IsSecondary(id))
      characters.push_back(&config);
  return characters;
}

int32_t PlayerInventoryCache::GetMaxCharacterLevel() const {
  // Stays 0 if the player has no characters.
  int32_t highest = 0;
  for (const ItemConfig* character : GetAllCharacters())
    highest = std::max(highest, character->GetDisplayLevel(_inventory.at(character->Id)->Level));
  return highest;
}

core::OrderedMap<std::string, CharacterItemState> PlayerInventoryCache::BuildCharacterItemStateMap(
    const Deck& equippedDeck) const {
  using enum CharacterItemState::Availability;
  // The deck may hold either form. Its exact id becomes the active form below, while the primary's
  // id decides which entry is the equipped one.
  const std::string_view equippedForm = equippedDeck.CharacterItemId();
  const std::string_view equipped = _itemsConfig->ResolvePrimary(equippedForm);
  core::OrderedMap<std::string, CharacterItemState> states;
  for (const ItemConfig* character : _itemsConfig->GetAllItemsOfType(ItemType::CHARACTER)) {
    const std::string& id = character->Id;
    if (_itemsConfig->IsSecondary(id)) continue;
    const auto card = _inventory.find(id);
    const bool isHeld = card != _inventory.end();
    // Characters the player doesn't have are included too, as blocked and with an empty record, so
    // the state always has a card to read.
    CharacterItemState state(*character, isHeld ? card->second : std::make_shared<PlayerItemInfo>(),
                             isHeld ? Available : Blocked, id == equipped);
    if (const ItemConfig* secondary = _itemsConfig->GetSecondaryOf(id)) {
      const std::string preferred = GetPreferredForm(id);
      // The equipped character shows the form that the deck holds, even if another is preferred.
      // Any other character shows its preferred form, or the primary if none is stored.
      state.ActiveFormId = id == equipped ? std::string(equippedForm) : preferred.empty() ? id : preferred;
      state.LinkedFormId = secondary->Id;
    }
    states.try_emplace(id, std::move(state));
  }
  return states;
}

std::string PlayerInventoryCache::GetPreferredForm(const std::string& characterId) const {
  // Preferences are stored under the primary's id, so asking with either form gives the same
  // answer.
  const auto form = _preferredForm.find(std::string(_itemsConfig->ResolvePrimary(characterId)));
  return form == _preferredForm.end() ? "" : form->second;
}

void PlayerInventoryCache::SetPreferredForm(const std::string& characterId, const std::string& formId) {
  const std::string primary(_itemsConfig->ResolvePrimary(characterId));
  // Choosing the primary removes the entry instead of storing it, since a missing entry already
  // means the primary.
  if (formId.empty() || formId == primary)
    _preferredForm.erase(primary);
  else
    _preferredForm[primary] = formId;
  NotifyObservers();
}

// Skins

bool PlayerInventoryCache::EarnSkin(const std::string& skinId) {
  // A skin that is already owned changes nothing: it isn't marked unclaimed again, and observers
  // aren't notified.
  if (!_ownedSkins.insert(skinId).second) return false;
  _unclaimedSkins.push_back(skinId);
  // The active deck puts the skin on at once if its character can wear it. EquipSkin notifies
  // observers itself, so only the other branch does so here. Without decks, ActiveDeck would
  // throw, hence the first test.
  if (!_decks.empty() && _skinsConfig->HasSkin(skinId) &&
      DeckRules::CanWear(ActiveDeck().CharacterItemId(), _skinsConfig->GetSkinConfig(skinId)))
    EquipSkin(skinId);
  else
    NotifyObservers();
  return true;
}

void PlayerInventoryCache::EquipSkin(const std::string& skinId, std::optional<int32_t> deckId) {
  Deck& deck = *_decks.at(deckId.value_or(_activeDeckId));
  deck.Skin = skinId;
  // Remembered for each form separately, so that PutIntoDeck can restore the skin when this form
  // is put into a deck.
  _lastSkinUsed[std::string(deck.CharacterItemId())] = skinId;
  NotifyObservers();
}

// Decks

Deck& PlayerInventoryCache::AddEmptyDeck() {
  Deck& deck = *_decks.emplace_back(std::make_shared<Deck>(_itemsConfig, _configuration));
  // The id equals the position in the list. Lookups by deck id index the list directly, so
  // removing a deck from the middle would make later ids wrong.
  deck.Id = static_cast<int32_t>(_decks.size()) - 1;
  return deck;
}

// Slots whose card the player doesn't have stay as they are.
void PlayerInventoryCache::Fill(Deck& deck, const DeckRecord& data) const {
  // Only slots that the deck already has are filled; a card of another type in the record adds
  // none.
  for (auto& [type, slot] : deck.Items)
    if (const auto card = _inventory.find(data[type]); card != _inventory.end()) slot = card->second;
  if (data.skin != ZeroGuid) deck.Skin = data.skin;
  deck.Name = data.name;
  deck.Locked = data.locked;
  deck.Selected = data.selected;
  deck.CappedByCharacterLevel = data.capByCharacter;
}

DeckRules PlayerInventoryCache::Rules() const {
  return DeckRules::Of(_playerConfig.get(), _premiumConfig.get());
}

void PlayerInventoryCache::CreateInitialDecks(const std::string& characterId) {
  // Also keeps a character from getting a second set of decks if its unlock event runs after the
  // decks have been loaded.
  if (!GetDecksByCharacter(characterId).empty()) return;  // the back end has already sent them
  // The new decks are worked out once, before the loop adds any, so the size passed here is the
  // number of decks that existed before.
  for (const DeckRecord& data :
       Rules().NewDecks(characterId, _decks.size(), _premium->IsActive(), *_itemsConfig))
    Fill(AddEmptyDeck(), data);
}

PlayerInventoryCache::Decks PlayerInventoryCache::GetDecksByCharacter(std::string_view characterId) const {
  Decks decks;
  // Compares the exact form, so the two forms of a character have separate lists. Decks keep the
  // order of their ids, and that order defines the tabs.
  std::ranges::copy_if(_decks, std::back_inserter(decks),
                       [&](const auto& deck) { return deck->CharacterItemId() == characterId; });
  return decks;
}

std::pair<std::shared_ptr<Deck>, int32_t> PlayerInventoryCache::GetSelectedDeckAndTabIndex(
    std::string_view characterId) const {
  const Decks decks = GetDecksByCharacter(characterId);
  // The result is then a null deck with tab 0, so callers must test the deck. If there are decks
  // but none is selected, the first one is returned.
  if (decks.empty()) return {};
  auto selected =
      std::ranges::find_if(decks, &Deck::Selected, [](const auto& deck) -> Deck& { return *deck; });
  if (selected == decks.end()) selected = decks.begin();
  return {*selected, static_cast<int32_t>(selected - decks.begin())};
}

int32_t PlayerInventoryCache::GetDeckTabIndex(int32_t deckId) const {
  const auto& deck = _decks.at(deckId);
  const Decks decks = GetDecksByCharacter(deck->CharacterItemId());
  // If a character owns decks 0, 3 and 7, deck 3 is in tab 1. The deck is in its own character's
  // list, so it is always found.
  return static_cast<int32_t>(std::ranges::find(decks, deck) - decks.begin());
}

std::shared_ptr<Deck> PlayerInventoryCache::TryResolveFormDeck(std::string_view formId, int32_t tab) const {
  const Decks decks = GetDecksByCharacter(formId);
  // With three decks, tab 5 gives the last one and tab -1 the first. The test for an empty list
  // has to come first, because std::clamp needs an upper bound that isn't below the lower one.
  return decks.empty() ? nullptr : decks[std::clamp(tab, 0, static_cast<int32_t>(decks.size()) - 1)];
}

bool PlayerInventoryCache::CanEquip(const std::string& itemId, int32_t deckId) const {
  const Deck& deck = *_decks.at(deckId);
  return !deck.Locked && HasItem(itemId) && DeckRules::CanHold(deck.CharacterItemId(), ConfigOf(itemId));
}

bool PlayerInventoryCache::CanWear(const std::string& skinId, int32_t deckId) const {
  const Deck& deck = *_decks.at(deckId);
  return !deck.Locked &&
         (skinId.empty() || (HasSkin(skinId) && DeckRules::CanWear(deck.CharacterItemId(),
                                                                   _skinsConfig->GetSkinConfig(skinId))));
}

bool PlayerInventoryCache::CharacterRequiresDeckToPersist(std::string_view characterId) const {
  // False for a character that has no decks, since there is nothing left to save.
  return std::ranges::any_of(GetDecksByCharacter(characterId),
                             [](const auto& deck) { return !deck->IsPersisted; });
}

void PlayerInventoryCache::MarkDecksAsPersisted(std::span<const int32_t> deckIds) {
  for (const int32_t id : deckIds) _decks.at(id)->IsPersisted = true;
}

// Each card says whether it is in the active deck, for screens that show cards without the deck.
static void MarkEquipped(const PlayerInventoryCache& inventory, const ItemConfigCollection& items) {
  const auto& active = inventory.ActiveDeck().Items;
  // All cards are recomputed, not just those that moved, so the flags are also right after another
  // deck has become active.
  for (const auto& [id, card] : inventory.Inventory()) {
    const auto slot = active.find(items.GetItemConfig(id).MetagameInfo.Type);
    card->Equipped = slot != active.end() && slot->second->ItemId == id;
  }
}

void PlayerInventoryCache::PutIntoDeck(const std::string& itemId, Deck& deck) {
  const ItemType type = ConfigOf(itemId).MetagameInfo.Type;
  // Looked up before the slot is touched: a card the player doesn't have throws here and leaves
  // the deck as it was.
  const Card card = _inventory.at(itemId);
  const Card old = std::exchange(deck.Items[type], card);
  // The old card may still be in the active deck if a different deck is being edited. MarkEquipped
  // then sets its flag again, so it has to run after this line.
  if (old && old->ItemId != itemId) old->Unequip();
  MarkEquipped(*this, *_itemsConfig);
  if (type != ItemType::CHARACTER) return;
  // A new character can't keep the previous one's skin. It gets the skin it last wore, or none if
  // it has no entry.
  const auto skin = _lastSkinUsed.find(itemId);
  deck.Skin = skin == _lastSkinUsed.end() ? "" : skin->second;
}

void PlayerInventoryCache::EquipItem(const std::string& itemId, std::optional<int32_t> deckId) {
  EquipManyItems({&itemId, 1}, deckId.value_or(_activeDeckId));
}

void PlayerInventoryCache::EquipManyItems(std::span<const std::string> itemIds, int32_t deckId) {
  // Cards are put in one after another, and observers are told once, when the set is complete.
  // Locks and the rules of CanEquip aren't checked here.
  for (const std::string& id : itemIds) PutIntoDeck(id, *_decks.at(deckId));
  NotifyObservers();
}

void PlayerInventoryCache::EquipDeck(int32_t deckId) {
  const std::string character(_decks.at(deckId)->CharacterItemId());
  const std::string_view primary = _itemsConfig->ResolvePrimary(character);
  // Set first, because ChangeDefaultDeckByCharacter moves the active deck only if that deck
  // already belongs to the character. It also marks the equipped cards, which must follow the new
  // deck.
  _activeDeckId = deckId;
  ChangeDefaultDeckByCharacter(character, deckId);
  if (_itemsConfig->GetSecondaryOf(primary)) SetPreferredForm(character, character);
}

void PlayerInventoryCache::Select(const Decks& decks, const Deck& selected) {
  // Compares addresses, so at most one deck stays selected, and none if the given deck isn't in
  // the list.
  for (const auto& deck : decks) deck->Selected = deck.get() == &selected;
}

void PlayerInventoryCache::ChangeDefaultDeckByCharacter(const std::string& characterId, int32_t deckId) {
  const Deck& selected = *_decks.at(deckId);
  // If the character is in use, the newly selected deck also becomes active. For another character
  // only the selection changes.
  if (ActiveDeck().CharacterItemId() == characterId) _activeDeckId = deckId;
  const Decks decks = GetDecksByCharacter(characterId);
  Select(decks, selected);

  // The character's other form selects its deck in the same tab.
  const auto tab = std::ranges::find(decks, &selected, &std::shared_ptr<Deck>::get) - decks.begin();
  // The partner is the primary if a secondary form was given, the secondary if a primary with two
  // forms was given, and otherwise empty.
  const ItemConfig* secondary = _itemsConfig->GetSecondaryOf(characterId);
  const std::string_view partner = _itemsConfig->IsSecondary(characterId)
                                       ? _itemsConfig->ResolvePrimary(characterId)
                                   : secondary ? std::string_view(secondary->Id)
                                               : std::string_view();
  // The partner keeps its selection if it has no such tab, for example tab 2 when it owns two
  // decks. The first comparison fails if the chosen deck isn't one of this character's decks.
  if (const Decks others = partner.empty() ? Decks() : GetDecksByCharacter(partner);
      tab < std::ssize(decks) && tab < std::ssize(others))
    Select(others, *others[tab]);
  MarkEquipped(*this, *_itemsConfig);
  NotifyObservers();
}

void PlayerInventoryCache::ChangeDeckName(int32_t deckId, std::string newName) {
  _decks.at(deckId)->Name = std::move(newName);
  NotifyObservers();
}

void PlayerInventoryCache::UpdateDeckCappedByCharacter(const std::string& characterId) {
  const std::string_view primary = _itemsConfig->ResolvePrimary(characterId);
  // Both sides are resolved to the primary, so decks of either form of the character are uncapped
  // together.
  for (const auto& deck : _decks)
    deck->CappedByCharacterLevel = _itemsConfig->ResolvePrimary(deck->CharacterItemId()) != primary;
}

void PlayerInventoryCache::PremiumChanged() {
  // The lock rules work on deck records, so each deck is reduced to its character and two flags.
  // Records stand in the order of the decks, which lets the results be copied back by index.
  std::vector<DeckRecord> decks;
  for (const auto& deck : _decks) {
    DeckRecord& data = decks.emplace_back();
    data.character = deck->CharacterItemId();
    data.equipped = deck->Id == _activeDeckId;
    data.selected = deck->Selected;
  }
  Rules().UpdateLocks(decks, _premium->IsActive());
  for (size_t i = 0; i < decks.size(); ++i) {
    _decks[i]->Locked = decks[i].locked;
    _decks[i]->Selected = decks[i].selected;
    // The rules may have moved the equipped flag to another deck. The active id has to follow
    // before MarkEquipped reads the active deck.
    if (decks[i].equipped) _activeDeckId = static_cast<int32_t>(i);
  }
  MarkEquipped(*this, *_itemsConfig);
  NotifyObservers();
}

bool PlayerInventoryCache::ShouldShowStartItemEquippedPopup() {
  if (_starterItemEquippedDisplayed) return false;
  // The assignment is intended: the flag is set only when a starter card is found, so after a
  // false result the next call checks again. Items without a configuration are skipped, as
  // ConfigOf needs one.
  return _starterItemEquippedDisplayed = std::ranges::any_of(ActiveDeck().Items, [&](const auto& slot) {
           return _itemsConfig->HasItem(slot.second->ItemId) && ConfigOf(slot.second->ItemId).IsStarterItem();
         });
}

// Reads the flag without setting it, so asking repeatedly gives the same answer while the cards
// stay the same.
bool PlayerInventoryCache::ShouldShowStartItemEquippedPopup(bool ignoreHasSeen) const {
  if (_starterItemEquippedDisplayed && !ignoreHasSeen) return false;
  // Better means any held card of the same type that isn't a starter card. Levels and copies
  // aren't compared.
  const auto hasBetter = [&](ItemType type) {
    return std::ranges::any_of(_inventory, [&](const auto& card) {
      return IsOfType(card.first, type) && !ConfigOf(card.first).IsStarterItem();
    });
  };
  return std::ranges::any_of(ActiveDeck().Items, [&](const auto& slot) {
    if (!_itemsConfig->HasItem(slot.second->ItemId)) return false;
    const ItemConfig& config = ConfigOf(slot.second->ItemId);
    return config.IsEquipment() && config.IsStarterItem() && hasBetter(slot.first);
  });
}

}  // namespace metagame
