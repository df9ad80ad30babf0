#pragma once

#include "engine/core/color.h"

namespace platform {

// The size of a page's view in pixels. 1vh is a hundredth of its height.
struct CssCanvas {
  int32_t Width = 0, Height = 0;
  int32_t HundredVw = Width;
};

enum class CssUnit : uint8_t { None, Ems, Pixels, Ex, Inches, Centimeters, Milimeters, Points, Picas };

// One length in a style. Only CssValueParser understands "vw", "vh" and the meaning of percentages.
struct CssLength {
  explicit CssLength(std::string_view length);
  // Returns all lengths in a text that have a unit.
  static std::vector<std::string_view> FindAll(std::string_view text);

  double Number = 0;  // a fraction for percentages
  CssUnit Unit = CssUnit::None;
  bool IsPercentage = false, HasError = false;
};

// Reads the values of styles. Returns 0 or nullopt for bad input.
class CssValueParser {
 public:
  explicit CssValueParser(CssCanvas canvas) : _canvas(canvas) {}

  const CssCanvas& Canvas() const { return _canvas; }

  struct LengthOptions {
    double hundredPercent = 0, emFactor = 0;
    std::string_view defaultUnit = {};
    bool isFontSize = false;  // returns points for pt and px: 12 for "12pt", 9 for "12px"
  };
  double ParseLength(std::string_view length, const LengthOptions& options) const;  // in pixels

  static double ParseNumber(std::string_view number, double hundredPercent);
  static double ParsePlainNumber(std::string_view length);  // without its unit; 50% is 0.5
  static bool IsValidLength(std::string_view value);        // a loose test: any two letters are a unit

  // #rgb, #rrggbb, rgb(r, g, b) and rgba(r, g, b, a), each from 0 to 255, or a name in small letters.
  static std::optional<core::Color> TryGetColor(std::string_view text);

 private:
  const CssCanvas _canvas;
};

}  // namespace platform
