#pragma once

#include "ui/framework/view.h"
#include "ui/theme/widgets.h"

namespace ui {

// Leads from elsewhere to the event, while a free ticket waits there. Who places it says when.
class BullseyeFreeTicketTourSelectionButtonView : public RegularView {
 public:
  static BullseyeFreeTicketTourSelectionButtonView& Create(theme::Parent parent);

  void Setup(std::function<void()> bullseyeFreeTicketCallback);

 private:
  void OnClick();

  std::function<void()> _bullseyeFreeTicketCallback;
};

}  // namespace ui
