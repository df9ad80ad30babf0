#include "engine/animation/constraint.h"

#include "engine/animation/steps.h"
#include "engine/core/scene_object.h"

namespace animation {

using core::Quaternion;
using core::Vector3;

void Constraint::OnEnable() { Steps::Get().constraints.Add(*this); }
void Constraint::OnDisable() { Steps::Get().constraints.Remove(*this); }

void ParentConstraint::OnCloned(const core::Copies& copies) {
  for (Source& source : sources) copies.Follow(source.transform);
}

void ParentConstraint::AddSource(core::Transform& source, float share) {
  const core::Transform& own = GetTransform();
  sources.push_back(
      {&source, share, source.ToLocal(own.Position()), Inverse(source.Rotation()) * own.Rotation()});
}

void ParentConstraint::Solve() {
  Vector3 position;
  Quaternion rotation;
  float sum = 0;
  for (const Source& source : sources) {
    if (!source.transform || source.weight <= 0) continue;
    sum += source.weight;
    position = LerpUnclamped(position, source.transform->ToWorld(source.position), source.weight / sum);
    rotation = Lerp(rotation, source.transform->Rotation() * source.rotation, source.weight / sum);
  }
  if (sum == 0 || weight <= 0) return;
  core::Transform& own = GetTransform();
  own.SetPosition(Lerp(own.Position(), position, weight));
  own.SetRotation(Lerp(own.Rotation(), rotation, core::Clamp01(weight)));
}

}  // namespace animation
