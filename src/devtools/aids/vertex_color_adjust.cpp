/*
 * Recolours meshes by showing altered copies in their place. Enabling collects the mesh filters of
 * the object and of those below it, Update rebuilds the copies when one of the three values has
 * changed, and disabling puts the originals back. Each copy is made from the original mesh, so
 * successive changes don't add up. The page at the end puts an adjuster on an object found by name
 * and edits its values.
 */
#include "devtools/aids/vertex_color_adjust.h"

#include "devtools/menu/option.h"
#include "engine/core/scene.h"
#include "engine/render/renderer.h"

namespace devtools {

using core::Color;

// Meshes

void VertexColorAdjust::CollectFilters() {
  // Must come before the list is cleared; otherwise the altered copies would be collected as
  // originals and altered again.
  ResetFilters();
  _filterList.clear();
  Take(GetObject());
  _skinnedMeshRenderer = GetObject().Get<render::SkinnedMeshRenderer>();
  if (_skinnedMeshRenderer) _originalSkinnedMesh = _skinnedMeshRenderer->sharedMesh;
  // The values that change nothing. If the fields already hold others, the next Update sees the
  // difference and applies them.
  _last = {0, 1, 1};
}

void VertexColorAdjust::Take(core::SceneObject& object) {
  if (auto* filter = object.Get<render::MeshFilter>(); filter && filter->SharedMesh()) {
    // Adjusters further up may already hold this filter. They give it back first, so that the mesh
    // stored below is the original and not their copy, and so that they don't replace it later.
    for (core::Transform* above = GetTransform().Parent(); above; above = above->Parent())
      if (auto* other = above->GetObject().Get<VertexColorAdjust>()) other->GiveBack(*filter);
    _filterList.push_back({filter, filter->SharedMesh()});
  }
  // The recursion stops at a child with its own adjuster, which leaves out everything below that
  // child too.
  for (core::Transform& child : object.GetTransform().Children())
    if (!child.GetObject().Get<VertexColorAdjust>()) Take(child.GetObject());
}

void VertexColorAdjust::GiveBack(const render::MeshFilter& filter) {
  std::erase_if(_filterList, [&](const FilterPair& pair) {
    if (pair.Filter.Get() != &filter) return false;
    pair.Filter->SetSharedMesh(pair.OriginalMesh);
    return true;
  });
}

void VertexColorAdjust::ResetFilters() {
  for (const auto& [filter, original] : _filterList)
    if (filter) filter->SetSharedMesh(original);
  if (_skinnedMeshRenderer) _skinnedMeshRenderer->sharedMesh = _originalSkinnedMesh;
}

void VertexColorAdjust::Update() {
  const std::array wanted{Hue, Saturation, Brightness};
  // Copying and recolouring all the meshes is costly, so nothing happens without a change.
  if (wanted == _last) return;
  _last = wanted;
  for (const auto& [filter, original] : _filterList)
    if (filter) filter->SetSharedMesh(Apply(*original));
  if (_skinnedMeshRenderer) _skinnedMeshRenderer->sharedMesh = Apply(*_originalSkinnedMesh);
}

std::shared_ptr<render::Mesh> VertexColorAdjust::Apply(const render::Mesh& mesh) const {
  auto adjusted = std::make_shared<render::Mesh>(mesh);
  for (auto* colors : {&adjusted->colors, &adjusted->shades, &adjusted->lines})
    for (Color& color : *colors) {
      Hsv hsv = RGBtoHSV(color);
      hsv.h += Hue;
      // Both are factors, so greys, whose s is 0, stay grey and black stays black.
      hsv.s *= Saturation;
      hsv.v *= Brightness;
      color = HSVtoRGB(hsv);
    }
  adjusted->Changed();
  return adjusted;
}

// Colours

Hsv VertexColorAdjust::RGBtoHSV(Color c) {
  const float most = std::max({c.r, c.g, c.b}), range = most - std::min({c.r, c.g, c.b});
  // Black has no hue, and range / most would divide by zero.
  if (most == 0) return {-1, 0, 0, c.a};
  if (range == 0) return {0, 0, most, c.a};
  // The strongest component picks the part of the circle and the other two the place in it. For
  // (1, 0.5, 0) the sector is 0.5, so h is 30. For (1, 0, 0.5) it is −0.5, which gives −30 and,
  // after adding 360, 330.
  const float sector = c.r == most   ? (c.g - c.b) / range
                       : c.g == most ? 2 + (c.b - c.r) / range
                                     : 4 + (c.r - c.g) / range;
  return {sector * 60 + (sector < 0 ? 360 : 0), range / most, most, c.a};
}

// Hues beyond the circle's ends belong to its last sector.
Color VertexColorAdjust::HSVtoRGB(Hsv c) {
  if (c.s == 0) return {c.v, c.v, c.v, c.a};
  // f is the place within the sector. For h 30, s 1 and v 1 the sector is 0 and f is 0.5, so p is
  // 0, t is 0.5 and the result is (1, 0.5, 0).
  const float sector = std::floor(c.h / 60), f = c.h / 60 - sector;
  const float p = c.v * (1 - c.s), q = c.v * (1 - c.s * f), t = c.v * (1 - c.s * (1 - f));
  if (sector == 0) return {c.v, t, p, c.a};
  if (sector == 1) return {q, c.v, p, c.a};
  if (sector == 2) return {p, c.v, t, c.a};
  if (sector == 3) return {p, q, c.v, c.a};
  if (sector == 4) return {t, p, c.v, c.a};
  return {c.v, p, q, c.a};
}

// The page

VertexColors::VertexColors() {
  // Builds the option for one field, given by its member pointer. While there is no adjuster it
  // reads as 0 and ignores input.
  const auto number = [this](std::string name, Range range, float VertexColorAdjust::*value) {
    return Number(
        std::move(name), {"Colours"}, range, [this, value] { return _adjust ? (*_adjust).*value : 0; },
        [this, value](double chosen) {
          if (_adjust) (*_adjust).*value = float(chosen);
        });
  };
  _page = Add({"Vertex colours",
               {Line(
                    "Object", {"Colours"}, [this] { return _adjust ? _adjust->GetObject().name : ""; },
                    [this](const std::string& object) { Choose(object); }),
                number("Hue", {-360, 360, 10}, &VertexColorAdjust::Hue),
                number("Saturation", {0, 3, 0.1}, &VertexColorAdjust::Saturation),
                number("Brightness", {0, 3, 0.1}, &VertexColorAdjust::Brightness)}});
}

void VertexColors::Choose(const std::string& object) {
  // The earlier adjuster goes first, so that the page has at most one. If no object is found,
  // nothing is added.
  if (_adjust) _adjust->GetObject().Remove(*_adjust);
  if (core::SceneObject* chosen = core::Scene::FindObject(object))
    _adjust = &chosen->Add<VertexColorAdjust>();
}

}  // namespace devtools
