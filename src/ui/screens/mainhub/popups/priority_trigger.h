#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace configuration {
struct MainHubPresenterConfiguration;
}

namespace ui {

// How the player has come home: with the program's start, after the game began anew, from another tab, or from a
// screen or a match that had hidden the hub.
ENUM(LifecycleState, int32_t, ColdStart, Restart, TabTransition, RegainFocus)

using MainHubTriggers = std::vector<MainHubTrigger>;

// In which order popups are tried.
class IPriorityTrigger {
 public:
  virtual ~IPriorityTrigger() = default;
  virtual MainHubTriggers GetPriorityTriggers(LifecycleState state) = 0;
  // Those that still show once the usual number has shown.
  MainHubTriggers GetPriorityTriggersMandatoryOnly(LifecycleState state);

  // As the operators want it now.
  static std::unique_ptr<IPriorityTrigger> Create(
      const configuration::MainHubPresenterConfiguration& configuration);
  // By name in any letter case, or by number. Those that nobody knows are left out.
  static MainHubTriggers ConvertToMainHubTriggerList(std::span<const std::string> names);

  explicit IPriorityTrigger(const configuration::MainHubPresenterConfiguration& configuration);

 protected:
  const std::shared_ptr<const configuration::MainHubPresenterConfiguration> _configuration;
};

}  // namespace ui
