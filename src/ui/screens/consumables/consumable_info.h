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

// As the player's racket looks with these strings.
assets::Look RacketWith(const Services& services, const std::string& stringId);
// What they are good for, a row each. A touch explains it, over the holder.
void AddAttributeRows(RectTransform& place, const Services& services, const std::string& stringId,
                      const View& holder);

// What a string is good for, seen in the player's own racket. How many he has, and what he can do with it, shows
// where a screen tells it.
class ConsumableInfoView : public PopupView {
 public:
  static ConsumableInfoView& Create(const Services& services, const std::string& itemId);

  core::Event<> EquipClicked, FavoriteClicked;

  void SetupQuantity(int32_t copies, bool isUnlimited);
  void SetupEquipButton(bool isEquipped, bool hasAny);
  void SetFavorite(bool isFavorite);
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
  std::optional<std::string> Equipped = {};  // the string in the place to fill; none: there is no such place
  std::string_view Location = "EquipConsumable";  // for the reports
};

// A string of the player's: he plays with it, buys more of it, and marks it as a favourite.
class ConsumableInfoViewController : public PopupViewController<ConsumableInfoView> {
 public:
  ConsumableInfoViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                               ConsumableInfoOptions options);

  core::Event<> Equipped;  // he wants to play with it. It has closed then
  core::Event<> Changed;   // its copies, or his favourites

 protected:
  void Present() override;

 private:
  int32_t CopiesOwned() const;
  bool IsFavorite() const;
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
// Of any string, only to look at.
std::shared_ptr<PopupViewController<ConsumableInfoView>> CreateConsumableSimpleInfoViewController(
    const Services& services, const std::string& itemId);

}  // namespace ui
