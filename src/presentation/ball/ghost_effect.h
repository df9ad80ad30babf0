#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/curve.h"
#include "engine/core/gradient.h"
#include "engine/core/routine.h"

namespace render {
class Material;
class Mesh;
class MeshRenderer;
class Renderer;
class SkinnedMeshRenderer;
}  // namespace render

namespace presentation {

struct GhostEffectData {
  float Delay = 0.05f;  // seconds between two after-images
  std::shared_ptr<render::Material> Material;
  // How long an after-image lasts, in seconds, by the share of the effect's time that is left.
  core::Curve Duration = core::Curve::Linear({{0, 0.1f}, {1, 0.35f}});
  core::Gradient Gradient;  // over an after-image's life

  static std::shared_ptr<const GhostEffectData> Of(core::Color color);
};

// Leaves fading copies of a mesh behind a moving thing.
class GhostEffectVisual : public core::Behaviour {
 public:
  void Setup(std::shared_ptr<const GhostEffectData> data, render::SkinnedMeshRenderer& renderer);
  void Setup(std::shared_ptr<const GhostEffectData> data, render::MeshRenderer& renderer,
             std::shared_ptr<render::Mesh> mesh);
  void Run(float seconds, bool runOnce = true);  // false: repeats until the object is gone

 protected:
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void CreateFrames(std::shared_ptr<render::Mesh> mesh);
  core::Routine Leave(float seconds, bool runOnce);
  render::MeshRenderer& PlaceNextFrame();
  core::Routine Fade(render::MeshRenderer& frame, float rate);

  std::shared_ptr<const GhostEffectData> _data;
  core::Ref<render::Renderer> _renderer;
  std::vector<core::Ref<render::MeshRenderer>> _frames;
  size_t _next = 0;
};

}  // namespace presentation
