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

 private:
  void CascadeApplyStyles(CssBox& box, const CssData& styles) const;
  static void CorrectTextBoxes(CssBox& box);

  const CssValueParser _values;
};

}  // namespace platform
