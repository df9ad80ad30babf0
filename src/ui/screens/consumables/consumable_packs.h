#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/kit/double_tap_guard.h"
#include "ui/screens/shop/cards_grid_cell.h"

// Strings and boosters are sold in packs of several sizes.
namespace ui {

class CardDiscountView;
class IWalletViewController;
class ShopBuyConsumableAnimationManager;
class ViewController;

struct ShopConsumableInfo {
  std::string PackId;  // empty: wildcards pay, one for each
  int32_t Quantity = 0, Price = 0;
  assets::SpritePromise Image;
  int32_t DiscountValue = 0;  // per cent
  bool IsBestValue = false;
  int32_t DiscountGroup = 0;
};

// What the shop has of a string or a booster. A string pack that operators' discounts forget is an error.
std::vector<ShopConsumableInfo> GetConsumablesInfo(const Services& services, const std::string& itemId);

// Buys a pack for gems that he has, and reports it once the back end has answered. `gemsKind` is what the report of the
// gems says of them.
core::Task<> BuyPack(Services services, std::string itemId, ShopConsumableInfo pack, std::string location,
                     std::string gemsKind);
// Offers gems to who has too few. `bought` hears of the purchase at once; the back end has answered when this ends.
core::Task<> BuyConsumable(core::Ref<ViewController> over, Services services,
                           std::shared_ptr<IWalletViewController> wallet, std::string itemId,
                           ShopConsumableInfo pack, std::string location, std::function<void()> bought);

// The first touch asks, the second one buys.
class ShopConsumableInnerViewCell : public ShopCardsGridViewCell<ShopConsumableInfo> {
 public:
  static constexpr core::Vector2 Size{270, 372};
  static ShopConsumableInnerViewCell& Create(theme::Parent parent);

  void SetupCell(ShopConsumableInfo pack, int index);  // later ones are larger, and show more

  assets::SpritePromise CardIcon() const override { return CellInfo().Image; }
  int32_t CardQuantity() const override { return CellInfo().Quantity; }

 protected:
  void Build(const theme::GoodsFrame& goods) override;
  void Clicked() override;

 private:
  void ShowPrice();

  std::array<core::Ref<Image>, 2> _layers;
  core::Ref<CardDiscountView> _discount;
  bool _confirmState = false;
  DoubleTapGuard _taps;
};

// All packs of one thing, the smallest first. What is bought flies to the counter of the player's stack.
class ConsumablePacksView : public core::Behaviour {
 public:
  static ConsumablePacksView& Create(theme::Parent parent, Text& counter);  // hidden while there are no packs

  core::Event<const ShopConsumableInfo&> Clicked;

  void Setup(std::vector<ShopConsumableInfo> packs, int32_t ownedCopies);
  // The callback hears what the counter shows.
  void PlayBought(const ShopConsumableInfo& pack, int32_t ownedCopies,
                  std::function<void(int32_t)> onQuantityUpdated);

 private:
  core::Ref<RectTransform> _row;
  core::Ref<ShopBuyConsumableAnimationManager> _animation;
  std::vector<core::Ref<ShopConsumableInnerViewCell>> _cells;
};

}  // namespace ui
