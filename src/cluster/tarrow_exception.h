#pragma once

#include "engine/core/error.h"

namespace cluster {

class TarrowException : public core::Error {
 public:
  using Error::Error;
};

class TarrowTimeoutException final : public TarrowException {
 public:
  using TarrowException::TarrowException;
};

// The server doesn't know the remote, or is gone.
class TarrowRouteNotFoundException final : public TarrowException {
 public:
  using TarrowException::TarrowException;
};

namespace codes {
inline constexpr std::string_view NotFound = "TRW-404", Failed = "TRW-500", Timeout = "TRW-504";
}

}  // namespace cluster
