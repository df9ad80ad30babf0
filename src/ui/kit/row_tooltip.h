#pragma once

#include "engine/core/scene_object.h"
#include "engine/ui/scroll_view.h"
#include "ui/kit/tooltip_view.h"

namespace ui {

// Offers what players can do with a row of a list. Only one tooltip is open at a time. Touching the row again
// closes it, and so does scrolling.
class RowTooltip {
 public:
  // Opens the tooltip over `place`. `about` identifies the row.
  void Offer(theme::Parent screen, const core::Transform& place, const std::string& about,
             std::span<const TooltipView::Choice> choices) {
    const bool isOpen = _tooltip && _about == about;
    Hide();
    if (isOpen) return;
    _about = about;
    _tooltip = &TooltipView::CreateOutside(screen, place, 480);
    _tooltip->AddChoices(choices);
    _tooltip->AddIgnoreTouch(place.GetObject().GetTransform());  // the row's own touches call Offer again
    if (ScrollView* const list = place.GetObject().GetInParents<ScrollView>())
      _tooltip->Own(list->Moved.Add([this] { Hide(); }));
    _tooltip->Show();
  }

 private:
  void Hide() {
    if (_tooltip) std::exchange(_tooltip, {})->Hide();
  }

  core::Ref<TooltipView> _tooltip;
  std::string _about;
};

}  // namespace ui
