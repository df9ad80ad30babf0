#pragma once

#include "ui/framework/view.h"
#include "ui/theme/widgets.h"

namespace ui {

// Leads to the bullseye event while a free ticket waits there. The button's owner decides when to show it.
class BullseyeFreeTicketTourSelectionButtonView : public RegularView {
 public:
  static BullseyeFreeTicketTourSelectionButtonView& Create(theme::Parent parent);

  void Setup(std::function<void()> bullseyeFreeTicketCallback);

 private:
  void OnClick();

  std::function<void()> _bullseyeFreeTicketCallback;
};

}  // namespace ui
