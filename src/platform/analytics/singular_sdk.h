#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "platform/api/analytics.h"
#include "platform/api/service_records.h"

namespace platform {

struct SingularSdkOptions {
  std::string SingularAPIKey, SingularAPISecret;
  std::string FacebookAppId;  // empty: Facebook's anonymous id of the player isn't used
  int32_t SessionTimeoutSec = 45, WaitForTrackingAuthorizationWithTimeoutInterval = 60;
  bool SKANEnabled = true, ManualSKANConversionManagement = true;
};

// The attribution SDK, as the platform uses it. It finds out which advertisement brought the player, and
// reports to advertisers what the player does. Main thread. Attributes are a JSON object, or null for none.
class ISingularSdk {
 public:
  using Properties = std::map<std::string, std::string>;

  virtual ~ISingularSdk() = default;
  virtual Properties GetGlobalProperties() const = 0;
  virtual bool SetGlobalProperty(const std::string& key, const std::string& value, bool overrideExisting) = 0;
  virtual void UnsetGlobalProperty(const std::string& key) = 0;
  virtual void ClearGlobalProperties() = 0;
  virtual void InitializeSingularSDK(const SingularSdkOptions& options) = 0;
  virtual void SetCustomUserId(const std::string& id) = 0;
  virtual void UnsetCustomUserId() = 0;
  virtual void SetSingularLinkHandler(std::function<void(const SingularLinkParams&)> handler) = 0;
  virtual void SetDeferredDeepLinkHandler(std::function<void(const std::string&)> handler) = 0;
  virtual void Event(const std::string& name, const json::Value& attributes = {}) = 0;
  virtual void CustomRevenue(const std::string& eventName, const std::string& currency, double amount,
                             const json::Value& attributes) = 0;
  virtual void SetSingularDeviceAttributionCallbackHandler(
      std::function<void(const json::Value&)> handler) = 0;
  virtual void SetSingularSdidAccessorHandler(std::function<void(const std::string&)> handler) = 0;

  // The ids by which other SDKs on this device know the player. Empty if the SDK is missing.
  virtual std::string FacebookAnonymousId() = 0;
  virtual core::Task<std::string> FirebaseAppInstanceId() = 0;
};

// Returns a stand-in for devices without the SDK. It reports its calls to `analytics`, if there are any, as
// "attribution:" and the call's name. A second after the start it delivers the attribution that
// attribution-answer.json in the data folder contains.
std::shared_ptr<ISingularSdk> MakeLocalSingularSdk(std::shared_ptr<IAnalytics> analytics);

}  // namespace platform
