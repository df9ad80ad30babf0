#include "app/client/developer_tools.h"

#include "app/client/local_server.h"

#ifdef RUDARA_DEVTOOLS
#include "app/client/auto_player.h"
#include "devtools/developer_menu.h"
#include "devtools/menu/option.h"
#include "match/assembly/client/client_match.h"
#include "ui/screens/match/built_match.h"
#endif

namespace app {

#ifdef RUDARA_DEVTOOLS

namespace {

// Plays the developer's matches while "Play For Me" is switched on.
class Substitute {
 public:
  Substitute() {
    using namespace devtools;
    const Category category{"AutoPlay", 10};
    const auto number = [&](std::string name, double most, float* value) {
      return Number(
          std::move(name), category, {0, most, 0.05}, [value] { return *value; },
          [this, value](double chosen) {
            *value = float(chosen);
            Play();
          });
    };
    _page = Add({"Gameplay",
                 {Switch(
                      "Play For Me", category, [this] { return _isWanted; },
                      [this](bool on) {
                        _isWanted = on;
                        Play();
                      }),
                  number("Shot Power", 1, &_power), number("Safety Margin", 0.9, &_margin)}});
  }

 private:
  void Play() {
    constexpr float halfCourt = 4.115f, shortest = 0.16f, longest = 0.3f;
    _player = _isWanted && _match ? std::make_unique<AutoPlayer>(*_match) : nullptr;
    if (_player)
      _player->Returns = {.Strength = std::lerp(shortest, longest, _power),
                          .Aside = halfCourt * (1 - _margin)};
  }

  bool _isWanted = false;
  float _power = 0.7f, _margin = 0.3f;
  core::Ref<const match::ClientMatch> _match;
  std::unique_ptr<AutoPlayer> _player;
  core::Connection _page;
  const core::Connection _built = ui::MatchBuilt.Add([this](const auto&, const match::ClientMatch& match) {
    _match = &match;
    Play();
  });
};

}  // namespace

DebugMenuSetup StartDebugMenu() {
  return
      [menu = core::Make<devtools::DeveloperMenu>(), substitute = std::make_shared<Substitute>()](
          const ui::Services& services, auto loading) { menu->SetupSession(services, std::move(loading)); };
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
