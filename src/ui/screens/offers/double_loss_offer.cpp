/*
 * Sells a one-time offer of coins for gems and reports each stage of it to analytics. The
 * controller copies the offer and its tour from the cache, and the view shows them beside the
 * shop's price for the same coins. Buying checks first that the offer is still valid and then that
 * the player has enough gems, before it sends the purchase and empties the cache. The popup then
 * closes without waiting; a detached task reports the result when the answer arrives.
 */
#include "ui/screens/offers/double_loss_offer.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/tour_assets.h"
#include "assets/factories/tour_label.h"
#include "engine/core/format.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

// Takes the tour and offer as arguments instead of reading the cache, because Confirm needs the
// report after the cache has been reset. The tour id must be one that the configuration knows, as
// its entry fee is read directly.
static analytics::DoubleDefeatOffer ReportOf(const Services& services, std::string_view tourId,
                                             const match::MatchEndOfferMessage& offer) {
  return {.Tour = tourId,
          .EntryFee = services->Configs->TourConfig->GetTourById(tourId).EntryFee,
          .Coins = offer.SoftCurrencyReward,
          .Price = offer.HardCurrencyCost};
}

DoubleLossOfferView& DoubleLossOfferView::Create() {
  auto& view = PopupView::Create<DoubleLossOfferView>("DoubleLossOfferView", "double_loss_offer_title");
  view._popupText = &view.AddText("");
  Image& offer = theme::CreatePanel(view.Panel(), {873, 640}, theme::CardSurface(theme::Tone::Violet));
  offer.GetRect().SetHints({.least = {873, 640}});
  view._offer = &offer.GetRect();
  theme::Pin(theme::CreateIcon(offer, "glow"), {0.5f, 0.52f}, {}, {620, 620});
  theme::Pin(theme::CreateIcon(offer, "coin_pile"), {0.5f, 0.54f}, {}, {330, 330});
  theme::Lettering words = theme::Title(52);
  words.style.leastScale = 0.6f;
  view._tourNumber = &theme::Pin(theme::CreateText(offer, "", words), {0.5f, 1}, {0, -60}, {780, 76});
  view._textCoins =
      &theme::Pin(theme::CreateText(offer, "", theme::Number(96)), {0.5f, 0}, {0, 76}, {700, 110});
  Image& burst = theme::Pin(theme::CreateIcon(offer, "burst"), {1, 0.5f}, {-130, 110}, {250, 250});
  theme::Lettering more = theme::Caption(theme::Tone::Red, 46).Wrapped();
  more.style.leastScale = 0.6f;
  // Setup hides the whole badge through this text's parent, so the text must remain a direct child
  // of the burst.
  view._textPercentage = &theme::Place(theme::CreateText(burst, "", more), {}, {180, 130});

  Image& old = theme::CreateLabel(view.Panel(), "gem", "");
  old.GetTransform().SetLocalScale(core::Vector3::One * 1.3f);
  view._textGemsPriceOld = &theme::CaptionOf(old);
  // A thin bar, turned by 10 degrees, that strikes out the old price.
  Image& line = theme::Place(theme::CreatePanel(old, {}, Surface(theme::Tone::Red.dark, 4)), {}, {150, 8});
  line.GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, 10}));
  SizeHints hints;
  // Keeps the bar out of the label's layout; otherwise it would take up room beside the gem and
  // the number instead of lying across them.
  hints.ignored = true;
  line.GetRect().SetHints(hints);
  view._buy = &BuyButtonView::Create(view.Panel());
  view._buy->Clicked.Add<&DoubleLossOfferView::BuyClicked>(&view);
  return view;
}

int32_t DoubleLossOfferView::PercentMore(int32_t priceOld, int32_t priceNow) {
  // Also avoids a division by zero when the offer costs nothing.
  if (priceNow <= 0) return 0;
  // Both prices are for the same coins, so their ratio tells how much more each gem buys. With 150
  // before and 80 now, 70 * 100 / 80 gives 87, which the integer division by 5 rounds down to 85.
  // A gain below 5 % becomes 0, as does an offer dearer than the shop. The price difference may be
  // at most 21,474,836, or the product overflows int32_t.
  return std::max(0, (priceOld - priceNow) * 100 / priceNow / 5 * 5);
}

void DoubleLossOfferView::Setup(int32_t coins, int32_t priceOld, int32_t priceNow) {
  _textCoins->SetText(core::FormatNumber(coins, "N0"));
  _textGemsPriceOld->SetText(core::FormatNumber(priceOld, "N0"));
  _buy->SetupBuyInfo(metagame::BuyInfo::CurrencyType::Hard, priceNow);
  const int32_t more = PercentMore(priceOld, priceNow);
  // Without a gain worth showing, the badge and the struck-out price disappear together, and just
  // the price on the button remains.
  _textPercentage->GetTransform().Parent()->GetObject().SetActive(more > 0);
  _textGemsPriceOld->GetTransform().Parent()->GetObject().SetActive(more > 0);
  Localizer::ApplyLocalization(_textPercentage.Get(), "double_loss_offer_percentage", {more});
}

void DoubleLossOfferView::SetupTour(const LocalizedString& number, const LocalizedString& name) {
  Localizer::ApplyLocalization(_tourNumber.Get(), number);
  // The tour's name is inserted as finished text in bold tags, while the sentence around it comes
  // from the localization key.
  Localizer::ApplyLocalization(_popupText.Get(), "double_loss_offer_text", {"<b>" + name.Text + "</b>"});
}

