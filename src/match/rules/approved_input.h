#pragma once

namespace match {

class Contexts;
class InputEntity;

// The match server's own inputs, for its bots and for players who ran out of time: like those of a remote
// player, but approved at once. For the caller to fill with one input.
InputEntity& CreateApprovedInput(Contexts& contexts);

int32_t GlobalTick(Contexts& contexts);

}  // namespace match
