/*
 * Scales the power and accuracy of all strokes with the share of stamina that is left. The trigger
 * system begins the move once the player has stamina, the bonus system works out the share and
 * stores it in the component, and the clean-up system clears the share and ends the move when
 * stamina runs out.
 */
#include "match/model/components/focused_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// The more the player has left of the stamina that they began the point with, the stronger all their strokes.
namespace match::moves {

namespace {

using G = GameMatcher;

class FocusedSystem : public BonusSystem {
 public:
  explicit FocusedSystem(Contexts& contexts) : BonusSystem(contexts, G::Focused) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    FocusedComponent& move = player.focused();
    const StaminaComponent& stamina = player.stamina();
    // A CurrentValue of 60 and a RallyValue of 80 give 0.75. A negative CurrentValue counts as 0,
    // and a RallyValue of 0 gives 0 instead of a division by zero.
    SetStaminaShare(player, move.NormalizedOwnStamina,
                    stamina.RallyValue > 0 ? std::max(stamina.CurrentValue, 0.f) / stamina.RallyValue : 0);
    // Reading the share back from the component keeps the bonus in step with the value that is
    // stored there.
    const float left = move.NormalizedOwnStamina;
    for (const StrokeType stroke :
         {StrokeType::Forehand, StrokeType::Backhand, StrokeType::Service, StrokeType::Volley})
      attributes.UpdateStrokeBonus(stroke, NormalizeBuff(move.StrokesPowerBuff, 1, left),
                                   NormalizeBuff(move.StrokesAccuracyBuff, 1, left));
  }
};

class FocusedCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit FocusedCleanUpSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(
            G::AllOf(G::GameplayAttributes, G::Focused, G::Stamina, G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      if (player.stamina().CurrentValue > 0) continue;
      // Raise runs only while the move is triggered, so the share has to be cleared here or the
      // last one would remain in the component.
      player.focused().NormalizedOwnStamina = 0;
      EndMove(player);
    }
  }

 private:
  const ecs::Group<GameEntity> _players;
};

class FocusedTriggerSystem : public StaminaTriggerSystem {
 public:
  explicit FocusedTriggerSystem(Contexts& contexts) : StaminaTriggerSystem(contexts, G::Focused) {}
};

}  // namespace

void RegisterFocused(SystemRegistry& registry) {
  AddMove<FocusedSystem, FocusedCleanUpSystem, FocusedTriggerSystem>(registry, G::Focused, "FocusedSystems",
                                                                     "FocusedVisualSystem");
}

}  // namespace match::moves
