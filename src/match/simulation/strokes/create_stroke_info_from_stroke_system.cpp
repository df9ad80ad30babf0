#include "match/simulation/strokes/create_stroke_info_from_stroke_system.h"

#include "match/model/components/player_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"

namespace match {

CreateStrokeInfoFromStrokeSystem::CreateStrokeInfoFromStrokeSystem(Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Clock, GameMatcher::Clockable)
              .NoneOf(GameMatcher::Bot))) {}

void CreateStrokeInfoFromStrokeSystem::Execute() {
  for (GameEntity& player : _players)
    for (const InputEntity& input : _contexts.input.GetEntitiesWithStrokeInput(player.player().Id)) {
      const StrokeInputComponent& stroke = input.strokeInput();
      player.ReplaceStrokeInfo(stroke.SwipeDirection, stroke.SwipeLength, stroke.SwipeSpeed, 0, {}, 0, 0, 0,
                               {}, {});
    }
}

}  // namespace match
