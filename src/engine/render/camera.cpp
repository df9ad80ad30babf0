#include "engine/render/camera.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/filters.h"
#include "engine/render/light.h"
#include "engine/render/recorder.h"

namespace render {

using core::Matrix4x4;
using core::Vector2;
using core::Vector3;
using core::Vector4;

namespace {

double recordingSeconds = 0;

// What the camera sees: the space inside six planes.
class Frustum {
 public:
  explicit Frustum(const Matrix4x4& m) {
    for (int i = 0; i < 6; ++i) {
      const float sign = i % 2 ? -1.f : 1.f;
      const int row = i / 2;
      _planes[size_t(i)] = {m(3, 0) + sign * m(row, 0), m(3, 1) + sign * m(row, 1),
                            m(3, 2) + sign * m(row, 2), m(3, 3) + sign * m(row, 3)};
    }
  }
  bool Sees(const core::Bounds& bounds) const {
    return std::ranges::all_of(_planes, [&](const Vector4& p) {
      const float reach = std::abs(p.x) * bounds.extents.x + std::abs(p.y) * bounds.extents.y +
                          std::abs(p.z) * bounds.extents.z;
      return p.x * bounds.center.x + p.y * bounds.center.y + p.z * bounds.center.z + p.w >= -reach;
    });
  }

 private:
  std::array<Vector4, 6> _planes;
};

// The shadows on the ground: what stands in the light, drawn as the sun throws it down, with soft edges.
struct ShadowSheet {
  std::shared_ptr<RenderTarget> hard, soft;

