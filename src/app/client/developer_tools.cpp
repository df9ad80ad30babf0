#include "app/client/developer_tools.h"

#ifdef RUDARA_DEVTOOLS
#include "devtools/developer_menu.h"
#endif

namespace app {

#ifdef RUDARA_DEVTOOLS

std::function<void(const ui::Services&)> StartDebugMenu() {
  return [menu = core::Make<devtools::DeveloperMenu>()](const ui::Services& services) {
    menu->SetupSession(services);
  };
}
const ui::ScreenFolder* DeveloperScreens() { return &devtools::Screens; }

#else

std::function<void(const ui::Services&)> StartDebugMenu() { return nullptr; }
const ui::ScreenFolder* DeveloperScreens() { return nullptr; }

#endif

}  // namespace app
