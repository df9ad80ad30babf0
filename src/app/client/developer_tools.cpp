#include "app/client/developer_tools.h"

#include "app/client/local_server.h"

#ifdef RUDARA_DEVTOOLS
#include "devtools/developer_menu.h"
#include "devtools/menu/option.h"
#endif

namespace app {

#ifdef RUDARA_DEVTOOLS

DebugMenuSetup StartDebugMenu() {
  return [menu = core::Make<devtools::DeveloperMenu>()](const ui::Services& services, auto loading) {
    menu->SetupSession(services, std::move(loading));
  };
}
const ui::ScreenFolder* DeveloperScreens() { return &devtools::Screens; }

core::Connection ShowCoachsMatch(std::function<void()> play) {
  return devtools::Add({"Game", {devtools::Action("Short match with the coach", {}, std::move(play))}, 2},
                       devtools::Place::Buttons);
}

core::Connection ShowConnections(LocalServer& match) {
  using namespace devtools;
  const Category client{"Client", 1}, server{"Server", 2};
  const auto connect = [&match](bool isWanted) {
    isWanted ? match.ReconnectClient() : match.DisconnectClient();
  };
  const auto run = [&match](bool isWanted) { isWanted ? match.ResumeServer() : match.PauseServer(); };
  return Add({"Connections",
              {Switch(
                   "Connected", client, [&match] { return !match.IsClientDisconnected(); }, connect),
               Action("Lose the connection", client, [&match] { match.ForceClientDisconnection(); }),
               Switch(
                   "Running", server, [&match] { return match.IsServerRunning(); }, run),
               Action("Drop all players", server, [&match] { match.ForceServerDisconnection(); })}});
}

#else

DebugMenuSetup StartDebugMenu() { return nullptr; }
const ui::ScreenFolder* DeveloperScreens() { return nullptr; }
core::Connection ShowCoachsMatch(std::function<void()>) { return {}; }
core::Connection ShowConnections(LocalServer&) { return {}; }

#endif

}  // namespace app
