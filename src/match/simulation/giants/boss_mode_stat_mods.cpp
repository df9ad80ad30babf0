/*
 * Ties the stat names to the numbers they change, in two ways. Stats() gives direct access to the
 * physics fields, which MultiplyPhysics scales in place, so calling that twice multiplies twice.
 * ApplyStrokeAndSpeedModifiers instead hands the factors to GameplayAttributes as bonuses.
 */
#include "match/simulation/giants/boss_mode_stat_mods.h"

#include "match/simulation/config/gameplay_attributes.h"

namespace match::BossModeStatMods {

std::span<const Stat> Stats() {
  using P = PhysicsAttributes;
  // Static storage keeps the returned span valid after the call. The lambdas capture nothing, so
  // they convert to plain function pointers, and they return references so that callers can write
  // through them.
  static constexpr Stat stats[] = {
      {"ForehandPower", [](P& physics) -> float& { return physics.ForehandAttributes.Power; }},
      {"ForehandAccuracy", [](P& physics) -> float& { return physics.ForehandAttributes.Accuracy; }},
      {"BackhandPower", [](P& physics) -> float& { return physics.BackhandAttributes.Power; }},
      {"BackhandAccuracy", [](P& physics) -> float& { return physics.BackhandAttributes.Accuracy; }},
      {"ServePower", [](P& physics) -> float& { return physics.ServeAttributes.Power; }},
      {"ServeAccuracy", [](P& physics) -> float& { return physics.ServeAttributes.Accuracy; }},
      {"VolleyPower", [](P& physics) -> float& { return physics.VolleyAttributes.Power; }},
      {"VolleyAccuracy", [](P& physics) -> float& { return physics.VolleyAttributes.Accuracy; }},
      {"Agility", [](P& physics) -> float& { return physics.CharacterSpeed; }},
      {"Stamina", [](P& physics) -> float& { return physics.Stamina; }}};
  return stats;
}

// Asks `factor` for nine of the ten keys. Stamina isn't among them: the caller has to apply it, as
// BossModeGiantDebuffSystem does.
void ApplyStrokeAndSpeedModifiers(GameplayAttributes& attributes,
                                  const std::function<float(std::string_view key)>& factor) {
  attributes.UpdateStrokeBonus(StrokeType::Forehand, factor("ForehandPower"), factor("ForehandAccuracy"));
  attributes.UpdateStrokeBonus(StrokeType::Backhand, factor("BackhandPower"), factor("BackhandAccuracy"));
  attributes.UpdateStrokeBonus(StrokeType::Service, factor("ServePower"), factor("ServeAccuracy"));
  attributes.UpdateStrokeBonus(StrokeType::Volley, factor("VolleyPower"), factor("VolleyAccuracy"));
  attributes.UpdateMoveSpeedBonus(factor("Agility"));
}

}  // namespace match::BossModeStatMods
