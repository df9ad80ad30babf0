#pragma once

#include "match/netcode/messages/input_message_type.h"

namespace match {

// Keeps the state that a player's input led to, for replays.
class IInputStateRecorder {
 public:
  virtual ~IInputStateRecorder() = default;
  virtual void Record(InputMessageType inputType, int32_t ownerId) = 0;
};

}  // namespace match
