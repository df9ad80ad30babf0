#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Removes the effects that the player's string had on their last stroke.
class StringBuffResetOnReceive : public ecs::OccasionalSystem {
 public:
  explicit StringBuffResetOnReceive(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)),
        _contexts(contexts),
        _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

  void Execute() override {
    for (InputEntity& input : _receiveInputs) {
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.receiveBallInput().OwnerId)) {
        if (player.hasGameplayAttributes()) {
          SkillsAttributes& strings =
              player.gameplayAttributes().CharacterAttributes->StringSkillsAttributes();
          strings.LongCatch.BeginReceive(input.receiveBallInput().SimulationTick);
          strings.QuickCatch.BeginReceive(input.receiveBallInput().SimulationTick);
        }
        if (player.hasPowerBuff()) player.RemovePowerBuff();
        if (player.hasScoreBuff()) player.RemoveScoreBuff();
        if (player.hasQuickCatch() && player.hasBallScoreOverride()) {
          player.RemoveQuickCatch();
          player.RemoveBallScoreOverride();
        }
        if (player.isLongCatchBoost() && player.hasBallScoreOverride()) {
          player.isLongCatchBoost(false);
          player.RemoveBallScoreOverride();
        }
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace

void RegisterStringBuffResetOnReceive(SystemRegistry& registry) {
  AddSystem<StringBuffResetOnReceive>(registry);
}

}  // namespace match
