/*
 * Turns the planned aim of a pending stroke into a randomized one. For each pair of scored ball
 * and matching stroker, Execute gets an aim from one of two strategies and writes the polar error,
 * the shifted landing point and the launch velocity into the stroker's components. The inputs
 * TargetPosition, TimeToLand and NormalizedSpeed are read from the same StrokeInfo, so they must
 * be filled in before this runs. TargetPosition itself stays as it was; the shifted point goes to
 * RandomPosition.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/strokes/polar_gaussian_error_stroke_intersection_strategy.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using G = GameMatcher;

// Strokes miss their aim by an error that the match's seed and the player's stroke seed decide, the same on
// client and server.
class PolarGaussianStrokeScheduleSystem : public ecs::OccasionalSystem {
 public:
  PolarGaussianStrokeScheduleSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : OccasionalSystem(contexts.game.GetGroup(G::StrokeInfo)),
        _contexts(contexts),
        _config(std::move(config)),
        _strategy(_config->Parameters, *_config->TrajectoryMath, *_config->WorldConstants),
        _intersectionStrategy(_config->Parameters, *_config->TrajectoryMath, *_config->WorldConstants,
                              PolarGaussianErrorStrokeIntersectionStrategy::IntersectionMode::SecondTry),
        _balls(contexts.game.GetGroup(G::BallScore)),
        _strokers(contexts.game.GetGroup(G::AllOf(G::Clock, G::StrokeInfo, G::Player, G::StrokeSeed,
                                                  G::StrokeContact, G::GaussianDistribution,
                                                  G::RandomPolarInputType, G::Team)
                                             .NoneOf(G::Stroker))),
        _courts(contexts.gameState.GetGroup(GameStateMatcher::CourtTerrain)) {}

  void Execute() override {
    // Without a court terrain entity no stroke is changed, and RandomPosition and StrokeVelocity
    // keep their earlier values.
    if (_courts.IsEmpty()) return;
    for (const GameEntity& ball : _balls)
      for (GameEntity& stroker : _strokers) {
        const PolarRandomizedAim aim = GetRandomizedAim(stroker, ball);
        RandomPolarInputTypeComponent& shown = stroker.randomPolarInputType();
        // ShowDebug lives in the component that the next assignment overwrites as a whole, so it
        // is kept aside and put back afterwards.
        const bool showDebug = shown.ShowDebug;
        shown = aim.RandomPolar;
        shown.ShowDebug = showDebug;
        stroker.strokeInfo().RandomPosition = aim.TargetPosition;
        stroker.strokeInfo().StrokeVelocity = aim.StrokeVelocity;
      }
  }

 private:
  // Picks the strategy by the stroker's flags, then calls it with the ball's score, the contact
  // point and both seeds. The pointer refers to a member of this system, so nothing is allocated
  // or owned here.
  PolarRandomizedAim GetRandomizedAim(const GameEntity& stroker, const GameEntity& ball) {
    const IStrokeRandomizationStrategy* strategy = &_strategy;
    if (stroker.isRandomPolarIntersectionError()) {
      core::Rect inbounds;
      // If the player has several inbounds areas, the last one visited counts; if there is none,
      // the default Rect is passed on.
      for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(stroker.player().Id))
        inbounds = area.rect().Value;
      // The strategy keeps this rectangle as state, so it has to be set for the current stroker
      // before the velocity is asked for.
      _intersectionStrategy.SetInboundsRect(inbounds);
      strategy = &_intersectionStrategy;
    }

    const StrokeInfoComponent& stroke = stroker.strokeInfo();
    const core::Vector3 strokePoint = stroker.strokeContact().StrokePoint;
    const auto score = static_cast<float>(ball.ballScore().Score);
    const int32_t seed = _contexts.game.seed().Seed, strokeSeed = stroker.strokeSeed().StrokeSeed;
    // Only this variant takes the swipe's normalized speed into account; the other inputs are the
    // same in both calls.
    if (stroker.isPolarErrorMultiplierWithSwipeSpeed())
      return strategy->InitialVelocityDependOnStrokeSpeed(score, stroke.NormalizedSpeed, strokePoint,
                                                          stroke.TargetPosition, stroke.TimeToLand, seed,
                                                          strokeSeed);
    return strategy->InitialVelocity(score, strokePoint, stroke.TargetPosition, stroke.TimeToLand, seed,
                                     strokeSeed);
  }

  Contexts& _contexts;
  // Must stay declared before the two strategies: members are initialised in this order, and both
  // are built from `_config`.
  const std::shared_ptr<const GameplayConfig> _config;
  const PolarGaussianErrorStrokeStrategy _strategy;
  // Not const, unlike `_strategy`, because its inbounds rectangle changes from stroker to stroker.
  PolarGaussianErrorStrokeIntersectionStrategy _intersectionStrategy;
  const ecs::Group<GameEntity> _balls, _strokers;
  const ecs::Group<GameStateEntity> _courts;
};

}  // namespace

void RegisterPolarGaussianStrokeScheduleSystem(SystemRegistry& registry) {
  AddSystem<PolarGaussianStrokeScheduleSystem>(registry);
}

}  // namespace match
