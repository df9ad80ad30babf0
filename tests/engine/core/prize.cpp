#include "engine/core/prize.h"

#include "engine/core/fields.h"

FIELDS(shop::Prize, {"ItemId", &R::ItemId}, {"Kind", &R::Kind, json::Plain, "type"})
