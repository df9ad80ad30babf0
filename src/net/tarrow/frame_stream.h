/*
 * Queues outgoing frames in `unsent` and cuts incoming ones off `received`; Advance moves the
 * bytes over the socket.
 */
#pragma once

#include "net/stream/byte_stream.h"
#include "net/tarrow/frame.h"

namespace net {

// Frames over a connected socket.
class FrameStream : public ByteStream {
 public:
  using ByteStream::ByteStream;
  void Send(const Frame& frame) { frame.AppendTo(unsent); }
  std::optional<Frame> Take(uint32_t largest = Frame::kLargest) { return Frame::Take(received, largest); }
};

}  // namespace net
