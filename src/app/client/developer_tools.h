#pragma once

#include "ui/framework/client_services.h"

namespace ui {
struct ScreenFolder;
}

namespace app {

// Both null in the program that players get.

// A menu over the game, for as long as the function lives; it shows what each session has once that is handed over.
std::function<void(const ui::Services&)> StartDebugMenu();
const ui::ScreenFolder* DeveloperScreens();

}  // namespace app
