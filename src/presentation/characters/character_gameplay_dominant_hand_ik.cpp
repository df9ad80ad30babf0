#include "presentation/characters/character_gameplay_dominant_hand_ik.h"

#include "engine/animation/arm_solver.h"
#include "engine/core/scene_object.h"
#include "presentation/characters/character_customization.h"

namespace presentation {

void CharacterGameplayDominantHandIK::Setup(CharacterCustomization& custom) {
  auto& arm = custom.RigRoot->GetObject().Add<animation::ArmSolver>();
  const auto chain = custom.GetArmChain(true);
  arm.chain = {&chain.chest, &chain.shoulder, &chain.upperArm, &chain.forearm,
               &custom.GetRacketStrokeTarget()};
  arm.shoulderWeight = 0.25f;
  arm.target = &custom.GetStrokeIKTarget();
  arm.bendGoal = &chain.bendGoal;
  arm.bendGoalWeight = 0.5f;
  _armIK = &arm;
}

void CharacterGameplayDominantHandIK::Reach(core::Vector3 ball, float weight) {
  if (!_armIK) return;
  const core::Vector3 strings = _armIK->chain.end->Position();
  if (weight >= _armIK->positionWeight) _offset = ball - strings;
  _armIK->target->SetPosition(strings + _offset);
  _armIK->positionWeight = weight;
}

void CharacterGameplayDominantHandIK::DestroySelf() {
  if (_armIK) _armIK->GetObject().Remove(*_armIK);
  GetObject().Remove(*this);
}

}  // namespace presentation
