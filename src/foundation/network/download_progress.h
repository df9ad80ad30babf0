#pragma once

#include "foundation/network/download_helper.h"

namespace foundation {

struct ProgressInfo {
  bool IsDone = false;
  float PercentCompleted = 0;
};

// Tells how far a download is, and how it ends. One that goes on where an earlier attempt stopped, by the header
// "Range", counts what that one has brought.
//
//   const auto progress = core::Make<DownloadProgress>();
//   const auto answer = progress->StartListening({.url = url}, showPercent, showFailure, 0.5);
class DownloadProgress final : public core::Object {
 public:
  using OnProgress = std::function<void(const ProgressInfo&)>;
  using OnFailure = std::function<void(const FailureInfo&)>;

  // Sends the request, whose onHeaders and onProgress are this class's own. Calls back every so many seconds once the
  // answer's length is known, and at the end. Either callback may be missing.
  core::Task<http::Response> StartListening(http::Request request, OnProgress onProgress, OnFailure onFailure,
                                            double callbackInterval, const core::CancelToken& token = {});
  void StopListening() { _listening.Cancel(); }  // the download goes on

 private:
  struct Counted;
  core::Task<> Report(std::shared_ptr<Counted> counted, OnProgress onProgress, double interval);

  core::CancelSource _listening;
};

}  // namespace foundation
