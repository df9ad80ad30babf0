/*
 * Runs once, at the start, and replays each animator's current state from a random point;
 * animators added later aren't changed.
 */
#include "ui/screens/mainhub/scene/animator_randomizer.h"

#include "engine/animation/animator.h"
#include "engine/core/shared_random.h"

namespace ui {

void AnimatorRandomizer::Start() {
  for (const auto& animator : animators) {
    if (!animator) continue;
    animator->speed = core::SharedRandom::Range(minSpeed, maxSpeed);
    animator->Play(animator->Current(layer).state, layer, core::SharedRandom::Value());
  }
}

}  // namespace ui
