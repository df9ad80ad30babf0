#pragma once

#include "engine/render/material.h"

namespace render {

// Draws a picture into another one through a material, which reads it as "_MainTex".
void Blit(const std::shared_ptr<Texture>& from, RenderTarget& into, const Material& material);
void Copy(const std::shared_ptr<Texture>& from, RenderTarget& into);

// Temporary targets, which are used again after ReturnTarget. They have no depth buffer and a single sample.
std::shared_ptr<RenderTarget> BorrowTarget(int width, int height);
void ReturnTarget(std::shared_ptr<RenderTarget> target);

// Draws a blurred copy. `reach` is in pixels of the target.
void BlurInto(const std::shared_ptr<Texture>& from, const std::shared_ptr<RenderTarget>& into,
              float reach = 1);

// Like Blit, but as part of a recorded frame.
Draw& AddFilter(DrawList& list, const Look& look, const Texture& from, std::span<const Values* const> values);

}  // namespace render
