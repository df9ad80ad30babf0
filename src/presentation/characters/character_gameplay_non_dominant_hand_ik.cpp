#include "presentation/characters/character_gameplay_non_dominant_hand_ik.h"

#include "engine/animation/arm_solver.h"
#include "engine/core/scene_object.h"
#include "presentation/characters/character_customization.h"

namespace presentation {

void CharacterGameplayNonDominantHandIK::Setup(CharacterCustomization& custom) {
  auto& arm = custom.RigRoot->GetObject().Add<animation::ArmSolver>();
  const auto chain = custom.GetArmChain(false);
  arm.chain = {&chain.chest, &chain.shoulder, &chain.upperArm, &chain.forearm, &chain.hand};
  arm.target = &custom.GetNonDominantHandDoubleHandedIKTarget();
  _armIK = &arm;
}

void CharacterGameplayNonDominantHandIK::SetIKWeight(float weight) {
  if (_armIK) _armIK->positionWeight = weight;
}

void CharacterGameplayNonDominantHandIK::DestroySelf() {
  if (_armIK) _armIK->GetObject().Remove(*_armIK);
  GetObject().Remove(*this);
}

}  // namespace presentation
