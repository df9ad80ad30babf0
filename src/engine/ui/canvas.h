#pragma once

#include "engine/render/screen.h"
#include "engine/ui/rect_transform.h"

namespace ui {

class Painter;

// A sheet of widgets over the picture. All canvases share one world, with its origin in the middle of the
// screen and one unit for each layout unit: places can be handed from one to another.
class Canvas : public core::Behaviour, public render::Layer {
 public:
  CLONEABLE(Canvas)
  static Canvas& Create(std::string name, float depth = 0);

  float depth = 0;            // higher ones lie over lower ones, and over cameras with less
  bool countsPixels = false;  // its units are the picture's pixels, and its world is its own

  // Phones are 1125 units wide and as high as they are; wider screens are 2000 units high.
  static core::Vector2 LayoutSize(int pixelsWide, int pixelsHigh);
  static core::Vector2 ScreenSize();  // the picture's, in layout units

  // Where nothing covers the screen: no camera hole, no rounded corner, no bar of the system.
  static core::Rect SafeArea();                                               // in the canvases' world
  static void SetSafeArea(float left, float bottom, float right, float top);  // shares of the screen cut off
  static inline core::Event<> ScreenChanged;  // its size or its safe area, before the next layout

  // Front to back: those that show, also on equal depths.
  static std::span<Canvas* const> FrontToBack();

  RectTransform& GetRect() const;
  core::Vector2 FromWorld(core::Vector2 place) const;  // for canvases that count pixels

  // Draws this canvas alone into a file. Needs a graphics context, but no display.
  void SavePng(const std::filesystem::path& file, int width = 1125, int height = 2436);

  float LayerDepth() const override { return depth; }
  void DrawLayer(render::RenderTarget& picture) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  static void LayOut();
  void FitTo(const render::RenderTarget& picture);
};

}  // namespace ui
