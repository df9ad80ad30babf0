#pragma once

#include "platform/pages/css_data.h"

namespace platform {

// Reads style sheets. What it doesn't understand is skipped.
struct CssParser {
  // Adds a sheet's rules. `media` is "landscape", "portrait" or, for those of any @media block, "all".
  static void ParseStyleSheet(CssData& data, std::string_view styleSheet, std::string_view media);
  static CssBlock::PropertyMap ParseDeclarations(
      std::string_view text);                                  // of a rule, or an element's own style
  static std::string ParseFontFamily(std::string_view value);  // the first one it names
};

}  // namespace platform
