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

// All null in the program that players get.

// A menu over the game, for as long as the function lives; it shows what each session has once that is handed over.
using DebugMenuSetup =
    std::function<void(const ui::Services&, std::shared_ptr<const analytics::AnalyticsLoadingState>)>;
DebugMenuSetup StartDebugMenu();
const ui::ScreenFolder* DeveloperScreens();
// The short match against the coach, for as long as the result lives.
[[nodiscard]] core::Connection ShowCoachsMatch(std::function<void()> play);
// How a match stands bad ones, for as long as the result lives.
[[nodiscard]] core::Connection ShowConnections(LocalServer& match);

}  // namespace app
