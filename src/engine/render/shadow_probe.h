#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/matrix.h"
#include "engine/render/texture.h"

namespace render {

class Light;

// Shadows of things that never move. They are drawn once, and shown while the sun itself casts none. They
// fall on the ground inside this object's unit cube.
class ShadowProbe : public core::Behaviour {
 public:
  struct Transformation {
    core::Vector3 position;
    core::Quaternion rotation;
    core::Vector3 scale;  // half sizes
  };

  core::Ref<const Light> sun;
  uint32_t cullingMask = 0;  // bits of the layers that throw shadows
  int resolution = 512;      // of the map's longer side
  float bias = -0.08f, smoothness = 0.16f;

  // Discards the shadows. They are redrawn when needed, for example after the arena or the sun has turned.
  void DisableShadowProbe() { _shadowMap = nullptr; }

  // Returns a tight box around `targetBox` that faces along `direction`.
  static Transformation GetBestFitDirectionAlignedBox(const core::Matrix4x4& targetBox,
                                                      core::Vector3 direction);

 protected:
  void LateUpdate() override;

 private:
  void BakeShadowMap();

  std::shared_ptr<RenderTarget> _picture;
  std::shared_ptr<Texture> _shadowMap;  // depth of the first thing in the sun's light
  core::Matrix4x4 _projection;
  float _depth = 1;
};

}  // namespace render
