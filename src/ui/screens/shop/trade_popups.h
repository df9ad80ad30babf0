#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class BuyButtonView;
class IWalletViewController;
struct TradeKind;

// Tells that there is something to trade.
class CardTradeAvailablePopupView : public PopupView {
 public:
  static CardTradeAvailablePopupView& Create(const TradeKind& kind);
  core::Event<> GoToStoreClicked;
};

class CardTradeAvailablePopupViewController final : public PopupViewController<CardTradeAvailablePopupView> {
 public:
  CardTradeAvailablePopupViewController(const Services& services, const TradeKind& kind);
  core::Event<> GoesToStore;  // once it has closed

 protected:
  void Present() override;
  void Back() override;

 private:
  void GoToStore();

  const Services _services;
  const TradeKind& _kind;
};

// The rules of a kind of trade. With a price it sells the next one.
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
  core::Event<> RefreshClicked;  // it stays open

 protected:
  void Present() override;

 private:
  void OnButton();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const TradeKind& _kind;
  const std::optional<int32_t> _price;
};

// What the player is about to give.
struct TradeOffer {
  std::string ItemId, WildcardBoosterId;  // with wildcards in its place, the card only tells their rarity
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
  core::Event<> Accepted;  // once it has closed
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
