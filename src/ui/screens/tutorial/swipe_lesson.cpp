#include "ui/screens/tutorial/swipe_lesson.h"

#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/tutorial/coach_overlay.h"
#include "ui/screens/tutorial/swiping_hand.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;

SwipeLessonView& SwipeLessonView::Create() {
  auto& view = Canvas::Create("SwipeLessonView").GetObject().Add<SwipeLessonView>();
  Image& ground = theme::CreatePanel(view, {}, Surface(core::Color::Black.WithAlpha(0.45f)));
  ground.GetObject().name = "Ground";
  ground.GetRect().Fill();

  view._title = &theme::CreateTitle(view, "", 120);
  theme::Pin(*view._title, {0.5f, 1}, {0, -420}, {1040, 170});
  view._text = &theme::CreateText(view, "", theme::Strong(core::Color::White, 56).Wrapped());
  theme::Pin(*view._text, {0.5f, 1}, {0, -580}, {960, 180});

  theme::RectOf(SwipingHand::Create(view)).SetOffset({0, -480});
  constexpr float patience = 6;  // seconds
  Text& prompt = CreateLocalizedText(view, "tap_to_continue", theme::Title(52));
  theme::Pin(prompt, {0.5f, 0}, {0, 240}, {900, 90});
  view._prompt = &prompt.GetObject().Add<Group>();
  view._prompt->alpha = 0;
  core::TweenTo(*view._prompt, view._prompt->alpha, 1, 0.5f)
      .Eased(core::Ease::InOutSine)
      .Delayed(patience)
      .InRealTime();
  return view;
}

void SwipeLessonView::Setup(const LocalizedString& title, const LocalizedString& text) {
  Localizer::ApplyLocalization(_title.Get(), title);
  Localizer::ApplyLocalization(_text.Get(), text);
}

void SwipeLessonView::OnDrag(const Pointer& pointer) {
  constexpr float kEnough = 160;
  const Vector2 way = pointer.place - pointer.pressedAt;
  if (way.y > kEnough && way.y > std::abs(way.x)) Swiped();
}

void SwipeLessonView::OnClick(const Pointer&) {
  if (_prompt->alpha == 0 || std::exchange(_isTapped, true)) return;
  PressPrompt(_prompt->GetTransform()).OnEnd([this] { Swiped(); });
}

SwipeLessonViewController::SwipeLessonViewController(const LocalizedString& title,
                                                     const LocalizedString& text)
    : ViewControllerImplementation(SwipeLessonView::Create()) {
  TView().Setup(title, text);
  TView().Swiped.Add<&SwipeLessonViewController::Leave>(this);
}

// Gamepad players need the cursor, which matches suppress, to answer.
void SwipeLessonViewController::Present() { presentation::GestureRecognizer::SetCursorSuppressed(false); }
void SwipeLessonViewController::Dismiss() { presentation::GestureRecognizer::SetCursorSuppressed(true); }

void SwipeLessonViewController::Leave() {
  if (std::exchange(_isLeaving, true)) return;
  SelfDismiss();
  Learned();
}

}  // namespace ui
