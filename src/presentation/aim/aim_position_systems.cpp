#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/local_player_error_visual_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/remote_player_error_visual_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/visibility_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/aim/random_polar_net_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

constexpr float kShortestFlight = 0.01f;

void Place(GameEntity& disc, Vector3 point) {
  constexpr float height = 0.001f;
  disc.rootTransform().Transform->SetPosition({point.x, height, point.z});
}

// Returns null unless exactly one player has this id.
const GameEntity* PlayerOf(match::Contexts& contexts, int32_t id) {
  const auto players = contexts.game.GetEntitiesWithPlayer(id);
  return players.Count() == 1 ? &players.Single() : nullptr;
}

// Between two strokes, the local player's aim disc lies at their feet.
class LocalPlayerTrajectoryTargetVisualFeetPositionSystem : public ecs::IExecuteSystem {
 public:
  explicit LocalPlayerTrajectoryTargetVisualFeetPositionSystem(match::Contexts& contexts)
      : _discs(contexts.game.GetGroup(G::AllOf(G::LocalPlayerErrorVisual, G::RootTransform))),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)),
        _pending(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::RootTransform)
                                            .AndAnyOf(G::Receiver, G::Serving, G::Server)
                                            .NoneOf(G::Stroking, G::Stroker))),
        _strokes(contexts.input.GetGroup(match::InputMatcher::StrokeInput)) {}

  void Execute() override {
    if (!_savedStrokes.IsEmpty() || !_strokes.IsEmpty()) return;
    for (GameEntity& player : _pending)
      for (GameEntity& disc : _discs) Place(disc, player.rootTransform().Transform->Position());
  }

 protected:
  const ecs::Group<match::GameEntity> _discs, _savedStrokes;

 private:
  const ecs::Group<match::GameEntity> _pending;
  const ecs::Group<match::InputEntity> _strokes;
};

// When the local player strokes, their aim disc jumps to where the stroke aims.
class LocalPlayerTrajectoryTargetVisualStrokePositionSystem
    : public LocalPlayerTrajectoryTargetVisualFeetPositionSystem {
 public:
  explicit LocalPlayerTrajectoryTargetVisualStrokePositionSystem(match::Contexts& contexts)
      : LocalPlayerTrajectoryTargetVisualFeetPositionSystem(contexts),
        _aiming(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Aim, G::Player).NoneOf(G::Stroker))) {}

  void Execute() override {
    if (!_savedStrokes.IsEmpty())
      for (GameEntity& player : _aiming) {
        if (player.aim().TimeToLand <= kShortestFlight) continue;
        for (GameEntity& disc : _discs) {
          disc.localPlayerErrorVisual().Animating = true;
          Place(disc, player.aim().TargetPosition);
          disc.localPlayerErrorVisual().Visual->DidReachFinalPosition();
        }
      }
    LocalPlayerTrajectoryTargetVisualFeetPositionSystem::Execute();
  }

 private:
  const ecs::Group<match::GameEntity> _aiming;
};

class LocalPlayerTrajectoryTargetVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit LocalPlayerTrajectoryTargetVisibilitySystem(match::Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(G::Ball)),
        _discs(contexts.game.GetGroup(G::AllOf(G::LocalPlayerErrorVisual, G::Visibility))) {}

  void Execute() override {
    for (const GameEntity& ball : _balls)
      for (GameEntity& disc : _discs) {
        const GameEntity* player = PlayerOf(_contexts, disc.localPlayerErrorVisual().OwnerId);
        if (player && player->isLocalPlayer()) disc.visibility().SetVisible(IsWanted(*player, ball));
      }
  }

 private:
  static bool IsWanted(const GameEntity& player, const GameEntity& ball) {
    const bool hasStruck = player.isStroker() && ball.isInGame() && ball.hasOwner() &&
                           ball.hasFlightState() && ball.owner().Id == player.player().Id &&
                           (!player.hasServer() || ball.isValidTrajectory());
    if (!hasStruck)
      return (player.hasReceiver() && ball.hasStrokeContact()) || (player.hasServing() && !player.hasAim()) ||
             player.hasStroking();
    // The disc stays until the ball has bounced twice or touched the net's cord.
    const match::NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
    if (ball.hasWarpedParametricTime() && flight.IsLet() &&
        ball.warpedParametricTime().ParametricTime >= flight.CrossNetTime())
      return false;
    return ball.ball().ParametricTime < flight.TimeTillNthBounce(2);
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _discs;
};

// The opponent's disc always lies at their feet. It shows only while they are to receive a ball.
class RemotePlayerTrajectoryTargetVisualPositionSystem : public ecs::IExecuteSystem {
 public:
  explicit RemotePlayerTrajectoryTargetVisualPositionSystem(match::Contexts& contexts)
      : _discs(contexts.game.GetGroup(G::AllOf(G::RemotePlayerErrorVisual, G::RootTransform))),
        _pending(contexts.game.GetGroup(G::AllOf(G::Player, G::Remote, G::RootTransform)
                                            .AndAnyOf(G::Receiver, G::Serving, G::Server)
                                            .NoneOf(G::Stroking, G::Stroker))) {}

  void Execute() override {
    for (GameEntity& player : _pending)
      for (GameEntity& disc : _discs) Place(disc, player.rootTransform().Transform->Position());
  }

 private:
  const ecs::Group<match::GameEntity> _discs, _pending;
};

class RemotePlayerTrajectoryTargetVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit RemotePlayerTrajectoryTargetVisibilitySystem(match::Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(G::Ball)),
        _discs(contexts.game.GetGroup(G::AllOf(G::RemotePlayerErrorVisual, G::Visibility))) {}

  void Execute() override {
    for (const GameEntity& ball : _balls)
      for (GameEntity& disc : _discs) {
        const GameEntity* player = PlayerOf(_contexts, disc.remotePlayerErrorVisual().OwnerId);
        if (player && player->isRemote())
          disc.visibility().SetVisible(player->hasReceiver() && ball.hasStrokeContact() && ball.isInGame());
      }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _discs;
};

}  // namespace

void RegisterAimPositionSystems(match::SystemRegistry& registry) {
  match::AddSystems<
      LocalPlayerTrajectoryTargetVisualFeetPositionSystem,
      LocalPlayerTrajectoryTargetVisualStrokePositionSystem, LocalPlayerTrajectoryTargetVisibilitySystem,
      RemotePlayerTrajectoryTargetVisualPositionSystem, RemotePlayerTrajectoryTargetVisibilitySystem>(
      registry);
}

}  // namespace presentation
