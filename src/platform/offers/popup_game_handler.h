#pragma once

#include "platform/offers/offer.h"
#include "platform/popups/popup_tool.h"

namespace platform {

// How a game takes part in the platform's popups and offers.
class IPopupGameHandler {
 public:
  virtual ~IPopupGameHandler() = default;
  virtual void ExecutePopupClickAction(const PopupAction& action) = 0;  // also for links and taps on offers
  virtual bool MayGameShowPopups() = 0;
  // Whether the player may be offered this. `popup` is null if the game itself has asked for offers.
  virtual bool ValidatePopup(const PopupData* popup, const Offer& offer) = 0;
};

}  // namespace platform
