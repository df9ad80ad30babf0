#pragma once

#include "engine/core/ordered_map.h"
#include "foundation/tasks/event_queue.h"
#include "metagame/caches/inventory_cache.h"
#include "metagame/caches/premium_cache.h"
#include "metagame/model/items/character_item_state.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/items/deck_rules.h"

namespace metagame {

class MetagameConfigCollection;
struct MetagameBagPrize;
struct MetagamePlayerConfig;
class MetagamePremiumConfig;
class SkinConfigCollection;

// All cards, decks and skins of the local player, or of a player whose profile is shown.
//
// Each card has one record, which all decks share. Some characters have two forms. The secondary form takes
// over the copies and the level of the primary one, but has decks of its own.
class PlayerInventoryCache final : public IPlayerInventoryCache {
 public:
  using Card = std::shared_ptr<PlayerItemInfo>;
  using Cards = core::OrderedMap<std::string, Card>;
  using Decks = std::vector<std::shared_ptr<Deck>>;
  static constexpr std::string_view ZeroGuid = "00000000-0000-0000-0000-000000000000";

  PlayerInventoryCache(const MetagameConfigCollection& documents,
                       std::shared_ptr<const IMetagamePremiumCacheReadonly> premium,
                       Deck::Configuration configuration);

  // Replaces the inventory with the back end's. After an error nothing has changed.
  void UpdateCache(const json::Value& inventory);

  // Cards. Most functions that change a card throw core::OutOfRange if the player doesn't have it.
  const Cards& Inventory() const { return _inventory; }
  const PlayerItemInfo* GetPlayerItemInfo(const std::string& itemId) const override;
  void EarnItem(const std::string& itemId, int32_t quantity, int32_t level = 0) override;
  void UseString(const std::string& itemId);  // takes a copy for a match, unless the string is unlimited
  // These two don't notify observers. UpdateItemAmount replaces the amount.
  void AddItemAmount(const std::string& itemId, int32_t quantity) override;
  void UpdateItemAmount(const std::string& itemId, int32_t quantity);
  void UpgradeItem(const std::string& itemId);
  void ForceItemLevel(const std::string& itemId, int32_t level);
  void MarkManyCardsAsSeen(std::span<const std::string> itemIds);
  void DismissGemBadge(const std::string& itemId);
  void MarkItemFavorite(const std::string& itemId);  // removes the oldest favourite if there are too many
  void UnmarkItemFavorite(const std::string& itemId);
  std::vector<Card> GetFavorites() const;
  void HoldItemUnlockedEvents() override { _holdsUnlockedEvents = true; }
  void ReleaseItemUnlockedEvents() override;

  int32_t GetUpgradesAvailable(std::optional<ItemType> type = {}) const;  // cards that can be upgraded
  bool IsUpgradeAvailable(const std::string& itemId) const;
  int32_t GetNewCardsCount(std::optional<ItemType> type = {}) const;
  bool ShouldShowPurchaseWithGemsBadge(const std::string& itemId) const;  // if few copies are missing

  // Strings are used up by playing.
  std::vector<Card> GetStrings() const;
  int32_t StringsCount() const;
  bool HasStringsToPlay() const;
  bool IsUnlimited(std::string_view itemId) const;
  bool CannotConsume(const PlayerItemInfo& item) const;
  // Returns the racket string for a match when the deck's own string is used up: nylon if the player has any
  // left, otherwise their most expensive string. `gemPrice` returns nullopt for strings that aren't sold.
  Card GetReplacementString(const std::function<std::optional<int32_t>(const std::string&)>& gemPrice) const;

  // Characters, in their primary forms.
  std::vector<const ItemConfig*> GetAllCharacters() const;
  int32_t CharacterUnlockedCount() const { return static_cast<int32_t>(GetAllCharacters().size()); }
  int32_t GetMaxCharacterLevel() const;  // as a display level
  core::OrderedMap<std::string, CharacterItemState> BuildCharacterItemStateMap(
      const Deck& equippedDeck) const;
  std::string GetPreferredForm(const std::string& characterId) const;  // empty: the primary form
  void SetPreferredForm(const std::string& characterId, const std::string& formId);

  // Skins.
  const std::set<std::string>& OwnedSkins() const { return _ownedSkins; }
  bool HasSkin(const std::string& skinId) const { return _ownedSkins.contains(skinId); }
  bool EarnSkin(const std::string& skinId) override;
  void EquipSkin(const std::string& skinId, std::optional<int32_t> deckId = {});  // nullopt: the active deck
  void ClaimSkin(const std::string& skinId) { std::erase(_unclaimedSkins, skinId); }
  bool IsSkinUnclaimed(const std::string& skinId) const {
    return std::ranges::find(_unclaimedSkins, skinId) != _unclaimedSkins.end();
  }

