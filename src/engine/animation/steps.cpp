/*
 * Hooks the three lists into the frame's phases. Each object is updated inside its own
 * core::Guarded call, under the name of its step. The order of the array matters within a phase:
 * timelines come before animators, and new animators are posed before constraints correct them.
 */
#include "engine/animation/steps.h"

#include "engine/animation/animator.h"
#include "engine/animation/constraint.h"
#include "engine/animation/timeline.h"
#include "engine/core/frame.h"
#include "engine/core/guard.h"
#include "engine/core/time.h"

namespace animation {

Steps& Steps::Get() {
  // Never deleted, so objects that are destroyed at exit can still remove themselves.
  static auto& steps = *new Steps;
  const auto add = [](core::Phase phase, std::string name, auto& all, auto action) {
    return core::Frame::Add(phase, name, [=, &all] {
      all.ForEach([&](auto& one) { core::Guarded(name, [&] { action(one); }); });
    });
  };
  const auto poseNew = [] {
    // Advancing by 0 gives a pose without moving the time.
    steps.animators.ForEachNew(
        [](Animator& one) { core::Guarded("new animators", [&] { one.Advance(0); }); });
  };
  static const std::array frame{
      add(core::Phase::Animate, "timelines", steps.timelines, [](Timeline& one) { one.Advance(); }),
      add(core::Phase::Animate, "animators", steps.animators,
          [](Animator& one) {
            one.Advance(one.isInRealTime ? core::Time::UnscaledDelta() : core::Time::Delta());
          }),
      core::Frame::Add(core::Phase::Camera, "new animators", poseNew),
      add(core::Phase::Camera, "constraints", steps.constraints, [](Constraint& one) { one.Solve(); })};
  return steps;
}

}  // namespace animation
