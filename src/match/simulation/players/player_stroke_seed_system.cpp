/*
 * Moves a player's stroke seed on when his clock reaches the collision tick of his stroke. It
 * needs the stroke contact and the absence of the stroked flag, both of which the collision system
 * changes on that same tick, so it has to run first.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Gives each stroke of a player new random rolls. The players' seeds never coincide.
class PlayerStrokeSeedSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerStrokeSeedSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(GameMatcher::Player)),
        _strokers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeSeed,
                                                            GameMatcher::StrokeContact, GameMatcher::Stroking,
                                                            GameMatcher::Clock, GameMatcher::Clockable)
                                             .NoneOf(GameMatcher::Stroked))) {}

  void Execute() override {
    for (GameEntity& player : _strokers) {
      // The step is the number of players: with two of them, seeds 0 and 1 go on as 2, 4, 6 and 3,
      // 5, 7. They stay apart as long as the start values differ by less than the number of
      // players and that number doesn't change.
      if (player.clock().Tick == player.stroking().CollisionTick)
        player.strokeSeed().StrokeSeed += static_cast<int32_t>(_players.Count());
    }
  }

 private:
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _strokers;
};

}  // namespace

void RegisterPlayerStrokeSeedSystem(SystemRegistry& registry) { AddSystem<PlayerStrokeSeedSystem>(registry); }

}  // namespace match
