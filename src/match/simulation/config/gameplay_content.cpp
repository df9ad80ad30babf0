/*
 * Loads the gameplay files of one folder into a single object that is const from then on. Load
 * parses the files and hands their sections to the types that read them. ReadTerrains does the
 * same for the court's terrains, one set of properties for each terrain type.
 */
#include "match/simulation/config/gameplay_content.h"

#include "configuration/runtime_configuration.h"
#include "match/simulation/config/content_reader.h"

namespace match {

namespace {
// Each terrain's section is named like its enum member, and the member's value becomes the index.
// That index isn't bounds-checked, so the values must stay within 0 to 2.
std::array<std::shared_ptr<const CourtTerrainProperties>, 3> ReadTerrains(const ContentReader& in) {
  std::array<std::shared_ptr<const CourtTerrainProperties>, 3> terrains;
  for (const core::EnumMember& type : core::Members<TerrainType>()) {
    const ContentReader terrain = in.At(type.name);
    terrains[type.value] = std::make_shared<CourtTerrainProperties>(
        static_cast<TerrainType>(type.value), terrain.GetPoint("terminalVelocity"),
        terrain.GetFloat("recoverTimeMultiplier"), terrain.GetPoint("restitution"));
  }
  return terrains;
}
}  // namespace

std::shared_ptr<const GameplayContent> GameplayContent::Load(
    const std::filesystem::path& folder,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration) {
  const auto open = [&](const char* name) { return ContentReader(json::ParseFile(folder / name), name); };
  const ContentReader court = open("court.json"), strokes = open("strokes.json"),
                      players = open("players.json"), visuals = open("visuals.json");
  // The fields are filled by position, so this order must match their declaration in
  // GameplayContent. The configuration is copied, not moved, because the stroke and swipe
  // parameters further down need it too.
  return std::make_shared<GameplayContent>(GameplayContent{
      configuration,
      RudaraCourtProperties::Load(court),
      ReadTerrains(court.At("terrains")),
      GameplayParameters(strokes.At("parameters"), configuration),
      SwipeTimeGameplayParameters(strokes.At("swipe"), configuration),
      StaminaParameters(players.At("stamina")),
      CharacterCurveParameters(players.At("scoringCurves")),
      PlayerPresets(players),
      AnimationMetadata(players.At("animations")),
      BallVisualParameters(visuals.At("ballTime")),
      PlayerMovementVisualParameters(visuals.At("movement")),
      CameraParameters(visuals.At("camera")),
      BullseyeMatchSetup(open("bullseye.json")),
  });
}

}  // namespace match
