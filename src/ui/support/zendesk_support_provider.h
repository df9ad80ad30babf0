/*
 * Gives the game one object that starts a support SDK, opens its help centre and reports what
 * happens. The functions that make the SDK and send events are passed in, so the provider depends
 * on neither. Initialize leads from NotInitialised through InProgress to Initialised or Failed,
 * and Dispose leads back.
 */
#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/ordered_map.h"
#include "ui/support/form_selection.h"
#include "ui/support/identity_reset.h"

namespace support {

// Identifies this program to the support service. Loaded from the resource "CustomerSupportConfiguration".
struct CustomerSupportConfiguration {
  std::string appId, clientId, subdomain, hostSuffix;
  bool userCanResetAnonymousIdentity = true;

  // Nothing is put between the two parts, so hostSuffix has to bring its own leading dot. Without
  // a subdomain the result is empty, not a partial address.
  std::string Url() const { return subdomain.empty() ? "" : "https://" + subdomain + hostSuffix; }
  static std::optional<CustomerSupportConfiguration> Load();
};

ENUM(InitialisationStatus, int32_t, NotInitialised = 0, InProgress = 2, Initialised = 3, Failed = 4)

// Starts the support service, puts the game's panels into its windows, and reports each step.
class ZendeskSupportProvider : public core::Object {
 public:
  using Parameters = core::OrderedMap<std::string, std::string>;
  using SendEvent = std::function<void(const std::string& eventId, const Parameters& parameters)>;
  using MakeSdk = std::function<std::shared_ptr<ISupportSdk>()>;
  static constexpr std::string_view SdkVersion = "1.2.5";

  ZendeskSupportProvider(CustomerSupportConfiguration configuration, MakeSdk makeSdk, SendEvent sendEvent);
  // Dispose reports its steps, so whatever SendEvent refers to must outlive the provider.
  ~ZendeskSupportProvider() override { Dispose(); }

  core::Event<> OnInitializedSuccess, OnInitializedFailed;

  bool Initialized() const { return _status == InitialisationStatus::Initialised; }
  void Initialize();  // only once, unless Dispose is called in between
  void SetMetadata(const std::map<int64_t, std::string>& metadata);
  void ShowHelpCenter(std::optional<int64_t> sectionId = std::nullopt);
  // Depends on the SDK's existence and not on the status: it has no effect before Initialize or
  // after Dispose.
  void Close() {
    if (_sdk) _sdk->Close();
  }
  void Dispose();

 private:
  struct Step;
  void Report(const Step& step, const std::string* error = nullptr) const;
  // With the step as a template argument, each instance has the plain signature that the SDK's
  // event expects.
  template <const Step& S>
  void On() {
    Report(S);
  }
  template <const Step& S>
  void OnError(const std::string& error) {
    Report(S, &error);
  }
  template <const Step& Opened, const Step& Closed>
  void OnWindow(bool open) {
    Report(open ? Opened : Closed);
  }
  template <class F>
  void Try(const Step& request, const Step& success, const Step& failed, F&& work);
  void Succeed();
  void Fail(const std::string& error);

  struct Steps;
  const CustomerSupportConfiguration _configuration;
  // Kept after the first use, because Initialize makes a new SDK after Dispose.
  const MakeSdk _makeSdk;
  const SendEvent _sendEvent;
  InitialisationStatus _status = InitialisationStatus::NotInitialised;
  std::shared_ptr<ISupportSdk> _sdk;
  std::unique_ptr<ZendeskFormSelectionModel> _forms;
  core::Ref<ZendeskIdentityResetView> _identity;
};

}  // namespace support
