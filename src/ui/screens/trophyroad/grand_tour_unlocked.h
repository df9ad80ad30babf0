#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// The player has opened the grand tour: what its seasons leave him.
class GrandTourUnlockedPopupView : public PopupView {
 public:
  static GrandTourUnlockedPopupView& Create(int32_t trophiesReset);
};

using GrandTourUnlockedPopupViewController = PopupViewController<GrandTourUnlockedPopupView>;

// While there is a season.
std::shared_ptr<GrandTourUnlockedPopupViewController> CreateGrandTourUnlockedPopupViewController(
    const Services& services);

}  // namespace ui
