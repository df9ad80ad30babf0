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

// Buys one thing for a screen, again and again if need be: screens only say that the player wants it.
//
//   _purchase = CreateBasicPurchaseHandler(services, *pack, analytics);
//   _purchase->Bind(*this, wallet, button.Position());
//   _purchase->Requested.Add<&Screen::ShowLoading>(this);   …   _purchase->RequestPurchase();
//
// This one pays with money, and who asked shows what the player got. It goes on when the screen has closed. Where there
// is a web checkout, the player chooses between that and the store.
class BasicPurchaseHandler : public std::enable_shared_from_this<BasicPurchaseHandler> {
 public:
  using Purchase = metagame::MetagameShopClient::StorePurchase;
  struct Product {
    std::string Sku, PackId, PackType;
  };

  BasicPurchaseHandler(const Services& services, Product product, analytics::PurchaseAnalyticsDTO analytics);
  virtual ~BasicPurchaseHandler() = default;

  // The first is followed by one of the others. None of them: the player has thought better of it, or was told
  // what is in the way. Who chooses no store has failed.
  core::Event<> Requested, Failed;
  core::Event<const Purchase&> Succeeded;

  // On which screen it asks and shows things, and from where coins and gems fly.
  virtual void Bind(ViewController& screen, std::shared_ptr<IWalletViewController> wallet,
                    core::Vector2 position);
  void SetImpressionId(std::string id);
  virtual void ReportShown() {}  // analytics; the purchase that follows refers to it
  virtual void ReportClosed() {}
  void RequestPurchase();                            // nothing while one runs
  bool IsCancelled() const { return _isCancelled; }  // by the player, and not by the store: the last one

 protected:
  virtual core::Task<> Request();
  core::Task<std::optional<Purchase>> BuyForMoney();  // with all events and messages
  virtual void TellWhyNot(foundation::StoreOutcome outcome);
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

// Where an offer stands in a rolling one.
struct OfferMilestone {
  std::shared_ptr<metagame::RollingOffer> Chain;  // null: in none
  int32_t Number = 0;                             // the first is 1
};

// Buys an offer for whatever it costs, tops up coins and gems that are missing, and shows what was in it.
class OfferPurchaseHandler final : public BasicPurchaseHandler {
 public:
  OfferPurchaseHandler(const Services& services, std::shared_ptr<const metagame::Offer> offer,
                       std::string location, catalog::ImpressionKind impressionKind,
                       OfferMilestone milestone = {});

  core::Event<> FinishedPresenting;  // all that was in it
  core::Event<> Resync;              // the back end is at another step: only a restart helps

  const std::shared_ptr<const metagame::Offer>& Offer() const { return _offer; }
  // Finishes once nobody wants this purchase any more, and all that was in it has been seen.
  void FinishAfterwards(core::Completion finished) { _finished = std::move(finished); }
  void ReportShown() override;  // unless its owner has already: then he knows its impression
  void ReportClicked();         // so does its purchase, unless its owner has already
  void ReportClosed() override;

 protected:
  core::Task<> Request() override;

 private:
  std::string FindOwnedOutfit() const;  // its name; empty: he has none of them
  core::Task<bool> ConfirmPurchase(std::string ownedOutfit);
  // Whether he can pay now, and whether gems make up for coins. What he lacks he is offered.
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

// Where does he want to pay? `chosen` hears whether it is on the web, or nothing when he closes it.
std::shared_ptr<GenericPopupViewController> CreateChooseStorePopupViewController(
    std::function<void(std::optional<bool> onWeb)> chosen);

std::shared_ptr<BasicPurchaseHandler> CreateBasicPurchaseHandler(const Services& services,
                                                                 const metagame::PurchasePackData& pack,
                                                                 analytics::PurchaseAnalyticsDTO analytics,
                                                                 std::string packType = {});

}  // namespace ui
