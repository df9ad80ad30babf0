#pragma once

#include "engine/core/ref.h"
#include "engine/render/texture.h"

namespace render {

// The depths in a render target, as a texture for shaders: 0 at the near plane, 1 at the far one. It is
// updated when a draw reads it. DepthOf keeps one for each target.
class DepthTexture : public Texture {
 public:
  explicit DepthTexture(const RenderTarget& of)
      : Texture(of.Width(), of.Height(), Format::R8), _of(&const_cast<RenderTarget&>(of)) {}

  const RenderTarget* Of() const { return _of.Get(); }

 private:
  friend class Device;
  core::Ref<RenderTarget> _of;
};

const DepthTexture& DepthOf(const RenderTarget& target);

}  // namespace render