  // Decks. An id is a deck's position in this list, a tab is its position among the decks of its character.
  const Decks& GetDecks() const { return _decks; }
  Deck& ActiveDeck() const { return *_decks.at(_activeDeckId); }
  int32_t ActiveDeckId() const { return _activeDeckId; }
  Decks GetDecksByCharacter(std::string_view characterId) const;
  std::pair<std::shared_ptr<Deck>, int32_t> GetSelectedDeckAndTabIndex(std::string_view characterId) const;
  int32_t GetDeckTabIndex(int32_t deckId) const;
  int32_t GetEquippedDeckTabIndex() const { return GetDeckTabIndex(_activeDeckId); }
  // Returns the form's deck in this tab, or in the nearest tab that the form has. Null if it has no decks.
  std::shared_ptr<Deck> TryResolveFormDeck(std::string_view formId, int32_t tab) const;
  int32_t GetDeckQuantityByConfig() const { return Rules().Count(); }  // for each character
  bool IsDeckLocked(int32_t tab) const { return !Rules().IsOpen(tab, _premium->IsActive()); }
  // Whether the back end would let the deck have this card or skin.
  bool CanEquip(const std::string& itemId, int32_t deckId) const;
  bool CanWear(const std::string& skinId, int32_t deckId) const;  // empty: the character's own look
  // Whether the back end doesn't know all of the character's decks yet.
  bool CharacterRequiresDeckToPersist(std::string_view characterId) const;
  void MarkDecksAsPersisted(std::span<const int32_t> deckIds);  // doesn't notify observers

  void EquipItem(const std::string& itemId, std::optional<int32_t> deckId = {});  // nullopt: the active deck
  void EquipManyItems(std::span<const std::string> itemIds, int32_t deckId);
  void EquipDeck(int32_t deckId);
  void ChangeDefaultDeckByCharacter(const std::string& characterId, int32_t deckId);
  void ChangeDeckName(int32_t deckId, std::string newName);
  // In the decks of all characters but this one, the character's level caps the other cards. Doesn't notify
  // observers.
  void UpdateDeckCappedByCharacter(const std::string& characterId);

  std::set<std::string> AvailableSignatureMoveUpgrades;  // ids of moves; upgrading a move removes it

  // Whether to explain that the active deck has starter cards. The first function returns true only once, the
  // second only if the player has better cards.
  bool ShouldShowStartItemEquippedPopup();
  bool ShouldShowStartItemEquippedPopup(bool ignoreHasSeen) const;

 private:
  const ItemConfig& ConfigOf(std::string_view itemId) const;
  bool IsOfType(const std::string& itemId, std::optional<ItemType> type) const;
  DeckRules Rules() const;
  Deck& AddEmptyDeck();
  void Fill(Deck& deck, const DeckRecord& data) const;
  void CreateInitialDecks(const std::string& characterId);
  void Replace(Card card);
  void MirrorPrimaryLevelToSecondary(const std::string& primaryId);
  void PutIntoDeck(const std::string& itemId, Deck& deck);
  static void Select(const Decks& decks, const Deck& selected);
  void OnItemUnlocked(const std::string& itemId);
  void PremiumChanged();

  const std::shared_ptr<const ItemConfigCollection> _itemsConfig;
  const std::shared_ptr<const SkinConfigCollection> _skinsConfig;
  const std::shared_ptr<const MetagamePlayerConfig> _playerConfig;    // null if not loaded yet
  const std::shared_ptr<const MetagamePremiumConfig> _premiumConfig;  // null if not loaded yet
  const std::shared_ptr<const IMetagamePremiumCacheReadonly> _premium;
  const Deck::Configuration _configuration;

  Cards _inventory;
  Decks _decks;
  int32_t _activeDeckId = 0;
  std::set<std::string> _ownedSkins;
  std::vector<std::string> _unclaimedSkins;                          // not shown yet
  std::map<std::string, std::string> _lastSkinUsed, _preferredForm;  // by character
  bool _starterItemEquippedDisplayed = false;
  bool _holdsUnlockedEvents = false;
  foundation::EventQueue<std::string> _unlockedEvents;
  core::Connection _premiumChanged;
};

}  // namespace metagame
