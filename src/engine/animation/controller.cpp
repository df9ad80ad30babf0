#include "engine/animation/controller.h"

namespace animation {

// A clip has its full weight at its own point, and none at other clips' points or beyond them. For points on
// a line, this is linear blending.
void Motion::Weights(core::Vector2 at, std::vector<float>& weights) const {
  weights.assign(entries.size(), 1);
  if (entries.size() < 2) return;
  float sum = 0;
  for (size_t i = 0; i < entries.size(); ++i) {
    for (size_t k = 0; k < entries.size(); ++k) {
      const core::Vector2 way = entries[k].at - entries[i].at;
      if (way.SqrMagnitude() < 1e-9f) continue;
      weights[i] = std::min(weights[i], 1 - Dot(at - entries[i].at, way) / way.SqrMagnitude());
    }
    sum += weights[i] = std::max(0.f, weights[i]);
  }
  for (float& weight : weights) weight /= sum;
}

}  // namespace animation
