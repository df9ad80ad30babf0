/*
 * Reads the global clock's tick and creates input entities that are approved from the start.
 */
#include "match/rules/approved_input.h"

#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"

namespace match {

// The global clock entity must exist before this is called.
int32_t GlobalTick(Contexts& contexts) { return contexts.game.globalClockEntity()->clock().Tick; }

InputEntity& CreateApprovedInput(Contexts& contexts) {
  InputEntity& input = contexts.input.CreateEntity();
  input.isApproved(true);
  return input;
}

}  // namespace match
