#pragma once

#include "foundation/modules/panic_system.h"

namespace platform {
class ConfigurationManager;
}

namespace app {

// Finds the notice that operators want everybody to read in the platform's remote configuration.
std::shared_ptr<foundation::PanicSystem> CreatePanicSystem(
    std::shared_ptr<platform::ConfigurationManager> configuration,
    std::shared_ptr<foundation::INativePopupHandler> popups);

}  // namespace app
