#pragma once

#include "foundation/client/native_web_view.h"

namespace platform {

// Shows one page at a time over the game. A page's pictures are files in its folder.
class IWebViewController : public core::Object {
 public:
  core::Event<const foundation::WebViewMessage&> OnMessageReceived;  // a link or a button was pressed
  core::Event<> OnExternalCloseCalled;                 // the player pressed the device's back key
  core::Event<> OnPageLoaded;                          // the page can be shown
  core::Event<const std::string&> OnPageFailedToLoad;  // with the reason

  // Set these before loading the page that they are for.
  std::chrono::seconds Countdown{0};  // for timers without an end date
  std::string PopupId;                // the popup that the page belongs to

  virtual std::string_view Name() const = 0;  // for analytics

  virtual void Load(const std::filesystem::path& page) = 0;
  virtual void Show() = 0;
  virtual void Hide() = 0;
  virtual void Dispose() = 0;  // removes the page; another one may follow

  virtual bool IsLoading() const = 0;
  virtual bool IsInitialized() const = 0;  // a page is loaded
  virtual bool IsVisible() const = 0;

  // The buttons of offers, counted from 1.
  virtual bool InsertOfferAction(int32_t offerIndex) = 0;                  // makes the button send "buyoffer"
  virtual bool EnableOffer(int32_t offerIndex, int32_t numberOffers) = 0;  // and disables the others
};

}  // namespace platform
