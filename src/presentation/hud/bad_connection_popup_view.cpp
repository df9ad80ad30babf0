#include "presentation/hud/bad_connection_popup_view.h"

#include "engine/core/tween.h"
#include "ui/theme/widgets.h"

namespace presentation {

BadConnectionPopupView& BadConnectionPopupView::Create(core::Transform& screen) {
  constexpr float below = 536, size = 96;  // level with the forfeit button on the other side
  ui::Image& sign = ui::theme::CreateIcon(screen, "bad_connection", size);
  sign.GetObject().name = "BadConnectionPopupView";
  sign.GetRect().SetAnchors({0, 1}, {0, 1});
  sign.GetRect().SetOffset({82, -below});
  auto& view = sign.GetObject().Add<BadConnectionPopupView>();
  view._imgBadConnection = &sign;
  return view;
}

void BadConnectionPopupView::Start() {
  _imgBadConnection->color = core::Color::White;
  core::TweenTo(*_imgBadConnection, _imgBadConnection->color.a, 0.5f, 0.5f)
      .Looped(-1, core::Tween::Loop::BackAndForth);
}

}  // namespace presentation
