#pragma once

#include "session/platform_setup.h"

namespace session {

// The current platform: a reduced one at first, the full one after the login. If it can't be built, the game
// goes on without it.
class ClientPlatform {
 public:
  explicit ClientPlatform(PlatformSetup setup);
  ~ClientPlatform();

  // Sets the player's id for crash reports and customer support.
  static void IdentifyPlayer(const std::string& publicId);
  void OnLoggedIn(const std::string& publicId, const std::string& accessToken,
                  platform::AskForEmail askForEmail = nullptr);
  const PlatformSetup::Platform& Current() const { return _current; }  // may be null
  const std::shared_ptr<platform::AnalyticsModule>& Analytics() const { return _setup.Analytics(); }

  void End();

 private:
  const PlatformSetup _setup;
  PlatformSetup::Platform _current;
};

}  // namespace session
