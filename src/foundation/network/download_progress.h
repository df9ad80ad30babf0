#pragma once

#include "foundation/network/download_helper.h"

namespace foundation {

struct ProgressInfo {
  bool IsDone = false;
  float PercentCompleted = 0;
};

// Reports a download's progress and how it ends. If the header "Range" continues an earlier attempt, the
// progress includes what that one has received.
//
//   const auto progress = core::Make<DownloadProgress>();
//   const auto answer = progress->StartListening({.url = url}, showPercent, showFailure, 0.5);
class DownloadProgress final : public core::Object {
 public:
  using OnProgress = std::function<void(const ProgressInfo&)>;
  using OnFailure = std::function<void(const FailureInfo&)>;

  // Sends the request; its onHeaders and onProgress are replaced. Reports progress every `callbackInterval`
  // seconds once the answer's length is known, and at the end. Either callback may be null.
  core::Task<http::Response> StartListening(http::Request request, OnProgress onProgress, OnFailure onFailure,
                                            double callbackInterval, const core::CancelToken& token = {});
  void StopListening() { _listening.Cancel(); }  // the download goes on

 private:
  struct Counted;
  core::Task<> Report(std::shared_ptr<Counted> counted, OnProgress onProgress, double interval);

  core::CancelSource _listening;
};

}  // namespace foundation
