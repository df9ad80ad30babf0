#pragma once

#include "engine/core/task.h"

namespace foundation {
class INativePopupHandler;
class PanicSystem;
}  // namespace foundation
namespace platform {
class ConfigurationManager;
}

namespace session {

// Shows the notice that operators want everybody to read, once in a run of the program. Who couldn't ask for it
// before the login asks again afterwards.
class PanicSystemCheck final : public core::Object {
 public:
  explicit PanicSystemCheck(std::shared_ptr<foundation::INativePopupHandler> popups)
      : _popups(std::move(popups)) {}

  void Run(std::shared_ptr<platform::ConfigurationManager> configuration);

 private:
  core::Task<> Refresh(std::shared_ptr<platform::ConfigurationManager> configuration);

  const std::shared_ptr<foundation::INativePopupHandler> _popups;
  std::shared_ptr<foundation::PanicSystem> _panicSystem;  // of the latest run
  bool _isDone = false;
};

}  // namespace session
