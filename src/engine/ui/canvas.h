#pragma once

#include "engine/render/screen.h"
#include "engine/ui/rect_transform.h"

namespace ui {

class Painter;

// A sheet of widgets over the picture. All canvases share one world, with its origin in the middle of the
// screen and one unit for each layout unit: places can be handed from one to another.
class Canvas : public core::Behaviour, public render::Layer {
 public:
  static Canvas& Create(std::string name, float depth = 0);

  float depth = 0;  // higher ones lie over lower ones, and over cameras with less

  // Phones are 1125 units wide and as high as they are; wider screens are 2000 units high.
  static core::Vector2 LayoutSize(int pixelsWide, int pixelsHigh);

  RectTransform& GetRect() const;

  // Draws this canvas alone into a file. Needs a graphics context, but no display.
  void SavePng(const std::filesystem::path& file, int width = 1125, int height = 2436);

  float LayerDepth() const override { return depth; }
  void DrawLayer(render::RenderTarget& picture) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void FitTo(const render::RenderTarget& picture);
};

}  // namespace ui
