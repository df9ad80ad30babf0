#pragma once

#include "engine/core/event.h"
#include "engine/core/routine.h"

namespace foundation {

// The external SDK that receives the game's reports.
class IFacebookEvents {
 public:
  using Parameters = std::map<std::string, std::string>;

  virtual ~IFacebookEvents() = default;
  virtual bool IsInitialized() const = 0;
  virtual bool LogsEventsItself() const = 0;
  virtual void SetDataProcessingOptions(const std::vector<std::string>& options) = 0;
  virtual void SetAdvertiserTracking(bool enabled) = 0;
  virtual void ActivateApp() = 0;
  virtual void LogPurchase(float amount, const std::string& currency, const Parameters& parameters) = 0;
  core::Event<> SettingsChanged;
};

// Reports purchases only while the SDK doesn't log them itself.
class FacebookAnalytics : public core::Object {
 public:
  explicit FacebookAnalytics(std::shared_ptr<IFacebookEvents> sdk) : _sdk(std::move(sdk)) {}
  ~FacebookAnalytics() override;

  void Init(std::function<void()> completion = nullptr);      // waits until the SDK is ready
  void AddInitializedHandler(std::function<void()> handler);  // called at once if the SDK is ready
  void SetTrackingConsent(bool consentGranted);
  void Resume();  // call when the program comes back from a pause
  void LogPurchase(float amount, const std::string& currency, const IFacebookEvents::Parameters& parameters);

  bool DisableFbPurchaseLog = false;  // set by the online services

 private:
  core::Routine WaitForSdk(std::function<void()> completion);
  void OnSettingsChanged() { _logsPurchases = !_sdk->LogsEventsItself(); }

  const std::shared_ptr<IFacebookEvents> _sdk;
  std::vector<std::function<void()>> _onInitialized;
  core::Ref<core::RunningRoutine> _waiting;
  bool _logsPurchases = false;
};

}  // namespace foundation
