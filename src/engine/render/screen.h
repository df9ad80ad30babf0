#pragma once

#include "engine/core/event.h"
#include "engine/render/texture.h"

namespace render {

// What is drawn onto the screen, one over the other: cameras and canvases.
class Layer {
 public:
  virtual float LayerDepth()
      const = 0;  // lower ones first, equal ones in the order in which they were attached
  virtual void DrawLayer(RenderTarget& picture) = 0;

 protected:
  ~Layer() = default;
};

// The picture that layers are drawn into. It has a size of its own, the "screen resolution", and is stretched
// over the window: so there is one kind of target, and drawing can be coarser than the display.
class Screen {
 public:
  static void SetResolution(int width, int height, int samples = 1);
  static RenderTarget& Picture();
  static int Width() { return Picture().Width(); }
  static int Height() { return Picture().Height(); }

  static void Attach(Layer& layer);
  static void Detach(Layer& layer);

  // Draws and presents in every frame, for as long as the Connection lives.
  [[nodiscard]] static core::Connection Start();

  static void Draw();     // all layers; without a graphics context, cameras only raise their events
  static void Present();  // shows the picture in the window
  // Draws all layers and saves the picture in a file. Needs a graphics context, but no window on a display.
  static void SavePng(const std::filesystem::path& file);
};

}  // namespace render
