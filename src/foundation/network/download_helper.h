#pragma once

#include "engine/http/http_client.h"

namespace foundation {

// Facts about requests that have ended.
struct DownloadHelper {
  using Request = core::Task<http::Response>;
  static bool WasAborted(const Request& request) { return request.IsCancelled(); }  // by the sender
  static bool IsError(const Request& request) { return WasAborted(request) || !request.Get().IsSuccess(); }

  // The part that the header "Range" asks for: "bytes=100-199", or "bytes=100-" for all that follows.
  struct Range {
    uint64_t Begin = 0;
    std::optional<uint64_t> End;
    bool operator==(const Range&) const = default;
  };
  static std::optional<Range> TryGetRangeHeaderValues(const http::Request& request);
};

enum class FailureKind : uint8_t {
  Http,          // the server refused
  Network,       // no answer, or an incomplete one
  RequestPaused  // cancelled by the sender
};

struct FailureInfo {
  FailureKind Kind = FailureKind::Http;
  std::string Message;
  int32_t ResponseCode = 0;  // 0: there was no answer

  static FailureInfo FromRequest(const DownloadHelper::Request& request);
};

}  // namespace foundation
