#pragma once

#include "app/client/developer_tools.h"
#include "app/client/match_window.h"
#include "engine/core/event.h"
#include "engine/render/device.h"
#include "ui/framework/client_services.h"

namespace configuration {
class IRudaraPreferences;
}
namespace device {
class Links;
}
namespace metagame {
class ExternalRequestHandler;
}
namespace session {
class ConfigurationManager;
class PlatformSetup;
}  // namespace session
namespace ui {
class MetagameAudioCollection;
}

namespace app {

class ClientBundles;

std::string ReplayAddress(const std::string& matchId);  // where match servers put its replay

// Everything that lives as long as the player's program: its window, reports, art, sounds, and links from
// outside. Throws core::InvalidOperation if there is no display.
class ClientRoot {
 public:
  ClientRoot(const MatchWindowOptions& options, bool isOnline);
  ~ClientRoot();  // sends the last reports; unsent ones wait for the next start

  const std::shared_ptr<session::PlatformSetup>& Platforms() const { return _platforms; }
  const std::shared_ptr<session::ConfigurationManager>& ClientConfig() const { return _clientConfig; }
  const std::shared_ptr<ClientBundles>& Bundles() const { return _bundles; }
  const std::shared_ptr<ui::MetagameAudioCollection>& Sounds() const { return _sounds; }
  const std::shared_ptr<configuration::IRudaraPreferences>& Preferences() const { return _preferences; }
  const std::shared_ptr<metagame::ExternalRequestHandler>& Requests() const { return _requests; }

  const DebugMenuSetup& SetupDebugMenu() const { return _setupDebugMenu; }

  // From now on, links that the player opens also reach the running game. Some links restart it.
  void ListenToLinks(std::function<void()> restartGame);

 private:
  render::Device _device;
  std::vector<core::Connection> _window;
  std::shared_ptr<session::PlatformSetup> _platforms;
  std::shared_ptr<session::ConfigurationManager> _clientConfig;
  std::shared_ptr<ClientBundles> _bundles;
  std::shared_ptr<ui::MetagameAudioCollection> _sounds;
  std::shared_ptr<configuration::IRudaraPreferences> _preferences;
  std::shared_ptr<metagame::ExternalRequestHandler> _requests;
  DebugMenuSetup _setupDebugMenu;  // null in the program that players get
  std::shared_ptr<device::Links> _links;
  core::Connection _opened;
};

}  // namespace app
