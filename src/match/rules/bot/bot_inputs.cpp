#include "match/rules/bot/bot_inputs.h"

#include "engine/core/rect.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"

namespace match {

int32_t GlobalTick(Contexts& contexts) { return contexts.game.globalClockEntity()->clock().Tick; }

InputEntity& CreateApprovedInput(Contexts& contexts) {
  InputEntity& input = contexts.input.CreateEntity();
  input.isApproved(true);
  return input;
}

core::Vector3 DrawPointIn(const core::Rect& rect, MatchRandom& random) {
  const float x = random.Range(rect.XMin(), rect.XMax());
  return {x, 0, random.Range(rect.YMin(), rect.YMax())};
}

}  // namespace match
