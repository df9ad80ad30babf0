#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/time.h"

namespace assets {

// Waits until several promises of any kind have completed. A promise whose bundle lacks the asset counts as
// completed, too.
//
//   _art = core::Make<AssetPromiseComposite>(portrait, look);
//   _art->OnAllCompleted([this] { Show(); });
class AssetPromiseComposite : public core::Object {
 public:
  static constexpr double MonitorCompletionTimeout = 10;  // seconds; after that, the callback never runs

  template <class... T>
  explicit AssetPromiseComposite(const std::shared_ptr<AssetPromise<T>>&... promises)
      : _missing(sizeof...(promises)) {
    (_coming.push_back(promises->OnComplete([this](const auto&) { OnCompleted(); })), ...);
  }

  // Calls `callback` once: when all promises have completed, or at once if they already have.
  void OnAllCompleted(std::function<void()> callback) {
    if (_missing == 0)
      callback();
    else
      _onAllCompleted = std::move(callback);
  }

 private:
  void OnCompleted() {
    if (core::Time::Now() - _start > MonitorCompletionTimeout || --_missing > 0) return;
    if (const auto callback = std::exchange(_onAllCompleted, nullptr)) callback();
  }

  size_t _missing;
  const double _start = core::Time::Now();
  std::function<void()> _onAllCompleted;
  std::vector<core::Connection> _coming;
};

}  // namespace assets
