#include "ui/screens/tutorial/tutorial_overlay.h"

#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "ui/kit/animated_button.h"
#include "ui/screens/tutorial/coach_dialog.h"
#include "ui/screens/tutorial/tutorial_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;
using HandState = TutorialOverlayConfig::HandState;

constexpr float kInterpolationSpeed = 10, kHighlightMaximumOpacity = 0.75f;
constexpr float kTappingAbove = 250;  // a hand that taps comes from above

TutorialOverlayView& TutorialOverlayView::Create(const Services& services) {
  auto& view = Canvas::Create("TutorialOverlayView").GetObject().Add<TutorialOverlayView>();

  // The dark lies within two masks, each with a hole.
  core::Transform* inside = &view.GetTransform();
  for (Hole& hole : view._holes) {
    RectTransform& around = RectTransform::Create("Around", inside);
    around.Fill();
    hole.mask = &around.GetObject().Add<ShapeMask>();
    hole.mask->inverted = true;
    inside = &around;
  }
  view._highlightMask = &theme::CreatePanel(*inside, {}, {});
  view._highlightMask->GetRect().Fill();
  for (Hole& hole : view._holes) {
    hole.shape = &theme::CreatePanel(view, {}, {});
    hole.shape->takesTouches = false;
  }

  RectTransform& tap = RectTransform::Create("TapToContinue", inside);
  tap.Fill();
  tap.GetObject().Add<TouchArea>();
  view._tapToContinueButton = &tap.GetObject().Add<AnimatedButton>();
  view._tapToContinueButton->Clicked.Add<&TutorialOverlayView::OnTapToContinue>(&view);

  view._coachDialog = &CoachDialogView::Create(view.GetTransform(), *GetTutorialAssets(services));
  view._coachDialog->CloseClicked.Add<&TutorialOverlayView::OnClose>(&view);

  view._hand = &RectTransform::Create("Hand", &view.GetTransform());
  view._handImage = &theme::CreateIcon(*view._hand, "hand", 220);
  view._handImage->takesTouches = false;
  core::TweenLocalPosition(view._handImage->GetTransform(), {0, 36, 0}, 0.45f)
      .Eased(core::Ease::InOutSine)
      .Looped(-1, core::Tween::Loop::BackAndForth)
      .InRealTime();
  view.Hide();
  return view;
}

void TutorialOverlayView::AddAsSubview(View* parentView, RelativeViewPlacement placement, float) {
  constexpr float kOverItsParts = 3;
  CanvasView::AddAsSubview(parentView, placement, kOverItsParts);
}

void TutorialOverlayView::Display(const TutorialOverlayConfig& config) {
  _config = config;
  if (!_config.MessagePosition) _config.MessagePosition = config.Target;
  _isShown = true;
  _lastPlace.reset();
  _framesAtRest = 0;
  _isTalking = false;
  for (core::SceneObject* part : {&_hand->GetObject(), &_coachDialog->GetObject()}) part->SetActive(false);
  constexpr float kPointing = 35, kTapping = 190;  // the way that the finger is turned
  _hand->SetLocalRotation(core::Quaternion::Euler(
      {0, 0, config.HandRotation + (config.Hand == HandState::Tapping ? kTapping : kPointing)}));
  _highlightMask->SetFill(config.Shade);
  _tapToContinueButton->GetObject().SetActive(config.OnTap != nullptr);
}

void TutorialOverlayView::Hide() {
  Display({.IsHighlighted = false, .Hand = HandState::None});
  _isShown = false;
}

// Screens move in, lists scroll: a hand that chased its target would look lost.
bool TutorialOverlayView::HasSettled(const RectTransform& target) {
  constexpr int kFramesAtRest = 3;
  constexpr float kNothing = 0.5f;  // what moves less looks still; buttons may pulse
  if (_framesAtRest >= kFramesAtRest) return true;
  const Vector2 place = target.WorldRect().Center();
  const bool rests = _lastPlace && Distance(place, *_lastPlace) < kNothing;
  _framesAtRest = rests ? _framesAtRest + 1 : 0;
  _lastPlace = place;
  return _framesAtRest >= kFramesAtRest;
}

