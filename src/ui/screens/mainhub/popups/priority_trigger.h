#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace configuration {
struct MainHubPresenterConfiguration;
}

namespace ui {

// How the player came home: by starting the program, after a restart of the game, from another tab, or from a
// screen or match that had hidden the hub.
ENUM(LifecycleState, int32_t, ColdStart, Restart, TabTransition, RegainFocus)

using MainHubTriggers = std::vector<MainHubTrigger>;

// Decides in which order popups are tried.
class IPriorityTrigger {
 public:
  virtual ~IPriorityTrigger() = default;
  virtual MainHubTriggers GetPriorityTriggers(LifecycleState state) = 0;
  // Returns the popups that are still shown after the usual number of popups.
  MainHubTriggers GetPriorityTriggersMandatoryOnly(LifecycleState state);

  // Creates the kind of order that operators have chosen.
  static std::unique_ptr<IPriorityTrigger> Create(
      const configuration::MainHubPresenterConfiguration& configuration);
  // Accepts names in any letter case, and numbers. Unknown ones are left out.
  static MainHubTriggers ConvertToMainHubTriggerList(std::span<const std::string> names);

  explicit IPriorityTrigger(const configuration::MainHubPresenterConfiguration& configuration);

 protected:
  const std::shared_ptr<const configuration::MainHubPresenterConfiguration> _configuration;
};

}  // namespace ui
