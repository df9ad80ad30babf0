#pragma once

#include "platform/accounts/platform_account_manager.h"

namespace platform {

// Lets code wait until the player is authenticated. Once open, the gate stays open:
//
//   co_await _gate->Opened();
class AuthenticationGate final : public core::Object {
 public:
  explicit AuthenticationGate(PlatformAccountManager& accounts) {
    if (accounts.IsAuthenticated())
      Open();
    else
      accounts.OnAuthenticated.Add<&AuthenticationGate::Open>(this);
  }

  core::Task<> Opened() const { return _opening.GetTask(); }

 private:
  void Open() { _opening.Complete(); }

  const core::CompletionSource<> _opening;
};

}  // namespace platform
