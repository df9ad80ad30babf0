/*
 * Reads the ready-made players once and hands out copies of them. Stamina, speed and strokes
 * differ by preset, while the body's measures and the deck's times come from one shared section.
 * Get copies a stored preset by name, and GetBot lays a bot level's own stats over such a copy.
 */
#include "match/simulation/config/player_presets.h"

#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/skills_attributes.h"

namespace match {

PlayerPresets::PlayerPresets(const ContentReader& players) {
  const ContentReader body = players.At("body");
  for (const json::Member& member : players.At("presets").Raw().Members()) {
    const ContentReader stats = players.At("presets").At(member.key);
    const auto stroke = [&](const std::string& name) {
      return StrokeAttributes{stats.GetFloat(name + "Power"), stats.GetFloat(name + "Accuracy")};
    };
    Preset& preset = _presets[member.key];
    // Fields not set below keep their defaults. The curve indices thus stay 0, which still names a
    // curve, as a negative index alone means none.
    PhysicsAttributes& physics = preset.Physics;
    physics.Stamina = stats.GetFloat("stamina");
    physics.CharacterSpeed = stats.GetFloat("speed");
    physics.ServeAttributes = stroke("serve");
    physics.ForehandAttributes = stroke("forehand");
    physics.BackhandAttributes = stroke("backhand");
    physics.VolleyAttributes = stroke("volley");
    physics.MaxShotSpeed = body.GetFloat("maximumShot");
    physics.Height = body.GetFloat("height");
    physics.Reach = body.GetFloat("reach");
    physics.VerticalReachFactor = body.GetFloat("verticalReachFactor");
    physics.ForwardSpeedMultiplier = body.GetFloat("forwardSpeed");
    physics.BackwardSpeedMultiplier = body.GetFloat("backwardSpeed");
    physics.BallScoreAttributes.ReceivingAngleScoreConstant = body.GetFloat("receivingAngle");
    physics.BallScoreAttributes.ReceivingInputScoreConstant = body.GetFloat("receivingInput");

    // Times are in seconds, for an agility of 1. They are divided by the player's agility before use.
    DeckDependentAttributes& deck = preset.DeckDependent;
    deck.ResponseTime = body.GetFloat("responseTimeK");
    // Counted on top of the response time, so that must be read first: a response of 0.2 and a
    // quota of 0.3 give 0.5.
    deck.UnableToSwing = deck.ResponseTime + body.GetFloat("unableToSwingQuotaK");
    deck.MinRecoverTime = body.GetFloat("minRecoverTimeK");
    deck.MaxRecoverTime = body.GetFloat("maxRecoverTimeK");
    deck.ReceiveTimeSurplusThreshold = body.GetFloat("receiveTimeSurplusThresholdK");
    deck.MaxPenalizedHandicapTime = body.GetFloat("maxPenalizedHandicapTimeK");
    deck.MaxScoreHandicapScorePenalty = body.GetFloat("maxScoreHandicapScorePenalty");
    // One pair of limits serves both long and quick catches.
    deck.MinLongCatchScoreOverride = deck.MinQuickCatchScoreOverride = body.GetInt("minCatchScore");
    deck.MaxLongCatchScoreOverride = deck.MaxQuickCatchScoreOverride = body.GetInt("maxCatchScore");
  }
}

// Each call allocates new objects, so a match may change its player without touching the stored
// preset. An unknown name throws.
AttributesWrapper PlayerPresets::Get(std::string_view name) const {
  const auto preset = _presets.find(name);
  if (preset == _presets.end())
    throw core::Argument("there is no player preset \"" + std::string(name) + "\"");
  return {std::make_shared<PhysicsAttributes>(preset->second.Physics),
          std::make_shared<DeckDependentAttributes>(preset->second.DeckDependent),
          std::make_shared<SkillsAttributes>(), std::make_shared<CharacterSkillsAttributes>()};
}

AttributesWrapper PlayerPresets::GetBot(const json::Value& level) const {
  // The "average" preset must exist, or Get throws. It supplies what the level's physics cannot
  // set, such as the deck's times, and the scoring constants and curves that the level leaves out.
  AttributesWrapper attributes = Get("average");
  // Changes the fresh copy, not the preset.
  attributes.Physics->OverrideBotAttributes(level.At("physics"));
  return attributes;
}

}  // namespace match