core::Vector2 DoubleLossOfferView::Origin() const {
  const core::Vector3 at = _offer->Position();
  return {at.x, at.y};
}

// Buying

DoubleLossOfferViewController::DoubleLossOfferViewController(const Services& services,
                                                             std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(DoubleLossOfferView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _offer(services->Caches->OneTimeOfferCache->GetOffer()),
      _tourId(services->Caches->OneTimeOfferCache->GetTourId()) {
  // The second argument is what the shop would charge for the same number of coins. The offer
  // itself is read from the controller's own copy, which stays usable after Buy has reset the
  // cache.
  TView().Setup(_offer.SoftCurrencyReward,
                _services->Caches->PlayerShopCache->GetSoftCurrencyCost(_offer.SoftCurrencyReward),
                _offer.HardCurrencyCost);
  TView().SetupTour(assets::GetTourLabel(_services->Configs->TourConfig->GetTourById(_tourId)),
                    Localizer::Localize(_services->TourAssets->GetTourAssetsById(_tourId)->LocalizationKey));
  TView().CloseClicked.Add<&DoubleLossOfferViewController::ReportRefusal>(this);
  TView().BuyClicked.Add<&DoubleLossOfferViewController::Buy>(this);
}

analytics::DoubleDefeatOffer DoubleLossOfferViewController::Report() const {
  return ReportOf(_services, _tourId, _offer);
}

void DoubleLossOfferViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
  _services->Analytics->DoubleDefeatOfferPopUpShow(Report());
}

void DoubleLossOfferViewController::ReportRefusal() {
  // Reports the refusal once, however often the close button is clicked.
  if (std::exchange(_isRefused, true)) return;
  _services->Analytics->DoubleDefeatOfferPopUpClickFail(Report(), "CloseClicked");
}

// Continues even if the popup has closed.
static core::Task<> Confirm(Services services, core::Task<metagame::MetagameShopClient::TemporaryPack> buying,
                            std::string tourId, match::MatchEndOfferMessage offer) {
  // The parameters are taken by value and the report is built before the wait, so nothing here
  // depends on the controller.
  const auto analytics = services->Analytics;
  const analytics::DoubleDefeatOffer report = ReportOf(services, tourId, offer);
  // If the purchase throws, the lines below do not run, and neither a success nor a change of
  // currency is reported.
  const auto [price, reward] = co_await buying;
  analytics->DoubleDefeatOfferPopUpClickSuccess(report);
  // The figures come from the shop's answer, not from the offer. Costs are reported as negative
  // amounts and zeros are left out: a price of 80 gems for 5000 coins gives a gems variation of
  // -80 and a coins variation of 5000.
  if (price.SoftCurrency > 0) analytics->CoinsVariation(-price.SoftCurrency, "DoubleLossOfferCost");
  if (price.HardCurrency > 0) analytics->GemsVariation(-price.HardCurrency, "DoubleLossOfferCost");
  if (reward.SoftCurrency > 0) analytics->CoinsVariation(reward.SoftCurrency, "DoubleLossOfferReward");
  if (reward.HardCurrency > 0) analytics->GemsVariation(reward.HardCurrency, "DoubleLossOfferReward");
}

void DoubleLossOfferViewController::Buy() {
  const auto caches = _services->Caches;
  // The offer can lapse while the popup is open, so it is checked again at the moment of buying.
  if (!caches->OneTimeOfferCache->HasValidOffer()) {
    ShowToast(_services, "offer_expired_error");
    return Close();
  }
  // With a cost of 80 and 50 gems in hand, 30 are missing, and the gems promotion is asked for
  // that amount. This popup is not closed on that path and the offer is kept, so the player can
  // tap buy again afterwards.
  const int32_t missing = _offer.HardCurrencyCost - caches->PlayerCache->HardCurrency();
  if (missing > 0) {
    _services->Analytics->DoubleDefeatOfferPopUpClickFail(Report(), "NotEnoughGems");
    return OfferGems(this, _services,
                     {.MissingGems = missing,
                      .Location = "DoubleLossOffer",
                      .Reason = "GemsPromotionForDoubleLossOffer"},
                     _wallet)
        .WithoutValue()
        .Forget();
  }
  // Resetting the offer at once keeps the player from buying it twice.
  const auto buying = CreateShopClient(_services)->BuyTemporaryPack(_offer.Id);
  caches->OneTimeOfferCache->ResetOffer();
  Confirm(_services, buying, _tourId, _offer).Forget();
  // The gains are shown without waiting for Confirm, so the amount is the offer's. This has to
  // precede Close, since the start point is read from the view.
  _wallet->ShowGains(_offer.SoftCurrencyReward, 0, TView().Origin());
  Close();
}

std::shared_ptr<DoubleLossOfferViewController> CreateDoubleLossOfferViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<DoubleLossOfferViewController>(services, std::move(wallet));
}

// Reads the cache as it is now, so it must be called while an offer is there, before Buy resets
// it.
analytics::DoubleDefeatOffer DoubleDefeatOfferOf(const Services& services) {
  const metagame::MetagameOneTimeOfferCache& offers = *services->Caches->OneTimeOfferCache;
  return ReportOf(services, offers.GetTourId(), offers.GetOffer());
}

}  // namespace ui
