#pragma once

#include "engine/render/material.h"

namespace render {

// Draws a picture into another one through a material, which reads it as "_MainTex".
void Blit(const std::shared_ptr<Texture>& from, RenderTarget& into, const Material& material);
void Copy(const std::shared_ptr<Texture>& from, RenderTarget& into);

// Targets for a moment: one given back is handed out again. They have no depth and one sample.
std::shared_ptr<RenderTarget> TakeTemporary(int width, int height);
void GiveBack(std::shared_ptr<RenderTarget> target);

// A blurred copy; the reach is in pixels of the target.
void BlurInto(const std::shared_ptr<Texture>& from, const std::shared_ptr<RenderTarget>& into,
              float reach = 1);

// The same as part of a recorded frame.
Draw& AddFilter(DrawList& list, const Look& look, const Texture& from, std::span<const Values* const> values);

}  // namespace render
