#pragma once

#include "ui/kit/tooltip_view.h"

namespace ui {

// What players can do with a row of a list: one tooltip at a time, which a second touch doesn't open again.
class RowTooltip {
 public:
  // Over a place on the screen. `about` says which row it belongs to.
  void Offer(theme::Parent screen, const core::Transform& place, const std::string& about,
             std::span<const TooltipView::Choice> choices) {
    if (_tooltip && _about == about) return;
    _about = about;
    _tooltip = &TooltipView::CreateOutside(screen, place, 480);
    _tooltip->AddChoices(choices);
    _tooltip->Show();
  }

 private:
  core::Ref<TooltipView> _tooltip;
  std::string _about;
};

}  // namespace ui
