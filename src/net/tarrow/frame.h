#pragma once

#include "engine/core/error.h"

namespace net {

// What travels between a client and the metagame's front end: a length of 4 bytes, little-endian, then a
// kind, the request's id, the route behind its length of 2 bytes, and the body, usually JSON.
struct Frame {
  enum class Kind : uint8_t { Handshake, Request, Notify, Response, Error, Push, Heartbeat, Kick };

  Kind kind{};
  uint32_t id = 0;  // of the request that this is or answers
  std::string route, body;

  void AppendTo(std::string& out) const;
  // Takes the first frame off `bytes`. Returns nullopt until the frame is complete. Throws core::Format if it
  // is invalid, or larger than the other side may send.
  static constexpr uint32_t kLargest = 64 << 20;
  static std::optional<Frame> Take(std::string& bytes, uint32_t largest = kLargest);

  // A handshake with this id says that the client can unpack bodies. Pack compresses large bodies, for such
  // clients only. Unpack leaves other bodies as they are, as no JSON begins like a compressed one. It throws
  // core::Format if a body is damaged or would become too large.
  static constexpr uint32_t kClientCanUnpack = 1;
  void Pack();
  void Unpack(uint32_t largest = kLargest);
};

}  // namespace net
