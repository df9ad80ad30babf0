/*
 * Lists the kinds of item that PlayerItem::Type can hold.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(ItemType, int32_t, CHARACTER, RACKET, SHOES, GRIP, WRISTBAND, TRAINER, WORKOUT, STRING)

}  // namespace match