void TutorialOverlayView::LateUpdate() {
  const auto shown = [this](const core::Ref<RectTransform>& target) -> const RectTransform* {
    return _isShown && target && target->GetObject().IsActive() ? target.Get() : nullptr;
  };
  const RectTransform* const target = shown(_config.Target);
  const bool isReady = target && HasSettled(*target);
  const bool isHighlit = Follow(_holes[0], _config.IsHighlighted ? target : nullptr);
  const bool isSubHighlit = Follow(_holes[1], _config.IsHighlighted ? shown(_config.SubTarget) : nullptr);

  const float aim = isReady && isHighlit ? kHighlightMaximumOpacity : 0;
  _darkness = core::Lerp(aim, _darkness, std::pow(0.9f, core::Time::UnscaledDelta() * 60));
  _highlightMask->color.a = _darkness;
  _highlightMask->takesTouches = _config.BlocksBackground && (isHighlit || isSubHighlit);
  for (const Hole& hole : _holes) hole.shape->color.a = _darkness / kHighlightMaximumOpacity;

  _hand->GetObject().SetActive(isReady && _config.Hand != HandState::None);
  if (_hand->GetObject().IsActive()) MoveHand(*target);
  const RectTransform* const explained = shown(_config.MessagePosition);
  const bool talks = explained && !_config.Message.Text.empty() && (isReady || !_config.Target);
  if (talks && !_isTalking) _coachDialog->Show(_config.Message, _config.OnClose != nullptr);
  if (!talks && _isTalking) _coachDialog->Hide();
  _isTalking = talks;
  if (!talks) return;
  _coachDialog->Setup(*explained, _config.MessageOffset, _config.MessageAnchor,
                      /*isBelow=*/_config.Hand == HandState::Tapping);
}

void TutorialOverlayView::MoveHand(const RectTransform& target) {
  const Vector2 above{0, _config.Hand == HandState::Tapping ? kTappingAbove : 0};
  const Vector2 aim = target.WorldRect().Center() + _config.HandOffset + above;
  const core::Vector3 to{aim.x, aim.y, 0};
  const float share = std::min(1.f, kInterpolationSpeed * core::Time::UnscaledDelta());
  _hand->SetPosition(core::Lerp(_hand->Position(), to, share));
}

// Badges stand across the edges of what they belong to; its middle stays where it is.
static core::Rect AreaWithBadges(const RectTransform& target) {
  const core::Rect own = target.Rect();
  core::Rect area = own;
  for (const Image* image : target.GetObject().GetAllInChildren<Image>()) {
    const RectTransform& part = image->GetRect();
    const auto place = [&](Vector2 point) {
      const core::Vector3 there = target.ToLocal(part.ToWorld({point.x, point.y, 0}));
      return Vector2{there.x, there.y};
    };
    const core::Rect shape = core::Rect::MinMax(place(part.Rect().Min()), place(part.Rect().Max()));
    const bool isGlow = shape.width > own.width || shape.height > own.height / 2;
    if (isGlow || !own.Overlaps(shape)) continue;
    area = core::Rect::MinMax(core::Min(area.Min(), shape.Min()), core::Max(area.Max(), shape.Max()));
  }
  const Vector2 beyond = core::Max(own.Min() - area.Min(), area.Max() - own.Max());
  return core::Rect::MinMax(own.Min() - beyond, own.Max() + beyond);
}

// The hole has the target's shape, with a little room for its edge and its foot.
bool TutorialOverlayView::Follow(const Hole& hole, const RectTransform* target) {
  hole.shape->GetObject().SetActive(target != nullptr);
  hole.mask->shape = target ? hole.shape.Get() : nullptr;
  if (!target) return false;
  constexpr float kRoom = 10, kRing = 6;
  const Image* const image = target->GetObject().Get<Image>();
  const Surface look = image ? image->surface : Surface({}, 28);
  const core::Rect area = AreaWithBadges(*target);
  RectTransform& rect = hole.shape->GetRect();
  rect.SetSize(area.Size() + Vector2{2 * kRoom, 2 * kRoom + look.base});
  const Vector2 middle = area.Center() - Vector2{0, look.base / 2};
  rect.SetPosition(target->ToWorld({middle.x, middle.y, 0}));
  rect.SetRotation(target->Rotation());
  rect.SetLocalScale(target->WorldScale());
  hole.shape->surface = Surface(core::Color::Clear).Border(kRing);
  for (size_t i = 0; i < look.radii.size(); ++i)
    hole.shape->surface.radii[i] = std::min(look.radii[i], std::min(area.width, area.height) / 2) + kRoom;
  return true;
}

void TutorialOverlayView::OnTapToContinue() {
  if (const auto onTap = _config.OnTap) onTap();
}

void TutorialOverlayView::OnClose() {
  if (const auto onClose = _config.OnClose) onClose();
}

std::shared_ptr<TutorialOverlayViewController> CreateTutorialOverlayViewController(const Services& services) {
  return core::Make<TutorialOverlayViewController>(TutorialOverlayView::Create(services));
}

}  // namespace ui
