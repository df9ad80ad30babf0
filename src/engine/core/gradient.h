#pragma once

#include "engine/core/color.h"

namespace core {

// Colours along a line from 0 to 1, with separate keys for their transparency. Flat before the first key and
// after the last.
class Gradient {
 public:
  struct ColorKey {
    float time = 0;
    Color color;  // its alpha is ignored
  };
  struct AlphaKey {
    float time = 0, alpha = 1;
  };
  enum class Mode : uint8_t { Blend, Fixed };  // Fixed: each colour fills the stretch up to its key

  Gradient() = default;  // white
  Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas, Mode mode = Mode::Blend);
  static Gradient EvenlySpaced(std::span<const Color> colors);  // at equal distances

  Color Evaluate(float time) const;
  const std::vector<ColorKey>& Colors() const { return _colors; }

 private:
  std::vector<ColorKey> _colors;
  std::vector<AlphaKey> _alphas;
  Mode _mode = Mode::Blend;
};

}  // namespace core
