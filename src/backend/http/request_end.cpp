/*
 * Works out from the bytes received so far where a request ends. Find expects the buffer from the
 * request's first byte at each call; it reads the head once and keeps its progress in _end, which
 * then moves on to the end of the body or from chunk to chunk. SIZE_MAX in _end stands for a size
 * that is too large or unreadable.
 */
#include "backend/http/request_end.h"

#include <arpa/inet.h>

#include "engine/core/text.h"

namespace backend {

static std::string_view FieldOf(std::string_view head, std::string_view name) {
  const size_t field = core::FindIgnoringCase(head, "\r\n" + std::string(name) + ":");
  if (field == std::string_view::npos) return {};
  // The 3 covers the line break and the colon: for "Host", the value begins 7 characters behind
  // the match.
  const std::string_view value = head.substr(field + name.size() + 3);
  return core::Trim(value.substr(0, value.find("\r\n")));
}

std::optional<size_t> RequestEndFinder::Behind(std::string_view mark, std::string_view received,
                                               size_t from) {
  const size_t place = received.find(mark, from);
  if (place != std::string_view::npos) return place + mark.size();
  if (received.size() > from + kLargestHead) _end = SIZE_MAX;
  return std::nullopt;
}

void RequestEndFinder::ReadHead(std::string_view head) {
  _end = head.size();
  _isChunked = core::EqualsIgnoringCase(FieldOf(head, "Transfer-Encoding"), "chunked");
  _expectsContinue = core::EqualsIgnoringCase(FieldOf(head, "Expect"), "100-continue");
  uint32_t client;
  if (inet_pton(AF_INET, std::string(FieldOf(head, "X-Real-IP")).c_str(), &client) == 1) _client = client;
  const std::string_view length = FieldOf(head, "Content-Length");
  // Chunked encoding takes precedence over a length, as in HTTP. The sum stops at SIZE_MAX instead
  // of wrapping round to a small size.
  if (!_isChunked && !length.empty())
    _end += std::min(core::ParseNumber<size_t>(length).value_or(SIZE_MAX), SIZE_MAX - _end);
}

std::optional<size_t> RequestEndFinder::Find(std::string_view received) {
  if (_end == 0) {
    const auto head = Behind("\r\n\r\n", received, 0);
    if (!head) return std::nullopt;
    ReadHead(received.substr(0, *head));
  }
  while (_isChunked && !IsTooLarge()) {
    const auto chunk = Behind("\r\n", received, _end);
    if (!chunk) return std::nullopt;
    size_t size = 0;  // stays 0 if unreadable: the library refuses that
    std::from_chars(received.data() + _end, received.data() + *chunk, size, 16);
    if (size == 0) {
      // Starts at the size line's own line break, so that "0" without trailers matches as well.
      const auto end = Behind("\r\n\r\n", received, *chunk - 2);
      if (!end) return std::nullopt;
      _end = *end;
      _isChunked = false;
    } else {
      // With _end at 100, "5", a line break, "hello" and another line break put the next chunk at
      // 103 + 5 + 2 = 110.
      _end = size > _largest ? SIZE_MAX : *chunk + size + 2;
    }
  }
  return _end <= received.size() ? std::optional(_end) : std::nullopt;
}

}  // namespace backend
