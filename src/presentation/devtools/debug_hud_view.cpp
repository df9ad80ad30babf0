/*
 * Builds a wrapped text block, aligned left and top, on the given screen. Each Show replaces the
 * whole text and switches the view on; nothing here switches it off.
 */
#include "presentation/devtools/debug_hud_view.h"

#include "ui/theme/widgets.h"

namespace devtools {

DebugHUDView& DebugHUDView::Create(core::Transform& screen) {
  ui::RectTransform& place = ui::RectTransform::Create("DebugHUDView", &screen);
  auto& view = place.GetObject().Add<DebugHUDView>();
  ui::theme::Place(view, {0, 60}, {1060, 1300});  // below the scores
  view._textDebug = &ui::theme::CreateText(place, "", ui::theme::Number(30).At(ui::Align::Left).Wrapped());
  view._textDebug->SetVerticalAlign(ui::VerticalAlign::Top);
  return view;
}

void DebugHUDView::Show(const std::string& text) {
  _textDebug->SetText(text);
  GetObject().SetActive(true);
}

}  // namespace devtools
