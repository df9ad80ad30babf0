#pragma once

#include "engine/core/task.h"
#include "platform/api/account_options.h"
#include "platform/device/platform_device_info.h"

namespace device {
class ISecretStore;
}
namespace render {
class Device;
}
namespace platform {
class AnalyticsModule;
class INotificationManager;
class IOrvanePlatform;
class OrvanePlatformBuilder;
}  // namespace platform

namespace session {

// Builds the game's two platforms: a reduced one for the time before the login, and the full one. Errors of
// the builder are passed on.
class PlatformSetup {
 public:
  using Platform = std::shared_ptr<platform::IOrvanePlatform>;

  using Notifications = std::shared_ptr<platform::INotificationManager>;

  // `notifications` are the device's and outlive the platforms. If null, each platform has its own.
  PlatformSetup(std::shared_ptr<device::ISecretStore> secrets, platform::GraphicsInfo graphics,
                Notifications notifications = nullptr);
  PlatformSetup(const render::Device& device, Notifications notifications);

  // Shared by both platforms and the game itself. Outlives the platforms.
  const std::shared_ptr<platform::AnalyticsModule>& Analytics() const { return _analytics; }

  // For the time before the login.
  Platform InitializeAgeAssurancePlatform() const;
  // The full platform, with the player's account. The task ends with the first result of the authentication,
  // successful or not.
  std::pair<Platform, core::Task<>> InitializePlatform(const std::string& publicId,
                                                       const std::string& accessToken,
                                                       platform::AskForEmail askForEmail) const;

 private:
  platform::OrvanePlatformBuilder Begin() const;

  const std::shared_ptr<device::ISecretStore> _secrets;
  const platform::GraphicsInfo _graphics;
  const Notifications _notifications;
  const std::shared_ptr<platform::AnalyticsModule> _analytics;
};

}  // namespace session
