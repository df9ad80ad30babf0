#include "ui/screens/season/pro_pass_purchase.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/rewards/prize_card.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Vector3;

namespace {

// Checks that the pass is active after the payment: the subscription may belong to another account.
class ProPassPurchaseHandler final : public BasicPurchaseHandler {
 public:
  using BasicPurchaseHandler::BasicPurchaseHandler;

 protected:
  core::Task<> Request() override {
    const std::optional<Purchase> purchase = co_await BuyForMoney();
    if (!purchase) co_return;
    if (_services->Caches->PremiumCache->IsActive()) {
      Succeeded(*purchase);
    } else {
      ShowPurchaseError();
      Failed();
    }
  }
  void ShowFailure(foundation::StoreOutcome outcome) override {
    if (outcome == foundation::StoreOutcome::AlreadyOwned)
      ShowToast(_services, "popup_iap_already_subscribed");
    else
      BasicPurchaseHandler::ShowFailure(outcome);
  }
};

std::shared_ptr<const metagame::PurchasePackData> PackOf(const Services& services, const std::string& sku) {
  for (const auto& [id, pack] : services->Caches->PlayerShopCache->Stock().Subscriptions)
    if (pack->BuyInfo.Sku == sku) return pack;
  return nullptr;
}

}  // namespace

std::string WeeklyPassSku(const Services& services) {
  const metagame::PremiumPricing& pricing = services->Configs->PremiumConfig->Pricing;
  return services->Caches->PremiumCache->FreeTrialEnabled() ? pricing.WeeklyFreeTrialProductSku()
                                                            : pricing.WeeklyProductSku();
}

std::shared_ptr<BasicPurchaseHandler> CreateProPassPurchaseHandler(const Services& services,
                                                                   const std::string& sku,
                                                                   const ProPassClick& click) {
  const bool isTrial = sku == services->Configs->PremiumConfig->Pricing.WeeklyFreeTrialProductSku();
  auto analytics = analytics::PurchaseAnalyticsDTO::FromSubscription(
      sku, PriceOf(services, {.Sku = sku}), click.Location, click.Period, click.PopupKind, click.IsAutoShow,
      isTrial);
  analytics.ImpressionId = click.ImpressionId;
  const auto pack = PackOf(services, sku);
  return std::make_shared<ProPassPurchaseHandler>(
      services, BasicPurchaseHandler::Product{sku, pack ? pack->Id : "", {}}, std::move(analytics));
}

// The celebration

ProPassPurchaseFeedBackView& ProPassPurchaseFeedBackView::Create(std::string_view icon,
                                                                 std::string_view firstKey,
                                                                 std::string_view secondKey) {
  auto& view = Canvas::Create("ProPassPurchaseFeedBackView").GetObject().Add<ProPassPurchaseFeedBackView>();
  view._ground = &theme::CreateBackground(view, theme::SeasonScreen);
  view._rays = &theme::Place(CreateTurningRays(*view._ground, 1900, theme::Rgb(0xFFE98E, 0.5f), 30), {0, 160},
                             {1900, 1900});
  theme::Place(theme::CreateIcon(*view._ground, "glow"), {0, 160}, {1100, 1100});
  view._logo = &theme::Place(theme::CreateIcon(*view._ground, icon), {0, 160}, {560, 560});
  const auto line = [&](std::string_view key, const theme::Lettering& lettering, float y) {
    return &theme::Place(CreateLocalizedText(*view._ground, key, lettering), {0, y}, {1000, 150});
  };
  view._firstLabel = line(firstKey, theme::GoldTitle(120), -300);
  view._secondLabel = line(secondKey, theme::Title(72), -430);
  return view;
}

void ProPassPurchaseFeedBackView::Play(std::function<void()> onComplete) {
  constexpr float entering = 0.5f, staying = 2, leaving = 0.3f;
  const auto springUp = [](Visual& widget, float delay) {
    core::Transform& place = widget.GetTransform();
    place.SetLocalScale(Vector3::Zero);
    TweenLocalScale(place, Vector3::One, entering).Eased(core::Ease::OutBack).Delayed(delay);
  };
  springUp(*_logo, 0.1f);
  springUp(*_firstLabel, 0.45f);
  springUp(*_secondLabel, 0.65f);
  core::Transform& ground = _ground->GetTransform();
  core::Sequence::Create(ground)
      .Wait(entering + staying)
      .Append(TweenLocalScale(ground, {1.15f, 1.15f, 1}, leaving))
      .OnEnd(std::move(onComplete));
}

void ProPassPurchaseFeedBackViewController::Present() {
  _services->MetagameAudio->PlayBattlePassCongratulations();
  TView().Play([self = core::Ref<ProPassPurchaseFeedBackViewController>(this)] {
    if (self) self->SelfDismiss();
  });
}

std::shared_ptr<ProPassPurchaseFeedBackViewController> CreateProPassPurchaseFeedBackViewController(
    const Services& services, std::string_view icon, std::string_view firstKey, std::string_view secondKey) {
  return core::Make<ProPassPurchaseFeedBackViewController>(
      services, ProPassPurchaseFeedBackView::Create(icon, firstKey, secondKey));
}

}  // namespace ui
