#include "ui/screens/tutorial/swiping_hand.h"

#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"

namespace ui {

// Positions of a hand from CreateBeside: `kShown` is relative to the page room's lower right corner, `kHidden`
// to the window's.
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
  RectTransform& place = RectTransform::Create("HowToSwipe", &theme::CreatePageRoom(screen));
  place.SetAnchors({1, 0}, {1, 0});
  place.SetSize({});
  place.SetLocalScale(core::Vector3::One * 0.6f);
  SwipingHand& swiping = Create(place);
  swiping._aside = &place;
  swiping.Update();
  return swiping;
}

core::Tween& SwipingHand::Slide(bool isShown) {
  core::Tween::KillAll(*this);
  return core::TweenTo(*this, _shown, isShown ? 1.f : 0.f, 1).Eased(core::Ease::OutCubic);
}

void SwipingHand::Update() {
  if (_aside) {
    const float besideRoom = (Canvas::ScreenSize().x - RectTransform::Of(_aside->Parent())->Size().x) / 2;
    _aside->SetOffset(Lerp(kHidden + core::Vector2{besideRoom, 0}, kShown, _shown));
  }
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
