#pragma once

namespace backend {

// Finds the end of an HTTP request that comes in bit by bit.
class RequestEndFinder {
 public:
  static constexpr size_t kLargestHead = 64 << 10;

  explicit RequestEndFinder(size_t largestBody) : _largest(largestBody + kLargestHead) {}

  // Returns how much of `received` belongs to the request, or nullopt while it isn't complete.
  std::optional<size_t> Find(std::string_view received);
  bool IsTooLarge() const { return _end > _largest; }
  size_t LeastSize() const { return _end; }  // as far as the request's size is known
  // True once, if the client waits for "100 Continue" before it sends the body.
  bool ConsumeExpectContinue() { return std::exchange(_expectsContinue, false); }
  // The address for which a proxy sends the request, if its head says so (X-Real-IP).
  std::optional<uint32_t> Client() const { return _client; }

 private:
  void ReadHead(std::string_view head);
  // Returns the position behind the next `mark`, or nullopt if it hasn't arrived. If `received` is already
  // too long without it, the request counts as too large.
  std::optional<size_t> Behind(std::string_view mark, std::string_view received, size_t from);

  const size_t _largest;
  size_t _end = 0;  // of the head, and once known, of the whole request
  bool _isChunked = false;
  bool _expectsContinue = false;
  std::optional<uint32_t> _client;
};

}  // namespace backend
