#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class BuyButtonView;
class IWalletViewController;
struct TradeKind;

// Tells the player that a trade is available.
class CardTradeAvailablePopupView : public PopupView {
 public:
  static CardTradeAvailablePopupView& Create(const TradeKind& kind);
  core::Event<> GoToStoreClicked;
};

class CardTradeAvailablePopupViewController final : public PopupViewController<CardTradeAvailablePopupView> {
 public:
  CardTradeAvailablePopupViewController(const Services& services, const TradeKind& kind);
  core::Event<> GoesToStore;  // raised once the popup has closed

 protected:
  void Present() override;
  void Back() override;

 private:
  void GoToStore();

  const Services _services;
  const TradeKind& _kind;
};

// Explains the rules of a kind of trade. If there is a price, also sells the next trade.
class CardTradeInfoPopupView : public PopupView {
 public:
  static CardTradeInfoPopupView& Create(const Services& services, const TradeKind& kind,
                                        std::optional<int32_t> price);
  core::Event<> ButtonClicked;
};

class CardTradeInfoPopupViewController final : public PopupViewController<CardTradeInfoPopupView> {
 public:
  CardTradeInfoPopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                   const TradeKind& kind, std::optional<int32_t> price = {});
  core::Event<> RefreshClicked;  // the popup stays open

 protected:
  void Present() override;

 private:
  void OnButton();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const TradeKind& _kind;
  const std::optional<int32_t> _price;
};

// What the player would give away.
struct TradeOffer {
  std::string ItemId, WildcardBoosterId;  // if wildcards are given instead, the item only tells their rarity
  int32_t Quantity = 0;
};

class CardTradeOpenConfirmationPopupView : public PopupView {
 public:
  static CardTradeOpenConfirmationPopupView& Create(const Services& services, const TradeOffer& offer);
  core::Event<> TradeClicked, InfoClicked;
};

class CardTradeOpenConfirmationPopupViewController final
    : public PopupViewController<CardTradeOpenConfirmationPopupView> {
 public:
  CardTradeOpenConfirmationPopupViewController(const Services& services, TradeOffer offer);
  core::Event<> Accepted;  // raised once the popup has closed
  void Decline();

 protected:
  void Present() override;
  void Back() override { Decline(); }

 private:
  void OnTrade();
  void OpenDetails();

  const Services _services;
  const TradeOffer _offer;
};

}  // namespace ui
