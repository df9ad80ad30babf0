#pragma once

#include "engine/core/numbers.h"

namespace core {

struct Color {
  float r = 0, g = 0, b = 0, a = 1;

  static const Color White, Black, Clear;

  // "#RGB", "#RGBA", "#RRGGBB" or "#RRGGBBAA", with or without the "#".
  static std::optional<Color> ParseHex(std::string_view text);
  static constexpr Color FromBytes(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) {
    return {r / 255.f, g / 255.f, b / 255.f, a / 255.f};
  }

  std::array<uint8_t, 4> Bytes() const;  // r, g, b, a
  std::string Hex() const;               // "RRGGBBAA"
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  bool operator==(const Color&) const = default;
};
inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0};

constexpr Color operator*(Color c, float k) { return {c.r * k, c.g * k, c.b * k, c.a * k}; }
constexpr Color operator*(Color c, Color d) { return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a}; }
constexpr Color Lerp(Color from, Color to, float t) {
  t = Clamp01(t);
  return {LerpUnclamped(from.r, to.r, t), LerpUnclamped(from.g, to.g, t), LerpUnclamped(from.b, to.b, t),
          LerpUnclamped(from.a, to.a, t)};
}

}  // namespace core