  void Fit(const core::Rect& area) {
    constexpr float PixelsPerMetre = 28;
    constexpr int Most = 1024;
    const int width = std::clamp(int(area.width * PixelsPerMetre), 16, Most);
    const int height = std::clamp(int(area.height * PixelsPerMetre), 16, Most);
    if (soft && soft->Width() == width && soft->Height() == height) return;
    hard = std::make_shared<RenderTarget>(width, height, Format::Rgba8, false);
    soft = std::make_shared<RenderTarget>(width, height, Format::Rgba8, false);
  }
};

ShadowSheet& Sheet() {
  static ShadowSheet sheet;
  return sheet;
}

Matrix4x4 OntoGround(Vector3 sun, const core::Rect& area) {
  Matrix4x4 m;
  m.m = {2 / area.width,
         0,
         0,
         0,
         -2 * sun.x / sun.y / area.width,
         -2 * sun.z / sun.y / area.height,
         0,
         0,
         0,
         2 / area.height,
         0,
         0,
         -2 * area.x / area.width - 1,
         -2 * area.y / area.height - 1,
         0,
         1};
  return m;
}

}  // namespace

double RecordingSeconds() { return recordingSeconds; }

core::Event<Camera&>& Camera::AnyBeforeCulling() {
  static core::Event<Camera&> event;
  return event;
}
core::Event<Camera&>& Camera::AnyAfterRendering() {
  static core::Event<Camera&> event;
  return event;
}

Vector2 Camera::PixelSize() const {
  return {float(Target().Width()) * viewport.width, float(Target().Height()) * viewport.height};
}
float Camera::Aspect() const {
  const Vector2 size = PixelSize();
  return size.y > 0 ? size.x / size.y : 1;
}

Matrix4x4 Camera::WorldToCamera() const {
  const core::Transform& place = GetTransform();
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
  const float w = std::abs(clip.w) > 1e-6f ? clip.w : 1e-6f;
  return {clip.x / w / 2 + 0.5f, clip.y / w / 2 + 0.5f, -seen.z};
}
Vector3 Camera::ViewportToWorld(Vector3 p) const {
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
  return ViewportToWorld({(p.x / float(Target().Width()) - viewport.x) / viewport.width,
                          (p.y / float(Target().Height()) - viewport.y) / viewport.height, p.z});
}
core::Ray Camera::ViewportToRay(Vector2 point) const {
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
  view.eye = wide(place.Position(), orthographic ? 2 * orthographicSize
                                                 : 2 * std::tan(fieldOfView / 2 * core::kDegreesToRadians));
  view.right = wide(place.Right(), 0);
  view.up = wide(place.Up(), 0);
  view.forward = wide(place.Forward(), 0);
  view.sun = wide((sun ? sun->Towards() : Light::StandardDirection).Normalized(), 0);
  view.sun.y = std::max(view.sun.y, 0.05f);  // a sun at the horizon throws endless shadows
  const core::Rect area = sun ? sun->shadowArea : core::Rect{0, 0, 1, 1};
  view.shadowArea = {area.x, area.y, 1 / area.width, 1 / area.height};
  const bool shadows = sun && sun->castsShadows;
  const core::Color shadow = sun ? sun->shadowColor : core::Color::Black;
  view.shadowColor = {shadow.r, shadow.g, shadow.b, shadows ? shadow.a : 0};
  view.time = {float(core::Time::Now()), 0, PixelSize().y, 0};
  return view;
}

void Camera::Record(DrawList& list) const {
  static Recorder recorder;
  const ViewBlock view = View();
  const Frustum frustum(view.viewProjection);
  const auto shows = [&](const Renderer* renderer) {
    return cullingMask >> (renderer->GetObject().layer & 31) & 1;
  };

  const Light* sun = Light::Sun();
  const auto receives = [&](const Renderer* renderer) { return renderer->receiveShadows && shows(renderer); };
  if (sun && sun->castsShadows && std::ranges::any_of(Renderer::All(), receives)) {
    ShadowSheet& sheet = Sheet();
    sheet.Fit(sun->shadowArea);
    ViewBlock down = view;
    down.viewProjection = OntoGround({view.sun.x, view.sun.y, view.sun.z}, sun->shadowArea);
    const Frustum sheetEdge(down.viewProjection);
    list.Into(*sheet.hard, {.color = {{0, 0, 0, 0}}, .depth = false});
    recorder.Begin(list, down, Recorder::Pass::Shadow);
    for (const Renderer* renderer : Renderer::All())
      if (renderer->castShadows && shows(renderer) && sheetEdge.Sees(renderer->WorldBounds()))
        renderer->Draw(recorder);
    recorder.End();
    Values across, along;
    across.SetVector("_Offsets", {sun->shadowSoftness / 3 / sun->shadowArea.width, 0, 0, 0});
    along.SetVector("_Offsets", {0, sun->shadowSoftness / 3 / sun->shadowArea.height, 0, 0});
    const auto between = TakeTemporary(sheet.hard->Width(), sheet.hard->Height());
    const auto soften = [&](const RenderTarget& from, const RenderTarget& into, const Values& values) {
      // The outermost pixels stay empty: all ground beyond the sheet shows them.
      list.Into(into, {.color = {{0, 0, 0, 0}}, .depth = false});
      const Values* one = &values;
      AddFilter(list, Blur(), from, {&one, 1}).scissor = {{1, 1, into.Width() - 2, into.Height() - 2}};
    };
    soften(*sheet.hard, *between, across);
    soften(*between, *sheet.soft, along);
    GiveBack(between);
    Globals().SetTexture("_ShadowTex", sheet.soft);
  }

  const RenderTarget& target = Target();
  render::Clear clearing{.color = {}, .depth = clear != Clear::Nothing};
  if (const core::Color c = backgroundColor; clear == Clear::Color)
    clearing.color = {{c.r * c.a, c.g * c.a, c.b * c.a, c.a}};
  std::optional<std::array<int, 4>> area;
  if (!(viewport == core::Rect{0, 0, 1, 1}))
    area = {int(viewport.x * float(target.Width())), int(viewport.y * float(target.Height())),
            int(PixelSize().x), int(PixelSize().y)};
  list.Into(target, clearing, area);
  recorder.Begin(list, view, Recorder::Pass::Color);
  for (const Renderer* renderer : Renderer::All())
    if (shows(renderer) && frustum.Sees(renderer->WorldBounds())) renderer->Draw(recorder);
  recorder.End();
}

// Both effects work on a small blurred copy: light is added where it was brightest, and the copy covers the
// picture where that shall look out of focus.
void Camera::AddPost(DrawList& list) const {
  if (post.bloom <= 0 && post.tiltShift <= 0) return;
  const RenderTarget& target = Target();
  const int width = std::max(1, target.Width() / 4), height = std::max(1, target.Height() / 4);
  const auto across = TakeTemporary(width, height), small = TakeTemporary(width, height);
  const auto pass = [&](const Texture& from, const RenderTarget& into, const Values& values, bool clears) {
    list.Into(into, {.color = clears ? std::optional(std::array<float, 4>{}) : std::nullopt, .depth = false});
    const Values* one = &values;
    AddFilter(list, Blur(), from, {&one, 1});
  };
  const auto run = [&](float threshold, const Values& final) {
    Values first, second;
    first.SetVector("_Offsets", {1.f / float(width), 0, 0, 0});
    first.SetFloat("_Threshold", threshold);
    second.SetVector("_Offsets", {0, 1.f / float(height), 0, 0});
    pass(target, *across, first, true);
    pass(*across, *small, second, true);
    pass(*small, target, final, false);
  };
  if (post.tiltShift > 0) {
    Values cover;
    cover.SetVector("_Gain", {post.tiltShift, post.tiltShift, 0, 0});
    cover.SetVector("_Range",
                    {post.tiltShiftCenter, post.tiltShiftStart, std::max(post.tiltShiftRange, 0.001f), 0});
    run(0, cover);
  }
  if (post.bloom > 0) {
    Values glow;
    glow.SetVector("_Gain", {post.bloom / std::max(1 - post.bloomThreshold, 0.05f), 0, 0, 0});
    run(post.bloomThreshold, glow);
  }
  GiveBack(across);
  GiveBack(small);
}

void Camera::Render() {
  AnyBeforeCulling()(*this);
  BeforeCulling(*this);
  if (Device* device = Device::Current()) {
    static DrawList list;
    const auto start = std::chrono::steady_clock::now();
    list.Reset();
    Record(list);
    AddPost(list);
    recordingSeconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    device->Submit(list);
  }
  AnyAfterRendering()(*this);
  AfterRendering(*this);
}

}  // namespace render
