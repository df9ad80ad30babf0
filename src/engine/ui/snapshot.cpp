/*
 * Renders one layer into an off-screen target of the given size, then reads the pixels back and
 * writes them out as a PNG.
 */
#include "engine/ui/snapshot.h"

#include "engine/core/error.h"
#include "engine/render/device.h"

namespace ui {

void SavePng(render::Layer& layer, const std::filesystem::path& file, int width, int height) {
  if (!render::Device::Current()) throw core::InvalidOperation("a picture needs a graphics context");
  render::RenderTarget picture(width, height, render::Format::Rgba8, false);
  layer.DrawLayer(picture);
  picture.Read();
  picture.SavePng(file);
}

}  // namespace ui
