#pragma once

namespace metagame {

// Which screens the player has just been on.
class IMetagameViewNavigationCacheReadonly {
 public:
  virtual ~IMetagameViewNavigationCacheReadonly() = default;
  // All give "Empty History" where there is none.
  virtual std::string CurrentViewPresented() const = 0;
  virtual std::string LastViewPresentedExcept(const std::vector<std::string>& exceptViewlist) const = 0;
  std::string LastViewPresented() const { return LastViewPresentedExcept({}); }
  virtual bool DidPastTroughView(std::string_view viewName) const = 0;  // also as a part of a view's name
};

class IMetagameViewNavigationCache {
 public:
  virtual ~IMetagameViewNavigationCache() = default;
  virtual void RegisterVisitedView(const std::string& viewName) = 0;
};

}  // namespace metagame
