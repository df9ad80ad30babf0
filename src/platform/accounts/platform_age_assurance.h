#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/identification.h"
#include "platform/api/result.h"

namespace platform {

ENUM(VerificationStatus, int32_t, Unknown = -1, Verified, Supervised, Declared)
ENUM(ResolutionStatus, int32_t, Unknown = -1, Pending, Resolved, Failed)

// The library that asks a phone's system for its owner's age. It calls back on its own threads and may throw.
class IAgeAssuranceSdk {
 public:
  using OnSignals = std::function<void(int32_t ageLower, int32_t ageUpper, int32_t status)>;
  using OnError = std::function<void(int32_t code, const std::string& message)>;

  virtual ~IAgeAssuranceSdk() = default;
  virtual bool Initialize(const std::string& playerId, const std::string& environment) = 0;
  virtual void SetPlayerId(const std::string& playerId) = 0;
  virtual bool IsAgeVerificationAvailable() = 0;
  virtual void RequestAgeSignals(OnSignals success, OnError failure) = 0;  // calls one of them, once
  virtual int32_t GetAgeLower() = 0;
  virtual int32_t GetAgeUpper() = 0;
  virtual bool IsChild() = 0;
  virtual int32_t GetVerificationStatus() = 0;
  virtual int32_t GetResolutionStatus() = 0;
  virtual void OpenSettings() = 0;  // opens the parental controls
};

// Returns a stand-in that answers with "age" from device-accounts.json (platform/identity/device_accounts.h).
std::shared_ptr<IAgeAssuranceSdk> MakeDeviceAgeAssuranceSdk();

struct RequestAgeSignalsResponse {
  int32_t AgeLower = -1, AgeUpper = -1;
  VerificationStatus Status = VerificationStatus::Unknown;
};
class RequestAgeSignalsError final : public core::Error {
 public:
  RequestAgeSignalsError(int32_t code, const std::string& message) : Error(message), Code(code) {}
  const int32_t Code;
};

// What the device knows of the player's age. If it doesn't answer, ages are -1 and IsChild is false. Main
// thread.
class PlatformAgeAssurance final : public core::Object {
 public:
  PlatformAgeAssurance(std::shared_ptr<IPlatformLogger> logger,
                       std::shared_ptr<const Identification> identification,
                       std::shared_ptr<IAgeAssuranceSdk> sdk = MakeDeviceAgeAssuranceSdk());

  Result<bool> CheckAgeVerificationAvailability();
  core::Task<Result<RequestAgeSignalsResponse>> RequestAgeSignals();  // cancels a request that still runs
  int32_t GetAgeLower();
  int32_t GetAgeUpper();
  platform::VerificationStatus VerificationStatus();
  platform::ResolutionStatus ResolutionStatus();
  void OpenSettings();
  bool IsChild();

 private:
  using Signals = core::CompletionSource<Result<RequestAgeSignalsResponse>>;

  void UpdatePlayer(const PlatformPlayer& player);
  template <class T, class F>
  T Ask(const char* failure, T otherwise, F ask);

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<IAgeAssuranceSdk> _sdk;
  bool _isInitialized = false;
  std::optional<Signals> _pending;
};

}  // namespace platform
