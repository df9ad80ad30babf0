#pragma once

#include "engine/core/curve.h"
#include "engine/core/gradient.h"
#include "engine/render/renderer.h"

// What is drawn with the Glow look: flat pictures, ribbons, debug lines and procedural draws.

namespace render {

// Shows a part of a texture as a flat picture in the world. Its forward direction points away from viewers.
class SpriteRenderer : public Renderer {
 public:
  SpriteRenderer() { castShadows = false; }
  CLONEABLE(SpriteRenderer)

  std::shared_ptr<Texture> texture;
  core::Rect part{0, 0, 1, 1};
  core::Vector2 size = core::Vector2::One, pivot{0.5f, 0.5f};
  core::Color color = core::Color::White;

  core::Bounds WorldBounds() const override;
  void Draw(Recorder& recorder) const override;
};

// A ribbon along points, turned to the eye or lying on the ground.
class Ribbon : public Renderer {
 public:
  enum class Facing : uint8_t { Eye, Ground };
  Facing facing = Facing::Eye;
  float startWidth = 0.1f, endWidth = 0.1f;  // metres, at the first and the last point
  core::Curve widths;                        // factor for the widths, from 0 to 1 along the ribbon; empty: 1
  core::Gradient colors;                     // from 0 to 1 along the ribbon
  float fadeDistance = 0;                    // metres from the eye: nearer parts are narrower and fainter

 protected:
  Ribbon() { castShadows = false; }
  void DrawAlong(Recorder& recorder, std::span<const core::Vector3> points, bool closed) const;
  core::Bounds Around(std::span<const core::Vector3> points) const;
};

class LineRenderer : public Ribbon {
 public:
  LineRenderer() = default;
  CLONEABLE(LineRenderer)

  std::vector<core::Vector3> points;
  bool closed = false;
  bool inWorld = true;  // else the points move with the object

  core::Bounds WorldBounds() const override;
  void Draw(Recorder& recorder) const override;

 private:
  std::span<const core::Vector3> WorldPoints() const;
  mutable std::vector<core::Vector3> _moved;
};

// Draws the recent path of its object, from the oldest point to the newest.
class TrailRenderer : public Ribbon {
 public:
  TrailRenderer() = default;
  CLONEABLE(TrailRenderer)

  float time = 0.5f;  // seconds until a point fades
  float minDistance = 0.05f;
  bool emitting = true;
  bool isRounded = false;  // draws a smooth curve, for objects that turn within a few frames

  void Clear();
  const std::vector<core::Vector3>& Points() const { return _points; }
  // Sets the trail as if the object had just passed these points, evenly over `time`.
  void SetPoints(std::vector<core::Vector3> points);

  core::Bounds WorldBounds() const override { return Around(UpdatedPoints()); }
  void Draw(Recorder& recorder) const override;

 protected:
  void OnEnable() override;
  void LateUpdate() override;

 private:
  // Returns the points. The last one is moved first, as the object may have moved since the late updates.
  const std::vector<core::Vector3>& UpdatedPoints() const;
  mutable std::vector<core::Vector3> _points;  // the last one is where the object is now
  std::vector<double> _born;
};

// Lines for developers, over everything, in all cameras.
class DebugLines {
 public:
  static inline bool shown = true;
  static void Add(core::Vector3 from, core::Vector3 to, core::Color color = core::Color::White,
                  float seconds = 0);
  static void Add(const core::Bounds& box, core::Color color = core::Color::White, float seconds = 0);
  static void Draw(Recorder& recorder);
};

// Triangles without a mesh: the material's shader computes them from gl_VertexID and the material's values.
// All cameras draw them in this frame. Large data comes as textures made with PackVectors; the shader reads
// them with Fetch(sampler, index).
//
// While time.y is 1, shadows are drawn into _ShadowTex: the ground reads its red, particles its green. The
// shader then writes white, or red if its shadow should fall on the ground only.
struct ProceduralDraw {
  std::shared_ptr<const Material> material;
  Values block;
  core::Bounds bounds;
  uint32_t vertexCount = 0, instanceCount = 1;
  bool castShadows = false, receiveShadows = false;  // the shader reads _ShadowTex if _Shadowed is 1
  int layer = 0;
};
void DrawProcedural(ProceduralDraw draw);
std::span<const ProceduralDraw> ProceduralDraws();
std::shared_ptr<Texture> PackVectors(std::span<const core::Vector4> vectors);

// The Glow look's standard materials, shared by all renderers that have no material of their own.
const std::shared_ptr<Material>& BlendedGlow();
const std::shared_ptr<Material>& AdditiveGlow();  // adds light

}  // namespace render
