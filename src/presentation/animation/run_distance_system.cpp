/*
 * Adds up a run from up to two parts and hands the sum to the character's visual on each Execute.
 * Movement gives the first part and the point where it ends, and BallReception gives the second,
 * from that point to the reception. A player with only LetReception passes the group's filter but
 * gets 0, since neither part applies.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_reception_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/let_reception_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

// Tells characters how far they have to run.
class RunDistanceSystem : public ecs::IExecuteSystem {
 public:
  explicit RunDistanceSystem(match::Contexts& contexts)
      : _runners(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual)
                                            .AndAnyOf(G::BallReception, G::LetReception, G::Movement))) {}

  void Execute() override {
    for (GameEntity& runner : _runners) {
      Vector3 position = runner.position().Position;
      float distance = 0;
      if (runner.hasMovement()) {  // the part of the current run before the player reacts to the ball
        const auto& run = runner.movement();
        const Vector3 way = run.TargetPosition - run.ParametricInitialPosition;
        // With a response time, only the stretch covered within it counts: a time of 0.4 at speed
        // 5 on a way of 10 gives a share of 0.2, so `distance` is 2 and `position` lies 2 along
        // the way. The clamp keeps a short way from being overrun.
        const float share =
            runner.hasResponseTime()
                ? core::Clamp01(runner.gameplayAttributes().CharacterAttributes->ResponseTime() * run.Speed /
                                way.Magnitude())
                : 1;
        position = run.ParametricInitialPosition + way * share;
        distance = way.Magnitude() * share;
      }
      if (runner.hasBallReception()) {
        const float rest = Distance(position, runner.ballReception().Position);
        // A let reception caps the rest at what the player can cover in the time left: with 6 to
        // go, a time of 1 and speed 5, it adds 5.
        distance += runner.hasLetReception()
                        ? std::min(rest, runner.letReception().TimeLeft * runner.speed().Value)
                        : rest;
      }
      runner.characterVisual().Visual->SetRunDistance(distance);
    }
  }

 private:
  const ecs::Group<match::GameEntity> _runners;
};

}  // namespace

void RegisterRunDistanceSystem(match::SystemRegistry& registry) {
  match::AddSystem<RunDistanceSystem>(registry);
}

}  // namespace presentation
