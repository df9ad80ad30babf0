/*
 * Marks on the local player's aim disc what the court does to a stroke: which part falls outside
 * the lines, which part the net blocks, and where the ball lands. The three systems find the disc
 * by player id, so a player without a local error visual is passed over. A saved stroke input is a
 * signal they share for a swipe that has been made. The net system reads the disc's current scale,
 * so sizing has to come first. The landing system sets the position and its visibility separately,
 * so a point can be placed before it is shown.
 */
#include "configuration/runtime_configuration.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/court_terrain_component.h"
#include "match/model/components/local_player_error_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/ball/stroke_trajectory_factory.h"
#include "match/simulation/config/court_terrain_properties.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/net_projection/net_projection.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/aim/random_polar_net_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Once the local player has swiped, shows which part of their aim disc lies outside the lines.
class LocalPlayerRandomPolarNetInboundsSystem : public ecs::IExecuteSystem {
 public:
  explicit LocalPlayerRandomPolarNetInboundsSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(G::Player)),
        _freeKicks(contexts.gameState.GetGroup(S::FreeKickGameState)) {}

  void Execute() override {
    for (const GameEntity& player : _players) {
      const int32_t id = player.player().Id;
      // Three signs count as a swipe: a receiver who is already stroking, a stroker, or a saved
      // input under this id. Being a receiver is not enough, since that also holds while the ball
      // is still on its way.
      const bool hasSwiped = (player.hasReceiver() && player.hasStroking()) || player.isStroker() ||
                             !_contexts.game.GetEntitiesWithSavedStrokeInput(id).IsEmpty();
      for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(id)) {
        RandomPolarNetVisual& visual = *disc.localPlayerErrorVisual().Visual;
        const bool hasLines = hasSwiped && _freeKicks.IsEmpty();  // free kicks aim at goals behind the lines
        // Lifts the limit explicitly, so that lines set on an earlier run do not linger on the
        // disc.
        if (!hasLines) visual.SetCourtInbounds(RandomPolarNetVisual::Everywhere);
        // The area is looked up by player id, so the bounds can differ between players. If none is
        // found, this run leaves the visual's bounds as they were.
        if (hasLines)
          for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(id))
            visual.SetCourtInbounds(area.rect().Value);
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
  const ecs::Group<match::GameStateEntity> _freeKicks;
};

// Shows the part of the aim disc that the ball can't reach because of the net.
class LocalPlayerTrajectoryTargetNetPositionSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerTrajectoryTargetNetPositionSystem(match::Contexts& contexts,
                                               std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _strikers(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Player, G::StrokeContact, G::Aim))),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)),
        _courts(contexts.gameState.GetGroup(S::AllOf(S::CourtTerrain, S::Rules))) {}

  void Execute() override {
    // Saved strokes act only as a switch here: one from any player lets the pass go on, and the
    // data then comes from the striker's own Aim and StrokeContact.
    if (_savedStrokes.IsEmpty()) return;
    for (const GameEntity& striker : _strikers)
      for (const GameStateEntity& court : _courts)
        for (const GameStateEntity& area :
             _contexts.gameState.GetEntitiesWithInboundsArea(striker.player().Id))
          Project(striker, court, area);
  }

 private:
  // Projects the net for a flight from the stroke point to the aimed target. Depending on the
  // configuration, the disc then gets either the blocked area itself or the blocked share together
  // with ClearsNet's verdict. The projection does not depend on the disc, so it is built once and
  // queried with each disc's radius.
  void Project(const GameEntity& striker, const GameStateEntity& court, const GameStateEntity& area) {
    const auto& aim = striker.aim();
    const match::NetProjection projection(striker.strokeContact().StrokePoint, aim.TargetPosition,
                                          area.rect().Value, aim.TimeToLand, *_config->WorldConstants,
                                          court.rules().Rules->CourtProperties());
    for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(striker.player().Id)) {
      RandomPolarNetVisual& visual = *disc.localPlayerErrorVisual().Visual;
      // The scale is taken as a diameter: a scale of 6 gives a radius of 3.
      const float errorRadius = visual.Scale() / 2;
      const match::GroundArea inNet = projection.NetArea(errorRadius);
      // The closed projection needs only the blocked area, so the share and the trajectory check
      // below are skipped.
      if (!_config->Configuration.UseFakeNetProjection()) {
        visual.UpdateClosedNetProjection(inNet);
        continue;
      }
      const float valid = projection.ValidArea(errorRadius).Size();
      // Passes the blocked area as a share of the valid one: 2 out of 8 gives 0.25. When the valid
      // area is 0 the share is set to 0, which avoids dividing by zero.
      visual.UpdateFakeNetProjection(valid > 0 ? inNet.Size() / valid : 0, aim.RandomPosition, errorRadius,
                                     ClearsNet(striker, court));
    }
  }

  // Tests the flight to RandomPosition, not to the TargetPosition that the projection uses, so the
  // verdict belongs to the same point that UpdateFakeNetProjection receives. The initial velocity
  // is worked out from the start, that point and the time to land, and the resulting trajectory is
  // then asked whether it clears the net.
  bool ClearsNet(const GameEntity& striker, const GameStateEntity& court) const {
    const auto& aim = striker.aim();
    const match::Rules& rules = *court.rules().Rules;
    const match::ITrajectoryMath& math = *_config->TrajectoryMath;
    const Vector3 start = striker.strokeContact().StrokePoint;
    const Vector3 velocity = math.GetWorldSpaceInitialVelocity(*_config->WorldConstants, start,
                                                               aim.RandomPosition, aim.TimeToLand);
    // The terrain's restitution depends on the vertical part of the initial velocity, so the
    // velocity must be known first. The striker's pending modifiers are then applied on top.
    const Vector3 restitution = match::StrokeTrajectoryFactory::ApplyPendingModifiers(
        striker, court.courtTerrain().Properties->GetRestitution(velocity.y));
    const match::GameplayParameters& parameters = _config->Parameters;
    // The net height is looked up at the x where the path meets the x axis, so it is the height at
    // the crossing and not one value for the whole net.
    return match::NewRudaraBallTrajectory(
               rules.GetNetHeight(math.GetXAxisIntersectionX(velocity, start)), start, velocity, restitution,
               {.radius = parameters.BallRadius()},
               {.restitution = parameters.LetRestitution(), .friction = parameters.LetFriction()},
               _config->WorldConstants, _config->TrajectoryMath,
               rules.CourtProperties().GetVisibleNetBounds())
        .ClearsNet();
  }

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _strikers, _savedStrokes;
  const ecs::Group<match::GameStateEntity> _courts;
};

