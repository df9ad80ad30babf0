/*
 * Sells the pro pass through the store and plays the short celebration that follows a purchase.
 * The selling half picks a weekly SKU, looks up its pack in the shop stock and wraps both, with
 * the analytics, in a handler that reports success only while the premium cache says the pass is
 * active. The celebrating half keeps one clock, `_second`: `Update` advances it, fires the one-off
 * moments, and `ShowFilm` derives the whole picture from it. When the clock reaches `kEnd`, the
 * view raises `Ended` and its controller dismisses it.
 */
#include "ui/screens/season/pro_pass_purchase.h"

#include "assets/characters/look.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/tournament/celebrating_champion.h"
#include "ui/screens/tournament/celebration_stage.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Vector2;
using core::Vector3;

namespace {

// Checks that the pass is active after the payment: the subscription may belong to another account.
class ProPassPurchaseHandler final : public BasicPurchaseHandler {
 public:
  using BasicPurchaseHandler::BasicPurchaseHandler;

 protected:
  core::Task<> Request() override {
    const std::optional<Purchase> purchase = co_await BuyForMoney();
    // Without a purchase there is nothing to check, so this ends without calling `Succeeded` or
    // `Failed` here.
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

// Searches the subscriptions in stock one by one. Null means that none has this SKU, so callers
// must check.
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
  // The SKU itself decides whether this counts as a trial, not the cache, so the statistics match
  // the product that is being bought.
  const bool isTrial = sku == services->Configs->PremiumConfig->Pricing.WeeklyFreeTrialProductSku();
  auto analytics = analytics::PurchaseAnalyticsDTO::FromSubscription(
      sku, PriceOf(services, {.Sku = sku}), click.Location, click.Period, click.PopupKind, click.IsAutoShow,
      isTrial);
  analytics.ImpressionId = click.ImpressionId;
  const auto pack = PackOf(services, sku);
  // A subscription missing from the stock can still be requested: its pack id is then empty.
  return std::make_shared<ProPassPurchaseHandler>(
      services, BasicPurchaseHandler::Product{sku, pack ? pack->Id : "", {}}, std::move(analytics));
}

// The celebration

namespace {

// When each part begins, in seconds.
constexpr float kCheer = 0.25f, kLight = 0.6f, kPlate = 1, kLeave = 3.8f, kEnd = 4.1f;
constexpr float kIcon = 1270;  // where the middle of the icon comes to rest, from above

CupColors PassColors() {
  CupColors colors;
  colors.Sun = theme::Rgb(0xB98CFF);
  colors.Ground = theme::Rgb(0x8A4DFF);
  colors.Shade = theme::Rgb(0x2A0E7A);
  colors.Rays = theme::Rgb(0xFFE28A);
  return colors;
}

}  // namespace

ProPassPurchaseFeedBackView& ProPassPurchaseFeedBackView::Create(std::string_view firstKey,
                                                                 std::string_view secondKey) {
  auto& view = Canvas::Create("ProPassPurchaseFeedBackView").GetObject().Add<ProPassPurchaseFeedBackView>();
  view.GetObject().Add<TouchArea>();  // keeps touches from the screen below
  RectTransform& all = RectTransform::Create("All", &view.GetTransform());
  all.Fill();
  view._all = &all.GetObject().Add<Group>();
  view._stage = &CelebrationStage::Create(all);
  view._stage->SetColors(PassColors());
  RectTransform& words = CelebrationStage::CreateBody(all);
  view._title =
      &theme::Place(CreateLocalizedText(words, firstKey, theme::GoldTitle(160).Capitals().Wrapped()),
                    CelebrationStage::At({562, 250}), {1060, 300});
  view._plate =
      &theme::Place(CelebrationStage::CreatePlate(words), CelebrationStage::At({562, 2110}), {780, 104});
  Localizer::ApplyLocalization(&theme::CaptionOf(*view._plate), secondKey);
  // Poses everything for second 0, where the group's alpha is 0, so the parts don't appear at full
  // size before the first `Update`.
  view.ShowFilm();
  return view;
}

void ProPassPurchaseFeedBackView::ShowChampion(const assets::Look& look) {
  _champion = &CelebratingChampion::CreateForCrown(_stage->Scene(), look);
  _champion->SetShade(Lerp(PassColors().Shade, theme::Shade, 0.4f));
  theme::RectOf(*_champion).SetOffset(CelebrationStage::At({562, 1880}));
}

void ProPassPurchaseFeedBackView::ShowIcon(std::string_view icon) {
  _shadow = &theme::CreateIcon(_stage->Scene(), "glow");
  // The glow is squashed into a flat shadow, up to 560 by 110, so it must not keep its own
  // proportions.
  _shadow->preserveAspect = false;
  _shadow->color = Lerp(PassColors().Shade, theme::Shade, 0.4f);
  _icon = &theme::CreateIcon(_stage->Scene(), icon);
  // `Create` posed the film before the icon existed. This second call gives the icon and its
  // shadow their place and size.
  ShowFilm();
}

void ProPassPurchaseFeedBackView::Update() {
  const float before = _second;
  _second += core::Time::Delta();
  // True in the one frame that crosses the moment, however long that frame is: a step from 0.59 to
  // 0.63 passes 0.6. A moment at 0 would never pass, because the clock starts there.
  const auto passes = [&](float second) { return before < second && _second >= second; };
  if (_champion && passes(kCheer)) _champion->Cheer();
  if (passes(kLight)) _stage->ThrowConfetti();
  ShowFilm();
  // Stays last, because the controller answers `Ended` by dismissing the popup.
  if (passes(kEnd)) Ended();
}

void ProPassPurchaseFeedBackView::ShowFilm() {
  // How much of a part is done, from 0 before it begins to 1 after it ends. At 3.95 s the leaving
  // part, 0.3 s from 3.8, is at 0.5, so `_all` is half transparent.
  const auto part = [&](float from, float seconds) { return core::Clamp01((_second - from) / seconds); };
  const auto spring = [&](core::Behaviour& widget, float from) {
    widget.GetTransform().SetLocalScale(Vector3::One * core::Evaluate(core::Ease::OutBack, part(from, 0.4f)));
  };
  _all->alpha = part(0, 0.15f) * (1 - part(kLeave, kEnd - kLeave));
  _stage->Approach(core::SmoothStep(0, 1, part(kCheer, kLight - kCheer)));
  // The light centres on the resting icon, or higher up, at 596, when there is a champion instead.
  _stage->Shine({{562, _icon ? kIcon : 596.f}, 0.68f, 0.95f}, part(kLight, 0.25f), _second);
  if (_icon) ShowBouncingIcon();
  spring(*_title, kLight);
  _plate->GetTransform().SetLocalScale({core::Evaluate(core::Ease::OutCubic, part(kPlate, 0.25f)), 1, 1});
}

// The icon falls on the court. Each bounce is lower and shorter than the one before.
void ProPassPurchaseFeedBackView::ShowBouncingIcon() {
  constexpr float size = 560, highest = 1700, shortest = 0.1f;
  float height = highest, falling = kLight - kCheer;  // how high and how many seconds
  float sinceTop = std::max(0.f, _second - kCheer);   // negative while the icon rises
  // Each round moves the clock to the top of the next bounce: it takes off the fall just finished,
  // then the rise, which lasts as long as the coming fall. Falls last 0.35, 0.1925 and about 0.106
  // s; the next would be under `shortest`, so the icon bounces twice and then rests.
  while (sinceTop > falling && falling > shortest) {
    sinceTop -= falling;
    falling *= 0.55f;
    height *= 0.3f;
    sinceTop -= falling;
  }
  // `way` runs from -1 at take-off through 0 at the top to 1 on landing, which makes the path a
  // parabola. At 0.9 s, `sinceTop` is 0.1075 and `falling` 0.1925, so `way` is about 0.56 and the
  // icon is about 351 of 510 up.
  const float way = sinceTop / falling, above = falling > shortest ? height * (1 - way * way) : 0;
  const float nearness = 1 - above / highest;
  theme::Place(*_icon, CelebrationStage::At({562, kIcon - above}), {size, size});
  // The shadow stays at the icon's resting lower edge, and grows and darkens as the icon comes
  // down.
  theme::Place(*_shadow, CelebrationStage::At({562, kIcon + size / 2}), Vector2{size, 110} * nearness);
  _shadow->color.a = 0.8f * nearness;
}

void ProPassPurchaseFeedBackViewController::Present() {
  _services->MetagameAudio->PlayBattlePassCongratulations();
}

std::shared_ptr<ProPassPurchaseFeedBackViewController> CreateProPassPurchaseFeedBackViewController(
    const Services& services, std::string_view icon, std::string_view firstKey, std::string_view secondKey) {
  auto& view = ProPassPurchaseFeedBackView::Create(firstKey, secondKey);
  // An empty icon name selects the champion, dressed from the player's active deck. The view gets
  // either a champion or an icon, not both.
  if (icon.empty()) {
    const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
    view.ShowChampion(services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin));
  } else {
    view.ShowIcon(icon);
  }
  return core::Make<ProPassPurchaseFeedBackViewController>(services, view);
}

}  // namespace ui
