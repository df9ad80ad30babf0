/*
 * Limits the targets of new and saved moves to the walk area of their owner, writing the result
 * back into the same components. It has to execute after the moves are created, or they would pass
 * unlimited. A target inside the area or on its edge is left untouched, so sanitizing a result
 * again doesn't change it.
 */
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/saved_move_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/geometry_line_rect_clamp_util.h"

namespace match {

namespace {

using G = GameMatcher;

// Players move inside their walk area only, and not at all while their moves are locked.
class PlayerMoveInputSanitizerSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerMoveInputSanitizerSystem(Contexts& contexts)
      : _contexts(contexts),
        _moves(contexts.input.GetGroup(InputMatcher::MoveInput)),
        _savedMoves(contexts.game.GetGroup(G::SavedMoveInput)),
        _locked(contexts.game.GetGroup(G::AllOf(G::LockedMoveInput, G::Local, G::Player))) {}

  void Execute() override {
    // One locked local player is enough to discard all moves, whoever owns them. The loops below
    // then find nothing.
    if (!_locked.IsEmpty()) {
      for (GameEntity& move : _savedMoves) move.Destroy();
      for (InputEntity& move : _moves) move.Destroy();
    }
    const auto sanitize = [this](auto& move) { move.Position = Sanitize(move.OwnerId, move.Position); };
    for (InputEntity& move : _moves) sanitize(move.moveInput());
    for (GameEntity& move : _savedMoves) sanitize(move.savedMoveInput());
  }

 private:
  core::Vector3 Sanitize(int32_t ownerId, core::Vector3 position) const {
    // Without a matching player or walk area the position is returned unchanged. With several
    // areas, each works on the result of the one before.
    for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(ownerId))
      for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithWalkArea(ownerId)) {
        const core::Rect& walkable = area.rect().Value;
        const core::Vector3 from = player.position().Position;
        // The area is flat: its second axis is the world's z, and height plays no part in the
        // test.
        const core::Vector2 target{position.x, position.z};
        // The server sanitizes the client's result once more, so points on the edge must stay as they are.
        if (walkable.Clamped(target) == target) continue;
        position = GeometryLineRectClampUtil::ClampPosition(walkable, {from.x, from.z}, target);
        // Clamping once more removes rounding errors: with an edge at 4, an x of 4.0001 becomes
        // exactly 4 and passes the equality test next time.
        const core::Vector2 inside = walkable.Clamped({position.x, position.z});
        // Only a target that had to be moved is set to height 0.
        position = {inside.x, 0, inside.y};
      }
    return position;
  }

  Contexts& _contexts;
  const ecs::Group<InputEntity> _moves;
  const ecs::Group<GameEntity> _savedMoves, _locked;
};

}  // namespace

void RegisterPlayerMoveInputSanitizerSystem(SystemRegistry& registry) {
  AddSystem<PlayerMoveInputSanitizerSystem>(registry);
}

}  // namespace match
