#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/time.h"

namespace assets {

// Several promises of any kind, for who can begin only once all have come. A bundle without the asset has come, too.
//
//   _art = core::Make<AssetPromiseComposite>(portrait, look);
//   _art->OnAllCompleted([this] { Show(); });
class AssetPromiseComposite : public core::Object {
 public:
  static constexpr double MonitorCompletionTimeout = 10;  // seconds, after which nobody hears of them

  template <class... T>
  explicit AssetPromiseComposite(const std::shared_ptr<AssetPromise<T>>&... promises)
      : _missing(sizeof...(promises)) {
    (_coming.push_back(promises->OnComplete([this](const auto&) { OnCompleted(); })), ...);
  }

  // Once; at once if they are there.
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
