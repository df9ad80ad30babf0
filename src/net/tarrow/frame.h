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
  // Takes the first frame off the bytes; none until all of it is there. Throws core::Format when this is no
  // frame, or one larger than the other side may send.
  static constexpr uint32_t kLargest = 64 << 20;
  static std::optional<Frame> Take(std::string& bytes, uint32_t largest = kLargest);

  // Large bodies travel packed to clients whose handshake has this id. No JSON begins like a packed one. Unpacking leaves
  // others as they are, and throws core::Format when one is broken or would be larger.
  static constexpr uint32_t kUnpacks = 1;
  void Pack();
  void Unpack(uint32_t largest = kLargest);
};

}  // namespace net
