#include "engine/core/ease.h"

#include "engine/core/numbers.h"

namespace core {

namespace {

using Shape = float (*)(float time, float overshoot);

float Power(float t, int power) {
  float result = t;
  while (--power > 0) result *= t;
  return result;
}

// How each family begins slowly; the other two directions follow from that by mirroring.
constexpr Shape kIn[] = {
    [](float t, float) { return 1 - std::cos(t * kPi / 2); },                            // Sine
    [](float t, float) { return Power(t, 2); },                                          // Quad
    [](float t, float) { return Power(t, 3); },                                          // Cubic
    [](float t, float) { return Power(t, 4); },                                          // Quart
    [](float t, float) { return Power(t, 5); },                                          // Quint
    [](float t, float) { return std::exp2(10 * (t - 1)); },                              // Expo
    [](float t, float) { return 1 - std::sqrt(1 - t * t); },                             // Circ
    [](float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); },  // Back
    [](float t, float) {                                                                 // Elastic
      constexpr float period = 0.3f;
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * kPi / period);
    },
    [](float t, float) {  // Bounce
      t = (1 - t) * 2.75f;
      if (t < 1) return 1 - t * t;
      if (t < 2) return 0.25f - Power(t - 1.5f, 2);
      if (t < 2.5f) return 0.0625f - Power(t - 2.25f, 2);
      return 0.015625f - Power(t - 2.625f, 2);
    },
};

}  // namespace

float Evaluate(Ease ease, float time, float overshoot) {
  if (!(time > 0)) return 0;
  if (time >= 1) return 1;
  if (ease == Ease::Linear) return time;
  const int index = static_cast<int>(ease) - 1;
  const Shape in = kIn[index / 3];
  switch (index % 3) {
    case 0: return in(time, overshoot);
    case 1: return 1 - in(1 - time, overshoot);
  }
  overshoot *= 1.525f;  // at half the duration, the same overshoot looks smaller
  return time < 0.5f ? in(time * 2, overshoot) / 2 : 1 - in(2 - time * 2, overshoot) / 2;
}

}  // namespace core
