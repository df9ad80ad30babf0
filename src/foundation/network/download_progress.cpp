/*
 * Sends a download and reports on it from two sides. The request's hooks write byte counts into a
 * shared Counted, and Report reads them at each interval. When the request ends, a continuation
 * stops Report and makes the final call. Each start cancels the previous listening, so one round
 * reports at a time.
 */
#include "foundation/network/download_progress.h"

#include "engine/core/delay.h"
#include "engine/core/text.h"

namespace foundation {

// In bytes, written by the network's thread. `Earlier` counts what previous requests have downloaded.
struct DownloadProgress::Counted {
  std::atomic<uint64_t> Earlier = 0, Length = 0,
                        Received = 0;  // `Length` is this answer's, 0 if unknown

  // With 100 bytes from before, a length of 300 and 50 received, this is 150 / 400, or 37.5
  // percent.
  float Percent() const { return float(double(Earlier + Received) / double(Earlier + Length) * 100); }
};

core::Task<http::Response> DownloadProgress::StartListening(http::Request request, OnProgress onProgress,
                                                            OnFailure onFailure, double callbackInterval,
                                                            const core::CancelToken& token) {
  StopListening();
  _listening = core::CancelSource();
  const auto counted = std::make_shared<Counted>();
  const auto range = DownloadHelper::TryGetRangeHeaderValues(request);
  request.onHeaders = [counted, begin = range ? range->Begin : 0](const http::Response& answer) {
    constexpr int32_t kPartialContent = 206;  // servers that ignore "Range" begin anew
    // Without this status the answer holds the whole file, so Earlier stays 0 and the earlier
    // bytes aren't counted twice.
    if (answer.status == kPartialContent) counted->Earlier = begin;
    counted->Length = core::ParseNumber<uint64_t>(answer.Header("content-length")).value_or(0);
  };
  request.onProgress = [counted](uint64_t received) { counted->Received = received; };

  const core::Task<http::Response> answer = http::Send(std::move(request), token);
  Report(counted, onProgress, callbackInterval).Forget();
  answer.Then(this, [this, listening = _listening.Token(), onProgress = std::move(onProgress),
                     onFailure = std::move(onFailure)](const core::Task<http::Response>& ended) {
    // A newer round may have begun; returning here keeps this one from cancelling it below.
    if (listening.IsCancelled()) return;
    // Comes before the callbacks, so that one of them may start the next download without having
    // it stopped here.
    StopListening();
    if (DownloadHelper::IsError(ended)) {
      if (onFailure) onFailure(FailureInfo::FromRequest(ended));
    } else if (onProgress) {
      onProgress({.IsDone = true, .PercentCompleted = 100});
    }
  });
  return answer;
}

core::Task<> DownloadProgress::Report(std::shared_ptr<Counted> counted, OnProgress onProgress,
                                      double interval) {
  // Taken before the first wait, as a later StartListening replaces _listening.
  const core::CancelToken listening = _listening.Token();
  while (onProgress) {
    const core::Task<> pause = core::RealDelay(interval, listening);
    co_await pause;
    // Until the headers bring a length, there is nothing to divide by.
    if (counted->Length > 0) onProgress({.PercentCompleted = counted->Percent()});
  }
}

}  // namespace foundation
