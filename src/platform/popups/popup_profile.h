#pragma once

#include "platform/popups/offer_seller.h"
#include "platform/popups/popup_events.h"
#include "platform/popups/popup_resources.h"
#include "platform/popups/popup_service.h"

namespace platform {

// What makes one popup tool differ from another. Tools share none of this.
struct PopupProfile {
  std::shared_ptr<PopupEvents> events;
  std::filesystem::path folder;                  // of pages, pictures and supplies
  std::shared_ptr<PopupService> service;         // says which popups have a tag; null: none has
  std::shared_ptr<IResourcesManager> resources;  // must keep its pages in `folder`
  std::shared_ptr<OfferSeller> seller;           // null: popups can't sell
  bool waitsForRetry = false;   // the next popup waits for RetryPopups, not for the last one's end
  bool linksReachGame = false;  // web links and taps on offers are actions for the game, too
  bool knowsAllPopups = false;  // IsPopupDownloaded isn't limited to PTConfig::popupIds
  // The errors for a popup that nobody has announced, for one that the game refuses while it loads, and for
  // one whose offers nobody sells.
  const char *unknownPopup = "invalid-popupid", *refusedLoad = "load-popup-failed",
             *noSeller = "null-offer-executor";
};

}  // namespace platform
