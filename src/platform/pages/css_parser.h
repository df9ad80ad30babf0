#pragma once

#include "platform/pages/css_data.h"

namespace platform {

// Reads style sheets. What it doesn't understand is skipped.
struct CssParser {
  // Adds a sheet's rules. `media` names the @media blocks that count: "landscape", "portrait" or "all".
  static void ParseStyleSheet(CssData& data, std::string_view styleSheet, std::string_view media);
  // Parses the declarations of a rule, or of an element's "style" attribute.
  static CssBlock::PropertyMap ParseDeclarations(std::string_view text);
  static std::string ParseFontFamily(std::string_view value);  // returns the first family of a list
};

}  // namespace platform
