/*
 * Scales serve and volley bonuses with the stacks of the player's SignatureMoveTrigger. The
 * deficit base classes handle the start and the end of the move, and are bound here to the
 * OneHitOnePoint component. Only the strength of the bonuses is worked out in this code, afresh
 * from the current stacks on each call of Raise.
 */
#include "match/model/components/one_hit_one_point_component.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// The further the player is behind, the better they serve and volley.
namespace match::moves {

namespace {

using G = GameMatcher;

class OneHitOnePointCleanUpSystem : public DeficitCleanUpSystem {
 public:
  explicit OneHitOnePointCleanUpSystem(Contexts& contexts)
      : DeficitCleanUpSystem(contexts, G::OneHitOnePoint) {}
};

class OneHitOnePointTriggerSystem : public DeficitTriggerSystem<&GameEntity::oneHitOnePoint> {
 public:
  explicit OneHitOnePointTriggerSystem(Contexts& contexts)
      : DeficitTriggerSystem(contexts, G::OneHitOnePoint) {}
};

class OneHitOnePointSystem : public BonusSystem {
 public:
  explicit OneHitOnePointSystem(Contexts& contexts) : BonusSystem(contexts, G::OneHitOnePoint) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const OneHitOnePointComponent& move = player.oneHitOnePoint();
    // Grows in equal steps per stack. With a highest factor of 1.5, a MaxPointDiference of 5 and 2
    // stacks, the result is 0.5 / 5 * 2 + 1 = 1.2. Without stacks it is 1.
    const auto factor = [&](float highest) {
      return NormalizeBuff(highest, move.MaxPointDiference, StacksOf(player));
    };
    attributes.UpdateStrokeBonus(StrokeType::Service, factor(move.MaxPowerBuff),
                                 factor(move.MaxAccuracyBuff));
    // Volleys gain power only: their accuracy factor stays at 1, whatever the stacks.
    attributes.UpdateStrokeBonus(StrokeType::Volley, factor(move.MaxVolleyPowerBuff), 1);
  }
};

}  // namespace

void RegisterOneHitOnePoint(SystemRegistry& registry) {
  AddMove<OneHitOnePointCleanUpSystem, OneHitOnePointTriggerSystem, OneHitOnePointSystem>(
      registry, G::OneHitOnePoint, "OneHitOnePointSystems", "OneHitOnePointVisualSystem");
}

}  // namespace match::moves
