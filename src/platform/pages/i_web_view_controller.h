#pragma once

#include "foundation/client/native_web_view.h"

namespace platform {

// Shows one page at a time over the game. Its pictures lie beside it.
class IWebViewController : public core::Object {
 public:
  core::Event<const foundation::WebViewMessage&> OnMessageReceived;  // a link or a button was pressed
  core::Event<> OnExternalCloseCalled;                               // the device's back key
  core::Event<> OnPageLoaded;                                        // it can be shown
  core::Event<const std::string&> OnPageFailedToLoad;                // and why

  // Of the next page.
  std::chrono::seconds Countdown{0};  // of timers that name no date
  std::string PopupId;                // whose it is

  virtual std::string_view Name() const = 0;  // as analytics know it

  virtual void Load(const std::filesystem::path& page) = 0;
  virtual void Show() = 0;
  virtual void Hide() = 0;
  virtual void Dispose() = 0;  // of the page; another one may follow

  virtual bool IsLoading() const = 0;
  virtual bool IsInitialized() const = 0;  // it has a page to show
  virtual bool IsVisible() const = 0;

  // The buttons of offers, counted from 1.
  virtual bool InsertOfferAction(int32_t offerIndex) = 0;                  // pressed, it sends "buyoffer"
  virtual bool EnableOffer(int32_t offerIndex, int32_t numberOffers) = 0;  // and no other one
};

}  // namespace platform
