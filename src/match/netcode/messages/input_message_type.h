/*
 * Lists the kinds of input. TypeOf casts an InputPayload's variant index to this enum, so both
 * must keep the same order.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(InputMessageType, int32_t, BoosterActivationInput, EmojiInput, ForfeitInput, StrokeInput, MoveInput,
     ThrowInput, ReceiveBallInput, TimeToOpponentStrikeInput, NoStrokeInput, InvalidInput)

}  // namespace match
