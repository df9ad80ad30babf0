#pragma once

#include "liveops/api/i_automated_navigation.h"

namespace liveops {

// Knows no places until the menus exist.
class AutomatedNavigation final : public IAutomatedNavigation {
 public:
  void Execute(const metagame::NavigationData& data) override;
  void SetNavigations(Requests requests) override { _navigationRequests = std::move(requests); }

 private:
  Requests _navigationRequests;
};

}  // namespace liveops
