#pragma once

#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/config/intermission_parameters.h"
#include "match/simulation/trajectory/trajectory_math.h"

namespace match {

class IMetagameBoostersConfig;
struct GameplayRemoteConfig;

// The tuning of one match: the shared content, and what depends on this match's court, step and player.
struct GameplayConfig {
  GameplayConfig(std::shared_ptr<const GameplayContent> content, const GameplayRemoteConfig& remoteConfig,
                 TerrainType terrain, match::IntermissionParameters intermission);

 private:
  std::shared_ptr<const GameplayContent> _content;

 public:
  const GameplayParameters& Parameters;
  const match::StaminaParameters& StaminaParameters;
  const CharacterCurveParameters& CharacterCurves;
  const match::AnimationMetadata& AnimationMetadata;
  const match::BallVisualParameters& BallVisualParameters;
  const match::PlayerMovementVisualParameters& PlayerMovementVisualParameters;
  const match::CameraParameters& CameraParameters;
  const std::shared_ptr<const RudaraCourtProperties> Court;
  const std::shared_ptr<const CourtTerrainProperties> Terrain;
  const configuration::IRuntimeConfiguration& Configuration;

  match::IntermissionParameters IntermissionParameters;
  SwipeTimeGameplayParameters SwipeTimeParameters;  // for the player's screen and sensitivity
  std::shared_ptr<const ITrajectoryMath> TrajectoryMath;
  std::shared_ptr<match::WorldConstants> WorldConstants;
  std::shared_ptr<const IMetagameBoostersConfig> BoostersConfig;  // null: no boosters
};

}  // namespace match
