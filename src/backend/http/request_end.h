#pragma once

namespace backend {

// Where a request of HTTP ends that comes in bit by bit.
class RequestEnd {
 public:
  static constexpr size_t kLargestHead = 64 << 10;

  explicit RequestEnd(size_t largestBody) : _largest(largestBody + kLargestHead) {}

  // How much of what has come is the request; none while it isn't whole.
  std::optional<size_t> Find(std::string_view received);
  bool IsTooLarge() const { return _end > _largest; }
  // Some clients wait with the body until they hear that it is wanted. True once.
  bool AsksForLeave() { return std::exchange(_asksForLeave, false); }

 private:
  void ReadHead(std::string_view head);
  // Behind the next such mark, which can't be far.
  std::optional<size_t> Behind(std::string_view mark, std::string_view received, size_t from);

  const size_t _largest;
  size_t _end = 0;  // as far as is known; of the head, when it has come
  bool _isChunked = false;
  bool _asksForLeave = false;
};

}  // namespace backend
