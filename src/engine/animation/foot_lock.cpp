#include "engine/animation/foot_lock.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace animation {

using core::Vector3;

void FootLock::Add(const Leg& leg) {
  core::SceneObject& target = core::SceneObject::Create("FootTarget", &GetTransform());
  auto& solver = target.Add<ArmSolver>();  // added later, so it solves after this FootLock
  solver.chain = {.upperArm = leg.thigh, .forearm = leg.shin, .end = leg.foot};
  solver.target = &target.GetTransform();
  _feet.push_back({.toe = leg.toe, .leg = &solver, .shown = leg.toe->Position()});
}

void FootLock::Solve() {
  for (Foot& foot : _feet)
    Place(foot, std::ranges::any_of(
                    _feet, [&](const Foot& other) { return &other != &foot && other.stepping > 0; }));
}

void FootLock::Place(Foot& foot, bool isOtherStepping) const {
  constexpr float sole = 0.045f, lift = 0.06f, step = 0.12f;  // `step` in seconds, the others in metres
  constexpr float near = 0.1f, far = 0.3f, elsewhere = 1;
  const Vector3 toe = foot.toe->Position();
  const float ground = GetTransform().Position().y, seconds = core::Time::Delta();
  float height = toe.y;
  if (foot.stepping > 0) {
    const float left = std::max(0.f, foot.stepping - seconds);
    foot.offset *= left / foot.stepping;
    foot.stepping = left;
    height = std::max(height, ground + sole + lift * std::sin(core::kPi * left / step));
  } else if (toe.y - ground > sole) {  // the animation itself makes a step
    foot.offset *= std::max(0.f, 1 - seconds / step * 2);
  } else {
    foot.offset = foot.shown - toe;
    foot.offset.y = 0;
    const float away = foot.offset.Magnitude();
    if (away > elsewhere)
      foot.offset = {};  // the whole character was moved
    else if (away > (isOtherStepping ? far : near))
      foot.stepping = step;
  }
  foot.shown = toe + foot.offset;
  foot.shown.y = height;

  core::Transform& ankle = *foot.leg->chain.end;
  foot.leg->target->SetPosition(ankle.Position() + foot.shown - toe);
  foot.leg->target->SetRotation(ankle.Rotation());
  foot.leg->positionWeight = foot.leg->rotationWeight = foot.shown == toe ? 0 : 1;
}

}  // namespace animation
