#pragma once

#include "session/platform_setup.h"

namespace session {

// The platform that is there now: a reduced one from the start, the full one since the login. The game goes
// on without one that can't be built.
class ClientPlatform {
 public:
  explicit ClientPlatform(PlatformSetup setup);
  ~ClientPlatform();

  // Whom crash reports and the support speak of.
  static void NamePlayer(const std::string& publicId);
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
