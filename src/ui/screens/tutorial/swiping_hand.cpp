#include "ui/screens/tutorial/swiping_hand.h"

#include "engine/core/time.h"
#include "engine/core/tween.h"

namespace ui {

// Positions of a hand from CreateBeside, relative to the screen's lower right corner.
constexpr core::Vector2 kShown{-150, 420}, kHidden{300, 420};

SwipingHand& SwipingHand::Create(theme::Parent parent) {
  auto& swiping = RectTransform::Create("SwipingHand", &parent.transform).GetObject().Add<SwipingHand>();
  Image& trail = theme::CreatePanel(
      swiping, {}, Surface({theme::Tone::Gold.light, theme::Tone::Gold.light.WithAlpha(0)}, 40));
  trail.takesTouches = false;
  trail.color.a = 0.85f;
  swiping._trail = &trail.GetRect();
  swiping._trail->SetPivot({0.5f, 0});
  swiping._hand = &RectTransform::Create("Hand", &swiping.GetTransform());
  theme::CreateIcon(*swiping._hand, "hand", 300).takesTouches = false;
  swiping.Update();
  return swiping;
}

SwipingHand& SwipingHand::CreateBeside(core::Transform& screen) {
  RectTransform& place = RectTransform::Create("HowToSwipe", &screen);
  place.SetAnchors({1, 0}, {1, 0});
  place.SetOffset(kHidden);
  place.SetSize({});
  place.SetLocalScale(core::Vector3::One * 0.6f);
  return Create(place);
}

core::Tween& SwipingHand::Slide(bool isShown) {
  core::Tween::KillAll(*this);
  RectTransform& place = *RectTransform::Of(GetTransform().Parent());
  return core::TweenTo<core::Vector2>(
             *this, [&place] { return place.Offset(); }, [&place](core::Vector2 at) { place.SetOffset(at); },
             isShown ? kShown : kHidden, 1)
      .Eased(core::Ease::OutCubic);
}

void SwipingHand::Update() {
  constexpr float press = 0.35f, swipe = 0.55f;  // seconds
  _time += core::Time::UnscaledDelta();
  const float now = std::fmod(_time, Round);
  const float way = SwipeLength * core::SmoothStep(0, 1, (now - press) / swipe);
  const bool isPressed = now > press / 2;
  _hand->SetOffset({70, way - 90});
  _hand->SetLocalScale(core::Vector3::One * (isPressed ? 0.9f : 1.f));
  _trail->GetObject().SetActive(isPressed);
  _trail->SetSize({80, 80 + way});
  _trail->SetOffset({0, -40});
}

}  // namespace ui
