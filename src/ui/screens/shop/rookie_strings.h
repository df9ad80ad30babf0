#pragma once

#include "assets/factories/asset_promise.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class BuyButtonView;
class Image;
class ShopBuyCardAnimation;

class ShopBuyRookieConsumableLimitedView : public PopupView {
 public:
  static ShopBuyRookieConsumableLimitedView& Create();

  core::Event<> BuyClicked;

  void Setup(const assets::SpritePromise& picture, int32_t quantity, int32_t price);
  void SetCanBuy(bool canBuy);
  void PlayBuyAnimation(std::function<void()> onComplete);

 private:
  core::Ref<Image> _picture;
  core::Ref<Text> _packQuantity;
  core::Ref<BuyButtonView> _buyButton;
  core::Ref<ShopBuyCardAnimation> _cardsAnimation;
};

// Sells a pack of beginners' strings. Only players with few strings see it, so it explains little.
class ShopBuyRookieConsumableLimitedViewController
    : public PopupViewController<ShopBuyRookieConsumableLimitedView> {
 public:
  explicit ShopBuyRookieConsumableLimitedViewController(const Services& services);

  core::Event<> BuyClicked;  // the creator buys the pack, then calls UpdateInformation and PlayBuyAnimation

  void Setup(int32_t quantity, int32_t price);
  void UpdateInformation(int32_t ownedCopies);
  void PlayBuyAnimation(std::function<void()> onComplete) { TView().PlayBuyAnimation(std::move(onComplete)); }

 private:
  const Services _services;
};

std::shared_ptr<ShopBuyRookieConsumableLimitedViewController>
CreateShopBuyRookieConsumableLimitedViewController(const Services& services, int32_t quantity, int32_t price);

}  // namespace ui
