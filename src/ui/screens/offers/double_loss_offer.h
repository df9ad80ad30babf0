#pragma once

#include "analytics/event_records.h"
#include "match/netcode/messages/match_end_offer_message.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class BuyButtonView;
class IWalletViewController;

// Offers coins to a player who has lost twice, for fewer gems than in the shop.
class DoubleLossOfferView : public PopupView {
 public:
  static DoubleLossOfferView& Create();

  core::Event<> BuyClicked;

  void Setup(int32_t coins, int32_t priceOld, int32_t priceNow);
  void SetupTour(const LocalizedString& number, const LocalizedString& name);
  core::Vector2 Origin() const;  // where the coins start to fly

  // How much more the player gets for their gems than in the shop, in steps of 5 %.
  static int32_t PercentMore(int32_t priceOld, int32_t priceNow);

 private:
  core::Ref<RectTransform> _offer;
  core::Ref<Text> _popupText, _tourNumber, _textCoins, _textPercentage, _textGemsPriceOld;
  core::Ref<BuyButtonView> _buy;
};

class DoubleLossOfferViewController : public PopupViewController<DoubleLossOfferView> {
 public:
  DoubleLossOfferViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;

 private:
  void Buy();
  void ReportRefusal();
  analytics::DoubleDefeatOffer Report() const;

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const match::MatchEndOfferMessage _offer;
  const std::string _tourId;
  bool _isRefused = false;
};

// An offer must be available.
std::shared_ptr<DoubleLossOfferViewController> CreateDoubleLossOfferViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

// For statistics.
analytics::DoubleDefeatOffer DoubleDefeatOfferOf(const Services& services);

}  // namespace ui
