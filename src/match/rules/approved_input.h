#pragma once

namespace match {

class Contexts;
class InputEntity;

// Creates an input of the match server itself, for its bots and for players who ran out of time. It is like a
// remote player's, but already approved. The caller adds the input's component.
InputEntity& CreateApprovedInput(Contexts& contexts);

int32_t GlobalTick(Contexts& contexts);

}  // namespace match
