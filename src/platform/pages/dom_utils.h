#pragma once

#include "platform/pages/css_layout.h"

namespace platform {

// Finds things on a page that has been laid out.
struct DomUtils {
  // Visits the boxes that show, parents before their content.
  template <class Visit>
  static void ForEachBox(const CssBox& box, const Visit& visit) {
    if (box.Display == "none") return;
    visit(box);
    for (const auto& child : box.Boxes()) ForEachBox(*child, visit);
  }

  static std::string GetLink(const CssBox& box);  // the address it links to; empty if the box is no link
  static bool IsFixed(const CssBox& box);         // also true inside a fixed box
  static std::vector<core::Rect> GetRectangles(const CssBox& box);  // an inline box has one for each line
  static std::vector<core::Rect> GetVisibleRectangles(const CssBox& box);  // without what is cut off
  static std::string GetPlainText(const CssBox& box);  // with the alternative texts of pictures

  // The functions below return null if they find nothing.

  // Returns the innermost box at a place. Fixed boxes inside `root` don't count.
  static const CssBox* GetCssBox(const CssBox& root, core::Vector2 location);
  // Returns the line at a place, or else the last line above it.
  static const CssLineBox* GetCssLineBox(const CssBox& root, core::Vector2 location);
  // Returns the word at a place. The space after a word belongs to the word.
  static CssPlacedWord* GetCssBoxWord(const CssLineBox& line, core::Vector2 location);
  static const CssBox* GetBoxById(const CssBox& root, std::string_view id);  // ignores letter case

  static std::vector<CssPlacedWord*> GetWords(const CssBox& root);  // in reading order
};

}  // namespace platform
