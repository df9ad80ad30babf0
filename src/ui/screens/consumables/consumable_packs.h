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
  std::string PackId;  // empty: paid for with wildcards, one for each copy
  int32_t Quantity = 0, Price = 0;
  assets::SpritePromise Image;
  int32_t DiscountValue = 0;  // per cent
  bool IsBestValue = false;
  int32_t DiscountGroup = 0;
};

// Returns the shop's packs of a string or a booster. Throws if the operators' discounts lack one of the
// string packs.
std::vector<ShopConsumableInfo> GetConsumablesInfo(const Services& services, const std::string& itemId);

// Buys a pack for gems that the player has, and reports it once the back end has answered. `gemsKind` names
// the purchase in the report about gems.
core::Task<> BuyPack(Services services, std::string itemId, ShopConsumableInfo pack, std::string location,
                     std::string gemsKind);
// Buys a pack, or offers gems if the player has too few. `bought` is called as soon as the request is sent;
// the task ends when the back end has answered.
core::Task<> BuyConsumable(core::Ref<ViewController> over, Services services,
                           std::shared_ptr<IWalletViewController> wallet, std::string itemId,
                           ShopConsumableInfo pack, std::string location, std::function<void()> bought);

// A pack for sale. The first touch asks for confirmation, the second one buys.
class ShopConsumableInnerViewCell : public ShopCardsGridViewCell<ShopConsumableInfo> {
 public:
  static constexpr core::Vector2 Size{270, 372};
  static ShopConsumableInnerViewCell& Create(theme::Parent parent);

  void SetupCell(ShopConsumableInfo pack, int index);  // packs with a higher index show more pictures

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

// All packs of one item, the smallest first. Cards that were bought fly to `counter`, which shows the
// player's quantity.
class ConsumablePacksView : public core::Behaviour {
 public:
  static ConsumablePacksView& Create(theme::Parent parent, Text& counter);  // hidden while there are no packs

  core::Event<const ShopConsumableInfo&> Clicked;

  void Setup(std::vector<ShopConsumableInfo> packs, int32_t ownedCopies);
  // `onQuantityUpdated` receives the numbers that the counter shows.
  void PlayBought(const ShopConsumableInfo& pack, int32_t ownedCopies,
                  std::function<void(int32_t)> onQuantityUpdated);

 private:
  core::Ref<RectTransform> _row;
  core::Ref<ShopBuyConsumableAnimationManager> _animation;
  std::vector<core::Ref<ShopConsumableInnerViewCell>> _cells;
};

}  // namespace ui
