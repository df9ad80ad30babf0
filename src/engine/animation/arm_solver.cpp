#include "engine/animation/arm_solver.h"

#include "engine/core/scene_object.h"

namespace animation {

using core::Quaternion;
using core::Vector3;

void ArmSolver::OnCloned(const core::Copies& copies) {
  for (auto* joint :
       {&chain.chest, &chain.shoulder, &chain.upperArm, &chain.forearm, &chain.end, &target, &bendGoal})
    copies.Follow(*joint);
  _turned.clear();
}

void ArmSolver::Turn(core::Transform& joint, Quaternion turn) {
  const Quaternion before = joint.LocalRotation();
  joint.SetRotation((turn * joint.Rotation()).Normalized());
  _turned.push_back({&joint, before, joint.LocalRotation()});
}

void ArmSolver::OnDisable() {
  Constraint::OnDisable();
  Undo();
}

void ArmSolver::Undo() {
  // Compares the components, because Quaternion's == uses a dot product, whose rounding hides small
  // differences and makes some up.
  const auto parts = [](Quaternion q) { return core::Vector4{q.x, q.y, q.z, q.w}; };
  for (size_t i = _turned.size(); i-- > 0;)
    if (const Turned& turned = _turned[i];
        turned.joint && parts(turned.joint->LocalRotation()) == parts(turned.after))
      turned.joint->SetLocalRotation(turned.before);
  _turned.clear();
}

void ArmSolver::Solve() {
  Undo();
  const float reach = core::Clamp01(positionWeight);
  if (!target || !chain.upperArm || !chain.forearm || !chain.end) return;

  if (reach > 0) {
    const Vector3 goal = Lerp(chain.end->Position(), target->Position(), reach);
    if (chain.shoulder && shoulderWeight > 0) {
      const Vector3 from = chain.shoulder->Position();
      const Quaternion turn = Quaternion::FromTo(chain.end->Position() - from, goal - from);
      Turn(*chain.shoulder, Lerp(Quaternion::Identity, turn, shoulderWeight * reach));
    }
    const Vector3 shoulder = chain.upperArm->Position(), elbow = chain.forearm->Position();
    const float upper = Distance(shoulder, elbow), lower = Distance(elbow, chain.end->Position());
    const Vector3 along = (goal - shoulder).Normalized();
    if (upper <= 0 || lower <= 0 || along.SqrMagnitude() == 0) return;
    const float distance = core::Clamp(Distance(shoulder, goal), std::abs(upper - lower) * 1.001f + 1e-5f,
                                       (upper + lower) * 0.9999f);

    Vector3 bend = ProjectOnPlane(elbow - shoulder, along).Normalized();
    if (bendGoal && bendGoalWeight > 0)
      bend = Lerp(bend, ProjectOnPlane(bendGoal->Position() - shoulder, along).Normalized(),
                  bendGoalWeight * reach)
                 .Normalized();
    if (bend.SqrMagnitude() == 0) bend = ProjectOnPlane(Vector3::Down, along).Normalized();
    const float x = (upper * upper - lower * lower + distance * distance) / (2 * distance);
    const Vector3 newElbow = shoulder + along * x + bend * std::sqrt(std::max(0.f, upper * upper - x * x));
    Turn(*chain.upperArm, Quaternion::FromTo(elbow - shoulder, newElbow - shoulder));
    const Vector3 bent = chain.forearm->Position();
    Turn(*chain.forearm,
         Quaternion::FromTo(chain.end->Position() - bent, shoulder + along * distance - bent));
  }
  if (rotationWeight > 0) {
    const Quaternion now = chain.end->Rotation();
    Turn(*chain.end, Lerp(now, target->Rotation(), core::Clamp01(rotationWeight)) * Inverse(now));
  }
}

}  // namespace animation
