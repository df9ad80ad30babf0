#pragma once

#include "engine/core/color.h"

namespace platform {

// The view that a page's "vw" and "vh" are hundredths of, in pixels.
struct CssCanvas {
  int32_t Width = 0, Height = 0;
};

enum class CssUnit : uint8_t { None, Ems, Pixels, Ex, Inches, Centimeters, Milimeters, Points, Picas };

// One length as a style has it. Viewport units are none of its units: CssValueParser knows those.
class CssLength {
 public:
  explicit CssLength(std::string_view length);

  double Number() const { return _number; }  // of a percentage the fraction
  CssUnit Unit() const { return _unit; }
  bool IsPercentage() const { return _isPercentage; }
  bool HasError() const { return _hasError; }

  // Of lengths in em.
  CssLength ConvertEmToPoints(double emSize) const { return ConvertEm(emSize, "pt"); }
  CssLength ConvertEmToPixels(double pixelFactor) const { return ConvertEm(pixelFactor, "px"); }

  std::string ToString() const;  // nothing for what has an error

 private:
  CssLength ConvertEm(double factor, std::string_view unit) const;

  double _number = 0;
  CssUnit _unit = CssUnit::None;
  bool _isPercentage = false, _hasError = false;
};

// What the values of styles mean. Bad input is 0, or nothing.
class CssValueParser {
 public:
  explicit CssValueParser(CssCanvas canvas) : _canvas(canvas) {}

  struct LengthOptions {
    double hundredPercent = 0, emFactor = 0;
    std::string_view defaultUnit = {};
    bool fontAdjust = false;    // a px is three quarters of a point
    bool returnPoints = false;  // pt stay as they are
  };
  double ParseLength(std::string_view length, const LengthOptions& options) const;  // in pixels

  static double ParseNumber(std::string_view number, double hundredPercent);
  static double ParsePlainNumber(std::string_view length);  // without regard to its unit; 50% is 0.5
  static bool IsValidLength(std::string_view value);        // a loose test: any two letters are a unit

  // #rgb, #rrggbb, rgb(r, g, b) and rgba(r, g, b, a), all from 0 to 255. There are no names of colours.
  static std::optional<core::Color> TryGetColor(std::string_view text);

 private:
  const CssCanvas _canvas;
};

}  // namespace platform
