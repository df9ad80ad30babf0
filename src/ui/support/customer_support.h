#pragma once

#include "ui/support/zendesk_support_provider.h"

namespace support {

// Access to the game's support team. Every ticket says who plays, and on what device.
class CustomerSupport : public core::Object {
 public:
  // Without a configuration, Initialize throws core::InvalidOperation.
  CustomerSupport(std::optional<CustomerSupportConfiguration> configuration,
                  ZendeskSupportProvider::MakeSdk makeSdk, ZendeskSupportProvider::SendEvent sendEvent);

  core::Event<> OnInitializedSuccess, OnInitializedFailed;
  bool Initialized() const { return _provider && _provider->Initialized(); }
  void Initialize();
  void ShowHelpCenter();
  void ShowHelpCenterSection(int64_t sectionId);
  void Close() {
    if (_provider) _provider->Close();
  }

  static std::map<int64_t, std::string> GetMetadata();

 private:
  void Succeed() { OnInitializedSuccess(); }
  void Fail() { OnInitializedFailed(); }
  std::unique_ptr<ZendeskSupportProvider> _provider;
};

// The program's own CustomerSupport, created when first used.
struct DefaultCustomerSupport {
  static CustomerSupport& Instance();
  static bool Initialized() { return _instance && _instance->Initialized(); }
  static void Initialize() { Instance().Initialize(); }
  static void ShowHelpCenter() { Instance().ShowHelpCenter(); }
  static void ShowHelpCenterSection(std::string_view sectionId);  // all sections if the id is no number

  static void Close() {
    if (_instance) _instance->Close();
  }

  // Must be set before Instance is first called.
  static inline ZendeskSupportProvider::SendEvent SendEvent;

  static void Reset() { _instance = nullptr; }

 private:
  static inline std::unique_ptr<CustomerSupport> _instance;
};

}  // namespace support
