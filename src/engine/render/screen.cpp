/*
 * Keeps the one picture and the list of attached layers, both in function statics made at first
 * use. In the Draw phase of a frame, the layers are drawn into the picture in order of depth, then
 * the picture is presented. SavePng goes through the same Draw, but saves the picture instead of
 * presenting it.
 */
#include "engine/render/screen.h"

#include "engine/core/error.h"
#include "engine/core/frame.h"
#include "engine/render/device.h"

namespace render {
namespace {

std::unique_ptr<RenderTarget>& CurrentPicture() {
  static std::unique_ptr<RenderTarget> picture;
  return picture;
}

std::vector<Layer*>& Layers() {
  static auto* layers = new std::vector<Layer*>;  // never freed: some layers detach when the program ends
  return *layers;
}

}  // namespace

void Screen::SetResolution(int width, int height, int samples) {
  // This destroys the former picture, so references that Picture() returned earlier must not be
  // used any more.
  CurrentPicture() = std::make_unique<RenderTarget>(width, height, Format::Rgba8, true, samples);
  CurrentPicture()->name = "the screen";
}

RenderTarget& Screen::Picture() {
  if (!CurrentPicture()) SetResolution(1125, 2436);
  return *CurrentPicture();
}

void Screen::Attach(Layer& layer) { Layers().push_back(&layer); }
void Screen::Detach(Layer& layer) { std::erase(Layers(), &layer); }

core::Connection Screen::Start() {
  return core::Frame::Add(core::Phase::Draw, "draw the screen", [] {
    Draw();
    Present();
  });
}

void Screen::Draw() {
  // Sorting and looping work on a copy, because drawing may change the list itself. A layer
  // attached meanwhile waits for the next Draw.
  static std::vector<Layer*> order;
  order = Layers();
  std::ranges::stable_sort(order, {}, &Layer::LayerDepth);
  for (Layer* layer : order)  // drawing a layer may detach later ones
    if (std::ranges::count(Layers(), layer)) layer->DrawLayer(Picture());
}

void Screen::Present() {
  if (Device* device = Device::Current()) device->Present(Picture());
}

void Screen::SavePng(const std::filesystem::path& file) {
  if (!Device::Current()) throw core::InvalidOperation("a picture needs a graphics context");
  Draw();
  Picture().Read();
  Picture().SavePng(file);
}

}  // namespace render
