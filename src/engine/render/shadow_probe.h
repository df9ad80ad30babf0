#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/matrix.h"
#include "engine/render/texture.h"

namespace render {

class Light;

// Shadows of what never moves, drawn once, for as long as the sun throws none in every picture. This object's unit cube
// is the space where they fall; they show on the ground that lies in it.
class ShadowProbe : public core::Behaviour {
 public:
  struct Transformation {
    core::Vector3 position;
    core::Quaternion rotation;
    core::Vector3 scale;  // halves
  };

  core::Ref<const Light> sun;
  uint32_t cullingMask = 0;  // bits of the layers that throw shadows
  int resolution = 512;      // of the map's longer side
  float bias = -0.08f, smoothness = 0.16f;

  void DisableShadowProbe() { _shadowMap = nullptr; }  // until it is needed again: the arena has turned, or the sun

  // The box that looks along the direction and holds the other one.
  static Transformation GetBestFitDirectionAlignedBox(const core::Matrix4x4& targetBox,
                                                      core::Vector3 direction);

 protected:
  void LateUpdate() override;

 private:
  void BakeShadowMap();

  std::shared_ptr<RenderTarget> _picture;
  std::shared_ptr<Texture> _shadowMap;  // how far from the sun the first thing lies
  core::Matrix4x4 _projection;
  float _depth = 1;
};

}  // namespace render
