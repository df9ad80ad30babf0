#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/json.h"

namespace match {

ENUM(ConnectionAPI, int32_t, ReliableUdp = 1)

// What the match's `protocolConfig` names, by name or number. A core::Argument when it names nothing.
ConnectionAPI GetConnectionAPI(const json::Value& protocolConfig);

}  // namespace match
