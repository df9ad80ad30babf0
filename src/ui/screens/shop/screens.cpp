/*
 * Lists shop screens by name, each with a function that builds it from the given services. Most
 * functions open one popup with fixed sample amounts, and some popups appear more than once with
 * different arguments. The goods screen has no controller class of its own: it lays out cells,
 * prices and a counter on a canvas and starts their animations when shown. The screens for a
 * concrete trade take the item from the player's caches and throw if there is none.
 */
#include "engine/core/error.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/card_trade_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/shop/buy_card.h"
#include "ui/screens/shop/buy_coins_popup.h"
#include "ui/screens/shop/coins_cell.h"
#include "ui/screens/shop/purchase_animations.h"
#include "ui/screens/shop/rookie_strings.h"
#include "ui/screens/shop/trade_kind.h"
#include "ui/screens/shop/trade_popups.h"

namespace ui {

namespace {

// Packs of coins, prices of all kinds, and a purchase that flies to its counter.
ViewController::Pointer MakeGoods(const Services&) {
  // Built inactive, so nothing is visible until the show callback below switches it on.
  const core::Ref<core::SceneObject> sheet = &Canvas::Create("Goods", 10).GetObject();
  sheet->SetActive(false);
  Image& ground = theme::CreateBackground(sheet->GetTransform());
  // Both grids fill the same ground and differ in their top margin: packs begin at 260, prices at
  // 1300.
  const auto grid = [&](float top, const GridStyle& style) -> RectTransform& {
    RectTransform& rect = RectTransform::Create("grid", &ground.GetTransform());
    rect.Fill(40, 0, 40, top);
    rect.GetObject().Add<Grid>(style);
    return rect;
  };
  RectTransform& packs = grid(260, {.columns = 3, .cell = ShopGoodsView::Size, .spacing = {20, 50}});
  // Badge and flag follow from the numbers: a discount of 25 is marked as best value, 12 is not,
  // and only the price of 50000 exceeds 900.
  const auto coins = [&](const char* picture, int32_t reward, int32_t price, int32_t discount) {
    ShopCoinsInfo info{.cellReward = reward,
                       .cellImage = Sprites::Find(picture),
                       .cellPrice = price,
                       .discountPercent = discount,
                       .isBestValue = discount > 20,
                       .isDiscountEnabled = true};
    auto& cell = ShopCoinsViewCell::Create(packs);
    cell.SetupCell(std::move(info), price > 900);
    return &cell;
  };
  // The flight to the counter starts at this first cell, while the rising card comes out of the
  // second.
  const ShopCoinsViewCell* bought = coins("coins", 1000, 60, 0);
  auto& rising = ShopBuyCardAnimation::Create(*coins("coin_pile", 2640, 140, 12));
  coins("coin_chest", 12500, 600, 25);
  coins("coin_chest", 1234567, 50000, 0);

  RectTransform& prices = grid(1300, {.columns = 2, .cell = {440, 140}, .spacing = {40, 40}});
  const auto price = [&]() -> BuyButtonView& { return BuyButtonView::Create(prices); };
  // One button for each kind of price: soft currency, hard currency, a store price given as text,
  // tokens with their own picture, no price at all, and a store price still awaited.
  price().SetupBuyInfo({.SoftCurrency = 1200});
  price().SetupBuyInfo({.HardCurrency = 350});
  price().SetupBuyInfo({.Sku = "pack"}, "4,99 €");
  price().SetupBuyInfo({.TokenCurrency = {"season_token", 40}}, {}, Sprites::Find("star"));
  price().SetupBuyInfo({});
  // Static, so that the source outlives this function and its task stays pending.
  static const core::CompletionSource<std::string> store;  // never answers
  price().SetupIapBuyInfo(store.GetTask());

  Image& stack = theme::Place(theme::CreatePanel(ground, {}, theme::Chip), {0, -980}, {320, 110});
  Text& counter = theme::CreateText(stack, "x20", theme::Number(72));
  // The callbacks keep plain references to objects under the sheet. These hold until the second
  // callback destroys the sheet with everything on it.
  return ShownBy(
      [sheet, &counter, &rising, bought] {
        sheet->SetActive(true);
        auto& animation = ShopBuyConsumableAnimationManager::Create(counter);
        // Must match the "x20" already on the counter and come before CardsBuyStart, which spreads
        // the difference of 25 over its 30 cards.
        animation.Setup(20);
        const core::Vector3 from = bought->GetTransform().Position();
        // The sprite is already at hand, but the cards expect a promise, so it is wrapped in one
        // that both animations share.
        const auto picture = std::make_shared<assets::AssetPromise<Sprite>>(Sprites::Find("string_ball"));
        rising.Setup({.CardIcon = picture});
        // The cards for the counter leave between 0.05 and 1.5 s and fly for 0.6 s. With this
        // delay the rising card is visible from 1.1 to 1.8 s, among them.
        rising.Play(1.1f);
        // Slow enough for the picture to show some cards in flight.
        animation.CardsBuyStart(45, 5, {.Quantity = 5, .CardIcon = picture}, {from.x, from.y});
      },
      [sheet] { sheet->Destroy(); });
}

// The same amount and price as the second cell of the goods screen.
ViewController::Pointer MakeBuyCoins(const Services&) {
  return CreateBuyCoinsPopUpViewController(2640, 140, std::make_shared<NullWalletViewController>());
}

ViewController::Pointer MakeConfirmCoins(const Services&) {
  const ShopCoinsInfo pack{.cellTitle = Localizer::Localize("shop_coins2640_name"),
                           .cellReward = 2640,
                           .cellImage = Sprites::Find("coin_pile"),
                           .cellPrice = 120};
  return CreateShopBuyCoinsController(pack, std::make_shared<NullWalletViewController>());
}

ViewController::Pointer MakeBuyCard(const Services& services) {
  return core::Make<ShopBuyCardViewController>(services, std::make_shared<NullWalletViewController>(),
                                               CreateShopClient(services), "epic");
}

ViewController::Pointer MakeRookieStrings(const Services& services) {
  // No listener is added to BuyClicked, so pressing the button here neither buys nor plays the
  // card animation.
  return CreateShopBuyRookieConsumableLimitedViewController(services, 20, 45);
}

ViewController::Pointer MakeTradeAvailable(const Services& services) {
  return core::Make<CardTradeAvailablePopupViewController>(services, TradeKind::Cards);
}
ViewController::Pointer MakeTradeInfo(const Services& services) {
  return core::Make<CardTradeInfoPopupViewController>(services, nullptr, TradeKind::Cards);
}
ViewController::Pointer MakeTradeRefresh(const Services& services) {
  // The same popup as MakeTradeInfo, but with a wallet and a number, where that one passes a null
  // wallet and no number.
  return core::Make<CardTradeInfoPopupViewController>(services, std::make_shared<NullWalletViewController>(),
                                                      TradeKind::Strings, std::optional(20));
}
const metagame::CardTradeCache& TradeOf(const Services& services) {
  const metagame::CardTradeCache& trade = *services->Caches->MaxedCardTradeCache;
  // An empty id means that there is nothing to trade. Throwing here keeps the confirmation popups
  // from opening for an item without an id.
  if (trade.PlayerItemId().empty()) throw core::InvalidOperation("this player has no card to trade");
  return trade;
}
ViewController::Pointer MakeCardTrade(const Services& services) {
  const metagame::CardTradeCache& trade = TradeOf(services);
  return core::Make<CardTradeOpenConfirmationPopupViewController>(
      services, TradeOffer{.ItemId = trade.PlayerItemId(), .Quantity = trade.PlayerItemQuantity()});
}
ViewController::Pointer MakeWildcardTrade(const Services& services) {
  const std::string wildcard(metagame::MetagameBoostersConfig::kWildcardCommonId);
  // The values are positional, so they depend on the order of TradeOffer's fields: the player's
  // card, the wildcard, then the quantity.
  return core::Make<CardTradeOpenConfirmationPopupViewController>(
      services, TradeOffer{TradeOf(services).PlayerItemId(), wildcard, 50});
}
ViewController::Pointer MakeStringTrade(const Services& services) {
  const auto strings = services->Caches->StringsTradeCache->GetEligibleStrings();
  // Needed before front(), which must not be called on an empty list.
  if (strings.empty()) throw core::InvalidOperation("this player has no strings to trade");
  return core::Make<CardTradeOpenConfirmationPopupViewController>(
      services, TradeOffer{.ItemId = strings.front()->Id, .Quantity = 6});
}

// Names must tell variants apart, not classes: the last three entries all open the same
// confirmation popup with different offers.
constexpr ListedScreen kScreens[] = {
    {"ShopCoinsViewCell", MakeGoods},
    {"BuyCoinsPopUpView", MakeBuyCoins},
    {"ShopConfirmBuyCurrencyView", MakeConfirmCoins},
    {"ShopBuyCardView", MakeBuyCard},
    {"ShopBuyRookieConsumableLimitedView", MakeRookieStrings},
    {"CardTradeAvailablePopupView", MakeTradeAvailable},
    {"CardTradeInfoPopupView", MakeTradeInfo},
    {"CardTradeRefresh", MakeTradeRefresh},
    {"CardTradeOpenConfirmationPopupView", MakeCardTrade},
    {"WildcardTrade", MakeWildcardTrade},
    {"StringTrade", MakeStringTrade},
};

}  // namespace

// Initialised at compile time, so code that runs during static initialisation can already read the
// list.
constinit const ScreenFolder ShopScreens{"shop", kScreens};

}  // namespace ui
