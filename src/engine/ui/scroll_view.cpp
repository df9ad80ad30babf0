#include "engine/ui/scroll_view.h"

#include "engine/core/approach.h"
#include "engine/core/time.h"

namespace ui {

using core::Vector2;

namespace {
constexpr float LeastSpeed = 5;
}

RectTransform* ScrollView::Content() const {
  if (!_content)
    for (core::Transform& child : GetTransform().Children())
      if (RectTransform* rect = RectTransform::Of(&child)) {
        const_cast<ScrollView*>(this)->SetContent(*rect);
        break;
      }
  return _content.Get();
}

// The content is anchored to the upper left corner, so that its offset is the scroll position.
void ScrollView::SetContent(RectTransform& content) {
  _content = &content;
  const Vector2 size = content.Size();
  content.SetPivot({0, 1});
  content.SetAnchors({0, horizontal && !vertical ? 0.f : 1.f}, {vertical && !horizontal ? 1.f : 0.f, 1});
  content.SetSizeDelta({vertical && !horizontal ? 0 : size.x, horizontal && !vertical ? 0 : size.y});
  content.SetOffset({});
}

Vector2 ScrollView::Position() const {
  const RectTransform* content = Content();
  return content ? Vector2{-content->Offset().x, content->Offset().y} : Vector2{};
}

Vector2 ScrollView::End() const {
  const RectTransform* content = Content();
  if (!content) return {};
  const Vector2 left = content->Size() - GetRect().Size();
  return {horizontal ? std::max(0.f, left.x) : 0, vertical ? std::max(0.f, left.y) : 0};
}

void ScrollView::SetPosition(Vector2 position) {
  RectTransform* content = Content();
  if (!content) return;
  content->SetOffset({-position.x, position.y});
  NoticeMovement();
}

Vector2 ScrollView::Share() const {
  const Vector2 end = End(), position = Position();
  return {end.x > 0 ? position.x / end.x : 0, end.y > 0 ? position.y / end.y : 0};
}

void ScrollView::NoticeMovement() {
  const Vector2 position = Position();
  if (position.x == _known.x && position.y == _known.y) return;
  _known = position;
  PositionChanged();
  Moved();
}

void ScrollView::ScrollTo(Vector2 position, float seconds, core::Ease ease, std::function<void()> done) {
  Stop();
  if (seconds <= 0) {
    SetPosition(position);
    if (done) done();
    return;
  }
  _jump = {Position(), position, seconds, 0, ease, std::move(done)};
}

void ScrollView::Show(const RectTransform& widget) {
  const core::Rect view = GetRect().WorldRect(), wanted = widget.WorldRect();
  const float scale = view.width > 0 ? GetRect().Size().x / view.width : 1;
  // Returns 0 if the widget lies within the view or covers it, else the way to the nearer edge.
  const auto wayTo = [](float from, float to, float viewFrom, float viewTo) {
    const float first = from - viewFrom, last = to - viewTo;
    if (first * last <= 0) return 0.f;
    return std::abs(first) < std::abs(last) ? first : last;
  };
  const Vector2 way{wayTo(wanted.x, wanted.XMax(), view.x, view.XMax()) * ForwardSign(),
                    -wayTo(wanted.y, wanted.YMax(), view.y, view.YMax())};
  if (way.x == 0 && way.y == 0) return;
  const Vector2 end = End(), to = Position() + way * scale;
  Stop();
  SetPosition({core::Clamp(to.x, 0, end.x), core::Clamp(to.y, 0, end.y)});
}

void ScrollView::Stop() {
  _velocity = _draggedSince = {};
  if (const auto done = std::exchange(_jump, {}).done) done();
}

bool ScrollView::AcceptsDrag(Vector2 way) const {
  return (vertical && std::abs(way.y) >= std::abs(way.x)) ||
         (horizontal && std::abs(way.x) >= std::abs(way.y));
}

void ScrollView::OnDragBegin(const Pointer&) {
  Stop();
  _isDragged = true;
}

void ScrollView::OnDrag(const Pointer& pointer) {
  if (!_isDragged) return;
  const core::Rect world = GetRect().WorldRect();
  const Vector2 size = GetRect().Size(), end = End();
  const float scale = world.width > 0 ? size.x / world.width : 1;
  Vector2 position = Position();
  // The further the content is pulled beyond an end, the less it follows the pointer.
  const auto follow = [&](float Vector2::*axis, float way) {
    const float beyond = std::max(-(position.*axis), position.*axis - end.*axis);
    if (beyond > 0 && (way > 0) == (position.*axis > 0))
      way *= 0.55f * std::max(0.f, 1 - beyond / std::max(1.f, size.*axis));
    position.*axis += way;
    if (!elastic) position.*axis = core::Clamp(position.*axis, 0, end.*axis);
  };
  if (horizontal) follow(&Vector2::x, -pointer.delta.x * ForwardSign() * scale);
  if (vertical) follow(&Vector2::y, pointer.delta.y * scale);
  _draggedSince += position - Position();
  SetPosition(position);
}

bool ScrollView::OnWheel(Vector2 notches) {
  // Most mice have one wheel, so it also scrolls views that are only horizontal. Sticks have both
  // directions.
  const float across = vertical || notches.x != 0 ? notches.x * ForwardSign() : -notches.y;
  const Vector2 way{across, -notches.y}, end = End();
  const Vector2 to = Position() + way * (WheelStep * wheelSensitivity);
  const Vector2 inside{core::Clamp(to.x, 0, end.x), core::Clamp(to.y, 0, end.y)};
  if (inside == Position()) return false;
  Stop();
  SetPosition(inside);
  return true;
}

void ScrollView::GoOnJumping(float delta) {
  _jump.elapsed += delta;
  const float progress = std::min(1.f, _jump.elapsed / _jump.seconds);
  SetPosition(LerpUnclamped(_jump.from, _jump.to, core::Evaluate(_jump.ease, progress)));
  if (progress >= 1) Stop();
}

void ScrollView::Glide(float Vector2::*axis, Vector2 end, float delta, Vector2& position) {
  float &at = position.*axis, &speed = _velocity.*axis;
  const float inside = core::Clamp(at, 0, end.*axis);
  if (at != inside) {
    at = elastic ? core::SmoothDamp(at, inside, speed, springBackSeconds, delta) : inside;
    if (std::abs(at - inside) < 0.5f && std::abs(speed) < LeastSpeed) {
      at = inside;
      speed = 0;
    }
  } else if (speed != 0) {
    speed = glides ? speed * core::Pow(slowing, delta) : 0;
    if (std::abs(speed) < LeastSpeed) speed = 0;
    at += speed * delta;
    const float last = core::Clamp(at, 0, end.*axis);
    if (!elastic && at != last) speed = 0;
    const float most = std::abs(speed) / 60;  // or a late frame would throw the content far beyond its end
    at = core::Clamp(at, last - most, last + most);
  }
}

void ScrollView::Update() {
  const float delta = core::Time::UnscaledDelta();
  if (delta <= 0 || !Content()) return;
  const Vector2 dragged = std::exchange(_draggedSince, {});
  if (_isDragged || dragged != Vector2::Zero) {
    // The last 1/60 s before the finger is lifted doesn't count, so that a quick flick glides equally far
    // whether its movement comes in one frame or in several.
    const float counted = _isDragged ? delta : std::max(0.f, delta - 1 / 60.f);
    _velocity = core::Lerp(_velocity, dragged / delta, core::ShareOfWay(1 / 6.f, counted));
  }
  if (IsJumping()) {
    GoOnJumping(delta);
  } else if (!_isDragged) {
    Vector2 position = Position();
    const Vector2 before = position, end = End();
    if (horizontal) Glide(&Vector2::x, end, delta, position);
    if (vertical) Glide(&Vector2::y, end, delta, position);
    if (position.x != before.x || position.y != before.y) SetPosition(position);
    Settling();
  }
  const bool scrolls = _isDragged || IsJumping() || _velocity.SqrMagnitude() > 0;
  if (std::exchange(_isScrolling, scrolls) != scrolls) (scrolls ? ScrollStarted : ScrollStopped)();
}

// Other code may have moved the content.
void ScrollView::LateUpdate() { NoticeMovement(); }

void ScrollView::OnEnable() { Content(); }

void ScrollView::OnDisable() {
  _isDragged = false;
  Stop();
}

}  // namespace ui
