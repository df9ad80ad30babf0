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

// Builds both platforms of the game. They throw what the builder throws.
class PlatformSetup {
 public:
  using Platform = std::shared_ptr<platform::IOrvanePlatform>;

  using Notifications = std::shared_ptr<platform::INotificationManager>;

  // The device's notifications outlive the platforms; null: each has its own.
  PlatformSetup(std::shared_ptr<device::ISecretStore> secrets, platform::GraphicsInfo graphics,
                Notifications notifications = nullptr);
  PlatformSetup(const render::Device& device, Notifications notifications);

  // Of both, and of the game itself. It outlives them.
  const std::shared_ptr<platform::AnalyticsModule>& Analytics() const { return _analytics; }

  // For the time before the login.
  Platform InitializeAgeAssurancePlatform() const;
  // The full one, whose account is the player's: his public id and what he logs in with. The task ends with the
  // first result of his authentication, whatever it is.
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
