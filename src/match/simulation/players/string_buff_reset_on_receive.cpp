#include "match/simulation/players/string_buff_reset_on_receive.h"

#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"

namespace match {

StringBuffResetOnReceive::StringBuffResetOnReceive(Contexts& contexts)
    : _contexts(contexts), _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

void StringBuffResetOnReceive::Execute() {
  for (InputEntity& input : _receiveInputs) {
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.receiveBallInput().OwnerId)) {
      if (player.hasGameplayAttributes()) {
        SkillsAttributes& strings = player.gameplayAttributes().CharacterAttributes->StringSkillsAttributes();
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

}  // namespace match
