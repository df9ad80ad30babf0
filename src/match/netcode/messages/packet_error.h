#pragma once

#include "engine/core/error.h"

namespace match {

// A packet, snapshot or file that doesn't hold what it should. Readers throw nothing else. Transports catch
// it once a packet: message code lets it pass.
class PacketError : public core::Error {
 public:
  using Error::Error;
};

}  // namespace match
