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

// All cards, decks and skins of a player, of the local one or of one whose profile is shown.
//
// A card has one record, which its decks share. Some characters have two forms: copies and levels are the
// primary's, the other form follows it, and each form has decks of its own.
class PlayerInventoryCache final : public IPlayerInventoryCache {
 public:
  using Card = std::shared_ptr<PlayerItemInfo>;
  using Cards = core::OrderedMap<std::string, Card>;
  using Decks = std::vector<std::shared_ptr<Deck>>;
  static constexpr std::string_view ZeroGuid = "00000000-0000-0000-0000-000000000000";

  PlayerInventoryCache(const MetagameConfigCollection& documents,
                       std::shared_ptr<const IMetagamePremiumCacheReadonly> premium,
                       Deck::Configuration configuration);

  // What the back end says. After an error nothing has changed.
  void UpdateCache(const json::Value& inventory);

  // Cards. Whoever names one that isn't held gets a core::OutOfRange, unless it is only a question.
  const Cards& Inventory() const { return _inventory; }
  const PlayerItemInfo* GetPlayerItemInfo(const std::string& itemId) const override;
  void EarnItem(const std::string& itemId, int32_t quantity, int32_t level = 0) override;
  void UseString(const std::string& itemId);  // a copy, for a match. Unlimited ones stay
  void AddItemAmount(const std::string& itemId, int32_t quantity) override;
  void UpdateItemAmount(const std::string& itemId, int32_t quantity);  // tells nobody, like AddItemAmount
  void UpgradeItem(const std::string& itemId);
  void ForceItemLevel(const std::string& itemId, int32_t level);
  void MarkManyCardsAsSeen(std::span<const std::string> itemIds);
  void DismissGemBadge(const std::string& itemId);
  void MarkItemFavorite(const std::string& itemId);  // the oldest favourites make room
  void UnmarkItemFavorite(const std::string& itemId);
  std::vector<Card> GetFavorites() const;
  void HoldItemUnlockedEvents() override { _holdsUnlockedEvents = true; }
  void ReleaseItemUnlockedEvents() override;

  int32_t GetUpgradesAvailable(std::optional<ItemType> type = {}) const;  // cards that can be upgraded
  bool IsUpgradeAvailable(const std::string& itemId) const;
  int32_t GetNewCardsCount(std::optional<ItemType> type = {}) const;
  bool ShouldShowPurchaseWithGemsBadge(const std::string& itemId) const;  // few copies are missing

  // Strings are used up by playing.
  std::vector<Card> GetStrings() const;
  int32_t StringsCount() const;
  bool HasStringsToPlay() const;
  bool IsUnlimited(std::string_view itemId) const;
  bool CannotConsume(const PlayerItemInfo& item) const;
  // To play with when the usual string is used up: the dearest one. The price is none for what isn't sold.
  Card GetReplacementString(const std::function<std::optional<int32_t>(const std::string&)>& gemPrice) const;

  // Characters, in their first forms.
  std::vector<const ItemConfig*> GetAllCharacters() const;
  int32_t CharacterUnlockedCount() const { return static_cast<int32_t>(GetAllCharacters().size()); }
  int32_t GetMaxCharacterLevel() const;  // as players see it
  core::OrderedMap<std::string, CharacterItemState> BuildCharacterItemStateMap(
      const Deck& equippedDeck) const;
  std::string GetPreferredForm(const std::string& characterId) const;  // empty: the first
  void SetPreferredForm(const std::string& characterId, const std::string& formId);

  // Skins.
  const std::set<std::string>& OwnedSkins() const { return _ownedSkins; }
  bool HasSkin(const std::string& skinId) const { return _ownedSkins.contains(skinId); }
  bool EarnSkin(const std::string& skinId) override;
  void EquipSkin(const std::string& skinId, std::optional<int32_t> deckId = {});  // none: the active deck
  void ClaimSkin(const std::string& skinId) { std::erase(_unclaimedSkins, skinId); }
  bool IsSkinUnclaimed(const std::string& skinId) const {
    return std::ranges::find(_unclaimedSkins, skinId) != _unclaimedSkins.end();
  }

  // Decks. Their ids are their places here; a tab is a deck's place among those of its character.
  const Decks& GetDecks() const { return _decks; }
  Deck& ActiveDeck() const { return *_decks.at(_activeDeckId); }
  int32_t ActiveDeckId() const { return _activeDeckId; }
  Decks GetDecksByCharacter(std::string_view characterId) const;
  std::pair<std::shared_ptr<Deck>, int32_t> GetSelectedDeckAndTabIndex(std::string_view characterId) const;
  int32_t GetDeckTabIndex(int32_t deckId) const;
  int32_t GetEquippedDeckTabIndex() const { return GetDeckTabIndex(_activeDeckId); }
  // The deck of another form that stands in a tab, or in the nearest that it has.
  std::shared_ptr<Deck> TryResolveFormDeck(std::string_view formId, int32_t tab) const;
  int32_t GetDeckQuantityByConfig() const { return Rules().Count(); }  // of each character
  bool IsDeckLocked(int32_t tab) const { return !Rules().IsOpen(tab, _premium->IsActive()); }
  // The back end refuses anything else.
  bool CanEquip(const std::string& itemId, int32_t deckId) const;
  bool CanWear(const std::string& skinId, int32_t deckId) const;  // empty: his own look
  bool CharacterRequiresDeckToPersist(std::string_view characterId) const;
  void MarkDecksAsPersisted(std::span<const int32_t> deckIds);  // tells nobody

  void EquipItem(const std::string& itemId, std::optional<int32_t> deckId = {});  // none: the active deck
  void EquipManyItems(std::span<const std::string> itemIds, int32_t deckId);
  void EquipDeck(int32_t deckId);
  void ChangeDefaultDeckByCharacter(const std::string& characterId, int32_t deckId);
  void ChangeDeckName(int32_t deckId, std::string newName);
  void UpdateDeckCappedByCharacter(const std::string& characterId);  // all but his decks. Tells nobody

  std::set<std::string> AvailableSignatureMoveUpgrades;  // whoever upgrades them takes them out

  // Whether to explain that the active deck has starter cards: once, or where better cards are at hand.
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
  const std::shared_ptr<const MetagamePlayerConfig> _playerConfig;    // null: not known yet
  const std::shared_ptr<const MetagamePremiumConfig> _premiumConfig;  // null: not known yet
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
