/*
 * Turns a number into display text by scaling it, optionally truncating it, and then letting Write
 * put the sign before it and the unit after it; the constants at the end are ready-made setups.
 */
#pragma once

#include "engine/core/format.h"

namespace ui {

// Formats a number for players: scaled, rounded or truncated, with its sign and unit.
struct AttributeDisplayer {
  std::string_view Format = "0", Unit = "", Sign = "";
  float Factor = 1;
  bool Truncates = false;
  char ThousandSeparator = ',';

  std::string GetDisplayFormatted(float value) const {
    const float shown = value * Factor;
    // Truncation follows scaling: with Factor 100, 0.257 becomes 25.7 and then 25, not 26.
    return Write(Truncates ? std::trunc(shown) : shown);
  }
  std::string GetDisplayFormattedForBigInt(int64_t value) const {
    // An unscaled integer stays an integer, since a float can't hold every whole number above
    // 16,777,216.
    return Factor == 1 ? Write(value) : Write(static_cast<float>(value) * Factor);
  }

 private:
  std::string Write(core::Token number) const {
    std::string text(Sign);
    text += core::FormatNumber(std::move(number), Format);
    // Replaces every comma in the number, so it runs before the unit is added.
    std::ranges::replace(text, ',', ThousandSeparator);
    return text += Unit;
  }
};

inline constexpr AttributeDisplayer SpeedDisplayFormatter, ResponseAndRecoverDisplayFormatter,
    DistanceDisplayFormatter{"0.00", "m"}, MillisecondsDisplayFormatter{"0", " ms", "", 1000},
    FloatDisplayFormatter{"0.0"}, IntegerDisplayFormatter{"0", "", "", 1, true},
    IntegerThousandSeparatorFormatter{"n0"},
    IntegerThousandSpaceSeparatorFormatter{"n0", "", "", 1, false, ' '},
    PercentageDisplayFormatter{"0", "%", "", 100, true}, PlusDisplayFormatter{"0", "", "+", 1, true};

}  // namespace ui
