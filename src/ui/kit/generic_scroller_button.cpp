/*
 * Builds a blue button at the top or bottom edge of its parent and slides it in and out. Show and
 * Hide act only when `_isShown` changes, and both move the button through SlideTo, which keeps the
 * latest slide in `_slide`. The object is inactive from its creation until the first Show, and
 * again once Hide's slide has ended.
 */
#include "ui/kit/generic_scroller_button.h"

#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {
constexpr float kHeight = theme::LeastTouch;
}

GenericScrollerButton& GenericScrollerButton::Create(core::Transform& parent, Direction direction,
                                                     const LocalizedString& text, float offset) {
  const bool isTop = direction == Direction::Top;
  Image& plate = theme::CreatePanel(parent, {}, theme::ButtonSurface(theme::ButtonStyle::Blue, kHeight / 2));
  theme::Pin(plate, {0.5f, isTop ? 1.f : 0.f}, {}, {300, kHeight});
  plate.GetObject().Add<Row>(StackStyle{.spacing = 16, .padding = Padding::Sides(36, 0)});
  plate.GetRect().FitContent(true, false);
  theme::CreateIcon(plate, "next", 52)
      .GetTransform()
      .SetLocalRotation(core::Quaternion::Euler({0, 0, isTop ? 90.f : -90.f}));
  Localizer::ApplyLocalization(&theme::CreateText(plate, "", theme::Caption(theme::ButtonStyle::Blue, 44)),
                               text);
  auto& button = plate.GetObject().Add<GenericScrollerButton>();
  button._direction = direction;
  button._offset = offset;
  plate.GetObject().SetActive(false);
  return button;
}

// `place` counts inwards from the parent's edge, so it is negated at the top: a rest at 24 becomes
// -(24 + kHeight / 2) there, and a `place` of -kHeight lies outside either edge.
void GenericScrollerButton::SlideTo(float place, float seconds, core::Ease ease, std::function<void()> then) {
  auto& rect = static_cast<RectTransform&>(GetTransform());
  const float up = _direction == Direction::Top ? -1.f : 1.f;
  // The new slide starts from the present offset, so the old one has to stop before both move the
  // same rect.
  if (_slide) _slide->Kill();
  _slide =
      &core::TweenTo<core::Vector2>(
           *this, [&rect] { return rect.Offset(); },
           [&rect](core::Vector2 offset) { rect.SetOffset(offset); }, {rect.Offset().x, place * up}, seconds)
           .Eased(ease)
           .OnEnd(std::move(then));
}

// The button takes no touches until it has arrived.
void GenericScrollerButton::Show() {
  if (std::exchange(_isShown, true)) return;
  // A button that is still sliding out is active and turns back from where it is. Only an inactive
  // one is first put outside the edge.
  if (!GetObject().IsActiveSelf()) {
    GetObject().SetActive(true);
    SlideTo(-kHeight, 0, core::Ease::Linear, nullptr);
    _slide->Complete();
  }
  SetInteractable(false);
  SlideTo(_offset + kHeight / 2, SlideInSeconds, core::Ease::OutCubic, [this] { SetInteractable(true); });
}

void GenericScrollerButton::Hide(bool animated) {
  if (!std::exchange(_isShown, false)) return;
  SetInteractable(false);
  SlideTo(-kHeight, animated ? SlideOutSeconds : 0, core::Ease::InCubic,
          [this] { GetObject().SetActive(false); });
  if (!animated) _slide->Complete();
}

}  // namespace ui
