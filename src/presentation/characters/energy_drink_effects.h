/*
 * Pairs the two spark systems of one body as references, so the struct owns neither.
 */
#pragma once

namespace core {
class Transform;
}
namespace render {
class ParticleSystem;
}

namespace presentation {

struct EnergyDrinkEffects {
  render::ParticleSystem &Activation, &Looping;
};
EnergyDrinkEffects CreateEnergyDrinkEffects(core::Transform& body);  // not playing yet

}  // namespace presentation
