/*
 * Sells the offers of popups for real money. ValidateOffers decides whether offers can be shown,
 * GetLocalizedPriceFromSku labels them, and BuyOffer checks the store before it starts a
 * PopupPurchase. That object runs the payment, shows the rewards on the current screen and tells
 * whether the player has paid. A refused purchase ends with a message to the player, an entry in
 * the log and false.
 */
#include "liveops/popup_offer_executor.h"

#include "configuration/runtime_configuration.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/log.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_origin.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/model/shop/offer.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/rewards/reward_handler.h"

namespace liveops {

namespace {

// Gives an object whatever the text is, so that BuyOffer can add its own key. Empty text counts as
// {}, a valid list such as [1] becomes an empty object without a warning, and text that can't be
// parsed is logged first.
json::Value ReadMetadata(const std::string& text) try {
  const json::Value metadata = json::Parse(text.empty() ? "{}" : text, "a popup's metadata");
  return metadata.IsObject() ? metadata : json::Object();
} catch (const core::Error& error) {
  logging::Warning("What a popup says of its offer can't be read: {reason}", {error.what()});
  return json::Object();
}

class PopupPurchase final : public ui::BasicPurchaseHandler {
 public:
  using BasicPurchaseHandler::BasicPurchaseHandler;

  // Returns true if the player has paid. By then the player has seen the goods, unless their delivery has to
  // wait.
  core::Task<bool> Buy(std::string sku) {
    // BuyOffer drops its only pointer to this object as soon as it has the task, so the coroutine
    // has to keep the object alive itself.
    const auto self = shared_from_this();
    const auto store = _services->Store;  // which outlives the session
    const std::optional<Purchase> purchase = co_await BuyForMoney();
    // No purchase doesn't always mean no payment. If the store still holds an undelivered order
    // for this sku, the player has paid and gets the goods later, so the answer is true.
    if (!purchase) {
      const auto undelivered = store->UndeliveredOrders("game");
      co_return std::ranges::find(undelivered, sku, &foundation::StoreOrder::Sku) != undelivered.end();
    }
    ui::ViewController* const screen = _services->Wireframe->CurrentNonLoadingViewController();
    // The payment is done by now, so a missing screen only skips the display of the rewards.
    if (!screen) co_return true;
    const auto* const hub = dynamic_cast<ui::MainHubViewController*>(screen);
    const auto rewards = core::Make<ui::RewardHandler>(_services);
    // Only the main hub has a wallet to pass on; on other screens the handler gets null.
    rewards->Bind(*screen, hub ? hub->Context()->Wallet : nullptr);
    const auto shown = rewards->ShowRewards(purchase->Reward, metagame::RewardOrigin::LiveopsOffer);
    co_await shown.Ended();
    co_return true;
  }
};

}  // namespace

core::Task<std::vector<bool>> LiveopsPopupOfferExecutor::ValidateOffers(
    std::shared_ptr<const platform::PopupData> popup) {
  // While offers are switched off, the returned task stays pending and gives no verdict, not even
  // false. Otherwise each offer gets true: three offers give three.
  if (!_services->Configuration->RemoteConfiguration().EnableLiveopsPopupOffers) return _never.GetTask();
  return core::Task<std::vector<bool>>::Completed(std::vector<bool>(popup->Offers.size(), true));
}

std::string LiveopsPopupOfferExecutor::GetLocalizedPriceFromSku(const std::string& sku) {
  const std::string price = _services ? ui::PriceOf(_services, {.Sku = sku}) : "";
  // A sku without a known price, or a missing session, gets the localized word for "get" as its
  // label.
  return price.empty() ? ui::Localizer::Localize("get").Text : price;
}

core::Task<bool> LiveopsPopupOfferExecutor::BuyOffer(std::shared_ptr<const platform::PopupData> popup,
                                                     platform::OfferData offer) {
  const auto refuse = [&](const char* message, const char* reason) {
    ui::ShowToast(_services, message);
    logging::Error("The popup's offer {offer} for {sku} can't be bought: {reason}",
                   {offer.Id, offer.Sku, reason});
    return core::Task<bool>::Completed(false);
  };
  // One purchase at a time: a second one is refused while the first still waits for its response.
  if (configuration::VolatilePreferences::Current().WaitingForIapResponse())
    return refuse("popup_iap_response_error_description", "another purchase is still on its way");
  if (!_services->Store || !_services->Configs->ShopConfig->Skus().contains(offer.Sku))
    return refuse("popup_iap_error_description", "the store doesn't have it");

  auto analytics = analytics::PurchaseAnalyticsDTO::FromPopup(
      offer.Sku, GetLocalizedPriceFromSku(offer.Sku), "PopupTool", metagame::ProductKind::LiveOpsTool);
  // The metadata goes two ways: parsed and extended by the offer's id for analytics, and as the
  // unchanged text in the product.
  analytics.Metadata = ReadMetadata(popup->Metadata);
  analytics.Metadata.Set("OfferId", offer.Id);
  const ui::BasicPurchaseHandler::Product product{offer.Sku, offer.Id, popup->Metadata};
  return std::make_shared<PopupPurchase>(_services, product, std::move(analytics))->Buy(offer.Sku);
}

}  // namespace liveops
