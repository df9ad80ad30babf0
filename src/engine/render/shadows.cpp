/*
 * Draws casters into a sheet as the sun flattens them onto the ground, then blurs the sheet
 * sideways into a second one and upwards back into the first. While casters are recorded, the
 * pixel rectangles they may touch are collected, and the blur is limited to these. The sheets,
 * rectangles and filter values are static, so a call reuses and overwrites those of the call
 * before.
 */
#include "engine/render/shadows.h"

#include "engine/render/filters.h"
#include "engine/render/frustum.h"

namespace render {
namespace {

constexpr float PixelsPerMetre = 28;
constexpr int MaxPixels = 1024;  // per side

// Slides a point along the sun's direction down to height 0, then maps the area to -1..1. With sun
// (1, 2, 0), a point at x 3 and height 4 lands at 3 - 4 * 1 / 2 = 1; in an area from 0 to 10 this
// becomes -0.8. The sun's y must not be 0.
core::Matrix4x4 OntoGround(core::Vector4 sun, const core::Rect& area) {
  core::Matrix4x4 m;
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

void RecordShadows(DrawList& list, Recorder& recorder, const Light& sun, const ViewBlock& view,
                   std::span<const Renderer* const> casters,
                   std::span<const ProceduralDraw* const> procedural) {
  static std::shared_ptr<RenderTarget> sheet, between;
  const core::Rect area = sun.shadowArea;
  // An area 20 wide gets 560 pixels. One 40 wide would need 1120 and is held at 1024, so its
  // shadows are coarser.
  const int width = std::clamp(int(area.width * PixelsPerMetre), 16, MaxPixels);
  const int height = std::clamp(int(area.height * PixelsPerMetre), 16, MaxPixels);
  if (!sheet || sheet->Width() != width || sheet->Height() != height) {
    sheet = std::make_shared<RenderTarget>(width, height, Format::Rgba8, false);
    between = std::make_shared<RenderTarget>(width, height, Format::Rgba8, false);
  }

  ViewBlock down = view;
  down.viewProjection = OntoGround(view.sun, area);
  const Frustum edges(down.viewProjection);
  // Room for the softened edge around a shadow: softness 0.5 at 28 pixels per metre gives 16 + 2 =
  // 18 pixels.
  const int margin = int(sun.shadowSoftness * 1.2f * float(width) / area.width) + 2;
  static std::vector<std::array<int, 4>> spots;  // pixels where a shadow may fall: only these are softened
  spots.clear();
  // Besides testing whether a shadow reaches the sheet, this notes its rectangle. Anything drawn
  // without it would miss the blur and vanish from the final sheet.
  const auto falls = [&](const core::Bounds& bounds) {
    if (!edges.Sees(bounds)) return false;
    const core::Bounds spot = Transformed(bounds, down.viewProjection);
    // The outermost pixels stay empty: all ground beyond the sheet shows them.
    const auto pixel = [&](float place, int size, int more) {
      return std::clamp(int((place / 2 + 0.5f) * float(size)) + more, 1, size - 1);
    };
    const int x = pixel(spot.Min().x, width, -margin), y = pixel(spot.Min().y, height, -margin);
    spots.push_back({x, y, pixel(spot.Max().x, width, margin) - x, pixel(spot.Max().y, height, margin) - y});
    return true;
  };

  const Clear empty{.color = {{0, 0, 0, 0}}, .depth = false};
  list.Into(*sheet, empty);
  recorder.Begin(down, Recorder::Pass::Shadow);
  for (const ProceduralDraw* draw : procedural)  // drawn first, so that the others' white covers them
    if (falls(draw->bounds)) recorder.Add(*draw);
  for (const Renderer* caster : casters)
    if (falls(caster->WorldBounds())) caster->Draw(recorder);
  recorder.End();

  static Values values;
  const Values* one = &values;
  const auto soften = [&](const RenderTarget& from, const RenderTarget& into, core::Vector4 offsets) {
    list.Into(into, empty);
    values.SetVector("_Offsets", offsets);
    for (const auto& spot : spots) AddFilter(list, Blur(), from, {&one, 1}).scissor = spot;
  };
  // Two passes in one direction each. The second clears the sheet that the first has read, and
  // fills it again from the softened copy.
  soften(*sheet, *between, {sun.shadowSoftness / 3 / area.width, 0, 0, 0});
  soften(*between, *sheet, {0, sun.shadowSoftness / 3 / area.height, 0, 0});
  Globals().SetTexture("_ShadowTex", sheet);
}

}  // namespace render
