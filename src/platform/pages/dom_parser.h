#pragma once

#include "platform/pages/css_box.h"

namespace platform {

class CssData;

// Turns a page's mark-up into styled boxes. Skips what it doesn't understand. Thread-safe.
class DomParser {
 public:
  explicit DomParser(CssCanvas canvas) : _values(canvas) {}

  // `media` selects among the page's @media blocks: "landscape", "portrait", or "all" of them.
  std::unique_ptr<CssBox> GenerateCssTree(std::string_view html, std::string_view media) const;
  // Adds the page's own styles to `styles`. `linkedSheets` has one sheet for each stylesheet <link>, in
  // order; each is added where its link stands.
  std::unique_ptr<CssBox> GenerateCssTree(std::string_view html, CssData& styles, std::string_view media,
                                          std::span<const CssData> linkedSheets = {}) const;
  static bool IsStylesheetLink(const CssBox& box);

  // Call before a layout. Lifts blocks out of the inline boxes around them, and puts inline boxes beside a
  // block into a block of their own. Boxes that take no room in their parent stay where they are;
  // fixed ones become blocks.
  void CorrectNesting(CssBox& root) const;

 private:
  void CascadeApplyStyles(CssBox& box, const CssData& styles) const;
  static void CorrectTextBoxes(CssBox& box);
  void CorrectFixedBoxes(CssBox& box) const;
  void CompleteTables(CssBox& box) const;
  static bool CorrectLineBreaks(CssBox& box, bool isAtStart);
  static bool HoldsBlock(const CssBox& box);
  static void LiftBlocksOut(CssBox& box);
  std::unique_ptr<CssBox> CreateBlockFor(const CssBox& parent) const;
  void PutInlinesIntoBlocks(CssBox& box) const;

  const CssValueParser _values;
};

}  // namespace platform
