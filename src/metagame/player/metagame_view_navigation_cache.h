#pragma once

#include "metagame/caches/view_navigation_cache.h"

namespace metagame {

// The last few screens that the player has visited. Lives as long as the program: it outlasts restarts of the
// game.
class MetagameViewNavigationCache final : public IMetagameViewNavigationCache,
                                          public IMetagameViewNavigationCacheReadonly {
 public:
  void RegisterVisitedView(const std::string& viewName) override {
    if (viewName == CurrentViewPresented()) return;
    if (_history.size() == kNavigationHistorySize) _history.pop_front();
    _history.push_back(viewName);
  }

  std::string CurrentViewPresented() const override {
    return _history.empty() ? kEmptyHistory : _history.back();
  }
  std::string LastViewPresentedExcept(const std::vector<std::string>& exceptViewlist) const override {
    for (size_t i = _history.size(); i-- > 1;)
      if (std::ranges::count(exceptViewlist, _history[i - 1]) == 0) return _history[i - 1];
    return kEmptyHistory;
  }
  bool DidPastTroughView(std::string_view viewName) const override {
    return std::ranges::any_of(
        _history, [&](const std::string& view) { return view.find(viewName) != std::string::npos; });
  }

 private:
  static constexpr size_t kNavigationHistorySize = 5;
  static constexpr const char* kEmptyHistory = "Empty History";

  std::deque<std::string> _history;  // the oldest first
};

}  // namespace metagame
