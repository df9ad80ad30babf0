#pragma once

#include "platform/pages/page_graphics.h"

namespace ui {

class Painter;

// Draws web pages with the game's own fonts.
class PagePainter final : public platform::PageGraphics {
 public:
  // The page's upper left corner is at `origin`, in the painter's current coordinates. Without a painter,
  // only texts can be measured.
  explicit PagePainter(Painter* painter = nullptr, core::Vector2 origin = {})
      : _painter(painter), _origin(origin) {}

  float LineHeight(const platform::RFont& font) const override;
  std::shared_ptr<const platform::PageText> Measure(const std::string& text,
                                                    const platform::RFont& font) const override;
  bool IsVisible(const core::Rect& rect) const override;
  void PushClip(const core::Rect& rect) override;
  void PopClip() override;
  void DrawBox(const core::Rect& rect, const Fill& fill, const Corners& corners) override;
  void DrawFrame(const core::Rect& rect, float width, core::Color color, const Corners& corners) override;
  void DrawLine(core::Vector2 from, core::Vector2 to, float width, core::Color color, Dash dash) override;
  void DrawText(const platform::PageText& text, core::Vector2 place, core::Color color) override;
  void DrawPolygon(const std::array<core::Vector2, 4>& corners, core::Color color) override;
  void DrawPicture(const render::Texture& picture, const core::Rect& rect, const core::Rect& part) override;

 private:
  core::Rect Place(const core::Rect& rect) const;

  Painter* const _painter;
  const core::Vector2 _origin;
};

}  // namespace ui