// Shows where the ball will land, as soon as the racket meets it.
class LocalPlayerErrorVisualTargetPositionSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerErrorVisualTargetPositionSystem(match::Contexts& contexts,
                                             std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::Clock, G::StrokeContact))),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)),
        _strikers(contexts.game.GetGroup(
            G::AllOf(G::Clock, G::Player, G::StrokeInfo, G::StrokeContact).NoneOf(G::Stroker))),
        _stroked(contexts.game.GetGroup(G::AllOf(G::Player, G::LocalPlayer, G::Stroked))),
        _waiting(contexts.game.GetGroup(
            G::AllOf(G::Player, G::LocalPlayer, G::Receiver).NoneOf(G::Stroking, G::Stroker))) {}

  // Works in three passes: place the landing point for saved strokes, show it for players who have
  // stroked, and hide it for receivers who have not swiped yet.
  void Execute() override {
    for (const GameEntity& ball : _balls)
      for (const GameEntity& saved : _savedStrokes)
        for (const GameEntity& striker : _strikers) {
          const auto& stroke = striker.strokeInfo();
          // Combines the ball's stroke point with the striker's velocity and evaluates the flight
          // at the moment of landing.
          const Vector3 landing = _config->TrajectoryMath->WorldSpacePositionAtTime(
              *_config->WorldConstants, ball.strokeContact().StrokePoint, stroke.StrokeVelocity,
              stroke.TimeToLand, true);
          const auto& input = saved.savedStrokeInput();
          for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(input.PlayerId)) {
            auto& visual = disc.localPlayerErrorVisual();
            visual.Visual->SetShowScoreCircle(true);
            visual.SetTargetPosition(landing);
            // Only the heading along the ground is wanted, so the vertical part is removed: with y
            // up, (3, 4, 12) becomes (3, 0, 12).
            visual.SetTargetDirection(ProjectOnPlane(input.InitialVelocity, Vector3::Up));
            visual.SetNetVisible(true);
          }
        }
    // The loop above places the point but does not make it visible; that waits until the player is
    // marked Stroked.
    for (const GameEntity& player : _stroked)
      for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(player.player().Id))
        disc.localPlayerErrorVisual().SetTargetPositionVisible(true);
    // _waiting does not exclude Stroked, so a player can be in both groups. As this pass comes
    // last, hiding wins unless a saved stroke exists.
    for (const GameEntity& player : _waiting) {
      const int32_t id = player.player().Id;
      // While the player's stroke is saved, its landing point and net marking still apply and must
      // not be hidden.
      if (!_contexts.game.GetEntitiesWithSavedStrokeInput(id).IsEmpty()) continue;
      for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(id)) {
        disc.localPlayerErrorVisual().SetTargetPositionVisible(false);
        disc.localPlayerErrorVisual().SetNetVisible(false);
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _savedStrokes, _strikers, _stroked, _waiting;
};

}  // namespace

// These constructors take only the contexts, or the contexts and the config, so the systems are
// added together without a factory.
void RegisterErrorProjectionSystems(match::SystemRegistry& registry) {
  match::AddSystems<LocalPlayerRandomPolarNetInboundsSystem, LocalPlayerTrajectoryTargetNetPositionSystem,
                    LocalPlayerErrorVisualTargetPositionSystem>(registry);
}

}  // namespace presentation
