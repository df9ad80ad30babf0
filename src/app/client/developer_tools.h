#pragma once

#include "engine/core/event.h"
#include "ui/framework/client_services.h"

namespace analytics {
class AnalyticsLoadingState;
}
namespace ui {
struct ScreenFolder;
}

namespace app {

class LocalServer;

// In the program that players get, these functions do nothing and return null.

// Shows a menu over the game while the returned function is alive. Call that function with each session's
// services, to add them to the menu.
using DebugMenuSetup =
    std::function<void(const ui::Services&, std::shared_ptr<const analytics::AnalyticsLoadingState>)>;
DebugMenuSetup StartDebugMenu();
const ui::ScreenFolder* DeveloperScreens();
// Offers the short match with the coach in the menu while the result is alive.
[[nodiscard]] core::Connection ShowCoachsMatch(std::function<void()> play);
// Adds switches to the menu that break the match's connections, to test how it copes. They stay while the
// result is alive.
[[nodiscard]] core::Connection ShowConnections(LocalServer& match);

}  // namespace app
