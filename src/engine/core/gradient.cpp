/*
 * Turns a time into a colour by finding the neighbouring keys and mixing them. The constructor
 * sorts both key lists once, which the binary search in Around relies on. Evaluate then looks up
 * colour and alpha independently, so the two lists may differ in length and times.
 */
#include "engine/core/gradient.h"

namespace core {
namespace {

// Returns the keys before and after a time, and how far the time lies between them, from 0 to 1.
template <class Key>
std::tuple<const Key&, const Key&, float> Around(const std::vector<Key>& keys, float time,
                                                 Gradient::Mode mode) {
  const auto next = std::ranges::lower_bound(keys, time, {}, &Key::time);
  if (next == keys.end()) return {keys.back(), keys.back(), 0.f};
  if (next == keys.begin() || mode == Gradient::Mode::Fixed) return {*next, *next, 0.f};
  // Keys at 0.2 and 0.6 with time 0.3 give 0.25.
  return {next[-1], *next, InverseLerp(next[-1].time, next->time, time)};
}

}  // namespace

Gradient::Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas, Mode mode)
    : _colors(std::move(colors)), _alphas(std::move(alphas)), _mode(mode) {
  // Stable, so keys with equal times keep the order in which they were given.
  std::ranges::stable_sort(_colors, {}, &ColorKey::time);
  std::ranges::stable_sort(_alphas, {}, &AlphaKey::time);
}

Gradient Gradient::EvenlySpaced(std::span<const Color> colors) {
  std::vector<ColorKey> keys;
  std::vector<AlphaKey> alphas;
  for (size_t i = 0; i < colors.size(); ++i) {
    // Three colours get 0, 0.5 and 1; a single one gets 0, which avoids dividing by zero.
    const float time = colors.size() > 1 ? float(i) / float(colors.size() - 1) : 0;
    keys.push_back({time, colors[i]});
    alphas.push_back({time, colors[i].a});
  }
  return Gradient(std::move(keys), std::move(alphas));
}

Color Gradient::Evaluate(float time) const {
  Color color = Color::White;
  if (!_colors.empty()) {
    const auto [from, to, t] = Around(_colors, time, _mode);
    color = Lerp(from.color, to.color, t);
  }
  color.a = 1;
  if (!_alphas.empty()) {
    const auto [from, to, t] = Around(_alphas, time, _mode);
    color.a = Lerp(from.alpha, to.alpha, t);
  }
  return color;
}

}  // namespace core
