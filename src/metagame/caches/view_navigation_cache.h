#pragma once

namespace metagame {

// Which screens the player has just been on.
class IMetagameViewNavigationCache {
 public:
  virtual ~IMetagameViewNavigationCache() = default;
  virtual void RegisterVisitedView(const std::string& viewName) = 0;
};

}  // namespace metagame
