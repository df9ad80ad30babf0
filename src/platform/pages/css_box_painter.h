#pragma once

#include "platform/pages/css_layout.h"

namespace platform {

// Draws boxes that have been laid out.
class CssBoxPainter {
 public:
  explicit CssBoxPainter(PageGraphics& graphics) : _graphics(graphics) {}

  void Paint(const CssBox& box) const;

 private:
  void PaintBackground(const CssBox& box, const core::Rect& rect) const;
  void PaintBorders(const CssBox& box, const core::Rect& rect, bool isFirst, bool isLast) const;
  void PaintInlineBoxes(const CssLineBox& line) const;
  void PaintWord(const CssPlacedWord& word) const;
  void PaintDecoration(const CssBox& box, const core::Rect& rect) const;

  PageGraphics& _graphics;
};

}  // namespace platform
