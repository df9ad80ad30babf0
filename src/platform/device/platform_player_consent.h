#pragma once

#include "engine/core/event.h"
#include "foundation/device/preferences_provider.h"
#include "platform/api/analytics.h"
#include "platform/api/device_record.h"
#include "platform/api/i_platform_logger.h"

namespace platform {

ENUM(DataCollectionConsentStatus, int32_t, Unknown, NotApplicable, Granted, Denied)

// Whether the player lets data be collected for targeted advertising, and whether they must be asked at all.
// The game shows the question and reports the answer.
class PlatformPlayerConsent final : public core::Object {
 public:
  using Status = DataCollectionConsentStatus;

  // `legacyConsent` is the answer that an earlier version of the game kept on this device.
  PlatformPlayerConsent(std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<const DeviceRecord> device,
                        std::shared_ptr<foundation::IPreferencesProvider> preferences,
                        Status legacyConsent = Status::Unknown);

  core::Event<> OnConsentRequestRequired;
  // Calls `listener` at once if there is an answer already.
  [[nodiscard]] core::Connection OnConsentStatusUpdated(std::function<void(Status)> listener);

  Status ConsentStatus();  // outside of the regulated countries it settles to NotApplicable
  bool IsUserInRegulatedRegion() const;
  bool IsConsentRequestRequired();

  void ConsentToDataCollection();
  void ForbidDataCollection();

  void EnableAnalytics(std::shared_ptr<IAnalytics> analytics);
  std::string ToString();

 private:
  void Store(Status status);
  void Change(Status status);

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<const DeviceRecord> _device;
  const std::shared_ptr<foundation::IPreferencesProvider> _preferences;
  std::shared_ptr<IAnalytics> _analytics;
  core::Event<Status> _statusUpdated;
  core::Connection _analyticsListener;
  Status _status = Status::Unknown;
};

}  // namespace platform
