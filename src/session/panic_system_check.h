#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"

namespace foundation {
class INativePopupHandler;
}  // namespace foundation
namespace platform {
class ConfigurationManager;
}

namespace session {

// Shows a notice that operators want everybody to read, once for each run of the program. If it couldn't be
// loaded before the login, it is requested again afterwards.
class PanicSystemCheck final : public core::Object {
 public:
  // The notice waits up to a minute until `canPresentAlert` allows a system dialog. Null: always allowed.
  explicit PanicSystemCheck(std::shared_ptr<foundation::INativePopupHandler> popups,
                            std::function<bool()> canPresentAlert = nullptr)
      : _popups(std::move(popups)), _canPresentAlert(std::move(canPresentAlert)) {}

  void Run(std::shared_ptr<platform::ConfigurationManager> configuration);

 private:
  core::Task<> Refresh(std::shared_ptr<platform::ConfigurationManager> configuration);

  core::Task<json::Value> FetchNotice(std::shared_ptr<platform::ConfigurationManager> configuration,
                                      std::string scope, core::CancelToken token,
                                      std::shared_ptr<bool> hasAnswer);
  core::Task<> WaitForAnAlertSlot(core::CancelToken token);
  bool CanPresentAlert();

  const std::shared_ptr<foundation::INativePopupHandler> _popups;
  std::function<bool()> _canPresentAlert;
  core::CancelSource _run;  // cancels the latest check
  bool _isDone = false;
};

}  // namespace session
