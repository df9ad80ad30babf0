#pragma once

#include "engine/core/date_time.h"
#include "engine/core/tween.h"
#include "ui/cards/card_view.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/cards/item_attribute_data.h"

namespace ui {

class MetagameAudioCollection;

// Where a card is shown. This decides which parts it has.
enum class ItemCardKind : uint8_t {
  DeckInternal,  // in a grid
  DeckInternalLocked,
  DeckPopup,
  DeckPopupInfo,
  DeckHome,
  Champion,
  InUseChampion,
  EarlyAccessLockedChampion,
  LockedChampion,        // until the player reaches a tour
  NotAvailableChampion,  // nobody can have this champion now
  Shop,
  BagOpening,  // counts the copies earned
  Summary,
  Profile,
  MatchLog,
  TowerOfFortuneItem,
  Upgrade,  // spends the copies, then shows the next level
};

// All that a card can show. Levels are counted as players see them.
struct ItemCardInfo {
  metagame::ItemRarity Rarity = metagame::ItemRarity::COMMON;
  assets::SpritePromise Sprite;
  std::optional<DualCharacterForms> Forms;  // of a champion who has two
  LocalizedString Name;
  bool IsNew = false, IsEquipped = false, IsString = false, IsLegendaryChampion = false;
  ItemAttributes Attributes;

  int32_t Level = 1;
  bool IsMaxLevel = false;
  int32_t CopiesOwned = 0, CopiesForUpgrade = 0, CopiesEarned = 0;
  int32_t NextItemQuantityToUpgrade = 0;  // copies for the upgrade after the next; below 1: there is none
  bool CanUpgrade = true, IsGemUpgrade = false;
  std::optional<int32_t> LevelCapByCharacter;
  bool UseStrictLevelCap = false;  // a card whose level equals the cap counts as capped, too

  std::optional<int32_t> ChampionLevel, Trophies;
  bool IsStarChampion = false, IsGrandTour = false;
  int32_t TourNumber = 0;  // the tour that unlocks the card
  core::DateTime EarlyAccessEndDate;
};

// The card of an item or a champion, wherever one is shown.
class ItemCardView : public CardView {
 public:
  CLONEABLE(ItemCardView)
  static ItemCardView& Create(theme::Parent parent, core::Vector2 size = Size) {
    return CreateCard<ItemCardView>(parent, "ItemCardView", size);
  }
  ItemCardView() = default;
  ItemCardView(const ItemCardView& other) : CardView(other), _parts(other._parts) {}

  void Setup(ItemCardKind kind, ItemCardInfo card);
  void CardActivateBadge(CardBadgeType badgeType, std::string_view badgeValue = "");
  void UpdateEquippedState(bool isEquipped);
  void UpdateNewState(bool isNew);
  void SetAsFreeGift();
  void SetupAvailableUpgradesTag(int32_t upgrades);
  void SetupCardCap(std::optional<int32_t> levelCap);  // outlines a card whose level reaches the cap
  void SetupGemUpgradeVisual(bool isGemUpgrade);
  void ShowUpgradeTag(bool shown);  // no-op on cards that don't have the tag
  void LinkAudioPlayer(std::shared_ptr<MetagameAudioCollection> audio) { _audio = std::move(audio); }
  void AnimationUpgradeSkip();

  bool IsReadyToUpgrade() const { return _isReadyToUpgrade; }

 protected:
  void Build() override;
  void Update() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  struct Parts {
    core::Ref<Image> Attributes, UpgradeTag, Star, Cap;
  };

  void ShowBase();
  void ShowAttributes(bool withValues, bool always);
  void ShowProgress();
  void ShowLevelCap(bool inPopup);
  void ShowChampion();
  void ShowStateTag();
  void ShowEarlyAccess();
  void CountCopies();
  void SpendCopies();

  Parts _parts;
  ItemCardInfo _card;
  bool _allowsUpgradeTag = false, _isReadyToUpgrade = false;
  int64_t _secondsLeft = -1;  // of early access
  std::shared_ptr<MetagameAudioCollection> _audio;
  core::Ref<core::Tween> _counting;
};

}  // namespace ui
