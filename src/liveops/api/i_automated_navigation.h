#pragma once

#include "metagame/requests/navigation_data.h"

namespace liveops {

// One way to a place in the menus.
class INavigationRequest {
 public:
  virtual ~INavigationRequest() = default;
  virtual void Navigate(const std::string& target) = 0;
  virtual void SetCallback(std::function<void()> callback) = 0;
  virtual metagame::NavigationData GetNavigationData() const = 0;
};

// Leads the player to a place in the menus by its name, for code that doesn't know the menus: popups that
// operators send, links from outside, quests.
class IAutomatedNavigation {
 public:
  using Requests = std::vector<std::shared_ptr<INavigationRequest>>;

  virtual ~IAutomatedNavigation() = default;
  virtual void Execute(const metagame::NavigationData& data) = 0;  // no-op for unknown places
  virtual void SetNavigations(Requests requests) = 0;              // replaces the former ones
};

}  // namespace liveops
