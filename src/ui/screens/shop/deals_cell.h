#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/cards/item_attribute_data.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/shop/cards_grid_cell.h"

namespace metagame {
struct PlayerStoreDeal;
struct TourConfig;
}  // namespace metagame

namespace ui {

class CardProgressBar;
class CardTag;
class PurchaseLoadingModal;
struct ItemCardInfo;

// A deal of the day: a card for gems, or something for free.
struct ShopCardsInfo {
  enum class DealKind : uint8_t { Card, Gift, AdPack };

  DealKind Kind = DealKind::Card;
  std::string PackId;
  std::string ItemId;               // empty: it isn't a card
  LocalizedString Title, Subtitle;  // Subtitle: for bags, their tour
  assets::SpritePromise Sprite;
  int32_t Price = 0;        // gems
  int32_t Quantity = 0;     // for each purchase; also the amount of a currency
  bool IsCurrency = false;  // coins or gems
  metagame::ItemRarity Rarity = metagame::ItemRarity::COMMON;
  std::optional<DualCharacterForms> Forms;  // only for champions with two forms
  int32_t Level = 0;                        // as shown to players; 0: no level
  ItemAttributes Attributes;
  int32_t CopiesOwned = 0, CopiesForUpgrade = 0;  // CopiesForUpgrade is 0 if there is nothing to upgrade
  bool IsNew = false;                             // the player doesn't have it
  bool IsSoldOut = false, IsPackForUpgrade = false;
  bool ShowsQuantity = false;                        // beside the price
  const metagame::TourConfig* UnlockTour = nullptr;  // null: it can be bought now
};

// True if the deal's first purchase brings the card to its next level, and operators have turned on the new
// daily deals.
bool IsPackForUpgrade(const Services& services, const metagame::PlayerStoreDeal& deal,
                      const ItemCardInfo& card);

class ShopDealCardsViewCell : public ShopCardsGridViewCell<ShopCardsInfo> {
 public:
  static ShopDealCardsViewCell& Create(theme::Parent parent) {
    return CreateCell<ShopDealCardsViewCell>(parent, "ShopDealCardsViewCell", theme::Tone::Common);
  }

  void SetupCell(ShopCardsInfo info, bool disabled) override;
  void SetDisabled(bool disabled) override;  // while new deals are awaited

  assets::SpritePromise CardIcon() const override { return CellInfo().Sprite; }
  int32_t CardQuantity() const override { return CellInfo().Quantity; }

 protected:
  void Build(const theme::GoodsFrame& goods) override;

 private:
  void ShowPicture(const ShopCardsInfo& info);
  void ShowLevel(const ShopCardsInfo& info);
  void ShowPrice();

  core::Ref<CardProgressBar> _copies;
  core::Ref<Text> _quantity, _level, _tour;
  std::array<core::Ref<Image>, 3> _attributes;
  core::Ref<CardTag> _tag;
  core::Ref<Image> _play, _shade;  // _shade: over deals that can't be bought
  core::Ref<PurchaseLoadingModal> _awaiting;
  core::Connection _loading;
};

}  // namespace ui
