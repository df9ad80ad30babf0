#pragma once

#include "engine/core/enumeration.h"

namespace net {

ENUM(TarrowNetWorkState, int32_t, Closed, Connecting, FailToConnect, Connected, Disconnected, Timeout, Error,
     Kicked)
ENUM(TarrowClientState, int32_t, Inited, Connecting, Connected, Disconnecting, Unknown)

ENUM(TarrowLogLevel, int32_t, Debug, Info, Warn, Error, Disable)

// Why a connection failed or ended.
struct NetworkError {
  std::string Error, Description;
};

// Why a request failed: the server's own error, or one of the client ("TRW-LIB-…") if no answer came.
struct TarrowError {
  std::string Code, Msg;
  std::optional<std::vector<std::pair<std::string, std::string>>> Metadata;
};

}  // namespace net
