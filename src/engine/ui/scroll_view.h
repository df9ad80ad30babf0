#pragma once

#include "engine/core/ease.h"
#include "engine/ui/pointers.h"

namespace ui {

// Shows a part of a larger content, which is its first child or set with SetContent. Its position is how far
// it has scrolled, to the right (mirrored: to the left) and down. Touches must hit a graphic in it: gaps need
// a TouchArea.
class ScrollView : public core::Behaviour, public DragHandler {
 public:
  CLONEABLE(ScrollView)
  static constexpr float WheelStep = 160;  // layout units a notch
  ScrollView() = default;
  ScrollView(const ScrollView& other)
      : core::Behaviour(other),
        horizontal(other.horizontal),
        vertical(other.vertical),
        elastic(other.elastic),
        springBackSeconds(other.springBackSeconds),
        glides(other.glides),
        slowing(other.slowing),
        wheelSensitivity(other.wheelSensitivity),
        _content(other._content) {}

  bool horizontal = false, vertical = true;
  bool elastic = true;             // may be pulled beyond its ends, and swings back
  float springBackSeconds = 0.1f;  // how long swinging back takes, roughly
  bool glides = true;              // keeps moving when it is released
  float slowing = 0.135f;          // the share of its speed that is left after a second
  float wheelSensitivity = 1;

  RectTransform& GetRect() const { return static_cast<RectTransform&>(GetTransform()); }
  RectTransform* Content() const;
  void SetContent(RectTransform& content);

  core::Vector2 Position() const;
  core::Vector2 End() const;  // the last position
  void SetPosition(core::Vector2 position);
  core::Vector2 Share() const;  // 0 at the start, 1 at the end

  core::Vector2 Velocity() const { return _velocity; }
  void SetVelocity(core::Vector2 velocity) { _velocity = velocity; }
  // `done` is called exactly once, even if a touch or another movement ends the scrolling early.
  void ScrollTo(core::Vector2 position, float seconds, core::Ease ease = core::Ease::OutQuart,
                std::function<void()> done = {});
  void Show(const RectTransform& widget);  // scrolls just far enough to show the widget
  void Stop();
  bool IsJumping() const { return _jump.seconds > 0; }

  core::Event<> Moved, ScrollStarted, ScrollStopped;

  bool AcceptsDrag(core::Vector2 way) const override;
  void OnTouched(const Pointer&) override { Stop(); }
  void OnDragBegin(const Pointer&) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer&) override { _isDragged = false; }
  bool OnWheel(core::Vector2 notches) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;
  void LateUpdate() override;
  void OnCloned(const core::Copies& copies) override { copies.Follow(_content); }
  virtual void PositionChanged() {}
  virtual void Settling() {}  // called in each frame without a drag or a jump, also while the content rests

 private:
  struct Jump {
    core::Vector2 from, to;
    float seconds = 0, elapsed = 0;
    core::Ease ease = core::Ease::Linear;
    std::function<void()> done;
  };
  float ForwardSign() const { return GetRect().IsMirrored() ? -1.f : 1.f; }  // which way positions grow
  void GoOnJumping(float delta);
  void Glide(float core::Vector2::*axis, core::Vector2 end, float delta, core::Vector2& position);
  void NoticeMovement();

  mutable core::Ref<RectTransform> _content;
  core::Vector2 _velocity, _known, _draggedSince;
  bool _isDragged = false, _isScrolling = false;
  Jump _jump;
};

}  // namespace ui
