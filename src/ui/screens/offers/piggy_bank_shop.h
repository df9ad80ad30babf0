#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/offers/piggy_bank_widgets.h"
#include "ui/screens/shop/shop_section.h"

namespace ui {

class BuyButtonView;

// The piggy bank in the shop.
class PiggyBankShopView : public RegularView {
 public:
  static constexpr core::Vector2 Size{1013, 398};
  static PiggyBankShopView& Create();

  core::Event<> PanelClicked, BuyClicked, InfoClicked;

  void Setup(const Services& services);

 private:
  core::Ref<Image> _background;
  core::Ref<PiggyBankMiniatureView> _piggyBankView;
  core::Ref<PiggyBankRewardsSummaryView> _rewardsSummaryView;
  core::Ref<Text> _more;
  core::Ref<BuyButtonView> _buyButton;
};

// The owner opens the popup, buys or explains. When the bank changes, the owner creates a new controller.
class PiggyBankShopViewController : public ShopSectionViewController<PiggyBankShopView> {
 public:
  explicit PiggyBankShopViewController(const Services& services);
  void UpdateCells() override {}

  core::Event<> OnPanelClick, OnBuyClicked, OnInfoClicked;
  core::Vector2 GetCurrencySpawnPoint() const;  // where the coins start to fly

 protected:
  void Present() override;

 private:
  void HandlePanelClick();
  void HandleBuy();

  const Services _services;
};

std::shared_ptr<PiggyBankShopViewController> CreatePiggyBankShopViewController(const Services& services);

}  // namespace ui
