#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// Tells the player that the grand tour is open, and how many trophies they keep after each season.
class GrandTourUnlockedPopupView : public PopupView {
 public:
  static GrandTourUnlockedPopupView& Create(int32_t trophiesReset);
};

using GrandTourUnlockedPopupViewController = PopupViewController<GrandTourUnlockedPopupView>;

// Requires a current season.
std::shared_ptr<GrandTourUnlockedPopupViewController> CreateGrandTourUnlockedPopupViewController(
    const Services& services);

}  // namespace ui
