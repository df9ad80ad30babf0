/*
 * Assembles the tuning of one match from the shared content and the values that differ between
 * matches. Many members are references into the content, which _content keeps alive, so nothing is
 * copied for them. The world constants are built anew from gravity, the terrain, the remote timing
 * and the court's net. BoostersConfig isn't set here and starts as null.
 */
#include "match/simulation/config/gameplay_config.h"

#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/trajectory/net_slab.h"
#include "match/simulation/trajectory/quadratic_drag_trajectory_math.h"

namespace match {

namespace {
constexpr float kGravity = -9.8f;
constexpr float kNetThickness = 0.05f;
}  // namespace

// Members are initialised in the order of their declaration, not of this list. _content must stay
// declared first, because the others read through it. A terrain outside the array makes at()
// throw.
GameplayConfig::GameplayConfig(std::shared_ptr<const GameplayContent> content,
                               const GameplayRemoteConfig& remoteConfig, TerrainType terrain,
                               match::IntermissionParameters intermission)
    : _content(std::move(content)),
      Parameters(_content->Parameters),
      StaminaParameters(_content->Stamina),
      CharacterCurves(_content->CharacterCurves),
      AnimationMetadata(_content->Animations),
      BallVisualParameters(_content->BallVisual),
      PlayerMovementVisualParameters(_content->PlayerMovementVisual),
      CameraParameters(_content->Camera),
      Court(_content->Court),
      Terrain(_content->Terrains.at(static_cast<size_t>(terrain))),
      Configuration(*_content->Configuration),
      IntermissionParameters(intermission),
      SwipeTimeParameters(_content->Swipe),
      TrajectoryMath(std::make_shared<QuadraticDragTrajectoryMath>()) {
  auto constants = std::make_shared<match::WorldConstants>(kGravity, Terrain->TerminalVelocity);
  constants->MaxTimeToLand = remoteConfig.MaxTTL;
  constants->FixedStep = remoteConfig.FixedDeltaTime;
  const core::Vector3 end = Court->GetNetDeucePoint();
  constants->Net = std::make_shared<NetSlab>(Court->GetNetCenterPoint().y, end.y, end.x, kNetThickness);
  WorldConstants = std::move(constants);
}

}  // namespace match
