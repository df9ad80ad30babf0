#pragma once

#include "match/simulation/config/animation_metadata.h"
#include "match/simulation/config/ball_visual_parameters.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "match/simulation/config/character_curve_parameters.h"
#include "match/simulation/config/court_terrain_properties.h"
#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/config/player_presets.h"
#include "match/simulation/config/rudara_court_properties.h"
#include "match/simulation/config/stamina_parameters.h"
#include "match/simulation/config/swipe_time_gameplay_parameters.h"
#include "match/simulation/config/visual_parameters.h"

namespace match {

// The gameplay's configuration from content/gameplay, the same files on client and server. Loaded once per
// process and shared by every match. A missing or broken value is an error here, never in a match.
struct GameplayContent {
  static std::shared_ptr<const GameplayContent> Load(
      const std::filesystem::path& folder,
      std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);

  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  std::shared_ptr<const RudaraCourtProperties> Court;
  std::array<std::shared_ptr<const CourtTerrainProperties>, 3> Terrains;  // by TerrainType
  GameplayParameters Parameters;
  SwipeTimeGameplayParameters Swipe;
  StaminaParameters Stamina;
  CharacterCurveParameters CharacterCurves;
  PlayerPresets Presets;
  AnimationMetadata Animations;
  BallVisualParameters BallVisual;
  PlayerMovementVisualParameters PlayerMovementVisual;
  CameraParameters Camera;
  BullseyeMatchSetup Bullseye;
};

}  // namespace match
