#pragma once

#include "engine/core/task.h"
#include "ui/kit/press_guard.h"
#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/trade_view.h"

namespace metagame {
class CardTradeCache;
class MetagameMaxedCardTradeClient;
class MetagameStringTradeClient;
}  // namespace metagame

namespace ui {

class CardTradeInfoPopupViewController;
class PrismBagOpenViewController;

// Leads the player through a trade, from the question to the opened bag, and sells the next trade for gems.
// The shop has one object for each kind of trade, which continues if its section is gone meanwhile.
class ShopTrade : public core::Object {
 public:
  using State = ShopMaxedCardTradeView::ButtonActionState;

  const TradeKind& Kind;

  const metagame::CardTradeCache& Cache() const { return *_cache; }
  virtual State GetButtonActionState() const;
  bool CanOfferPass() const;

  virtual void Open() = 0;  // asks the player first
  void OpenBuyRefresh();
  void ShowInfo();
  void OfferPass();

 protected:
  ShopTrade(const ShopRef& shop, const TradeKind& kind, std::shared_ptr<metagame::CardTradeCache> cache);

  void Confirm(const std::string& itemId);
  void ShowExpiredMessage() const;

  virtual core::Task<> RequestBag() = 0;
  virtual core::Task<> RequestOption(const std::string& optionId) = 0;
  virtual core::Task<> RequestRefresh() = 0;
  virtual void ReportBag(bool success, std::string_view reason) const = 0;
  virtual void OnRefused(PrismBagOpenViewController& bag, std::string_view code) const = 0;

  const ShopRef _shop;
  const PressGuard _opening;  // runs from the player's agreement until their bag shows

 private:
  core::Task<> OpenBag();
  core::Task<> Take(core::Ref<PrismBagOpenViewController> bag, std::string optionId);
  core::Task<> BuyRefresh(core::Ref<CardTradeInfoPopupViewController> popup, int32_t cost);

  const std::shared_ptr<metagame::CardTradeCache> _cache;
};

// Trades spare copies of a card that can't be upgraded any more.
class MaxedCardTrade final : public ShopTrade {
 public:
  explicit MaxedCardTrade(const ShopRef& shop);
  void Open() override;

 private:
  core::Task<> RequestBag() override;
  core::Task<> RequestOption(const std::string& optionId) override;
  core::Task<> RequestRefresh() override;
  void ReportBag(bool success, std::string_view reason) const override;
  void OnRefused(PrismBagOpenViewController& bag, std::string_view code) const override;

  const std::shared_ptr<metagame::MetagameMaxedCardTradeClient> _client;
};

// Trades strings of which the player has many. The player chooses which ones to give.
class StringTrade final : public ShopTrade {
 public:
  explicit StringTrade(const ShopRef& shop);
  State GetButtonActionState() const override;
  void Open() override;

 private:
  core::Task<> RequestBag() override;
  core::Task<> RequestOption(const std::string& optionId) override;
  core::Task<> RequestRefresh() override;
  void ReportBag(bool success, std::string_view reason) const override;
  void OnRefused(PrismBagOpenViewController& bag, std::string_view code) const override;

  const std::shared_ptr<metagame::MetagameStringTradeClient> _client;
};

}  // namespace ui
