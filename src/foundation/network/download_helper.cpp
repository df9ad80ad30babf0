/*
 * Reads the "Range" header of a request and sorts failed requests into kinds. Parsing gives
 * nothing for whatever it doesn't understand, so callers can treat that like a missing header.
 */
#include "foundation/network/download_helper.h"

#include "engine/core/text.h"

namespace foundation {

std::optional<DownloadHelper::Range> DownloadHelper::TryGetRangeHeaderValues(const http::Request& request) {
  const auto header = std::ranges::find_if(
      request.headers, [](const auto& entry) { return core::EqualsIgnoringCase(entry.first, "range"); });
  constexpr std::string_view kUnit = "bytes=";
  if (header == request.headers.end() || !header->second.starts_with(kUnit)) return std::nullopt;
  const std::string_view range = std::string_view(header->second).substr(kUnit.size());
  // Commas are refused here, so a list of several ranges gives nothing.
  if (range.find_first_not_of("0123456789-") != range.npos) return std::nullopt;
  const size_t hyphen = range.find('-');
  const auto begin = core::ParseNumber<uint64_t>(range.substr(0, hyphen));
  if (hyphen == range.npos || !begin) return std::nullopt;
  // In "100-" the hyphen is at 3 and the size is 4: the end stays open.
  if (hyphen + 1 == range.size()) return Range{*begin, {}};
  const auto end = core::ParseNumber<uint64_t>(range.substr(hyphen + 1));
  return end ? std::optional(Range{*begin, end}) : std::nullopt;
}

// Meant for requests for which IsError holds, since a success would come out as Http. Cancellation
// is checked first, so Get is called only on requests that weren't cancelled.
FailureInfo FailureInfo::FromRequest(const DownloadHelper::Request& request) {
  if (DownloadHelper::WasAborted(request)) return {FailureKind::RequestPaused, "request aborted"};
  const http::Response& answer = request.Get();
  if (!answer.HasAnswer()) return {FailureKind::Network, answer.error};
  return {FailureKind::Http, "HTTP " + std::to_string(answer.status), answer.status};
}

}  // namespace foundation
