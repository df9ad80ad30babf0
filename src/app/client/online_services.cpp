#include "app/client/online_services.h"

#include "engine/core/environment.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"

namespace app {

// A back end that takes a free port names it once it has one.
static uint16_t PortOf(const char* service, cluster::ChildProcess& backend) {
  const auto end =
      std::chrono::steady_clock::now() + std::chrono::minutes(1);  // only who hangs takes so long
  while (backend.IsRunning() && std::chrono::steady_clock::now() < end) {
    if (const uint16_t port = core::Environment::At(service).port) return port;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  throw core::InvalidOperation("the back end doesn't start");
}

OnlineServices::OnlineServices() {
  const core::Environment::Address metagame = core::Environment::At("metagame");
  if (metagame.host != "127.0.0.1" || cluster::Answers(metagame.port)) return;
  const auto programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  const auto log = [](const char* name) { return core::Folders::Data() / name; };
  _backend = cluster::ChildProcess({programs / "rudara-backend"}, log("rudara-backend.log"));
  try {
    // The metagame's port opens before those that the game asks first.
    for (const char* service : {"metagame", "objectStorage", "time", "country", "platform"})
      _backend.WaitForPort(PortOf(service, _backend), "the back end");
  } catch (const core::Error& error) {
    throw core::InvalidOperation(error.what() + (": see " + log("rudara-backend.log").string()));
  }
  _server = cluster::ChildProcess({"env", "RUDARA_SERVER_PORT=0", "GAMEPLAY_DISCONNECT_TIMEOUT=1500",
                                   "COURT_FALL_CAPTURE_REPLAY_SNAPSHOTS=true", programs / "rudara-server"},
                                  log("rudara-server.log"));
}

}  // namespace app
