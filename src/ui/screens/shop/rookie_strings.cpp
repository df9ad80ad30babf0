/*
 * Shows a popup that offers a pack of strings for hard currency. The controller fetches the
 * strings' icon and passes it to the view with quantity and price, and the view uses the same icon
 * for the pack and for the cards that fly out of it. A press on the button travels from the button
 * through the view's event to the controller's event. Nothing is bought here: whoever listens
 * there does it and reports back the new number of copies.
 */
#include "ui/screens/shop/rookie_strings.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "metagame/model/items/item_config_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/purchase_animations.h"

namespace ui {

constexpr std::string_view kRookieString = metagame::ItemConfigCollection::ROOKIE_STRING_ID;

ShopBuyRookieConsumableLimitedView& ShopBuyRookieConsumableLimitedView::Create() {
  auto& view = PopupView::Create<ShopBuyRookieConsumableLimitedView>("ShopBuyRookieConsumableLimitedView",
                                                                     "buy_strings_title");
  view.AddText("buy_rookie_strings_description");

  Image& pack = theme::CreatePanel(view.Panel(), {420, 420}, theme::CardSurface(theme::Tone::Common));
  theme::Pin(theme::CreateIcon(pack, "glow"), {0.5f, 0.58f}, {}, {400, 400});
  view._picture = &theme::Pin(theme::CreateIcon(pack, ""), {0.5f, 0.58f}, {}, {250, 250});
  Text& quantity = theme::CreateText(pack, "", theme::Number(72));
  quantity.GetRect().SetAnchors({0, 0}, {1, 0});
  quantity.GetRect().SetOffsets({12, 8}, {-12, 108});
  view._packQuantity = &quantity;
  // Attached to the pack's panel, so the cards rise out of it. It has no picture to show until
  // Setup hands it one.
  view._cardsAnimation = &ShopBuyCardAnimation::Create(pack);

  view._buyButton = &BuyButtonView::Create(view.Panel());
  // The view's own event is the listener here, so a click is passed on without a handler in
  // between.
  view._buyButton->Clicked.Add<&ShopBuyRookieConsumableLimitedView::BuyClicked>(&view);
  return view;
}

void ShopBuyRookieConsumableLimitedView::Setup(const assets::SpritePromise& picture, int32_t quantity,
                                               int32_t price) {
  if (picture)
    _picture->Own(picture->ApplyToCallback([image = _picture](const auto& sprite) {
      image->sprite = sprite;
      image->SetEnabled(sprite != nullptr);
    }));
  _packQuantity->SetText("x" + core::FormatNumber(quantity, "N0"));
  _buyButton->SetupBuyInfo(BuyButtonView::CurrencyType::Hard, price);
  // Quantity stays 0, so the flying cards show no number. The pack's number on each of the six
  // would look like six packs.
  _cardsAnimation->Setup({.CardIcon = picture});
}

void ShopBuyRookieConsumableLimitedView::SetCanBuy(bool canBuy) { _buyButton->ToggleBuyButton(canBuy); }

void ShopBuyRookieConsumableLimitedView::PlayBuyAnimation(std::function<void()> onComplete) {
  _cardsAnimation->PlayStack(std::move(onComplete));
}

ShopBuyRookieConsumableLimitedViewController::ShopBuyRookieConsumableLimitedViewController(
    const Services& services)
    : PopupViewController(ShopBuyRookieConsumableLimitedView::Create()), _services(services) {
  // The base class has already received the view, so it can be used in this body.
  TView().BuyClicked.Add<&ShopBuyRookieConsumableLimitedViewController::BuyClicked>(this);
}

void ShopBuyRookieConsumableLimitedViewController::Setup(int32_t quantity, int32_t price) {
  TView().Setup(_services->ItemAssets->GetStringIconSpritePromise(kRookieString), quantity, price);
}

void ShopBuyRookieConsumableLimitedViewController::UpdateInformation(int32_t ownedCopies) {
  // Reaching the threshold is enough to stop sales: if it were 50, a player with 49 copies could
  // buy and one with 50 could not.
  TView().SetCanBuy(ownedCopies < _services->Configuration->RemoteConfiguration().NylonStringsThreshold);
}

std::shared_ptr<ShopBuyRookieConsumableLimitedViewController>
CreateShopBuyRookieConsumableLimitedViewController(const Services& services, int32_t quantity,
                                                   int32_t price) {
  // The button's availability is not decided here, as the number of owned copies is unknown. That
  // takes a call to UpdateInformation.
  const auto popup = core::Make<ShopBuyRookieConsumableLimitedViewController>(services);
  popup->Setup(quantity, price);
  return popup;
}

}  // namespace ui
