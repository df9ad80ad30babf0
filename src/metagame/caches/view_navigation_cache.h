#pragma once

namespace metagame {

// The screens that the player has visited last.
class IMetagameViewNavigationCacheReadonly {
 public:
  virtual ~IMetagameViewNavigationCacheReadonly() = default;
  // These return "Empty History" if there is none.
  virtual std::string CurrentViewPresented() const = 0;
  virtual std::string LastViewPresentedExcept(const std::vector<std::string>& exceptViewlist) const = 0;
  std::string LastViewPresented() const { return LastViewPresentedExcept({}); }
  // True if the name of one of these screens contains `viewName`.
  virtual bool DidPastTroughView(std::string_view viewName) const = 0;
};

class IMetagameViewNavigationCache {
 public:
  virtual ~IMetagameViewNavigationCache() = default;
  virtual void RegisterVisitedView(const std::string& viewName) = 0;
};

}  // namespace metagame
