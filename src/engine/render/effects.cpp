/*
 * Turns sprites, lines, trails and debug lines into quads for the recorder. Each drawing method
 * appends four corners per quad to the recorder's corners and then calls AddQuads. Lines and
 * trails share the ribbon code, which widens a path of world points into a strip; a trail collects
 * its path in LateUpdate and moves its tip once more before drawing. Procedural draws are only
 * kept in a list for the current frame. Several helpers return static buffers, which their next
 * call overwrites.
 */
#include "engine/render/effects.h"

#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/recorder.h"

namespace render {

using core::Bounds;
using core::Color;
using core::Vector3;

namespace {

std::shared_ptr<Material> MakeGlow(std::string name, float additive) {
  auto material = std::make_shared<Material>(Glow(), Queue::Transparent);
  material->name = std::move(name);
  material->SetFloat("_Additive", additive);
  return material;
}

struct DebugLine {
  Vector3 from, to;
  Color color;
  double until;
};
std::vector<DebugLine>& Lines() {
  static std::vector<DebugLine> lines;
  return lines;
}

// Smooths a path, so that it doesn't show the small jerks of an animated hand.
const std::vector<Vector3>& Steadied(const std::vector<Vector3>& way) {
  constexpr int passes = 3;
  static std::vector<Vector3> points;
  points = way;
  for (int pass = 0; pass < passes; ++pass) {
    // `before` keeps the neighbour's value from before this pass, as points[i - 1] is already
    // overwritten. A lone jerk of 0, 4, 0 shrinks to 2, 1 and then 0.5 over the three passes. The
    // first and last points never move, so the trail stays attached to its object.
    Vector3 before = points.empty() ? Vector3() : points[0];
    for (size_t i = 1; i + 1 < points.size(); ++i) {
      const Vector3 here = points[i];
      points[i] = (before + here * 2 + points[i + 1]) * 0.25f;
      before = here;
    }
  }
  return points;
}

// Adds points between the given ones, on a curve through all of them.
const std::vector<Vector3>& Rounded(const std::vector<Vector3>& points) {
  constexpr int steps = 5;
  static std::vector<Vector3> curve;
  curve.clear();
  for (size_t i = 0; i + 1 < points.size(); ++i) {
    const Vector3 b = points[i], c = points[i + 1];
    // At the ends, the missing neighbour is replaced by the end point itself. The slope at each
    // point is half the way between its neighbours and is the same for both spans that meet there,
    // so the curve has no kinks.
    const Vector3 a = i > 0 ? points[i - 1] : b, d = i + 2 < points.size() ? points[i + 2] : c;
    const Vector3 out = (c - a) * 0.5f, in = (d - b) * 0.5f;
    for (int step = 0; step < steps; ++step) {
      const float t = float(step) / steps, t2 = t * t, t3 = t2 * t;
      curve.push_back(b * (2 * t3 - 3 * t2 + 1) + out * (t3 - 2 * t2 + t) + c * (3 * t2 - 2 * t3) +
                      in * (t3 - t2));
    }
  }
  // Each span stops at t = 0.8 and leaves its end to the next one, so the last point has to be
  // added here. Four points become 16.
  if (!points.empty()) curve.push_back(points.back());
  return curve;
}

std::vector<ProceduralDraw>& Procedural() {  // of this frame
  static std::vector<ProceduralDraw> draws;
  static int64_t frame = 0;
  // The first access in a new frame empties the list, whether it adds a draw or reads them.
  if (std::exchange(frame, core::Time::FrameCount()) != core::Time::FrameCount()) draws.clear();
  return draws;
}

}  // namespace

// One material for all users, made on first use: changing a property of it changes everything
// drawn with it.
const std::shared_ptr<Material>& BlendedGlow() {
  static const auto material = MakeGlow("Cover", 0);
  return material;
}
const std::shared_ptr<Material>& AdditiveGlow() {
  static const auto material = MakeGlow("Light", 1);
  return material;
}

Bounds SpriteRenderer::WorldBounds() const {
  const core::Vector2 low{-pivot.x * size.x, -pivot.y * size.y}, high = low + size;
  return Transformed(Bounds::MinMax({low.x, low.y, 0}, {high.x, high.y, 0}), GetTransform().LocalToWorld());
}

void SpriteRenderer::Draw(Recorder& recorder) const {
  auto& corners = recorder.Corners();
  for (const auto& [x, y] : {std::pair(0.f, 0.f), {0.f, 1.f}, {1.f, 0.f}, {1.f, 1.f}})
    corners.push_back({GetTransform().ToWorld({(x - pivot.x) * size.x, (y - pivot.y) * size.y, 0}),
                       {part.x + x * part.width, part.y + y * part.height},
                       color.Bytes()});
  recorder.AddQuads(*this, WorldBounds().center, BlendedGlow(), texture.get());
}

Bounds Ribbon::Around(std::span<const Vector3> points) const {
  if (points.empty()) return {};
  Bounds bounds{points[0], {}};
  for (const Vector3 point : points) bounds.Encapsulate(point);
  // The strip reaches half its width to each side, so adding the full width leaves room for a
  // `widths` curve of up to 2.
  bounds.extents += Vector3::One * std::max(startWidth, endWidth);
  return bounds;
}

void Ribbon::DrawAlong(Recorder& recorder, std::span<const Vector3> points, bool closed) const {
  // With no points, count - 1 wraps around, so the check below must come before any use of
  // `steps`.
  const size_t count = points.size(), steps = closed ? count : count - 1;
  if (count < 2) return;
  auto& corners = recorder.Corners();
  std::array<GlowVertex, 2> last;
  for (size_t i = 0; i <= steps; ++i) {
    const Vector3 point = points[i % count];
    // A closed path visits its first point twice. With four points, i = 0 and i = 4 both get
    // neighbours 3 and 1, so the strip's two ends meet without a gap. An open path uses the end
    // point itself in place of a missing neighbour.
    const Vector3 before = points[i > 0 ? i - 1 : closed ? count - 1 : 0];
    const Vector3 after = points[i < steps || closed ? (i + 1) % count : count - 1];
    const Vector3 toEye = recorder.Eye() - point;
    const Vector3 normal = facing == Facing::Ground ? Vector3::Up : toEye;
    const float t = float(i) / float(steps);
    // Near the eye, both width and alpha shrink: at 0.5 from the eye with a fadeDistance of 2,
    // each is a quarter.
    const float away = fadeDistance > 0 ? std::min(toEye.Magnitude() / fadeDistance, 1.f) : 1;
    const float wide =
        core::Lerp(startWidth, endWidth, t) / 2 * (widths.IsEmpty() ? 1 : widths.Evaluate(t)) * away;
    const Vector3 side = Cross(normal, after - before).Normalized() * wide;
    core::Color shade = colors.Evaluate(t);
    shade.a *= away;
    const auto color = shade.Bytes();
    const std::array<GlowVertex, 2> edge{{{point - side, {t, 0}, color}, {point + side, {t, 1}, color}}};
    if (i > 0) corners.insert(corners.end(), {last[0], last[1], edge[0], edge[1]});
    last = edge;
  }
  recorder.AddQuads(*this, points[count / 2], BlendedGlow());
}

// The result refers to `points` or to `_moved`, so it is valid only until the points change or the
// next call refills the buffer.
std::span<const Vector3> LineRenderer::WorldPoints() const {
  if (inWorld) return points;
  _moved.clear();
  for (const Vector3 point : points) _moved.push_back(GetTransform().ToWorld(point));
  return _moved;
}
Bounds LineRenderer::WorldBounds() const { return Around(WorldPoints()); }
void LineRenderer::Draw(Recorder& recorder) const { DrawAlong(recorder, WorldPoints(), closed); }

void TrailRenderer::Clear() {
  _points.clear();
  _born.clear();
}

void TrailRenderer::SetPoints(std::vector<Vector3> points) {
  _points = std::move(points);
  _born.resize(_points.size());
  // Spreads the birth times as if the points had been laid down evenly, so that they fade one
  // after another. With four points and a time of 2, their ages are 1.5, 1, 0.5 and 0.
  for (size_t i = 0; i < _born.size(); ++i)
    _born[i] = core::Time::Now() - time * (1 - double(i + 1) / double(_born.size()));
}

void TrailRenderer::OnEnable() {
  // Trails catch up after poses have been corrected, also in frames that nobody draws.
  static const core::Connection step = core::Frame::Add(core::Phase::AfterCamera, "trails", [] {
    for (const Renderer* one : Renderer::All())
      if (const auto* trail = dynamic_cast<const TrailRenderer*>(one)) trail->UpdatedPoints();
  });
  Ribbon::OnEnable();
  // Without this, a trail enabled again elsewhere would be joined to its old points.
  Clear();
}

void TrailRenderer::LateUpdate() {
  const double now = core::Time::Now();
  // Birth times ascend, so everything before the first living point has expired. `_born` and
  // `_points` must lose the same number to stay paired, and the count is taken first because
  // erasing invalidates `fresh`.
  const auto fresh = std::ranges::find_if(_born, [&](double born) { return born + time > now; });
  const auto faded = fresh - _born.begin();
  _born.erase(_born.begin(), fresh);
  _points.erase(_points.begin(), _points.begin() + faded);
  if (!emitting) return;

  // The newest point moves with the object until it is far enough from the one before.
  const Vector3 place = GetTransform().Position();
  const size_t count = _points.size();
  // Measured from the last fixed point, not from the moving tip, or slow movement would never add
  // a point. The tip's birth time is renewed as well, so it doesn't fade while it follows the
  // object.
  if (count >= 2 && Distance(_points[count - 2], place) < minDistance) {
    _points.back() = place;
    _born.back() = now;
  } else {
    _points.push_back(place);
    _born.push_back(now);
  }
}

void TrailRenderer::Draw(Recorder& recorder) const {
  DrawAlong(recorder, isRounded ? Rounded(Steadied(UpdatedPoints())) : UpdatedPoints(), false);
}

const std::vector<Vector3>& TrailRenderer::UpdatedPoints() const {
  // Moves only the tip, even though the method is const; adding points and renewing birth times is
  // left to LateUpdate.
  if (emitting && !_points.empty()) _points.back() = GetTransform().Position();
  return _points;
}

void DebugLines::Add(Vector3 from, Vector3 to, Color color, float seconds) {
  // Lines added while `shown` is off are dropped and don't appear later.
  if (shown) Lines().push_back({from, to, color, core::Time::Now() + seconds});
}

void DebugLines::Add(const Bounds& box, Color color, float seconds) {
  const auto corner = [&](int i) {
    return box.center + Scale(box.extents, {i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f});
  };
  for (int i = 0; i < 8; ++i)
    for (const int axis : {1, 2, 4})
      if (!(i & axis)) Add(corner(i), corner(i | axis), color, seconds);
}

void DebugLines::Draw(Recorder& recorder) {
  std::erase_if(Lines(), [](const DebugLine& line) { return line.until < core::Time::Now(); });
  if (!shown || Lines().empty()) return;
  static const auto material = [] {
    auto made = std::make_shared<Material>(Glow(), Queue::Overlay);
    made->SetInt("_ZTest", 8);
    return made;
  }();
  constexpr float Width = 0.0015f;  // of the picture's height
  auto& corners = recorder.Corners();
  for (const DebugLine& line : Lines()) {
    const Vector3 toEye = recorder.Eye() - line.from;
    const float width = Width * recorder.View().eye.w / 2;
    const Vector3 side = Cross(toEye, line.to - line.from).Normalized();
    // The width grows with each end's own distance from the eye, so that a line looks equally
    // thick near and far.
    const Vector3 a = side * (toEye.Magnitude() * width),
                  b = side * (Distance(recorder.Eye(), line.to) * width);
    const auto color = line.color.Bytes();
    corners.insert(corners.end(), {{line.from - a, {}, color},
                                   {line.from + a, {}, color},
                                   {line.to - b, {}, color},
                                   {line.to + b, {}, color}});
  }
  recorder.AddQuads(*material);
}

void DrawProcedural(ProceduralDraw draw) {
  if (!draw.material) throw core::Argument("a procedural draw needs a material");
  // The draw lasts for this frame only, so callers repeat it every frame. Adding one can
  // invalidate a span from ProceduralDraws.
  Procedural().push_back(std::move(draw));
}
std::span<const ProceduralDraw> ProceduralDraws() { return Procedural(); }

std::shared_ptr<Texture> PackVectors(std::span<const core::Vector4> vectors) {
  // Rounds up, so VectorsInRow + 1 vectors take two rows, and an empty span still gets one. Vector
  // i lies in column i % VectorsInRow of row i / VectorsInRow.
  const int rows = std::max(1, int((vectors.size() + VectorsInRow - 1) / VectorsInRow));
  auto texture = std::make_shared<Texture>(VectorsInRow, rows, Format::Rgba32f);
  // Any blending between neighbouring texels would mix unrelated vectors.
  texture->filter = Filter::Point;
  std::ranges::copy(std::as_bytes(vectors), texture->Bytes().begin());
  texture->Changed();
  return texture;
}

}  // namespace render
