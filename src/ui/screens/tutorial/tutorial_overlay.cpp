#include "ui/screens/tutorial/tutorial_overlay.h"

#include "engine/core/approach.h"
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
constexpr Vector2 kFingertip{-28, 92};  // relative to the hand's middle, while it touches

TutorialOverlayView& TutorialOverlayView::Create(const Services& services) {
  auto& view = Canvas::Create("TutorialOverlayView").GetObject().Add<TutorialOverlayView>();

  // The darkness lies within two masks, each with a hole.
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
    hole.shape->GetObject().name = "Highlight";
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
  view._handImage->GetRect().SetOffset({0, -36});
  core::TweenLocalPosition(view._handImage->GetTransform(), {}, 0.45f)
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
  _highlightMask->SetFill(config.Shade);
}

void TutorialOverlayView::Hide() {
  Display({.IsHighlighted = false, .Hand = HandState::None});
  _isShown = false;
}

// True once the target has stopped moving. The hand waits for this, rather than chase a target whose screen
// slides in or whose list scrolls.
bool TutorialOverlayView::HasSettled(const RectTransform& target) {
  constexpr int kFramesAtRest = 3;
  constexpr float kNothing = 0.5f;  // smaller movements count as rest, as buttons may pulse
  if (_framesAtRest >= kFramesAtRest) return true;
  const core::Rect area = target.WorldRect();
  const Vector2 place = area.Center();
  const bool hasGrown = area.width > 0;  // the home screen grows out of nothing
  const bool rests = hasGrown && _lastPlace && Distance(place, *_lastPlace) < kNothing;
  _framesAtRest = rests ? _framesAtRest + 1 : 0;
  _lastPlace = place;
  return _framesAtRest >= kFramesAtRest;
}

bool TutorialOverlayView::CanSee(const RectTransform& target) const {
  return !IsCovered || !IsCovered(target);
}

void TutorialOverlayView::LateUpdate() {
  const auto shown = [this](const core::Ref<RectTransform>& target) -> const RectTransform* {
    return _isShown && target && target->GetObject().IsActive() && CanSee(*target) ? target.Get() : nullptr;
  };
  _tapToContinueButton->GetObject().SetActive(_config.OnTap && (!_config.Target || CanSee(*_config.Target)));
  const RectTransform* const target = shown(_config.Target);
  const bool isReady = target && HasSettled(*target);
  const RectTransform* const highlit = _config.IsHighlighted ? target : nullptr;
  const RectTransform* const subHighlit = _config.IsHighlighted ? shown(_config.SubTarget) : nullptr;
  // While the target's screen is still opening, the darkness around the last target fades. A hole in it would
  // light up whatever is below the new target.
  const bool isOpening = target && !isReady;
  Follow(_holes[0], isOpening ? nullptr : highlit);
  Follow(_holes[1], isOpening ? nullptr : subHighlit);

  const float aim = isReady && highlit ? kHighlightMaximumOpacity : 0;
  _darkness = core::Lerp(_darkness, aim, core::ShareOfWay(0.1f, core::Time::UnscaledDelta()));
  _highlightMask->color.a = _darkness;
  _highlightMask->takesTouches = _config.BlocksBackground && (highlit || subHighlit);
  for (const Hole& hole : _holes) hole.shape->color.a = _darkness / kHighlightMaximumOpacity;

  _hand->GetObject().SetActive(isReady && _config.Hand != HandState::None);
  std::optional<core::Rect> hand;
  if (_hand->GetObject().IsActive()) {
    const Touch touch = TouchOf(*target);
    MoveHand(touch);
    hand = touch.Area();
  }
  const RectTransform* const explained = shown(_config.MessagePosition);
  const bool talks = explained && !_config.Message.Text.empty() && (isReady || !_config.Target);
  if (talks && !_isTalking) _coachDialog->Show(_config.Message, _config.OnClose != nullptr);
  if (!talks && _isTalking) _coachDialog->Hide();
  _isTalking = talks;
  if (!talks) return;
  const Vector2 middle = explained->WorldRect().Center();
  _coachDialog->Setup(*explained, _config.MessageOffset, _config.MessageAnchor,
                      hand.value_or(core::Rect{middle.x, middle.y}));
}

core::Rect TutorialOverlayView::Touch::Area() const {
  constexpr Vector2 size{170, 200};  // of the hand, including its movement
  const Vector2 end = place + Scale(side, size);
  return core::Rect::MinMax(core::Min(place, end), core::Max(place, end));
}

static bool HasSignAt(const RectTransform& target, Vector2 place) {
  const Vector2 most = target.WorldRect().Size() * 0.66f;  // larger images are backgrounds
  return std::ranges::any_of(target.GetObject().GetAllInChildren<Image>(), [&](const Image* image) {
    const core::Rect sign = image->GetRect().WorldRect();
    return sign.width < most.x && sign.height < most.y && sign.Contains(place);
  });
}

