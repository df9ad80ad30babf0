#pragma once

#include "platform/rules/remote_actions.h"
#include "ui/framework/client_services.h"

namespace liveops {

// Makes the game follow the rules that operators write. `address` is that of the rules' service; operators
// can replace it in their settings. Returns null without analytics, because then nobody knows what players
// do.
std::shared_ptr<platform::RemoteActions> CreateRemoteActions(
    const ui::Services& services, std::string address, const std::shared_ptr<platform::IPopupTool>& popupTool,
    std::function<void()> onRules);

// Executes the actions of rules, except for showing popups. Unknown types do nothing but count as executed.
void ExecuteLiveOpsAction(const ui::Services& services, const platform::ApiConfig::Action& action);

}  // namespace liveops
