#pragma once

#include "platform/pages/css_box.h"

namespace platform {

// Makes a page's mark-up into styled boxes. Mark-up and styles that nobody understands are skipped. On any thread.
class DomParser {
 public:
  explicit DomParser(CssCanvas canvas) : _values(canvas) {}

  // `media` is "landscape" or "portrait": what a style sheet has for the other one doesn't count.
  std::unique_ptr<CssBox> GenerateCssTree(std::string_view html, std::string_view media) const;

 private:
  const CssValueParser _values;
};

}  // namespace platform
