#pragma once

#include "platform/rules/remote_actions.h"
#include "ui/framework/client_services.h"

namespace liveops {

// Lets the game follow the rules that operators write. `address` is their service's, unless operators name another.
// Null without analytics: nobody would hear what players do.
std::shared_ptr<platform::RemoteActions> CreateRemoteActions(
    const ui::Services& services, std::string address, const std::shared_ptr<platform::IPopupTool>& popupTool,
    std::function<void()> onRules);

// What rules do in the game besides showing popups. Actions of other types are nobody's, they only count.
void ExecuteLiveOpsAction(const ui::Services& services, const platform::ApiConfig::Action& action);

}  // namespace liveops
