#include "ui/screens/tutorial/swipe_lesson.h"

#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;

constexpr float kWay = 760, kLowest = -560;                     // of the hand
constexpr float kPress = 0.35f, kSwipe = 0.55f, kRound = 1.6f;  // seconds

SwipeLessonView& SwipeLessonView::Create() {
  auto& view = Canvas::Create("SwipeLessonView").GetObject().Add<SwipeLessonView>();
  Image& ground = theme::CreatePanel(view, {}, Surface(core::Color::Black.WithAlpha(0.45f)));
  ground.GetObject().name = "Ground";
  ground.GetRect().Fill();

  view._title = &theme::CreateTitle(view, "", 120);
  theme::Pin(*view._title, {0.5f, 1}, {0, -420}, {1040, 170});
  view._text = &theme::CreateText(view, "", theme::Strong(core::Color::White, 56).Wrapped());
  theme::Pin(*view._text, {0.5f, 1}, {0, -580}, {960, 180});

  Image& trail = theme::CreatePanel(
      view, {}, Surface({theme::Tone::Gold.light, theme::Tone::Gold.light.WithAlpha(0)}, 40));
  trail.takesTouches = false;
  trail.color.a = 0.85f;
  view._trail = &trail.GetRect();
  view._trail->SetPivot({0.5f, 0});
  view._hand = &RectTransform::Create("Hand", &view.GetTransform());
  Image& hand = theme::CreateIcon(*view._hand, "hand", 300);
  hand.takesTouches = false;
  view.Update();
  return view;
}

void SwipeLessonView::Setup(const LocalizedString& title, const LocalizedString& text) {
  Localizer::ApplyLocalization(_title.Get(), title);
  Localizer::ApplyLocalization(_text.Get(), text);
}

void SwipeLessonView::Update() {
  _time += core::Time::UnscaledDelta();
  const float now = std::fmod(_time, kRound);
  const float way = kWay * core::SmoothStep(0, 1, (now - kPress) / kSwipe);
  const bool isPressed = now > kPress / 2;
  _hand->SetOffset({70, kLowest + way - 90});
  _hand->SetLocalScale(core::Vector3::One * (isPressed ? 0.9f : 1.f));
  _trail->GetObject().SetActive(isPressed);
  _trail->SetSize({80, 80 + way});
  _trail->SetOffset({0, kLowest - 40});
}

void SwipeLessonView::OnDrag(const Pointer& pointer) {
  constexpr float kEnough = 160;
  const Vector2 way = pointer.place - pointer.pressedAt;
  if (way.y > kEnough && way.y > std::abs(way.x)) Swiped();
}

void SwipeLessonView::OnClick(const Pointer&) {
  constexpr float kPatience = 6;  // seconds
  if (_time > kPatience) Swiped();
}

SwipeLessonViewController::SwipeLessonViewController(const LocalizedString& title,
                                                     const LocalizedString& text)
    : ViewControllerImplementation(SwipeLessonView::Create()) {
  TView().Setup(title, text);
  TView().Swiped.Add<&SwipeLessonViewController::Leave>(this);
}

void SwipeLessonViewController::Leave() {
  if (std::exchange(_isLeaving, true)) return;
  SelfDismiss();
  Learned();
}

}  // namespace ui
