#pragma once

#include "ui/cards/item_attribute_data.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace assets {
struct Look;
}

namespace ui {

class ConsumablePacksView;
class Image;
class IWalletViewController;
class UIRacketBuilder;
struct ShopConsumableInfo;

// Returns the look of the player's racket with this string.
assets::Look RacketWith(const Services& services, const std::string& stringId);
// Adds a row for each attribute that the string changes. A touch on a row explains the attribute, over
// `holder`.
void AddAttributeRows(RectTransform& place, const Services& services, const std::string& stringId,
                      const View& holder);

// Shows what a string is good for, in the player's own racket. The quantity, the buttons and the packs only
// show once they are set up.
class ConsumableInfoView : public PopupView {
 public:
  static ConsumableInfoView& Create(const Services& services, const std::string& itemId);

  core::Event<> EquipClicked, FavoriteClicked;

  void SetupQuantity(int32_t copies, bool isUnlimited);
  void SetupEquipButton(bool isEquipped, bool hasAny);
  void SetFavorite(bool isFavorite, bool hasAny);  // `hasAny`: it may become one
  ConsumablePacksView& Packs() const { return *_packs; }
  void AnimateRacket();

 private:
  core::Ref<Image> _quantity;
  core::Ref<Text> _equipped;
  core::Ref<AnimatedButton> _equipButton, _favoriteButton;
  core::Ref<UIRacketBuilder> _racket;
  core::Ref<ConsumablePacksView> _packs;
};

struct ConsumableInfoOptions {
  std::string ItemId;
  // Id of the string in the slot that the player is filling. None: there is no slot, so the popup only says
  // whether the active deck has the string.
  std::optional<std::string> Slot = {};
  std::string_view Location = "EquipConsumable";  // for the reports
};

// A string that the player can equip, buy more of, and mark as a favourite.
class ConsumableInfoViewController : public PopupViewController<ConsumableInfoView> {
 public:
  ConsumableInfoViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                               ConsumableInfoOptions options);

  core::Event<> Equipped;  // the player wants to use the string; raised after closing
  core::Event<> Changed;   // the number of copies, or the favourites

 protected:
  void Present() override;

 private:
  int32_t CopiesOwned() const;
  bool IsFavorite() const;
  bool IsUnlimited() const;
  void ShowCopies(int32_t copies);
  void OnEquip();
  void OnFavorite();
  void OnPack(const ShopConsumableInfo& pack);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const ConsumableInfoOptions _options;
};

std::shared_ptr<ConsumableInfoViewController> CreateConsumableInfoViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, ConsumableInfoOptions options);
// Shows any string, just for information.
std::shared_ptr<PopupViewController<ConsumableInfoView>> CreateConsumableSimpleInfoViewController(
    const Services& services, const std::string& itemId);

}  // namespace ui
