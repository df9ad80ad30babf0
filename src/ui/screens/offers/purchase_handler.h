#pragma once

#include "analytics/purchase_analytics.h"
#include "engine/core/completion.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "engine/core/vector.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/framework/client_services.h"

namespace metagame {
class RollingOffer;
}

namespace ui {

class GenericPopupViewController;
class IWalletViewController;
class RewardHandler;
class ViewController;

// Buys a product for a screen, any number of times. The screen only says when the player wants it.
//
//   _purchase = CreateBasicPurchaseHandler(services, *pack, analytics);
//   _purchase->Bind(*this, wallet, button.Position());
//   _purchase->Requested.Add<&Screen::ShowLoading>(this);   …   _purchase->RequestPurchase();
//
// This base class sells for money, and leaves it to its owner to show what the player got. Purchases continue
// if the screen closes. If there is a web checkout, the player chooses between that and the store.
class BasicPurchaseHandler : public std::enable_shared_from_this<BasicPurchaseHandler> {
 public:
  using Purchase = metagame::MetagameShopClient::StorePurchase;
  struct Product {
    std::string Sku, PackId, PackType;
  };

  BasicPurchaseHandler(const Services& services, Product product, analytics::PurchaseAnalyticsDTO analytics);
  virtual ~BasicPurchaseHandler() = default;

  // `Requested` is followed by one of the others. If none of them is raised, the player has changed their
  // mind or was told what is in the way. Closing the choice of stores counts as a failure.
  core::Event<> Requested, Failed;
  core::Event<const Purchase&> Succeeded;

  // Sets the screen for questions and rewards, and where coins and gems start to fly.
  virtual void Bind(ViewController& screen, std::shared_ptr<IWalletViewController> wallet,
                    core::Vector2 position);
  void SetImpressionId(std::string id);
  virtual void ReportShown() {}  // for statistics; later purchases refer to it
  virtual void ReportClosed() {}
  void RequestPurchase();                            // no-op while a purchase is running
  bool IsCancelled() const { return _isCancelled; }  // true if the player cancelled the last purchase

 protected:
  virtual core::Task<> Request();
  core::Task<std::optional<Purchase>> BuyForMoney();  // raises the events and shows messages
  virtual void ShowFailure(foundation::StoreOutcome outcome);
  void ShowPurchaseError() const;

  const Services _services;
  analytics::PurchaseAnalyticsDTO _analytics;
  core::Ref<ViewController> _screen;
  std::shared_ptr<IWalletViewController> _wallet;
  core::Vector2 _position;

 private:
  core::Task<> Run();
  core::Task<std::optional<bool>> ChooseStore() const;

  const Product _product;
  bool _isRunning = false, _isCancelled = false;
};

// An offer's place in a rolling offer.
struct OfferMilestone {
  std::shared_ptr<metagame::RollingOffer> Chain;  // null: it isn't part of one
  int32_t Number = 0;                             // counts from 1
};

// Buys an offer at whatever price it has, offers missing coins and gems, and shows the rewards.
class OfferPurchaseHandler final : public BasicPurchaseHandler {
 public:
  OfferPurchaseHandler(const Services& services, std::shared_ptr<const metagame::Offer> offer,
                       std::string location, catalog::ImpressionKind impressionKind,
                       OfferMilestone milestone = {});

  core::Event<> FinishedPresenting;  // all rewards have been seen
  core::Event<> Resync;  // the back end is at another step of the rolling offer; only a restart helps

  const std::shared_ptr<const metagame::Offer>& Offer() const { return _offer; }
  // `finished` completes once this handler is no longer used, and all rewards have been seen.
  void CompleteWhenDone(core::Completion finished) { _finished = std::move(finished); }
  void ReportShown() override;  // no-op if an impression is already set
  void ReportClicked();         // if not called, the next purchase reports the click
  void ReportClosed() override;

 protected:
  core::Task<> Request() override;

 private:
  std::string FindOwnedOutfit() const;  // an outfit in the offer that the player already has; or empty
  core::Task<bool> ConfirmPurchase(std::string ownedOutfit);
  // Returns false if the player can pay, true if gems must replace missing coins, and none if they can't pay.
  // Players who can't pay are offered what they lack.
  core::Task<std::optional<bool>> EnsureBalance();
  core::Task<> OfferMissingGems(int32_t gems);
  core::Task<std::optional<Purchase>> BuyWithCurrency(bool useGems);
  core::Task<std::optional<Purchase>> UnlockMilestone();
  core::Task<> ShowRewards(metagame::ClaimedReward reward);

  const std::shared_ptr<const metagame::Offer> _offer;
  const std::string _location;
  const catalog::ImpressionKind _impressionKind;
  const OfferMilestone _milestone;
  core::Completion _finished;
  bool _isClickReported = false;
};

// Asks where the player wants to pay. `chosen` receives true for the web, or none if the popup was closed.
std::shared_ptr<GenericPopupViewController> CreateChooseStorePopupViewController(
    std::function<void(std::optional<bool> onWeb)> chosen);

std::shared_ptr<BasicPurchaseHandler> CreateBasicPurchaseHandler(const Services& services,
                                                                 const metagame::PurchasePackData& pack,
                                                                 analytics::PurchaseAnalyticsDTO analytics,
                                                                 std::string packType = {});

}  // namespace ui
