#pragma once

#include "ui/framework/client_services.h"

namespace analytics {
class AnalyticsLoadingState;
}
namespace ui {
struct ScreenFolder;
}

namespace app {

// Both null in the program that players get.

// A menu over the game, for as long as the function lives; it shows what each session has once that is handed over.
using DebugMenuSetup =
    std::function<void(const ui::Services&, std::shared_ptr<const analytics::AnalyticsLoadingState>)>;
DebugMenuSetup StartDebugMenu();
const ui::ScreenFolder* DeveloperScreens();

}  // namespace app
