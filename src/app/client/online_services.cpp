#include "app/client/online_services.h"

#include "cluster/machine_lock.h"
#include "engine/core/environment.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"

namespace app {

// Waits until the back end has chosen a free port and stored it.
static uint16_t PortOf(const char* service, cluster::ChildProcess& backend) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);  // longer means that it hangs
  while (backend.IsRunning() && std::chrono::steady_clock::now() < end) {
    if (const uint16_t port = core::Environment::At(service).port) return port;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  throw core::InvalidOperation("the back end doesn't start");
}

// True if a back end works with the players in this folder, even if it is just starting or ending.
static bool IsAnyBackendIn(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  return !core::FileLock(folder / "in_use").Share();
}

OnlineServices::OnlineServices(core::FileLock games) : _games(std::move(games)) {
  if (core::Environment::At("metagame").host != "127.0.0.1") return;
  const auto turn = cluster::MachineLock::ForStartingServices();
  core::Environment::Address metagame = core::Environment::At("metagame");
  std::vector<const char*> services{"metagame", "objectStorage", "time", "country", "platform"};
  std::erase_if(services, [](const char* service) { return !core::Environment::IsHere(service); });
  const bool allAnswer = std::ranges::all_of(
      services, [](const char* service) { return cluster::Answers(core::Environment::At(service).port); });
  // A back end keeps its players' accounts, so the game only uses one that will be there next time: this
  // folder's own, or an operator's, which doesn't hold ForGamesAt. Another folder's ends with its games.
  const bool hasBackend = IsAnyBackendIn(_games.Path().parent_path() / "backend");
  if (allAnswer && (hasBackend || cluster::MachineLock::ForGamesAt(metagame.port).IsMine())) return;
  if (!hasBackend && cluster::Answers(metagame.port)) {
    metagame.port = 0;  // the back end started below chooses one
    core::Environment::Set("metagame", metagame);
  }
  const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-backend";
  const auto log = core::Folders::Data() / "rudara-backend.log";
  _backend =
      cluster::ChildProcess({program, "--games", _games.Path()}, log, cluster::ChildProcess::Ends::ByItself);
  // Once the metagame answers, the back end has chosen all ports, so it comes first. The chat starts last.
  // Until all ports are taken, `turn` keeps other games from looking for services.
  if (core::Environment::IsHere("chat")) services.push_back("chat");
  try {
    for (const char* service : services) _backend.WaitForPort(PortOf(service, _backend), "the back end");
  } catch (const core::Error& error) {
    throw core::InvalidOperation(error.what() + (": see " + log.string()));
  }
}

OnlineServices::~OnlineServices() {
  if (!_games.Take()) _backend.Leave();  // other games still need it
}

}  // namespace app
