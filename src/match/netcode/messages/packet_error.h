#pragma once

#include "engine/core/error.h"

namespace match {

// A packet, snapshot or file doesn't hold what it should. Readers throw nothing else. Transports catch it for
// each packet, so code that reads messages needn't.
class PacketError : public core::Error {
 public:
  using Error::Error;
};

}  // namespace match
