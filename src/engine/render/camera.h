#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/matrix.h"
#include "engine/core/ray.h"
#include "engine/core/rect.h"
#include "engine/render/looks.h"
#include "engine/render/post_stage.h"
#include "engine/render/screen.h"

namespace render {

struct CameraSettings {
  enum class Clear : uint8_t { Color, Depth, Nothing };

  float fieldOfView = 60;  // vertical, degrees
  bool orthographic = false;
  float orthographicSize = 5;  // half of the height
  float nearPlane = 0.3f, farPlane = 200;
  float depth = 0;             // order among cameras and canvases
  uint32_t cullingMask = ~0u;  // bits of the objects' layers
  Clear clear = Clear::Color;
  core::Color backgroundColor = core::Color::Black;
  core::Rect viewport{0, 0, 1, 1};              // part of the target
  std::shared_ptr<RenderTarget> targetTexture;  // null: the screen
  PostStage post;
};

// Draws the scenes from its object's place, along its forward direction. Running cameras are drawn each
// frame, onto the screen or into their own target.
class Camera : public core::Behaviour, public CameraSettings, public Layer {
 public:
  Camera() = default;
  Camera(const Camera& other) : core::Behaviour(other), CameraSettings(other) {}
  CLONEABLE(Camera)

  // Raised before the camera looks for visible things, and after drawing. The static ones are for any camera.
  core::Event<Camera&> BeforeCulling, AfterRendering;
  static core::Event<Camera&>& AnyBeforeCulling();
  static core::Event<Camera&>& AnyAfterRendering();

  static Camera* Main();  // the first running one whose object is tagged "MainCamera"

  const RenderTarget& Target() const { return targetTexture ? *targetTexture : Screen::Picture(); }
  core::Vector2 PixelSize() const;
  float Aspect() const;
  core::Matrix4x4 WorldToCamera() const;  // the camera looks along its own −z there
  core::Matrix4x4 Projection() const;

  // Points on the screen are in pixels from the lower left, those in the viewport from 0 to 1. z is the
  // distance along the view, negative behind the camera.
  core::Vector3 WorldToViewport(core::Vector3 point) const;
  core::Vector3 WorldToScreen(core::Vector3 point) const;
  core::Vector3 ViewportToWorld(core::Vector3 point) const;
  core::Vector3 ScreenToWorld(core::Vector3 point) const;
  core::Ray ViewportToRay(core::Vector2 point) const;
  core::Ray ScreenToRay(core::Vector2 pixel) const;

  void Render();                      // now, into its target or onto the screen
  void Record(DrawList& list) const;  // what Render submits; needs no graphics context

  float LayerDepth() const override { return depth; }
  void DrawLayer(RenderTarget&) override { Render(); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  ViewBlock View() const;
};

}  // namespace render
