#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"

namespace render {
class Mesh;
class MeshFilter;
class SkinnedMeshRenderer;
}  // namespace render

namespace devtools {

struct Hsv {
  float h = 0, s = 0, v = 0, a = 1;  // h in degrees; −1 for black
};

// Shifts the colours of all meshes of its object and below, to look for better ones. Leaves out parts that
// have an adjuster of their own.
class VertexColorAdjust : public core::Behaviour {
 public:
  float Hue = 0, Saturation = 1, Brightness = 1;  // degrees to add, and two factors

  void CollectFilters();
  void ResetFilters();  // restores the original colours

  static Hsv RGBtoHSV(core::Color color);
  static core::Color HSVtoRGB(Hsv color);

 protected:
  void OnEnable() override { CollectFilters(); }
  void Update() override;
  void OnDisable() override { ResetFilters(); }

 private:
  struct FilterPair {
    core::Ref<render::MeshFilter> Filter;
    std::shared_ptr<render::Mesh> OriginalMesh;
  };
  void Take(core::SceneObject& object);
  void GiveBack(const render::MeshFilter& filter);
  std::shared_ptr<render::Mesh> Apply(const render::Mesh& mesh) const;

  std::vector<FilterPair> _filterList;
  core::Ref<render::SkinnedMeshRenderer> _skinnedMeshRenderer;
  std::shared_ptr<render::Mesh> _originalSkinnedMesh;
  std::array<float, 3> _last{0, 1, 1};  // the values applied last
};

// The page on which a developer names the object and finds its colours.
class VertexColors {
 public:
  VertexColors();
  ~VertexColors() { Choose(""); }

 private:
  void Choose(const std::string& object);
  core::Ref<VertexColorAdjust> _adjust;
  core::Connection _page;
};

}  // namespace devtools
