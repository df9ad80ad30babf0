#pragma once

#include "platform/pages/css_box.h"

namespace platform {

class CssData;

// Makes a page's mark-up into styled boxes. What nobody understands is skipped. On any thread.
class DomParser {
 public:
  explicit DomParser(CssCanvas canvas) : _values(canvas) {}

  // Of the page's @media blocks those for `media` count: "landscape", "portrait", or "all" of them.
  std::unique_ptr<CssBox> GenerateCssTree(std::string_view html, std::string_view media) const;
  // The page's own styles come on top of those that are there. The sheets that it links count from where their <link>
  // stands, one for each.
  std::unique_ptr<CssBox> GenerateCssTree(std::string_view html, CssData& styles, std::string_view media,
                                          std::span<const CssData> linkedSheets = {}) const;
  static bool IsStylesheetLink(const CssBox& box);

  // For pages that are laid out: lifts blocks out of the inline boxes around them, and puts what stands beside a block
  // into one of its own. What takes no room stays where it is, and what is fixed becomes a block.
  void CorrectNesting(CssBox& root) const;

 private:
  void CascadeApplyStyles(CssBox& box, const CssData& styles) const;
  static void CorrectTextBoxes(CssBox& box);
  void CorrectFixedBoxes(CssBox& box) const;
  static bool CorrectLineBreaks(CssBox& box, bool isAtStart);
  static bool HoldsBlock(const CssBox& box);
  static void LiftBlocksOut(CssBox& box);
  std::unique_ptr<CssBox> CreateBlockFor(const CssBox& parent) const;
  void PutInlinesIntoBlocks(CssBox& box) const;

  const CssValueParser _values;
};

}  // namespace platform
