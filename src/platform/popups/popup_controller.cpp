#include "platform/popups/popup_controller.h"

#include "engine/core/delay.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "platform/popups/live_ops_log.h"

namespace platform {

void PopupController::Send(std::string_view event, IAnalytics::Parameters parameters) const {
  parameters["popup_id"] = _popup->Id;
  _context->profile.events->SendEvent(event, std::move(parameters));
}

void PopupController::SendDismissed(std::string_view reason) const {
  IAnalytics::Parameters parameters{{"reason", std::string(reason)}};
  if (WasShown()) {
    const auto milliseconds = int64_t((core::Time::UnscaledNow() - _lastShown) * 1000);
    parameters["impression_duration"] = std::to_string(milliseconds) + ".000";
  }
  Send("popup-dismissed", std::move(parameters));
}

void PopupController::Load() { LoadAfter(0.1); }

void PopupController::LoadAfter(double seconds) {
  if (!_isLoadEnabled) return;
  _nextAttempt = core::CancelSource();
  core::Delay(seconds, _nextAttempt.Token()).Then(this, [this](const core::Task<>& wait) {
    if (wait.IsCancelled()) return;
    ++_retryCount;
    View().PopupId = _popup->Id;
    View().Countdown = std::chrono::seconds(_popup->CloseBlockTimeInSeconds);
    View().Load(_context->profile.resources->GetPopupHtmlPath(_popup->Id));
  });
}

void PopupController::SetLoadingEnabled(bool enabled) {
  if (std::exchange(_isLoadEnabled, enabled) == enabled || _isLoaded) return;
  _nextAttempt.Cancel();
  _retryCount = 0;
  enabled ? LoadAfter(0) : View().Dispose();
}

void PopupController::OnPageLoaded() {
  if (std::exchange(_isLoaded, true)) return;
  const auto count = int32_t(_popup->Offers.size());
  if (_popup->IsOffer())
    for (int32_t offer = 1; offer <= count; ++offer) View().InsertOfferAction(offer);
  if (_popup->Category == PopupData::RollingOffer)
    View().EnableOffer(core::ParseNumber<int32_t>(_popup->PlayerState).value_or(0) + 1, count);
  OnLoad();
}

void PopupController::OnPageFailedToLoad(const std::string& reason) {
  constexpr int32_t kMaxAttempts = 3;
  if (View().IsVisible()) return Hide();
  if (_retryCount == kMaxAttempts) return OnError(reason.empty() ? "page-failed-to-load" : reason);
  _isLoaded = false;
  LoadAfter(_retryCount);
}

bool PopupController::Show() {
  if (!View().IsInitialized()) return false;
  View().Show();
  _lastShown = core::Time::UnscaledNow();
  if (!_firstShown) _firstShown = _lastShown;
  return true;
}

bool PopupController::CanClosePopup() const {
  return !_firstShown || core::Time::UnscaledNow() - *_firstShown >= _popup->CloseBlockTimeInSeconds;
}

void PopupController::Hide() {
  if (!View().IsVisible()) return;
  View().Hide();
  HideAfter(_context->config.delayToClose);
}

void PopupController::HideAfter(float seconds) {
  core::Delay(seconds).Then(this, [this] { OnHide(); });
}

void PopupController::OnExternalCloseCalled() {
  if (!CanClosePopup()) return;
  SendDismissed("dismissed-by-external-close");
  Hide();
}

void PopupController::OnMessageWasReceived(const foundation::WebViewMessage& message) {
  const std::string &scheme = message.Scheme, &path = message.Path;
  const IAnalytics::Parameters link{{"scheme", scheme}, {"path", path}};
  const auto fail = [&](const char* reason) {
    IAnalytics::Parameters parameters = link;
    parameters["reason"] = reason;
    Send("cta-popups-failed", std::move(parameters));
  };
  if (!View().IsVisible()) return fail("called-popup-not-visible");

  const PTConfig& config = _context->config;
  const bool isOwn = scheme == "popuptool", isWeb = scheme == "http" || scheme == "https";
  if (isOwn && (path == "close" || path == "quit")) {
    if (!CanClosePopup()) return;
    SendDismissed("dismissed-by-close-button");
    return Hide();
  }
  if (isOwn && path == "buyoffer" && _popup->IsOffer()) {
    if (_context->profile.linksReachGame) OnExecuteAction({scheme, path, message.Args});
    return Buy(message);
  }
  const auto& others = config.gameSchemes;
  const bool isAction = isOwn || std::ranges::find(others, scheme) != others.end();
  if (isWeb || (isAction && !path.empty())) {
    Send("cta-popups-success", link);
    SendDismissed("dismissed-by-cta");
    if (isWeb) {
      config.addressOpener->Open(message.RawMessage);
      Hide();
    } else {
      View().Dispose();
      HideAfter(config.delayToCloseAfterCTA);
    }
    if (!isWeb || _context->profile.linksReachGame) OnExecuteAction({scheme, path, message.Args});
    return;
  }
  fail("invalid scheme");
  SendDismissed("dismissed-by-cta");
  Hide();
}

void PopupController::Buy(const foundation::WebViewMessage& message) {
  const auto index = message.Args.find("offerIndex");
  const bool isPersonal = _popup->Category == PopupData::PersonalOffer;
  const int32_t order = isPersonal                    ? 1
                        : index == message.Args.end() ? -1
                                                      : core::ParseNumber<int32_t>(index->second).value_or(0);
  IAnalytics::Parameters parameters{{"order_id", std::to_string(isPersonal ? 0 : order)},
                                    {"popup_category", OffersManager::CategoryName(*_popup)}};
  if (order < 1 || size_t(order) > _popup->Offers.size()) {
    parameters["reason"] = "null-offer";
    return Send("click-buy-button-failed", std::move(parameters));
  }
  Send("click-buy-button-success", std::move(parameters));
  BuyOffer(size_t(order) - 1).Forget();
}

core::Task<> PopupController::BuyOffer(size_t offer) {
  View().Hide();
  _isBuying = true;
  bool isSold = false;
  try {
    isSold = co_await _context->offers->BuyOffer(_popup, offer);
  } catch (const std::exception& error) {
    LiveOpsLog::Error("Nobody could buy {offer}: {reason}", {_popup->Offers[offer].Id, error.what()});
  }
  OnOfferInAppProcessed(offer, isSold);
}

void PopupController::OnOfferInAppProcessed(size_t index, bool isSold) {
  _isBuying = false;
  const OfferData& offer = _popup->Offers[index];
  const std::string category = OffersManager::CategoryName(*_popup);
  IAnalytics::Parameters parameters{{"offer_id", offer.Id},
                                    {"order_id", std::to_string(index)},
                                    {"sku", offer.Sku},
                                    {"price", _context->offers->GetLocalizedPriceFromSku(offer.Sku)},
                                    {"popup_category", category}};
  if (!isSold) parameters["reason"] = "received-false-from-game";
  Send(category + (isSold ? "offer-iap-success" : "offer-iap-failed"), std::move(parameters));
  if (!isSold && _context->MayShowPopups() && Show()) return;  // the player may try again
  if (isSold && _popup->Category == PopupData::RollingOffer) {
    _popup->PlayerState = std::to_string(index + 1);
    _sellsMore = index + 1 < _popup->Offers.size();
  }
  HideAfter(_context->config.delayToClose);
}

}  // namespace platform
