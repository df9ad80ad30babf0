/*
 * Turns a camera's settings and its object's place into matrices, points and rays, and draws what
 * it sees. Render raises the events before culling, lets Record fill a draw list, submits that if
 * there is a device, and raises the events after rendering. Record picks things by layer, then
 * records the shadows, the visible things and the post stage, in this order. Enabled cameras stand
 * in a list, which Main searches, and are attached to Screen.
 */
#include "engine/render/camera.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/frustum.h"
#include "engine/render/shadows.h"

namespace render {

using core::Matrix4x4;
using core::Vector2;
using core::Vector3;
using core::Vector4;

core::Event<Camera&>& Camera::AnyBeforeCulling() {
  static core::Event<Camera&> event;
  return event;
}
core::Event<Camera&>& Camera::AnyAfterRendering() {
  static core::Event<Camera&> event;
  return event;
}

namespace {
// Holds plain pointers in the order of enabling, which decides which camera Main finds first.
// OnDisable must take a camera out, or Main would read a dead one.
std::vector<Camera*>& RunningCameras() {
  static std::vector<Camera*> running;
  return running;
}
}  // namespace

void Camera::OnEnable() {
  RunningCameras().push_back(this);
  Screen::Attach(*this);
}
void Camera::OnDisable() {
  std::erase(RunningCameras(), this);
  Screen::Detach(*this);
}

Camera* Camera::Main() {
  const auto isMain = [](const Camera* camera) { return camera->GetObject().tag == "MainCamera"; };
  const auto found = std::ranges::find_if(RunningCameras(), isMain);
  return found == RunningCameras().end() ? nullptr : *found;
}

Vector2 Camera::PixelSize() const {
  return {float(Target().Width()) * viewport.width, float(Target().Height()) * viewport.height};
}
float Camera::Aspect() const {
  const Vector2 size = PixelSize();
  // A target without height gets an aspect of 1 instead of a division by zero.
  return size.y > 0 ? size.x / size.y : 1;
}

Matrix4x4 Camera::WorldToCamera() const {
  const core::Transform& place = GetTransform();
  // The object's scale is left out, so a scaled parent doesn't distort the picture. The flip of z
  // turns the forward direction into −z, which the projection expects.
  return Matrix4x4::Scale({1, 1, -1}) *
         Matrix4x4::TRS(place.Position(), place.Rotation(), Vector3::One).Inverse();
}
Matrix4x4 Camera::Projection() const {
  const float high = orthographicSize, wide = high * Aspect();
  return orthographic ? Matrix4x4::Orthographic(-wide, wide, -high, high, nearPlane, farPlane)
                      : Matrix4x4::Perspective(fieldOfView, Aspect(), nearPlane, farPlane);
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
  const Vector3 seen = WorldToCamera().MultiplyPoint3x4(point);
  const Vector4 clip = Projection() * Vector4{seen.x, seen.y, seen.z, 1};
  // Keeps the division finite for points in the plane of the eye, where w is 0.
  const float w = std::abs(clip.w) > 1e-6f ? clip.w : 1e-6f;
  return {clip.x / w / 2 + 0.5f, clip.y / w / 2 + 0.5f, -seen.z};
}
Vector3 Camera::ViewportToWorld(Vector3 p) const {
  // Half the height of the view at this depth: at 60 degrees and z = 10 it is tan(30°) * 10, about
  // 5.77. An orthographic view has the same height at every depth.
  const float high =
      orthographic ? orthographicSize : std::tan(fieldOfView / 2 * core::kDegreesToRadians) * p.z;
  const core::Transform& place = GetTransform();
  return place.Position() +
         place.Rotation() * Vector3{(p.x * 2 - 1) * high * Aspect(), (p.y * 2 - 1) * high, p.z};
}
Vector3 Camera::WorldToScreen(Vector3 point) const {
  const Vector3 p = WorldToViewport(point);
  return {(viewport.x + p.x * viewport.width) * float(Target().Width()),
          (viewport.y + p.y * viewport.height) * float(Target().Height()), p.z};
}
Vector3 Camera::ScreenToWorld(Vector3 p) const {
  // Undoes WorldToScreen: with a target 800 pixels wide and a viewport from 0.5 with width 0.5,
  // pixel 600 gives (0.75 - 0.5) / 0.5 = 0.5.
  return ViewportToWorld({(p.x / float(Target().Width()) - viewport.x) / viewport.width,
                          (p.y / float(Target().Height()) - viewport.y) / viewport.height, p.z});
}
core::Ray Camera::ViewportToRay(Vector2 point) const {
  // The ray starts on the near plane and goes through the same viewport point one unit deeper.
  // This suits both projections: orthographic rays come out parallel, those in perspective spread.
  const Vector3 from = ViewportToWorld({point.x, point.y, nearPlane});
  return {from, (ViewportToWorld({point.x, point.y, nearPlane + 1}) - from).Normalized()};
}
core::Ray Camera::ScreenToRay(Vector2 pixel) const {
  const Vector3 from = ScreenToWorld({pixel.x, pixel.y, nearPlane});
  return {from, (ScreenToWorld({pixel.x, pixel.y, nearPlane + 1}) - from).Normalized()};
}

ViewBlock Camera::View() const {
  const core::Transform& place = GetTransform();
  const auto wide = [](Vector3 v, float w) { return Vector4{v.x, v.y, v.z, w}; };
  const Light* sun = Light::Sun();
  ViewBlock view;
  view.viewProjection = Projection() * WorldToCamera();
  // `eye.w` is the height of the view, at distance 1 if in perspective: about 1.155 for 60
  // degrees, and 10 for an orthographic size of 5.
  view.eye = wide(place.Position(), orthographic ? 2 * orthographicSize
                                                 : 2 * std::tan(fieldOfView / 2 * core::kDegreesToRadians));
  view.right = wide(place.Right(), 0);
  view.up = wide(place.Up(), 0);
  view.forward = wide(place.Forward(), 0);
  view.sun = wide((sun ? sun->Towards() : Light::StandardDirection).Normalized(), 0);
  view.sun.y = std::max(view.sun.y, 0.05f);  // a sun at the horizon throws endless shadows
  const core::Rect area = sun ? sun->shadowArea : core::Rect{0, 0, 1, 1};
  // Stored as origin and inverse size: an area at 0.5 with width 0.5 gives 0.5 and 2.
  view.shadowArea = {area.x, area.y, 1 / area.width, 1 / area.height};
  const bool shadows = sun && sun->castsShadows;
  const core::Color shadow = sun ? sun->shadowColor : core::Color::Black;
  view.shadowColor = {shadow.r, shadow.g, shadow.b, shadows ? shadow.a : 0};
  view.time = {float(core::Time::Now()), 0, PixelSize().y, 0};
  return view;
}

void Camera::Record(DrawList& list) const {
  // The recorder and the lists below are static to reuse their memory, so Record must not run
  // inside itself or on two threads.
  static Recorder recorder;
  recorder.Start(list);
  ViewBlock view = View();
  // The mask keeps the shift below 32, as larger shifts of a 32-bit value are undefined.
  const auto shows = [&](int layer) { return (cullingMask >> (layer & 31) & 1) != 0; };

  static std::vector<const Renderer*> renderers, casters;
  static std::vector<const ProceduralDraw*> procedural, proceduralCasters;
  renderers.clear();
  casters.clear();
  procedural.clear();
  proceduralCasters.clear();
  bool hasGround = false;
  for (const Renderer* renderer : Renderer::All()) {
    if (!shows(renderer->GetObject().layer)) continue;
    renderers.push_back(renderer);
    // Casters are collected without a test against the frustum, because things outside the picture
    // can still throw shadows into it.
    if (renderer->castShadows) casters.push_back(renderer);
    hasGround |= renderer->receiveShadows;
  }
  for (const ProceduralDraw& draw : ProceduralDraws()) {
    if (!shows(draw.layer)) continue;
    procedural.push_back(&draw);
    if (draw.castShadows) proceduralCasters.push_back(&draw);
  }
  // Must come before the call of Into below, as a pass takes the draws that are recorded after its
  // start. Without a renderer that receives shadows, the work is saved.
  if (const Light* sun = Light::Sun(); sun && sun->castsShadows && hasGround)
    RecordShadows(list, recorder, *sun, view, casters, proceduralCasters);
  else
    view.shadowColor.w = 0;  // otherwise particles would read a shadow sheet that wasn't drawn

  const RenderTarget& target = Target();
  render::Clear clearing{.color = {}, .depth = clear != Clear::Nothing};
  // Premultiplied by alpha, to match the blending in Device: red 1 with alpha 0.5 is cleared to
  // 0.5.
  if (const core::Color c = backgroundColor; clear == Clear::Color)
    clearing.color = {{c.r * c.a, c.g * c.a, c.b * c.a, c.a}};
  std::optional<std::array<int, 4>> area;
  // Without an area, the pass covers the whole target and its clear needs no scissor.
  if (!(viewport == core::Rect{0, 0, 1, 1}))
    area = {int(viewport.x * float(target.Width())), int(viewport.y * float(target.Height())),
            int(PixelSize().x), int(PixelSize().y)};
  list.Into(target, clearing, area);
  recorder.Begin(view, Recorder::Pass::Color);
  const Frustum frustum(view.viewProjection);
  for (const Renderer* renderer : renderers)
    if (frustum.Sees(renderer->WorldBounds())) renderer->Draw(recorder);
  for (const ProceduralDraw* draw : procedural)
    if (frustum.Sees(draw->bounds)) recorder.Add(*draw);
  DebugLines::Draw(recorder);
  recorder.End();
  post.Record(list, *this);
}

void Camera::Render() {
  // Raised before Record gathers anything, so that handlers can still change what is drawn.
  AnyBeforeCulling()(*this);
  BeforeCulling(*this);
  // Without a graphics context nothing is recorded, but the events are still raised.
  if (Device* device = Device::Current()) {
    static DrawList list;
    list.Reset();
    Record(list);
    device->Submit(list);
  }
  AnyAfterRendering()(*this);
  AfterRendering(*this);
}

}  // namespace render
