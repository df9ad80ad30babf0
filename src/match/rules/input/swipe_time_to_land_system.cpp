/*
 * Derives a stroke's flight time from how long the swipe took. For each stroker, Execute
 * normalizes the swipe's speed, finds the shortest time allowed by the net and the character's
 * power, and blends between that and the longest time from the remote config. The results go into
 * StrokeInfo, whose AimDirection, TargetPosition and SwipeSpeed must already be set. Without a
 * rules entity or a ball nothing is written.
 */
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using G = GameMatcher;
// Limits the shortest flight, not the flight itself: a slow swipe may still take longer than this.
constexpr float kLongestMinimum = 1;  // seconds

// The faster the swipe, the sooner its ball lands: between the longest flight and the shortest one that
// clears the net and that the character has the power for.
class SwipeTimeToLandSystem : public ecs::OccasionalSystem {
 public:
  SwipeTimeToLandSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                        std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
      : OccasionalSystem(contexts.game.GetGroup(G::StrokeInfo)),
        _config(std::move(config)),
        _remoteConfig(std::move(remoteConfig)),
        _balls(contexts.game.GetGroup(G::Ball)),
        _strokers(contexts.game.GetGroup(
            G::AllOf(G::Team, G::StrokeInfo, G::GameplayAttributes, G::StrokeContact))),
        _rules(contexts.gameState.GetGroup(GameStateMatcher::Rules)) {}

  void Execute() override {
    for (const GameStateEntity& gameState : _rules)
      for (const GameEntity& ball : _balls)
        for (GameEntity& player : _strokers) {
          StrokeInfoComponent& stroke = player.strokeInfo();
          const core::Vector3 strokePoint = player.strokeContact().StrokePoint;
          // The net's height is looked up at the point where the line of aim crosses it, so the
          // direction of the stroke affects the minimum.
          const float netX = _config->TrajectoryMath->GetXAxisIntersectionX(stroke.AimDirection, strokePoint);

          // Despite its name, SwipeSpeed is the duration of the swipe.
          stroke.NormalizedSpeed =
              _config->SwipeTimeParameters.GetSpeedNormalizedWithTimeSwiping(stroke.SwipeSpeed);
          stroke.MinTimeToLand = GetContextMinTimeToLand(
              stroke.TargetPosition, player.gameplayAttributes().CharacterAttributes->MaxShotSpeed(),
              ball.ball().RadiusInFlight, strokePoint, gameState.rules().Rules->GetNetHeight(netX));
          // With a minimum of 0.6, a maximum of 1.5 and a speed of 0.75 this gives 0.6 + 0.25 *
          // 0.9 = 0.825. Speed 1 gives the minimum, speed 0 the maximum. Both fields start out
          // equal, so that TimeToLand can be changed later while the other keeps the plain value.
          stroke.TimeToLand = stroke.TimeToLandWithoutPowerDump =
              core::Lerp(stroke.MinTimeToLand, _remoteConfig->MaxTTL, 1 - stroke.NormalizedSpeed);
        }
  }

 private:
  float GetContextMinTimeToLand(core::Vector3 target, float maxShotSpeed, float radiusInFlight,
                                core::Vector3 strokePoint, float netHeight) const {
    // The net is raised in proportion to the ball's radius in flight: height 1 and radius 0.1 give
    // 1.1.
    const float overNet = _config->TrajectoryMath->CalculateMinTimeToLandToReachTarget(
        *_config->WorldConstants, strokePoint, target, netHeight * (1 + radiusInFlight),
        _config->Parameters.BallRadius(), _remoteConfig->MaxTTL);
    // Uses the straight line from contact to target: a distance of 24 at a top speed of 40 takes
    // 0.6 seconds.
    const float atFullPower = core::Distance(target, strokePoint) / maxShotSpeed;
    // The slower of the two demands decides, as both should hold: 0.5 and 0.6 give 0.6. The limit
    // comes last and wins over both, so 1.3 becomes 1.
    return std::min(std::max(overNet, atFullPower), kLongestMinimum);
  }

  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<GameEntity> _balls, _strokers;
  const ecs::Group<GameStateEntity> _rules;
};

}  // namespace

void RegisterSwipeTimeToLandSystem(SystemRegistry& registry) { AddSystem<SwipeTimeToLandSystem>(registry); }

}  // namespace match
