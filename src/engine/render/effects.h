#pragma once

#include "engine/core/curve.h"
#include "engine/core/gradient.h"
#include "engine/render/renderer.h"

// What is drawn with the Glow look: flat pictures, ribbons, debug lines and procedural draws.

namespace render {

// A part of a texture as a flat thing in the world, seen from its back, as the screen's things are.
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
  core::Curve widths;                        // multiplies them, from 0 to 1 along the way; empty: not at all
  core::Gradient colors;                     // likewise
  float fadeDistance = 0;                    // from the eye: what is nearer narrows and fades away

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

// Draws the way that its object has gone lately, from the oldest point to the newest.
class TrailRenderer : public Ribbon {
 public:
  TrailRenderer() = default;
  CLONEABLE(TrailRenderer)

  float time = 0.5f;  // seconds until a point fades
  float minDistance = 0.05f;
  bool emitting = true;
  bool isRounded = false;  // for what turns within a few frames

  void Clear();
  const std::vector<core::Vector3>& Points() const { return _points; }
  void SetPoints(std::vector<core::Vector3> points);  // as if it had just passed them, evenly over the time

  core::Bounds WorldBounds() const override { return Around(CaughtUp()); }
  void Draw(Recorder& recorder) const override;

 protected:
  void OnEnable() override;
  void LateUpdate() override;

 private:
  // The object may have moved since the late updates.
  const std::vector<core::Vector3>& CaughtUp() const;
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

// Triangles that a look of your own makes from gl_VertexID and its material's values, drawn by all cameras in
// this frame. Large data comes as textures made with PackVectors; the shader reads them with Fetch(sampler,
// index). While time.y is 1 shadows are drawn: then the shader writes white, or red for one that must not fall on
// what reads the sheet's green.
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

// The usual materials of this look, shared by all who have none of their own.
const std::shared_ptr<Material>& CoveringGlow();
const std::shared_ptr<Material>& AddingGlow();  // light

}  // namespace render
