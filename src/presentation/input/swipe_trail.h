#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/gradient.h"
#include "engine/core/vector.h"
#include "engine/render/camera.h"

namespace render {
class Camera;
class LineRenderer;
class MeshRenderer;
}  // namespace render

namespace presentation {

// Layers that cameras can leave out: one for swipes, one for all other signs for players.
inline constexpr int kSwipeLayer = 29, kSignLayer = 27;

// The line under a swiping finger.
class ISwipeTrail {
 public:
  virtual ~ISwipeTrail() = default;
  virtual void Show() = 0;
  virtual void Hide() = 0;
  virtual void SetCamera(render::Camera& camera) = 0;
  virtual void SetSwipePosition(core::Vector2 position, core::Vector2 startPosition) = 0;  // pixels
  virtual void SetSwipePosition(core::Vector3 end, core::Vector3 start) = 0;               // in the world
  virtual void AnimateLateInput() = 0;  // the stroke came too late
  virtual core::SceneObject& Object() const = 0;
  virtual void SetGradient(const core::Gradient& gradient) = 0;
  virtual void Touch() = 0;
  virtual void Untouch() = 0;
};

// The colours of the line, by the swipe's speed from 0 to 1.
class ISwipeTrailColor {
 public:
  virtual ~ISwipeTrailColor() = default;
  virtual const core::Gradient& GetGradient(float colorRatio) = 0;
  virtual core::Color EvaluateColor(float colorRatio) = 0;
  virtual core::Color GetCurrentColor() const = 0;  // of the line's head
  virtual void Touch() = 0;
  virtual void Untouch() = 0;
  virtual core::SceneObject& Object() const = 0;
};

// Lies on the court: light around a coloured line with a white core, and a ring around its head, which grows
// while the finger stays down. Afterwards the line slides into its head.
class SwipeLineTrail : public core::Behaviour, public ISwipeTrail {
 public:
  void Show() override;
  void Hide() override;
  void SetCamera(render::Camera& camera) override { _camera = &camera; }
  void SetSwipePosition(core::Vector2 position, core::Vector2 startPosition) override;
  void SetSwipePosition(core::Vector3 end, core::Vector3 start) override;
  void AnimateLateInput() override;
  core::SceneObject& Object() const override { return GetObject(); }
  void SetGradient(const core::Gradient& gradient) override;
  void Touch() override;
  void Untouch() override;

 protected:
  void Awake() override;

 private:
  core::Vector3 OnCourt(core::Vector2 pixel) const;
  void ReturnToHead();
  void Place(core::Vector3 start, core::Vector3 end);
  void ShowWidth(float head, float all);  // as multiples of the usual ones

  core::Ref<render::Camera> _camera;
  std::array<core::Ref<render::LineRenderer>, 3> _lines;  // light, colour, core
  core::Ref<core::Transform> _head;
  core::Ref<render::MeshRenderer> _headColor;
  core::Vector3 _start, _end;
  double _startTouchTime = 0;
  float _headWidth = 1;  // how wide the head has grown
  bool _isTouching = false;
};

class SwipeTrailLineColor : public core::Behaviour, public ISwipeTrailColor {
 public:
  const core::Gradient& GetGradient(float colorRatio) override;
  core::Color EvaluateColor(float colorRatio) override {
    return GetGradient(colorRatio).Evaluate(colorRatio);
  }
  core::Color GetCurrentColor() const override { return _end; }
  void Touch() override;
  void Untouch() override {}
  core::SceneObject& Object() const override { return GetObject(); }

 private:
  core::Gradient _gradient;
  core::Color _end;
};

core::Color HalfSaturated(core::Color color);  // as bright as before

struct SwipeTrailWrapper {
  core::Ref<SwipeLineTrail> SwipeTrail;
  core::Ref<SwipeTrailLineColor> SwipeTrailColor;
};

}  // namespace presentation
