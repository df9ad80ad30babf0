#pragma once

#include "platform/popups/offer_seller.h"
#include "platform/popups/popup_events.h"
#include "platform/popups/popup_resources.h"
#include "platform/popups/popup_service.h"

namespace platform {

// What makes one popup tool differ from another. Each has everything for itself.
struct PopupProfile {
  std::shared_ptr<PopupEvents> events;
  std::filesystem::path folder;                  // of pages, pictures and supplies
  std::shared_ptr<PopupService> service;         // says which popups have a tag; null: none has
  std::shared_ptr<IResourcesManager> resources;  // with its pages in that folder
  std::shared_ptr<OfferSeller> seller;           // null: popups can't sell
  bool nextAtRetry = false;     // the next popup waits for RetryPopups, not for the last one's end
  bool linksReachGame = false;  // as actions, too, and so does a tap on an offer
  bool tellsDownloads = false;  // IsPopupDownloaded knows more than the popups of its configuration
  // How it says that nobody has announced a popup, that the game refuses one that loads, and that nobody sells what
  // it offers.
  const char *unknownPopup = "invalid-popupid", *refusedLoad = "load-popup-failed",
             *noSeller = "null-offer-executor";
};

}  // namespace platform