// Returns where the finger touches the target: in a corner, so that everything on the target can be read, and
// far enough inside for a tap there to count.
TutorialOverlayView::Touch TutorialOverlayView::TouchOf(const RectTransform& target) {
  constexpr float inside = 24, large = 500;
  const core::Rect area = target.WorldRect();
  const Vector2 middle = area.Center();
  if (area.height > large) return {middle};
  const core::Rect screen = Canvas::SafeArea();
  const Vector2 reach = core::Max(area.Size() / 2 - Vector2{inside, inside}, {});
  const auto at = [&](Vector2 side) { return Touch{middle + Scale(side, reach), side}; };
  const auto fits = [&](const Touch& touch) {
    return screen.Encloses(touch.Area()) && !HasSignAt(target, touch.place);
  };

  // If there is no room at the lower right corner, the hand first moves left along the lower edge and
  // becomes more upright. Only then are the other corners tried.
  constexpr float steep = 22, wayToSteep = 60;
  Touch first = at({1, -1});
  const float slide = std::clamp(first.Area().XMax() - screen.XMax(), 0.f, reach.x);
  first.place.x -= slide;
  first.lean = core::Lerp(first.lean, steep, std::min(1.f, slide / wayToSteep));
  if (fits(first)) return first;
  for (const Vector2 side : {Vector2{-1, -1}, {1, 1}, {-1, 1}})
    if (const Touch touch = at(side); fits(touch)) return touch;
  return first;
}

void TutorialOverlayView::MoveHand(const Touch& touch) {
  const float mirror = -touch.side.x * touch.side.y, upright = touch.side.y < 0 ? 0 : 180;
  _hand->SetLocalScale({mirror, 1, 1});
  _hand->SetLocalRotation(core::Quaternion::Euler(0, 0, upright + mirror * touch.lean));
  const core::Vector3 fingertip = _hand->ToWorld({kFingertip.x, kFingertip.y, 0}) - _hand->Position();
  const core::Vector3 to = core::Vector3{touch.place.x, touch.place.y, 0} - fingertip;
  const float share = std::min(1.f, kInterpolationSpeed * core::Time::UnscaledDelta());
  _hand->SetPosition(core::Lerp(_hand->Position(), to, share));
}

float TutorialOverlayView::Pressure() const {
  constexpr float felt = 4;  // the highlight reacts this many units before the finger arrives
  const bool taps = _hand->GetObject().IsActive() && _config.Hand == HandState::Tapping;
  return taps ? std::max(0.f, 1 + _handImage->GetRect().Offset().y / felt) : 0;
}

// Returns the target's area, enlarged to include badges that overlap its edges. Opposite sides grow equally,
// so the centre stays the same.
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
    // Badges spring open, and are a little wider than the target for a moment.
    const bool isGlow = shape.width > own.width * 1.1f || shape.height > own.height / 2;
    if (isGlow || !own.Overlaps(shape)) continue;
    area = core::Rect::MinMax(core::Min(area.Min(), shape.Min()), core::Max(area.Max(), shape.Max()));
  }
  const Vector2 beyond = core::Max(own.Min() - area.Min(), area.Max() - own.Max());
  return core::Rect::MinMax(own.Min() - beyond, own.Max() + beyond);
}

// Fits the hole to the target's shape, with a little room around it. Without a target there is no hole.
void TutorialOverlayView::Follow(const Hole& hole, const RectTransform* target) {
  hole.shape->GetObject().SetActive(target != nullptr);
  hole.mask->shape = target ? hole.shape.Get() : nullptr;
  if (!target) return;
  constexpr float kRing = 6;
  const float room = 10 + (&hole == &_holes[0] ? 6 * Pressure() : 0);
  const Image* const image = target->GetObject().Get<Image>();
  const Surface look = image ? image->surface : Surface({}, 28);
  const core::Rect area = AreaWithBadges(*target);
  RectTransform& rect = hole.shape->GetRect();
  rect.SetSize(area.Size() + Vector2{2 * room, 2 * room + look.base});
  const Vector2 middle = area.Center() - Vector2{0, look.base / 2};
  rect.SetPosition(target->ToWorld({middle.x, middle.y, 0}));
  rect.SetRotation(target->Rotation());
  rect.SetLocalScale(target->WorldScale());
  hole.shape->surface = Surface(core::Color::Clear).Border(kRing);
  for (size_t i = 0; i < look.radii.size(); ++i)
    hole.shape->surface.radii[i] = std::min(look.radii[i], std::min(area.width, area.height) / 2) + room;
}

void TutorialOverlayView::OnTapToContinue() {
  if (const auto onTap = _config.OnTap) onTap();
}

void TutorialOverlayView::OnClose() {
  if (const auto onClose = _config.OnClose) onClose();
}

TutorialOverlayViewController::TutorialOverlayViewController(TutorialOverlayView& view)
    : ViewControllerImplementation(view) {
  view.IsCovered = [self = core::Ref<TutorialOverlayViewController>(this)](const RectTransform& target) {
    return self && self->IsCovered(target);
  };
}

// True if another screen lies over the target, or if the target's screen is closing or hidden, as during a match.
// An overlay that was presented is itself the top screen.
bool TutorialOverlayViewController::IsCovered(const RectTransform& target) const {
  ViewController* const below = Parent();
  if (!below || below->PresentedViewController().get() == this) return false;
  const ViewController& top = below->TopPresentedViewController();
  const ui::View* const view = top.View();
  if (!view) return false;
  if (top.IsClosingOrClosed()) return true;
  return &top == below ? !view->GetObject().IsActive() : !target.IsChildOf(view->GetTransform());
}

std::shared_ptr<TutorialOverlayViewController> CreateTutorialOverlayViewController(const Services& services) {
  return core::Make<TutorialOverlayViewController>(TutorialOverlayView::Create(services));
}

}  // namespace ui
