#pragma once

#include "platform/pages/css_layout.h"

namespace platform {

// Finds things on a page that has been laid out.
struct DomUtils {
  // Those that show, parents before what is in them.
  template <class Visit>
  static void ForEachBox(const CssBox& box, const Visit& visit) {
    if (box.Display == "none") return;
    visit(box);
    for (const auto& child : box.Boxes()) ForEachBox(*child, visit);
  }

  static std::string GetLink(const CssBox& box);                    // where it leads; empty: it is no link
  static bool IsFixed(const CssBox& box);                           // or something around it
  static std::vector<core::Rect> GetRectangles(const CssBox& box);  // one on each of its lines
  static std::string GetPlainText(const CssBox& box);               // with what stands for pictures

  // Null: there is none.
  static const CssBox* GetCssBox(const CssBox& root,
                                 core::Vector2 location);  // the innermost that isn't fixed
  static const CssLineBox* GetCssLineBox(const CssBox& root,
                                         core::Vector2 location);  // or the last one above
  static CssPlacedWord* GetCssBoxWord(const CssLineBox& line, core::Vector2 location);  // or the gap after it
  static const CssBox* GetBoxById(const CssBox& root, std::string_view id);             // in any letter case

  static std::vector<CssPlacedWord*> GetWords(const CssBox& root);  // as they are read
};

}  // namespace platform
