#pragma once

#include "match/model/stroke_type.h"
#include "match/simulation/config/physics_attributes.h"

namespace match {

class GameplayAttributes;

// Factors on stats in boss matches, by their names in the events' documents. Missing factors are 1.
namespace BossModeStatMods {

struct Stat {
  std::string_view Key;
  float& (*Of)(PhysicsAttributes& physics);
};
std::span<const Stat> Stats();

template <class Factors>  // a map
float FactorOf(const Factors& factors, std::string_view key) {
  const auto found = factors.find(std::string(key));
  return found == factors.end() ? 1 : found->second;
}

template <class Factors>
void MultiplyPhysics(PhysicsAttributes& physics, const Factors& factors) {
  for (const Stat& stat : Stats()) stat.Of(physics) *= FactorOf(factors, stat.Key);
}

// For use during a match: starts from the base values each time.
void ApplyStrokeAndSpeedModifiers(GameplayAttributes& attributes,
                                  const std::function<float(std::string_view key)>& factor);

}  // namespace BossModeStatMods

}  // namespace match
