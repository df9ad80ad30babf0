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

// Offers a player without an account the one in the device's backup. Returns true if the player takes it. If
// the player declines and confirms that, the account is deleted from the backup.
core::Task<bool> RecoverBackupAccount(std::shared_ptr<metagame::Player> player, ui::Services services,
                                      std::shared_ptr<analytics::RudaraAnalytics> analytics,
                                      std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing,
                                      core::CancelToken token);

}  // namespace session
