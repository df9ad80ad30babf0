#pragma once

#include "platform/pages/css_box.h"

namespace platform {

// Reads mark-up into boxes that have no style yet.
struct HtmlParser {
  static std::unique_ptr<CssBox> ParseDocument(std::string_view source);
};

}  // namespace platform
