#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/notification_options.h"
#include "platform/notifications/notification.h"

namespace platform {

// Notifications by the device's system. This one shows none, so the player counts as having refused them.
class NotificationCenter {
 public:
  NotificationCenter(std::shared_ptr<IPlatformLogger> logger, NotificationCenterOptions options)
      : Options(std::move(options)), _logger(std::move(logger)) {
    _logger->WithPrefix("[Notifications]");
  }

  void Initialize() { _logger->LogInfo("Initialized."); }
  platform::AuthorizationStatus AuthorizationStatus() const { return platform::AuthorizationStatus::Denied; }

  const NotificationCenterOptions Options;

 private:
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
