#include "app/client/developer_tools.h"

#ifdef RUDARA_DEVTOOLS
#include "devtools/developer_menu.h"
#endif

namespace app {

#ifdef RUDARA_DEVTOOLS

DebugMenuSetup StartDebugMenu() {
  return [menu = core::Make<devtools::DeveloperMenu>()](const ui::Services& services, auto loading) {
    menu->SetupSession(services, std::move(loading));
  };
}
const ui::ScreenFolder* DeveloperScreens() { return &devtools::Screens; }

#else

DebugMenuSetup StartDebugMenu() { return nullptr; }
const ui::ScreenFolder* DeveloperScreens() { return nullptr; }

#endif

}  // namespace app
