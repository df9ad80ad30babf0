#pragma once

#include "platform/pages/css_layout.h"

namespace platform {

struct PageSelectionColors {
  std::optional<core::Color> Fore;  // nullopt: selected text keeps its colour
  core::Color Back = core::Color::FromBytes(51, 153, 255, 169);
};

// Draws boxes that have been laid out.
class CssBoxPainter {
 public:
  CssBoxPainter(const HtmlDocument& page, PageGraphics& graphics);

  // The fixed boxes come last, over all others.
  void PaintPage(const CssBox& root, std::span<const CssBox* const> fixed);

 private:
  struct Side;
  void Paint(const CssBox& box);
  void PaintBox(const CssBox& box);
  void PaintChildren(const CssBox& box);
  void PaintBackground(const CssBox& box, const core::Rect& rect, bool isFirst) const;
  void PaintBackgroundImage(const CssBox& box, const core::Rect& rect) const;
  void PaintBorders(const CssBox& box, const core::Rect& rect, bool isFirst, bool isLast) const;
  void PaintRoundedBorders(const core::Rect& rect, PageGraphics::Corners corners, const Side& top,
                           const Side& bottom, const Side& left, const Side& right) const;
  void PaintInlineBoxes(const CssLineBox& line, bool areAbsolute) const;
  void PaintWord(const CssPlacedWord& word) const;
  void PaintImage(const CssPlacedWord& word) const;
  void PaintVideo(const CssBox& box, const core::Rect& rect) const;
  void PaintDecoration(const CssBox& box, const core::Rect& rect, bool isFirst, bool isLast) const;
  core::Rect Moved(const core::Rect& rect) const { return rect.Moved(_scrollOffset); }

  const HtmlDocument& _page;
  PageGraphics& _graphics;
  const PageSelectionColors& _selection;
  core::Vector2 _scrollOffset;  // 0 for the page itself; its scroll offset for fixed boxes
};

}  // namespace platform
