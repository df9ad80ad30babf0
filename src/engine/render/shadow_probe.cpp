/*
 * Draws the shadows of still things from a depth map that is baked once. LateUpdate bakes the map
 * if there is none, then draws a quad on the ground whose shader compares its own depth in the
 * sun's view with the map's. Baking fits a box around the object, looks through it with a
 * temporary camera, and keeps that camera's projection and the box's half depth. These two belong
 * to the map and must change together with it.
 */
#include "engine/render/shadow_probe.h"

#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/depth_texture.h"
#include "engine/render/effects.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"

namespace render {

using core::Matrix4x4;
using core::Vector3;

namespace {

// A piece of the ground, dark where something lies between it and the sun.
const Look& Shaded() {
  // Vertices 3, 4 and 5 reuse corners 2, 1 and 3, so six vertices give the triangles 0, 1, 2 and
  // 2, 1, 3. The shader turns projected places from -1..1 into 0..1 to look them up in the map.
  // The shadow starts where the ground lies more than -bias behind the map's depth and grows
  // smoothly from there.
  static const Look look("ShadowProbe", {}, {}, {"_shadowProbeMap"},
                         {{"_shadowProbeProjection", {}, 4},
                          {"_shadowProbeParameters", {}},
                          {"_Corners", {}, 4},
                          {"_Color", {}}},
                         R"(
VARYING vec3 seen;
#ifdef VERTEX
void main() {
  int corner = gl_VertexID < 3 ? gl_VertexID : gl_VertexID == 3 ? 2 : gl_VertexID == 4 ? 1 : 3;
  vec4 at = vec4(_Corners[corner].xyz, 1.0);
  mat4 projection = mat4(_shadowProbeProjection[0], _shadowProbeProjection[1], _shadowProbeProjection[2],
                         _shadowProbeProjection[3]);
  seen = (projection * at).xyz * 0.5 + 0.5;
  gl_Position = viewProjection * at;
}
#else
void main() {
  float bias = _shadowProbeParameters.x;
  float behind = seen.z - texture(_shadowProbeMap, seen.xy).r;
  float shadow = smoothstep(0.0, _shadowProbeParameters.y - bias, behind + bias) * _Color.w;
  result = vec4(_Color.rgb * shadow, shadow);
}
#endif
)");
  return look;
}

// Makes transparent things on some layers write their depth, too, so that they cast whole shadows.
class DepthWriteScope {
 public:
  explicit DepthWriteScope(uint32_t layers) {
    for (Renderer* renderer : Renderer::All())
      if (layers >> (renderer->GetObject().layer & 31) & 1) {
        // The former block is kept so that the destructor can put it back. The renderers must
        // therefore outlive this scope, and blocks set on them meanwhile are lost.
        _before.emplace_back(renderer, renderer->PropertyBlock());
        Values block = renderer->PropertyBlock();
        block.SetInt("_ZWrite", 1);
        renderer->SetPropertyBlock(block);
      }
  }
  DepthWriteScope(const DepthWriteScope&) = delete;
  ~DepthWriteScope() {
    for (const auto& [renderer, block] : _before) renderer->SetPropertyBlock(block);
  }

