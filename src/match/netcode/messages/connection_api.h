#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/json.h"

namespace match {

ENUM(ConnectionAPI, int32_t, ReliableUdp = 1)

// Returns the API that `protocolConfig` asks for, by name or number. Throws core::Argument for unknown names.
ConnectionAPI GetConnectionAPI(const json::Value& protocolConfig);

}  // namespace match
