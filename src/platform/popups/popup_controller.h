#pragma once

#include "engine/core/event.h"
#include "platform/popups/offers_manager.h"
#include "platform/popups/popup_tool.h"

namespace platform {

// What the popups of one tool share.
struct PopupContext {
  PopupProfile profile;
  PTConfig config;                        // its view and delays are always set
  std::shared_ptr<OffersManager> offers;  // null: popups can't sell

  bool MayShowPopups() const { return !config.mayShowPopups || config.mayShowPopups(); }
};

// One popup, from its loading until it is gone. Does what the buttons on its page say.
class PopupController : public core::Object {
 public:
  PopupController(std::shared_ptr<const PopupContext> context, std::shared_ptr<PopupData> popup)
      : _context(std::move(context)), _popup(std::move(popup)) {}

  core::Event<> OnLoad;
  core::Event<> OnHide;                             // the popup is gone for good
  core::Event<const std::string&> OnError;          // instead of OnLoad: why it can't show
  core::Event<const PopupAction&> OnExecuteAction;  // a button asks this of the game

  PopupData& Data() const { return *_popup; }

  void Load();
  void SetLoadingEnabled(bool enabled);  // false stops loading, true begins anew; no-op for a loaded page
  bool Show();                           // false: there is nothing to show
  void Hide();                           // no-op if it isn't visible
  bool WasShown() const { return _firstShown.has_value(); }
  bool IsBuying() const { return _isBuying; }
  bool SellsMore() const { return _sellsMore; }  // the popup must show again, with its next offer

  // Called by the view while this popup is in it.
  void OnMessageWasReceived(const foundation::WebViewMessage& message);
  void OnExternalCloseCalled();
  void OnPageLoaded();
  void OnPageFailedToLoad(const std::string& reason);

 private:
  IWebViewController& View() const { return *_context->config.webViewController; }
  void Send(std::string_view event, IAnalytics::Parameters parameters) const;
  void SendDismissed(std::string_view reason) const;
  void LoadAfter(double seconds);
  void HideAfter(float seconds);
  bool CanClosePopup() const;
  void Buy(const foundation::WebViewMessage& message);
  core::Task<> BuyOffer(size_t offer);
  void OnOfferInAppProcessed(size_t offer, bool isSold);

  const std::shared_ptr<const PopupContext> _context;
  const std::shared_ptr<PopupData> _popup;
  int32_t _retryCount = 0;
  core::CancelSource _nextAttempt;
  std::optional<double> _firstShown;
  double _lastShown = 0;  // later than _firstShown if it was shown again after a failed purchase
  bool _isLoadEnabled = true, _isLoaded = false, _isBuying = false, _sellsMore = false;
};

}  // namespace platform
