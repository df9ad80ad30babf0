#include "ui/screens/freekick/buy_pass_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/rewards_summary.h"
#include "metagame/model/shop/offer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/freekick/pass_track.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

BuyFreeKickPassPopupView& BuyFreeKickPassPopupView::Create() {
  auto& view = BattlePassPopupView::Create<BuyFreeKickPassPopupView>("BuyFreeKickPassPopupView");
  view._rewardsSummary = &BattlePassRewardsSummaryView::Create(view.Contents());
  view._buyButton =
      &theme::Pin(BuyButtonView::Create(view.Card()), {0.5f, 0}, {0, 130}, {660, theme::ButtonHeight});
  view._buyButton->GetObject().name = "Buy";
  view._buyButton->SoundType = ButtonSoundType::ShopConfirm;
  view._buyButton->Clicked.Add<&BuyFreeKickPassPopupView::BuyClicked>(&view);
  view._loadingModal = &PurchaseLoadingModal::Create(view.Card());
  view.SetHeading("free_kick_event_name");
  view.SetName(Localizer::Localize("free_kick_pass_name"));
  view.SetMessage(Localizer::Localize("free_kick_pass_description"));
  view.CloseOnBackgroundTouch();
  return view;
}

void BuyFreeKickPassPopupView::SetBuyPrice(std::string_view price) {
  _buyButton->SetupBuyInfo({.Sku = std::string(price)}, price);
}
void BuyFreeKickPassPopupView::SetRewardsSummary(const metagame::RewardsSummary& rewards) {
  constexpr float footer = 260;
  _rewardsSummary->SetRewards(rewards);
  FitTo(_rewardsSummary->TotalVisible(), footer);
}
void BuyFreeKickPassPopupView::SetBuyButtonInteractable(bool interactable) {
  _buyButton->ToggleBuyButton(interactable);
}
void BuyFreeKickPassPopupView::SetLoading(bool isLoading) { _loadingModal->SetActive(isLoading); }

static const metagame::FreeKickPassDto& FreeKickPassOf(const Services& services) {
  return *services->Caches->FreeKickPassCache->Pass();
}

static analytics::PurchaseAnalyticsDTO DescribeFreeKickPass(const Services& services,
                                                            const std::string& instanceId,
                                                            const std::string& sku) {
  auto purchase = analytics::PurchaseAnalyticsDTO::FromPopup(
      sku, PriceOf(services, {.Sku = sku}), "FreeKickMainMenu", metagame::ProductKind::FreeKickPass);
  purchase.ProductName = "FreeKickPass";
  purchase.Metadata.Set("InstanceId", instanceId);
  return purchase;
}

BuyFreeKickPassPopupViewController::BuyFreeKickPassPopupViewController(const Services& services)
    : PopupViewController(BuyFreeKickPassPopupView::Create()),
      _services(services),
      _instanceId(FreeKickPassOf(services).InstanceId),
      _sku(FreeKickPassOf(services).PaidProductSku) {
  BuyFreeKickPassPopupView& view = TView();
  std::vector<metagame::PackReward> rewards;
  for (const metagame::FreeKickPassMilestoneDto& milestone : FreeKickPassOf(services).Milestones)
    rewards.push_back(FreeKickPassPackRewardAdapter::FromDto(milestone.PaidReward));
  view.SetRewardsSummary({rewards, *services->Configs->ItemsConfig, *services->Configs->BagsConfig});
  view.SetBuyPrice(PriceOf(services, {.Sku = _sku}));
  view.SetupCharacter(services);
  _looking = LoadFreeKickPassAssets(services)->ApplyToCallback([&view](const auto& look) {
    if (look) view.Customize(*look);
  });
  view.BuyClicked.Add<&BuyFreeKickPassPopupViewController::OnBuy>(this);
  view.Updated.Add<&BuyFreeKickPassPopupViewController::ShowTime>(this);
  ShowTime();
}

void BuyFreeKickPassPopupViewController::ShowTime() {
  const int64_t seconds = _services->Caches->EventsCache->FreeKickCache()->SecondsToEnd();
  TView().SetRemainingTime(std::max<int64_t>(seconds, 0));
  TView().SetBuyButtonInteractable(seconds > 0);
}

void BuyFreeKickPassPopupViewController::Present() {
  PopupViewController::Present();
  if (!_impressionId.empty()) return;
  _services->Analytics->SendBuyFreeKickPassPopupShown(_instanceId, _sku);
  auto purchase = DescribeFreeKickPass(_services, _instanceId, _sku);
  _impressionId = _services->Analytics->ContentImpressionShown(purchase);
}

void BuyFreeKickPassPopupViewController::Destroy() {
  if (!_impressionId.empty()) _services->Analytics->SendBuyFreeKickPassPopupClosed(_instanceId, _sku);
  _impressionId.clear();
  PopupViewController::Destroy();
}

// The pass may have been unlocked elsewhere since the popup opened, or may have ended.
void BuyFreeKickPassPopupViewController::OnBuy() {
  const metagame::MetagameFreeKickPassCache& cache = *_services->Caches->FreeKickPassCache;
  if (!cache.HasActivePass() || cache.Pass()->PaidUnlocked) return HideLoading();
  if (!_purchase) {
    _purchase = std::make_shared<BasicPurchaseHandler>(
        _services,
        BasicPurchaseHandler::Product{_sku, _instanceId, std::string(metagame::FreeKickPassDto::PackType)},
        DescribeFreeKickPass(_services, _instanceId, _sku));
    _purchase->SetImpressionId(_impressionId);
    _purchase->Bind(*this, std::make_shared<NullWalletViewController>(), {});
    _purchase->Requested.Add<&BuyFreeKickPassPopupViewController::ShowLoading>(this);
    _purchase->Failed.Add<&BuyFreeKickPassPopupViewController::HideLoading>(this);
    _buying = _purchase->Succeeded.Add([this](const BasicPurchaseHandler::Purchase&) { OnBought(); });
  }
  _purchase->RequestPurchase();
}

void BuyFreeKickPassPopupViewController::OnBought() {
  Close([self = core::Ref<BuyFreeKickPassPopupViewController>(this)] {
    if (self) self->Bought();
  });
}

}  // namespace ui
