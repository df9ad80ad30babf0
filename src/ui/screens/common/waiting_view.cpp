#include "ui/screens/common/waiting_view.h"

#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

WaitingView& WaitingView::Create(std::string_view textKey) {
  constexpr float depth = 8;
  auto& view = Canvas::Create("WaitingView", depth).GetObject().Add<WaitingView>();
  theme::CreateBackground(view);
  core::Transform& ball = theme::CreateIcon(view, "ball", 150).GetTransform();
  core::TweenLocalPosition(ball, ball.LocalPosition() + core::Vector3{0, 170, 0}, 0.35f)
      .Eased(core::Ease::OutQuad)
      .Looped(-1, core::Tween::Loop::BackAndForth);
  view._message = &theme::CreateTitle(view, Localizer::Localize(textKey).Text, 64);
  theme::Place(*view._message, {0, -190}, {1000, 160});
  return view;
}

void WaitingView::SetMessage(const std::string& message) { _message->SetText(message); }

}  // namespace ui
