#pragma once

#include "match/model/stroke_type.h"
#include "match/simulation/config/physics_attributes.h"

namespace match {

class GameplayAttributes;

// Factors on the stats of boss matches, by the names that events' documents have for them. Those left out are 1.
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

// During a match, starting from the base values each time.
void ApplyStrokeAndSpeedModifiers(GameplayAttributes& attributes,
                                  const std::function<float(std::string_view key)>& factor);

}  // namespace BossModeStatMods

}  // namespace match
