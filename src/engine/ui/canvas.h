#pragma once

#include "engine/render/screen.h"
#include "engine/ui/rect_transform.h"

namespace ui {

class Painter;

// A sheet of widgets over the picture. All canvases share one world, which has its origin in the middle of
// the screen and is measured in layout units: positions can be passed from one canvas to another.
class Canvas : public core::Behaviour, public render::Layer {
 public:
  CLONEABLE(Canvas)
  static Canvas& Create(std::string name, float depth = 0);

  float depth = 0;            // a canvas lies over canvases and cameras with less depth
  bool countsPixels = false;  // true: measured in the picture's pixels, in a world of its own

  // Screens up to 9:16 are 1125 units wide, wider ones are 2000 units high. The other side follows.
  static core::Vector2 LayoutSize(int pixelsWide, int pixelsHigh);
  static core::Vector2 ScreenSize();  // in layout units

  // The part of the screen that nothing covers: no camera hole, no rounded corner, no system bar.
  static core::Rect SafeArea();                                               // in the canvases' world
  static void SetSafeArea(float left, float bottom, float right, float top);  // shares of the screen cut off
  static inline core::Event<> ScreenChanged;  // its size or its safe area; raised before the next layout

  // All enabled canvases, from front to back. Of those with equal depth, the latest is in front.
  static std::span<Canvas* const> FrontToBack();

  RectTransform& GetRect() const;
  core::Vector2 FromWorld(core::Vector2 place) const;  // same as `place`, unless countsPixels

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