 private:
  std::vector<std::pair<Renderer*, Values>> _before;
};

}  // namespace

// Seen along the direction, a box has a six-sided outline, and its nearest and farthest corners
// lie within it. An edge that touches neither of these is part of the outline, and the result is
// aligned to such an edge. The list holds two edges for each of the box's three directions, so
// that some remain whichever corners drop out.
ShadowProbe::Transformation ShadowProbe::GetBestFitDirectionAlignedBox(const Matrix4x4& targetBox,
                                                                       Vector3 direction) {
  constexpr std::pair<int, int> edges[] = {{0, 1}, {1, 3}, {2, 0}, {3, 7}, {4, 5}, {5, 1}};
  const Vector3 towards = direction.Normalized(), center = targetBox.MultiplyPoint3x4({});
  std::array<Vector3, 8> corners;
  std::array<float, 8> distances;
  for (size_t i = 0; i < 8; ++i) {
    // The bits of i choose the sides in x, y and z: corner 5 is (0.5, -0.5, 0.5).
    const Vector3 unit{i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f};
    corners[i] = targetBox.MultiplyPoint3x4(unit) - center;
    distances[i] = Dot(corners[i], towards);
    // Takes away the part along the light, which leaves the corner flat on a plane through the
    // centre. Its distance was stored first, for the depth.
    corners[i] -= towards * distances[i];
  }
  const auto nearest = std::ranges::min_element(distances) - distances.begin();
  const auto farthest = std::ranges::max_element(distances) - distances.begin();
  Vector3 axis;
  float halfWidth = 0, halfHeight = 0;
  for (const auto& [from, to] : edges) {
    if (from == nearest || from == farthest || to == nearest || to == farthest) continue;
    const Vector3 edge = corners[size_t(to)] - corners[size_t(from)];
    if (edge.SqrMagnitude() < 1e-8f) continue;  // the edge points at the sun
    const Vector3 start = corners[size_t(from)];
    // The outline is symmetric around the centre, which is the origin here, so the distance from
    // there to the edge's line is half the width.
    halfWidth = (start - edge * (Dot(start, edge) / edge.SqrMagnitude())).Magnitude();
    axis = edge.Normalized();
    halfHeight = 0;
    for (const Vector3& corner : corners) halfHeight = std::max(halfHeight, Dot(corner, axis));
  }
  return {center,
          core::Quaternion::LookRotation(towards, axis),
          {halfWidth, halfHeight, std::abs(distances[size_t(farthest)])}};
}

void ShadowProbe::BakeShadowMap() {
  const Transformation box = GetBestFitDirectionAlignedBox(GetTransform().LocalToWorld(), -sun->Towards());
  // The longer side gets the full resolution: a box 4 wide and 2 high has ratio 0.5 and gives 512
  // by 256 pixels. A very thin box still gets one pixel.
  const float ratio = std::abs(box.scale.y / box.scale.x);
  const auto shorter = [this](float share) { return std::max(1, int(std::ceil(share * float(resolution)))); };
  const int width = ratio <= 1 ? resolution : shorter(1 / ratio);
  const int height = ratio <= 1 ? shorter(ratio) : resolution;
  _picture = std::make_shared<RenderTarget>(width, height);
  _shadowMap = std::make_shared<DepthTexture>(*_picture);

  core::SceneObject& eye = core::SceneObject::Create("ShadowProbeCamera");
  eye.GetTransform().SetRotation(box.rotation);
  // The eye stands on the box's near face, half the depth before its centre. With a half depth of
  // 5, planes at 0 and 10 then enclose just the box.
  eye.GetTransform().SetPosition(box.position - eye.GetTransform().Forward() * box.scale.z);
  auto& camera = eye.Add<Camera>();
  camera.SetEnabled(false);
  camera.orthographic = true;
  camera.orthographicSize = box.scale.y;
  camera.nearPlane = 0;
  camera.farPlane = 2 * box.scale.z;
  camera.cullingMask = cullingMask;
  camera.targetTexture = _picture;
  // Kept because the eye is destroyed below, while LateUpdate needs its view for as long as the
  // map is used.
  _projection = camera.Projection() * camera.WorldToCamera();
  _depth = box.scale.z;
  {
    // The block ends this scope right after rendering, so the renderers have their own values back
    // before anything else draws them.
    const DepthWriteScope covering(cullingMask);
    camera.Render();
  }
  eye.Destroy();
}

void ShadowProbe::LateUpdate() {
  if (!sun || sun->castsShadows) return;  // shadows are drawn in each frame instead
  if (!_shadowMap) BakeShadowMap();
  static const auto material = std::make_shared<const Material>(Shaded(), Queue::Transparent - 20);
  constexpr float aboveGround = 0.004f;
  const Matrix4x4 place = GetTransform().LocalToWorld();
  std::array<core::Vector4, 4> corners;
  core::Bounds bounds(place.MultiplyPoint3x4({}), {});
  for (size_t i = 0; i < 4; ++i) {
    // This order of corners, x first and then z, is the one that the shader's two triangles rely
    // on.
    Vector3 corner = place.MultiplyPoint3x4({i & 1 ? 0.5f : -0.5f, 0, i & 2 ? 0.5f : -0.5f});
    // The object's height is dropped: the quad lies just above a ground at height 0, not in the
    // same plane.
    corner.y = aboveGround;
    corners[i] = {corner.x, corner.y, corner.z, 1};
    bounds.Encapsulate(corner);
  }
  Values block;
  block.SetTexture("_shadowProbeMap", _shadowMap);
  block.SetMatrix("_shadowProbeProjection", _projection);
  // Scaled to the box's depth. With the default values and a _depth of 8, they are -0.01 and 0.01:
  // the shadow begins at a depth difference of 0.01 and is full at 0.03.
  block.SetVector("_shadowProbeParameters", {bias / _depth, (bias + smoothness) / _depth, 0, 0});
  block.SetVectors("_Corners", corners);
  block.SetColor("_Color", sun->shadowColor);
  block.SetInt("_ZWrite", 0);
  DrawProcedural({.material = material, .block = std::move(block), .bounds = bounds, .vertexCount = 6});
}

}  // namespace render
