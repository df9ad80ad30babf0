/*
 * Starts a StrokeInfo for each clocked player who isn't a bot, from the stroke input that carries
 * the player's id. Only the swipe's direction, length and speed are read, so that the velocity and
 * target which came with the input have no influence on the computed stroke; StrokeOverrideSystem
 * replaces those afterwards.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// The server computes strokes itself, from the players' swipes. The strokes of bots, and those in a replay's
// inputs, are already computed.
class CreateStrokeInfoFromStrokeSystem : public ecs::OccasionalSystem {
 public:
  explicit CreateStrokeInfoFromStrokeSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::StrokeInput)),
        _contexts(contexts),
        _players(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Clock, GameMatcher::Clockable)
                .NoneOf(GameMatcher::Bot))) {}

  void Execute() override {
    for (GameEntity& player : _players)
      for (const InputEntity& input : _contexts.input.GetEntitiesWithStrokeInput(player.player().Id)) {
        const StrokeInputComponent& stroke = input.strokeInput();
        // Replacing also discards results from an earlier StrokeInfo, as the remaining fields go
        // back to zero or empty. If a player has several inputs, the last one visited wins.
        player.ReplaceStrokeInfo(stroke.SwipeDirection, stroke.SwipeLength, stroke.SwipeSpeed, 0, {}, 0, 0, 0,
                                 {}, {});
      }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterCreateStrokeInfoFromStrokeSystem(SystemRegistry& registry) {
  AddSystem<CreateStrokeInfoFromStrokeSystem>(registry, [](MatchBuild& build) {
    // Where strokes arrive already computed, no system is created, so nothing overwrites them with
    // blank results.
    return build.StrokesAreComputed ? nullptr
                                    : std::make_shared<CreateStrokeInfoFromStrokeSystem>(build.Contexts);
  });
}

}  // namespace match
