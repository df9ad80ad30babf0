#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace analytics {
class RudaraAnalytics;
}
namespace foundation {
class IStartupLoadingTimeAnalytics;
}
namespace metagame {
class Player;
}

namespace session {

// Offers a player without an account the one that the device's backup still has. Ends with true when he takes it;
// one that he declines is deleted, after he has confirmed that.
core::Task<bool> RecoverBackupAccount(std::shared_ptr<metagame::Player> player, ui::Services services,
                                      std::shared_ptr<analytics::RudaraAnalytics> analytics,
                                      std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing,
                                      core::CancelToken token);

}  // namespace session
